global using Strovia.Engine;
global using Strovia.Game.account;
global using Strovia.Game.core;
global using Strovia.Game.economy;
global using Strovia.Game.fight;
global using Strovia.Game.match;
global using Strovia.Game.stage;
global using Strovia.Game.tools;
global using static Strovia.Game.core.FightStates;

// The game's state is static, as one program plays one game: tests take turns.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]
[assembly: Strovia.Tests.FreshSession]
