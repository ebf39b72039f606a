namespace Quorvel.Client;

/// <summary>What a bet costs, and whether the player can pay it. Both the casino's screen and the bet itself use these terms.</summary>
/// <param name="times">1 for a single draw, or 10 for ten draws, which cost as much as nine.</param>
public readonly struct BetTerms(DataEngine i, bool isGem, int times)
{
    private static readonly string[] levelKeys = [.. Enumerable.Range(0, 11).Select(static level => level.ToString())];

    public readonly bool isGem = isGem;

    public readonly int level = i.barrackLvToPalaceLv();

    /// <summary>How high the stakes are, from 1 to 10, at the given level of the barracks. The server calls this, too.</summary>
    public static int LevelOf(long barrack) => (int)Math.Clamp(barrack / 2, 1, 10);

    public string resource => isGem ? "gem" : "money";

    /// <summary>The stake for one draw.</summary>
    public long stake => i.d.db.At("gameSettings", "betControl", isGem ? "gemControl" : "goldControl").Long(levelKeys[level]);

    public long price => times == 1 ? stake : stake * (times - 1);

    public long held => isGem ? i.d.db.Long("playerInfo", "gem") : i.held("money");

    public bool isPayable => price > 0 && held >= price;
}
