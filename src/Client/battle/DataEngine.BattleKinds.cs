namespace Quorvel.Client;

/// <summary>Finds the class of each kind of battle.</summary>
public partial class DataEngine
{
    private readonly Dictionary<string, BattleKind> battleKinds = [];

    /// <summary>The kind with the given name. It is never null: an unknown name gives a kind without opponents.</summary>
    public BattleKind getBattleKind(string mode)
    {
        mode ??= "";
        if (!battleKinds.TryGetValue(mode, out var kind)) battleKinds[mode] = kind = makeBattleKind(mode);
        return kind.actual;
    }

    private BattleKind makeBattleKind(string mode)
    {
        var type = mode != "" && mode.All(char.IsAsciiLetter) ? typeof(BattleKind).Assembly.GetType($"Quorvel.Client.{char.ToUpperInvariant(mode[0])}{mode[1..]}Battle") : null;
        if (type?.IsSubclassOf(typeof(BattleKind)) != true)
        {
            if (mode != "") xDebug.LogError("unknown mode");
            type = typeof(BattleKind);
        }
        var kind = (BattleKind)Activator.CreateInstance(type);
        (kind.i, kind.mode) = (this, mode);
        return kind;
    }
}
