using static Strovia.Game.fight.GameObj;

namespace Strovia.Game.movescripts;

/// <summary>Parts of moves that react to opponents or input: homing jumps, pulls, turning round.</summary>
public abstract partial class MoveScript
{
    protected void Face(int side) => p.node.LocalScale = (side < 0 ? leftVec : rightVec) * p.scale;

    /// <summary>Sets the target of a homing jump to a random point between two distances from the nearest opponent. Forward is positive.</summary>
    protected void Aim(double offsetA, double offsetB)
    {
        if (!IsFullFrame) return;
        p.objClosest = p.getClosestPlr();
        if (!Exists(p.objClosest)) return;
        float offset = Common.Rnd((float)Math.Abs(offsetB - offsetA), p);
        p.tempVec = p.objClosest.node.Position + GetOffset(offsetA + (offsetB > offsetA ? offset : -offset), 0);
    }

    /// <summary>Lets the player reverse a jump by holding the other direction; the new speed depends on the side.</summary>
    protected void TurnBack(double velLeft, double velRight, double velY)
    {
        if (Facing > 0 && p.ctrl.kLeft > 0)
        {
            Face(-1);
            Vel(velLeft, velY);
        }
        if (Facing < 0 && p.ctrl.kRight > 0)
        {
            Face(1);
            Vel(velRight, velY);
        }
    }

    /// <summary>Pulls all opponents near a point towards the fighter.</summary>
    /// <param name="reach">Horizontal distance from the point up to which it works.</param>
    /// <param name="lift">Upward movement per frame for opponents in the air, in the first 29 frames.</param>
    /// <param name="ahead">The point, seen from the fighter.</param>
    /// <param name="above">The point, seen from the fighter.</param>
    protected void Pull(double reach, double speed, double lift = 0, double ahead = 0, double above = 1)
    {
        recorder?.PullFrames.Add(f);
        if (!IsFullFrame) return;
        for (int i = 0; i < fighterList.Count; i++)
        {
            if (fighterList[i] is not Player foe || !Exists(foe) || foe.hp <= 0 || foe.teamID == p.teamID || ignoreTarget(foe)) continue;
            Vec3 offset = foe.node.Position - p.node.Position;
            if (Math.Abs(offset.y - (float)above) >= 2 || Math.Abs(offset.x - (float)ahead * Facing) >= (float)reach) continue;
            bool isLifted = lift != 0 && f < 30 && !foe.isGrounded();
            foe.doMove(new Vec3((float)(offset.x > 0 ? -speed : speed), isLifted ? (float)lift : 0, 0));
        }
    }
}
