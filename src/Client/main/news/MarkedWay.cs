using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Something that waits for the player. Its line in Waiting.xml names the buttons and tabs that lead there: they bear a mark meanwhile.</summary>
public abstract class MarkedWay : GameBehaviour
{
    /// <summary>What leads there, step by step.</summary>
    public string[] ways = [];

    private SceneObject[] marked;

    /// <summary>The marks are shown.</summary>
    public abstract bool calls { get; }

    internal SceneObject[] Marked => marked ??= [.. ways.Select(Stage.Screens.Find)];
}

/// <summary>
/// Something that opens as the city grows: with a level, or, without one, each time that there is one more of it. That is a moment, and its ways
/// are marked until the player has been there.
/// </summary>
public class Unlock : MarkedWay
{
    /// <summary>What grows, by its place in the player's database.</summary>
    public string[] of = ["buildings", "palaceLv"];

    /// <summary>How far it has to grow: a number, or the name of one among the settings.</summary>
    public string from = "";

    /// <summary>The screen, or the part of one, where it is seen; of several, any will do.</summary>
    public string[] place = [];

    /// <summary>A text's key, and a picture.</summary>
    public string title = "", sign = "";

    private SceneObject[] seenAt;

    /// <summary>How much of it the player knows of; less than 0 while he hasn't been there since.</summary>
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

    /// <summary>That level of the palace opens it.</summary>
    internal bool ComesWith(int palaceLv) => from != "" && of is ["buildings", "palaceLv"] && least == palaceLv;

    /// <summary>True at the moment when it opens. What comes while he looks is no news.</summary>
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
            // The first ones come with something that opens itself.
            var isNews = from != "" || before != 0;
            note(isNews ? -grown : grown);
            return isNews;
        }
        return false;
    }

    /// <summary>It has been open for long.</summary>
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

/// <summary>The council thanks for its daily tribute with gems. It means nothing to a player before the world's war does.</summary>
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

/// <summary>Missions pay in stages, on a page of their own beside the quests.</summary>
public class WaitingMissionReward : MarkedWay
{
    public override bool calls => i.isMissionClaimable(4) || i.isMissionClaimable(8) || i.isMissionClaimable(14);
}
