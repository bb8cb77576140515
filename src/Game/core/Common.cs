using System.Collections;

namespace Strovia.Game.core;

/// <summary>Services that the whole game shares: the step counter, random numbers, sounds and questions to the arena.</summary>
public partial class Common : Component
{
    /// <summary>The living instance.</summary>
    public static Common common;
    /// <summary>Engine steps since the program started. Times menus, lobbies and sounds, never the fight.</summary>
    public static int frameCount;

    public override int StepOrder => 0;

    // Random numbers
    public static int rndID;
    public static void setRndID(int value) => throw new NotImplementedException();
    public static int Rnd(int range) => throw new NotImplementedException();
    public static float Rnd(float range) => throw new NotImplementedException();
    public static int Rnd(int range, GameObj obj) => throw new NotImplementedException();
    public static float Rnd(float range, GameObj obj) => throw new NotImplementedException();
    public static float Rnd(float range, GameObj obj, int offset) => throw new NotImplementedException();
    public static int RndReal(int range) => throw new NotImplementedException();

    // Sound
    public static void PlaySound(string name) => throw new NotImplementedException();
    public static void PlaySound(string name, int blockFrames) => throw new NotImplementedException();
    public static void PlayExplodeSound(string name) => throw new NotImplementedException();
    public static void PlayForcedSound(string name) => throw new NotImplementedException();
    public static void PlayMusic(string name) => throw new NotImplementedException();
    public static void StopMusic() => throw new NotImplementedException();
    public static void ResumeMusic() => throw new NotImplementedException();
    public static void StopAllSounds() => throw new NotImplementedException();

    // The arena
    public static int layerMask = -261;
    public static float getWallDist(Vec3 position, Vec3 direction) => throw new NotImplementedException();
    public static float getWallDist(Vec3 position, Vec3 direction, int mask, float distance) => throw new NotImplementedException();
    public static Vec3 getWallPos(Vec3 position, Vec3 direction, int mask, float distance) => throw new NotImplementedException();
    public static Vec3 getGroundPos(Vec3 position, float distance) => throw new NotImplementedException();
    public static Vec3 snapVec(Vec3 v) => FixedMath.Snap(v);

    // Texts, pictures, waiting
    public static string vec3Str(Vec3 v) => throw new NotImplementedException();
    public static Sprite loadSlicedSprite(string name, string sheet) => throw new NotImplementedException();
    public static IEnumerator DelayAction(float seconds, Action callback) => throw new NotImplementedException();
}
