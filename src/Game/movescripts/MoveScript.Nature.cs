namespace Strovia.Game.movescripts;

/// <summary>What holds for a fighter in one of his states, though it doesn't for others in the same state.</summary>
[Flags]
public enum Quirk
{
    None = 0,
    /// <summary>Invisible: he has gone into the ground, or turned into something else.</summary>
    Unseen = 1,
    /// <summary>Nobody takes him for a target, and his health bar is hidden.</summary>
    OutOfReach = 2,
    /// <summary>Nothing makes him dizzy.</summary>
    NeverDizzy = 4,
    /// <summary>He hovers over the fight.</summary>
    Flies = 8,
    /// <summary>Only those who stand as high as he does are grabbed.</summary>
    GrabsOnGround = 16,
    /// <summary>Only those in the air are grabbed.</summary>
    GrabsInAir = 32,
    /// <summary>The throw to which it leads is a plain one, not a command grab: one can slip out of it.</summary>
    ThrowsPlainly = 64,
    /// <summary>It takes a full meter of the second special move.</summary>
    NeedsSecondMeter = 128,
    /// <summary>He is taller than usual.</summary>
    Towers = 256,
}

/// <summary>How strong a summoned helper is.</summary>
/// <param name="Health">In the story: a share of what his record gives him. So is Damage.</param>
/// <param name="DuelHealth">Everywhere else: the number itself. So is DuelDamage.</param>
internal readonly record struct CalledStrength(float Health, float Damage, float DuelHealth, float DuelDamage);

/// <summary>
/// What sets one fighter apart besides his moves: he overrides what is special about him. The code that all share asks here, and never for a
/// name. Each override is a line of tests/book.txt, by way of tools/NatureLines.cs.
/// </summary>
public abstract partial class MoveScript
{
    internal virtual Quirk QuirksOf(int state) => Quirk.None;

    /// <summary>Slips out of a grab with the button of his second special move, too.</summary>
    internal virtual bool EscapesWithY => false;

    /// <summary>As an opponent of the story or the tour he evades every projectile.</summary>
    internal virtual bool EvadesShots => false;

    /// <summary>Flies apart when he is beaten, if he is a machine.</summary>
    internal virtual bool Explodes => true;

    /// <summary>The effect that his blows show in place of the usual one.</summary>
    internal virtual string? HitEffect => null;

    /// <summary>As an opponent of the story or the tour he decides as often as the bosses do.</summary>
    /// <param name="difficulty">0 easy, 1 normal, 2 hard.</param>
    internal virtual bool IsQuick(int difficulty) => false;

    /// <summary>In the story and on the tour the computer uses his super move as soon as it can.</summary>
    internal virtual bool SupersAtOnce => false;

    /// <summary>May he drop through a floor when the computer plays him?</summary>
    internal virtual bool MayDrop(Player me) => true;

    /// <summary>Whom he may summon as a boss.</summary>
    internal virtual string[] BossSpawns => [];

    /// <summary>For summoned helpers; null for everybody else.</summary>
    internal virtual CalledStrength? StrengthOf(Player me) => null;

    /// <summary>As an opponent on the arcade ladder he has so much more than others; 1 is the strength of a fighter at its foot.</summary>
    internal virtual (float Health, float Damage) LadderBonus => default;

    /// <summary>His super move copies the nearest opponent. So on a tour the others have to know where that one is.</summary>
    internal virtual bool CopiesNearest => false;

    /// <summary>The start of a round, when he stands in his place again.</summary>
    internal virtual void BeginRound(Player me) { }

    /// <summary>Number of the arena in which he waits as the last boss of the arcade ladder.</summary>
    internal virtual int HomeArena => 1;

    // ---- How he looks ----

    /// <summary>The masks of the arena hide him.</summary>
    internal virtual bool IsMasked => true;

    /// <summary>Puts on what he has besides his figure.</summary>
    /// <param name="id">Fighter with his skin.</param>
    internal virtual void Dress(Node look, string id) { }

    /// <summary>How the names of his sounds begin when he wears this skin; null leaves that to the roster.</summary>
    internal virtual string? VoiceOf(string id) => null;

    /// <summary>How far he leans back while he waits outside the ring, in degrees.</summary>
    internal virtual float Lean => 0;
}
