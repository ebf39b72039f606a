using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A place in a mission's standings, and its reward.</summary>
public abstract class MissionRankRow : LiveView
{
    /// <summary>The place, from 0.</summary>
    public int index;

    /// <summary>The reward before and after the increase for later runs of the mission.</summary>
    public int rewardBase, rewardFinal;
    public float rewardRatio;

    [Scene] public Panel row;
    [Scene] public Image medal;
    [Scene("Rank")] public Text RankText;
    [Scene("Nation")] public Image NationImage;
    [Scene("Points")] public Text PointsText;

    protected MissionRankRow() => period = 1;

    /// <param name="entry">The place's line in the standings.</param>
    /// <param name="nation">The name of the line's field that contains the nation.</param>
    /// <param name="own">Whether the place belongs to the player, his brotherhood or his nation.</param>
    protected void ShowPlace(BSONObject entry, string nation, bool own)
    {
        row.ShowReady(own);
        medal.ShowPlace(RankText, index + 1);
        NationImage.Sprite = u.getSprite(entry[nation]?.str);
        PointsText.Value = (entry["score"]?.n ?? 0).ToString();
    }

    /// <summary>The reward that will be paid: the given constant, increased for later runs of the mission.</summary>
    protected string Reward(int policy, string constant)
    {
        (rewardBase, rewardRatio) = (i.getConstInt(constant), i.getMissionRewardRatio(policy));
        rewardFinal = Round.ToInt(rewardBase * rewardRatio);
        return u.getNumberText(rewardFinal);
    }

    protected void Show(Image icon, Sprite picture)
    {
        icon.Object.Active = picture is not null;
        icon.Sprite = picture ?? u.getSprite("none");
    }

    /// <summary>The last part of the name of the reward's constant, such as "1ST" for the first place. Null after the third place.</summary>
    protected static string Medal(int index) => index switch { 0 => "1ST", 1 => "2ND", 2 => "3RD", _ => null };
}

public class CtlMissionRankPlayerItem : MissionRankRow
{
    [Scene("PlayerName")] public Text PlayerNameText;
    [Scene("BroIcon")] public Image BroIconImage;
    [Scene("BroName")] public Text BroNameText;
    [Scene("rewardIcon")] public Image rewardIconImage;
    [Scene("rewardNr")] public Text rewardNrText;

    public override void updateUI()
    {
        if (u.ctlMissionUI.rankPlayerArray[index] is not { } entry) return;
        ShowPlace(entry, "nation", u.isPlayer(entry));
        PlayerNameText.Value = entry["username"]?.str;
        Show(BroIconImage, entry["brotherhood"]?["brotherhoodIcon"]?.str is { } icon ? u.getSprite(icon) : null);
        BroNameText.ShowBrotherhood(entry["brotherhood"]?["brotherhoodName"]?.str);
        rewardIconImage.Sprite = u.getResourceIcon(i.getConstStr("MISSION_PLAYER_REWARD"));
        if (index < 100) rewardNrText.Value = Reward(4, "MISSION_PLAYER_" + (Medal(index) ?? index switch { < 10 => "4_10", < 50 => "11_50", _ => "51_100" }));
    }
}

public class CtlMissionRankBrotherhoodItem : MissionRankRow
{
    [Scene("BroIcon")] public Image BroIconImage;
    [Scene("BroName")] public Text BroNameText;
    [Scene] public SceneObject Reward2UI;
    [Scene("Reward1Icon")] public Image Reward1IconImage;
    [Scene("Reward1Nr")] public Text Reward1NrText;
    [Scene("Reward2Icon")] public Image Reward2IconImage;
    [Scene("Reward2Nr")] public Text Reward2NrText;

    public override void updateUI()
    {
        if (u.ctlMissionUI.rankBrotherhoodArray[index] is not { } entry) return;
        ShowPlace(entry, "brotherhoodNation", u.isPlayerInBrotherhood() && entry["brotherhoodName"]?.str == u.getBrotherhoodName());
        BroIconImage.Sprite = u.getSprite(entry["brotherhoodIcon"]?.str);
        BroNameText.Value = entry["brotherhoodName"]?.str;
        var medal = Medal(index);
        Reward2UI.Active = medal is not null;
        Show(Reward1IconImage, medal is null ? null : u.getResourceIcon(i.getConstStr("MISSION_BROTHERHOOD_REWARD1")));
        Reward1NrText.Value = medal is null ? "- -" : Reward(8, "MISSION_BROTHERHOOD_" + medal);
        if (medal is null) return;
        Reward2IconImage.Sprite = u.getResourceIcon(i.getConstStr("MISSION_BROTHERHOOD_REWARD2"));
        Reward2NrText.Value = Reward1NrText.Value;
    }
}

public class CtlMissionRankNationItem : MissionRankRow
{
    [Scene("NationName")] public Text NationNameText;
    [Scene("rewardIcon")] public Image rewardIconImage;
    [Scene("rewardNr")] public Text rewardNrText;

    public override void updateUI()
    {
        if (u.ctlMissionUI.rankNationArray[index] is not { } entry) return;
        ShowPlace(entry, "nation", entry["nation"]?.str == u.getPlayerNation());
        NationNameText.Value = u.getCountryFullName(entry["nation"]?.str);
        var medal = Medal(index);
        Show(rewardIconImage, medal is null ? null : u.getResourceIcon(i.getConstStr("MISSION_NATION_REWARD")));
        rewardNrText.Value = medal is null ? "- -" : Reward(14, "MISSION_NATION_" + medal);
    }
}
