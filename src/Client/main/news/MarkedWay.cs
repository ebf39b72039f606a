using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Something that may wait for the player, such as a chest. Its line in Waiting.xml names the buttons and tabs that lead to it. They have a mark as
/// long as it waits.
/// </summary>
public abstract class MarkedWay : GameBehaviour
{
    /// <summary>The buttons and tabs that the player presses, one after the other, to reach what waits for him.</summary>
    public string[] ways = [];

    private SceneObject[] marked;

    /// <summary>Whether the buttons and tabs have their marks now.</summary>
    public abstract bool calls { get; }

    internal SceneObject[] Marked => marked ??= [.. ways.Select(Stage.Screens.Find)];
}

/// <summary>
/// Something that opens when a number in the player's database, such as the level of the palace, has grown. With "from", it opens once, when
/// the number reaches that level. Without "from", each rise of the number opens more of it, such as another slot. A message announces what has opened,
/// and the buttons that lead there are marked until the player has looked at it.
/// </summary>
public class Unlock : MarkedWay
{
    /// <summary>The path, in the player's database, of the number that has to grow.</summary>
    public string[] of = ["buildings", "palaceLv"];

    /// <summary>The level at which it opens, or the name of a setting that holds this level.</summary>
    public string from = "";

    /// <summary>The screens, or parts of screens, where the player can see the news. Opening one of them is enough.</summary>
    public string[] place = [];

    /// <summary>The text key for the name of what opens, and the name of the picture that shows it.</summary>
    public string title = "", sign = "";

    private SceneObject[] seenAt;

    /// <summary>
    /// How much was open when the player's record was last updated. The number is negative from the announcement until the player has looked at what
    /// has opened.
    /// </summary>
    private int known => record.Int(Object.Name);

    private XSONObject record => i.d.db.At("playerInfo", "notice", CtlWaiting.Record);

    public override bool calls => known < 0;

    private int now
    {
        get
        {
            var grown = i.d.db.Int(of);
            return from == "" ? grown : grown >= least ? 1 : 0;
        }
    }

    private int least => int.TryParse(from, out var number) ? number : i.d.db.Int("gameSettings", "pvpControl", from);

    /// <summary>Whether it opens at exactly this level of the palace.</summary>
    internal bool ComesWith(int palaceLv) => from != "" && of is ["buildings", "palaceLv"] && least == palaceLv;

    /// <summary>
    /// Stores how much is open now, and returns whether something has just opened and must be announced. What the player is already looking at isn't
    /// announced.
    /// </summary>
    /// <param name="canTell">Whether the city is in full view. If a window or a question covers it, the announcement waits until that is closed.</param>
    internal bool Opens(bool canTell)
    {
        seenAt ??= [.. place.Select(Stage.Screens.Find)];
        var (before, grown) = (known, now);
        if (Array.Exists(seenAt, static screen => screen.ActiveInScene))
        {
            if (before < 0 || grown > before) note(Math.Max(grown, -before));
        }
        else if (canTell && grown > Math.Abs(before))
        {
            // The first slots open together with their part of the game, which has an announcement of its own.
            var isNews = from != "" || before != 0;
            note(isNews ? -grown : grown);
            return isNews;
        }
        return false;
    }

    /// <summary>Notes that the player knows everything that is open now, so that none of it is announced.</summary>
    internal void Know() => note(now);

    private void note(int number) => record.SetField(Object.Name, number);
}

public class WaitingChests : MarkedWay
{
    public override bool calls => i.isChestWaiting();
}

public class WaitingArenaChest : MarkedWay
{
    public override bool calls => i.isUnlocked("arenaUnlockPalaceLv") && i.isArenaRewardsReady();
}

/// <summary>The chest of honor. Newcomers have enough other marks, so it isn't marked at the first level of the palace.</summary>
public class WaitingHonorChest : MarkedWay
{
    public override bool calls => i.d.db.Int("buildings", "palaceLv") > 1 && i.isHonorRewardsReady();
}

/// <summary>
/// The tribute that the player can pay to the council once a day, and that earns him a few gems. It isn't marked until the world war has
/// opened, because the council means nothing to a player before that.
/// </summary>
public class WaitingTribute : MarkedWay
{
    public override bool calls => i.d.db.Int("buildings", "palaceLv") >= i.d.db.Int("gameSettings", "pvpControl", "wwUnlockPalaceLv") && i.checkCouncilRespectTime() && i.held("money") >= i.getCouncilRespectPrice();
}

/// <summary>A war of the player's brotherhood, in which he still has battles left.</summary>
public class WaitingBrotherhoodWar : MarkedWay
{
    public override bool calls => i.isBrotherhoodInWar() && i.isBrotherhoodWarCountdownAvaiable() && i.checkBroWarChance();
}

/// <summary>Loot that the player can take from the cities he holds.</summary>
public class WaitingCityLoot : MarkedWay
{
    public override bool calls => i.isCityLootReady();
}

/// <summary>The rewards for a mission's stages. They are on a page of their own, next to the quests.</summary>
public class WaitingMissionReward : MarkedWay
{
    public override bool calls => i.isMissionClaimable(4) || i.isMissionClaimable(8) || i.isMissionClaimable(14);
}
