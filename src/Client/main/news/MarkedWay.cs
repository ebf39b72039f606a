using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Something that waits for the player. Its line in Waiting.xml names the buttons and tabs that lead there: they have a mark meanwhile.</summary>
public abstract class MarkedWay : GameBehaviour
{
    /// <summary>The buttons and tabs that lead there, step by step.</summary>
    public string[] ways = [];

    private SceneObject[] marked;

    /// <summary>The marks are shown.</summary>
    public abstract bool calls { get; }

    internal SceneObject[] Marked => marked ??= [.. ways.Select(Stage.Screens.Find)];
}

/// <summary>
/// Something that opens as the city grows: at a certain level or, if none is given, each time that there is one more of it. That is celebrated, and its ways
/// are marked until the player has been there.
/// </summary>
public class Unlock : MarkedWay
{
    /// <summary>What has to grow, by its place in the player's database.</summary>
    public string[] of = ["buildings", "palaceLv"];

    /// <summary>How far it has to grow: a number, or the name of a setting that holds it.</summary>
    public string from = "";

    /// <summary>The screens, or parts of them, where it can be seen; any one of them will do.</summary>
    public string[] place = [];

    /// <summary>The key of a text, and a picture.</summary>
    public string title = "", sign = "";

    private SceneObject[] seenAt;

    /// <summary>How much of it the player knows of; negative until he has been there.</summary>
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

    /// <summary>Whether that level of the palace opens it.</summary>
    internal bool ComesWith(int palaceLv) => from != "" && of is ["buildings", "palaceLv"] && least == palaceLv;

    /// <summary>True at the moment when it opens. What comes while the player is looking isn't news.</summary>
    /// <param name="canTell">No window covers the city: what opens meanwhile waits until it is seen.</param>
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
            // The first ones come together with something that is announced itself.
            var isNews = from != "" || before != 0;
            note(isNews ? -grown : grown);
            return isNews;
        }
        return false;
    }

    /// <summary>Counts it as known: it has been open for a long time.</summary>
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

/// <summary>Newcomers have enough marks already.</summary>
public class WaitingHonorChest : MarkedWay
{
    public override bool calls => i.d.db.Int("buildings", "palaceLv") > 1 && i.isHonorRewardsReady();
}

/// <summary>The council thanks players for a daily tribute with gems. That means nothing to a player until the world war does.</summary>
public class WaitingTribute : MarkedWay
{
    public override bool calls => i.d.db.Int("buildings", "palaceLv") >= i.d.db.Int("gameSettings", "pvpControl", "wwUnlockPalaceLv") && i.checkCouncilRespectTime() && i.held("money") >= i.getCouncilRespectPrice();
}

/// <summary>The player's brotherhood is at war, and counts on his battles.</summary>
public class WaitingBrotherhoodWar : MarkedWay
{
    public override bool calls => i.isBrotherhoodInWar() && i.isBrotherhoodWarCountdownAvaiable() && i.checkBroWarChance();
}

/// <summary>Cities of the world that the player holds have things for his king.</summary>
public class WaitingCityLoot : MarkedWay
{
    public override bool calls => i.isCityLootReady();
}

/// <summary>Missions pay in stages, on a page of their own next to the quests.</summary>
public class WaitingMissionReward : MarkedWay
{
    public override bool calls => i.isMissionClaimable(4) || i.isMissionClaimable(8) || i.isMissionClaimable(14);
}
