using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Makes chests move as long as there is something in them for the player.</summary>
public static class Calling
{
    private const string Motion = "info";

    public static void Call(this Animator chest, bool calls)
    {
        if (chest.IsPlaying(Motion) == calls) return;
        if (calls) chest.Play(Motion);
        else chest.Rest();
    }
}
