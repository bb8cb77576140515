using System.Data;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Strovia.Server;

/// <summary>The database, one file. Whatever happens in a <see cref="Change{T}"/> happens whole or not at all.</summary>
public sealed class Store
{
    private readonly string connection;

    public Store(string file)
    {
        connection = new SqliteConnectionStringBuilder { DataSource = file, ForeignKeys = true }.ToString();
        using SqliteConnection first = Open();
        first.Execute("PRAGMA journal_mode = WAL");
        using var schema = new StreamReader(typeof(Store).Assembly.GetManifestResourceStream("Schema.sql")!);
        first.Execute(schema.ReadToEnd());
    }

    public T Change<T>(Func<Transaction, T> action)
    {
        using SqliteConnection open = Open();
        using SqliteTransaction transaction = open.BeginTransaction();
        T result = action(new(transaction));
        transaction.Commit();
        return result;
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
    private readonly IDbConnection connection = transaction.Connection!;

    public int Run(string sql, object? values = null) => connection.Execute(sql, values, transaction);
    public T? One<T>(string sql, object? values = null) => connection.QueryFirstOrDefault<T>(sql, values, transaction);
    public List<T> All<T>(string sql, object? values = null) => connection.Query<T>(sql, values, transaction).AsList();
}
