using System.Data;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Strovia.Server;

/// <summary>Why the server can't work in its folder, in words for whoever runs it.</summary>
public sealed class StoreProblem(string message, bool isDamage = false) : Exception(message)
{
    /// <summary>The database can't be read any more: only a copy helps.</summary>
    public bool IsDamage => isDamage;
}

/// <summary>
/// The database, one file. Whatever happens in a <see cref="Change{T}"/> happens whole or not at all. Changes wait for one another in the
/// order in which they came; reading waits for nobody.
/// </summary>
public sealed class Store
{
    private const int Corrupt = 11, NoFile = 14, NoDatabase = 26;

    private readonly string connection;
    private readonly SemaphoreSlim writer = new(1);

    /// <param name="beforeUpdate">Called when the tables of an older server are about to be changed.</param>
    public Store(string file, Action<Store>? beforeUpdate = null)
    {
        connection = new SqliteConnectionStringBuilder { DataSource = file, ForeignKeys = true }.ToString();
        try
        {
            using SqliteConnection first = Open();
            if (!IsWhole(first)) throw new SqliteException("pages are wrong", Corrupt);
            first.Execute("PRAGMA journal_mode = WAL");
            Update(first, beforeUpdate);
        }
        catch (SqliteException e)
        {
            Close();
            throw e.SqliteErrorCode is Corrupt or NoDatabase ? new StoreProblem($"The database {file} is damaged.", isDamage: true)
                : new StoreProblem($"The database {file} can't be used: {e.Message}");
        }
    }

    /// <summary>Each step leads from one state of the tables to the next; the first also fits the tables from before they were counted.</summary>
    private void Update(SqliteConnection open, Action<Store>? beforeUpdate)
    {
        int version = open.ExecuteScalar<int>("PRAGMA user_version");
        string[] steps = [.. Steps()];
        if (version > steps.Length) throw new StoreProblem("The database was made by a newer server. Update this one, or restore an older copy.");
        if (version == steps.Length) return;
        if (open.ExecuteScalar<int>("SELECT COUNT(*) FROM sqlite_schema") > 0) beforeUpdate?.Invoke(this);
        using SqliteTransaction transaction = open.BeginTransaction();
        foreach (string step in steps[version..]) open.Execute(step, transaction: transaction);
        open.Execute($"PRAGMA user_version = {steps.Length}", transaction: transaction);
        transaction.Commit();
    }

    private static IEnumerable<string> Steps()
    {
        for (int i = 1; typeof(Store).Assembly.GetManifestResourceStream($"{i}.sql") is { } step; i++)
        {
            using var reader = new StreamReader(step);
            yield return reader.ReadToEnd();
        }
    }

    public async Task<T> Change<T>(Func<Transaction, T> action)
    {
        await writer.WaitAsync();
        try
        {
            return Run(action, isReading: false);
        }
        finally
        {
            writer.Release();
        }
    }

    /// <summary>Sees everything as it was at one moment.</summary>
    public T Read<T>(Func<Transaction, T> action) => Run(action, isReading: true);

    private T Run<T>(Func<Transaction, T> action, bool isReading)
    {
        using SqliteConnection open = Open();
        using SqliteTransaction transaction = open.BeginTransaction(deferred: isReading);
        T result = action(new(transaction));
        transaction.Commit();
        return result;
    }

    /// <summary>Writes everything into a new file, while others go on reading and writing.</summary>
    public void CopyTo(string file)
    {
        using SqliteConnection open = Open();
        open.Execute("VACUUM INTO @file", new { file });
    }

    private static bool IsWhole(SqliteConnection open) => open.ExecuteScalar<string>("PRAGMA quick_check(1)") == "ok";

    /// <summary>Reads everything from the disk, past what is remembered of it.</summary>
    public bool IsWhole()
    {
        try
        {
            return Check(new SqliteConnectionStringBuilder(connection).DataSource);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is Corrupt or NoFile or NoDatabase)
        {
            return false;
        }
    }

    /// <summary>Whether a file is a database without damage.</summary>
    internal static bool IsWhole(string file)
    {
        try
        {
            return Check(file);
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    private static bool Check(string file)
    {
        var source = new SqliteConnectionStringBuilder { DataSource = file, Mode = SqliteOpenMode.ReadOnly, Pooling = false };
        using var open = new SqliteConnection(source.ToString());
        open.Open();
        return IsWhole(open);
    }

    /// <summary>Lets go of the file.</summary>
    public void Close()
    {
        using var open = new SqliteConnection(connection);
        SqliteConnection.ClearPool(open);
    }

    private SqliteConnection Open()
    {
        var open = new SqliteConnection(connection);
        open.Open();
        return open;
    }
}

/// <summary>Asks the database. Values are always given apart from the words: they can't change what is asked.</summary>
public sealed class Transaction(IDbTransaction transaction)
{
    public int Run(string sql, object? values = null) => Connection.Execute(sql, values, transaction);
    public T? One<T>(string sql, object? values = null) => Connection.QueryFirstOrDefault<T>(sql, values, transaction);
    public List<T> All<T>(string sql, object? values = null) => Connection.Query<T>(sql, values, transaction).AsList();

    /// <summary>Whoever asks it pays.</summary>
    private IDbConnection Connection
    {
        get
        {
            Guest.Served?.Cause(Guest.Statement);
            return transaction.Connection!;
        }
    }
}
