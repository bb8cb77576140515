namespace Strovia.Game.ui;

/// <summary>The one or two buttons that start a fighter's move, as signs beside its name.</summary>
public static class MoveKeys
{
    public const float Width = 62;
    private const float Sign = 13;

    public static string[] Of(string move) => move switch
    {
        "X" or "Y" => [move],
        "UpA" => ["UP", "A"],
        "Super" => ["S"],
        _ => ["B", move["Jump".Length..][..1]],
    };

    /// <summary>Room for two signs; a single one stands at the right, before the name.</summary>
    public static void Build(Kit row, float x, float y)
    {
        for (int i = 0; i < 2; i++) row.Key("key" + i, x + Sign + i * (2 * Sign + 4), y, Sign, "").node.Add(new KeySign { IsMove = true });
    }

    public static void Show(Node row, string move)
    {
        string[] buttons = Of(move);
        row.Find("key0").Show(buttons.Length > 1);
        for (int i = 0; i < buttons.Length; i++) row.Find("key" + (i + 2 - buttons.Length)).Get<KeySign>().Button = buttons[i];
    }
}
