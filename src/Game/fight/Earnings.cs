namespace Strovia.Game.fight;

/// <summary>Experience that fighters earn in a match.</summary>
public static class Earnings
{
    private const float FighterXPFactor = 1.25f;

    extension(Global)
    {
        /// <summary>Credits a hit to the object that landed it; a projectile's also to its owner.</summary>
        public static void earnCharXP(GameObj obj, float val)
        {
            if (Global.isTraining || !Exists(obj)) return;
            earnCharXP(obj.info, val);
            if (obj is Weapon && Exists(obj.targetObj)) earnCharXP(obj.targetObj.info, val);
        }

        public static void earnCharXP(CharInfo? info, float val) => earnCharXP(info, val, null);

        public static void earnCharXP(CharInfo? info, float val, GameObj? obj)
        {
            if (info == null) return;
            val *= FighterXPFactor;
            bool isMine = Player.GetMyPlayer() is { } me && Exists(me) && me.info == info;
            if (isMine || (Global.isCoop && Exists(obj) && obj.isPlrLocal())) Global.Room.myDmg += val;
            info.xpEarn += val;
        }
    }
}
