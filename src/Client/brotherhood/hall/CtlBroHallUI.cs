/*
 * Copies the brotherhood's record into the hall's texts, icons and member rows. updateUI compares
 * the coins on every call, but refreshes the rest only when hasNews is set, and ends with
 * reloadMemberList. That fetches the sorted members and passes on to updateMemberList, which gives
 * each row an id from which the row looks up its own texts.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The home of the player's brotherhood: who its members are, what it owns, and what its leader has to say.</summary>
public class CtlBroHallUI : BrotherhoodView
{
    [Scene] public Image broIcon, broNation, broLvProcess, moneyIcon, materialIcon, timeSandIcon, civResIcon;
    [Scene] public Text broNationName, broName, broLv, moneyNumber, materialNumber, timeSandNumber, civResNumber, broAnnouncement, broHonor, broWarStatus, broMemberNr, broCoinNr;
    [Scene] public SceneObject broAnnounceButton;
    [Scene("memberList")] public List<CtlBroMemberItem> memberItemList;
    [Scene("broAnnounceUI")] public SceneObject announceUI;

    /// <summary>The members: first the president, then the others, sorted by how much they have given to the brotherhood.</summary>
    public List<XSONObject> memberArray = [];

    /// <summary>
    /// The balance shown last. It starts at -1 so that the first update writes the text even if the
    /// balance is 0.
    /// </summary>
    private long coins = -1;

    public override void updateUI()
    {
        // Coins come from the player's own data, not from the brotherhood's record, so this check
        // must stay ahead of the return for hasNews.
        if (coins != i.d.db.Long("playerInfo", "broCoin"))
        {
            coins = i.d.db.Long("playerInfo", "broCoin");
            broCoinNr.Value = u.getNumberText(coins);
        }
        if (!hasNews) return;
        broIcon.Sprite = u.getBrotherhoodIconImage();
        broNation.Sprite = u.getBrotherhoodNationImage();
        broNationName.Value = u.getBrotherhoodNationName();
        broName.Value = u.getBrotherhoodName();
        broLv.Value = u.getBrotherhoodLv();
        broLvProcess.Fill = u.getBrotherhoodLvProcess();
        broHonor.Value = u.getBrotherhoodHonor();
        broMemberNr.Value = u.getBrotherhoodMemberCount();
        broWarStatus.Value = u.getBrotherhoodWarStatus();
        broAnnouncement.Value = u.getBrotherhoodAnnouncement();
        (moneyIcon.Sprite, moneyNumber.Value) = (u.getResourceIcon("money"), u.getBrotherhoodMoneyNumber());
        (materialIcon.Sprite, materialNumber.Value) = (u.getResourceIcon("material"), u.getBrotherhoodMaterialNumber());
        (timeSandIcon.Sprite, timeSandNumber.Value) = (u.getResourceIcon("timeSand"), u.getBrotherhoodTimeSandNumber());
        (civResIcon.Sprite, civResNumber.Value) = (u.getResourceIcon("civilizationRes"), u.getBrotherhoodCivResNumber());
        broAnnounceButton.AllowOrClear(i.isPresident());
        reloadMemberList();
    }

    public virtual void reloadMemberList()
    {
        memberArray = i.getBrotherhoodMemberList();
        updateMemberList();
    }

    public virtual void updateMemberList()
    {
        for (var at = 0; at < memberItemList.Count; at++)
        {
            var row = memberItemList[at];
            // With 20 rows and 12 members, rows 0 to 11 are filled and 12 to 19 hidden. Skipping
            // hidden rows keeps the index below inside memberArray.
            row.Object.Active = at < memberArray.Count;
            if (!row.Object.Active) continue;
            // The id must be set first, because manualUpdate reads everything it shows through it.
            row.memberID = memberArray[at].Text("memberID");
            row.manualUpdate();
        }
    }

    /// <summary>
    /// The rank isn't checked here; doAnnounce checks it before sending.
    /// </summary>
    public virtual void openAnnounceUI() => announceUI.Active = true;
}
