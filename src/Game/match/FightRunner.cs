namespace Strovia.Game.match;

/// <summary>Runs a fight without a window from the command line.</summary>
public static class FightRunner
{
    /// <summary>fight A B [--arena 1] [--seed 7] [--frames 3000] [--record FILE] [--replay FILE] [--rollback]</summary>
    /// <returns>The exit code of the program: 0 when the fight ran.</returns>
    public static int Run(string[] args) => throw new NotImplementedException();
}
