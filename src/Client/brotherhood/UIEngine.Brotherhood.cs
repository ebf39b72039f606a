using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The texts and pictures that describe the player's brotherhood. They are empty as long as the brotherhood's record is missing.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject broInitUI, broCreateUI, broJoinUI, broInfoUI, broHallUI, broApplicantsUI, broManageUI;

    [Scene("broJoinUI")] public CtlBroJoinUI ctlBroJoinUI;
    [Scene("broManageUI")] public CtlBroManageUI ctlBroManageUI;

    private XSONObject brotherhood => i.brotherhood;

    /// <summary>
    /// Whether an earlier command of the same kind is still unanswered. The link would drop a second one, so the player is asked to wait a moment.
    /// </summary>
    internal bool mustWait(string command)
    {
        var waits = i.r?.isQueued(command) == true;
        if (waits) toast(text("DownloadingData"), "red");
        return waits;
    }

    /// <summary>Opens the player's brotherhood, or the screen where he can join or found one.</summary>
    public virtual void openBrotherhood() => setPopupUI(i.isPlayerInBrotherhood() ? broInfoUI : broInitUI, "");

    /// <summary>Closes a view that only members see, with its whole popup, when the player is no longer a member. The player is told why.</summary>
    internal bool closeToStrangers(SceneObject view)
    {
        if (isPlayerInBrotherhood()) return false;
        if (activePopupUI is { } popup && view.IsBelow(popup)) unsetPopupUI();
        else view.Active = false;
        toast(text("BroLeft"), "red");
        return true;
    }

    public virtual bool isPlayerInBrotherhood() => i.d.db.Text("interact", "ubid") != "";
    public virtual Sprite getBrotherhoodIconImage() => getSprite(brotherhood.Text("brotherhoodIcon"));
    public virtual string getBrotherhoodNation() => brotherhood.Text("brotherhoodNation");
    public virtual string getBrotherhoodNationFullName() => getCountryFullName(getBrotherhoodNation());
    public virtual string getBrotherhoodNationName() => getBrotherhoodNation();
    public virtual Sprite getBrotherhoodNationImage() => getCountryIcon(getBrotherhoodNation());
    public virtual string getBrotherhoodName() => brotherhood.Text("brotherhoodName");
    public virtual string getBrotherhoodLv() => "Lv. " + i.getBrotherhoodLv();
    public virtual float getBrotherhoodLvProcess() => i.getBrotherhoodLvProcess();
    public virtual string getBrotherhoodCreatorName() => brotherhood.Text("president");
    public virtual string getBrotherhoodHonor() => getNumberText(brotherhood.Long("gloryMedals"));
    public virtual string getBrotherhoodMemberCount() => brotherhood.Int("currentMember") + "/" + brotherhood.Int("maxMember");
    public virtual string getBrotherhoodWarPoints() => getNumberText(brotherhood.Long("proPoints"));

    public virtual string getBrotherhoodCreatePrice() => getNumberText(i.getBrotherhoodCreatePrice());
    public virtual bool getBrotherhoodCreateCheck() => i.held("material") >= i.getBrotherhoodCreatePrice();
    public virtual Sprite getBrotherhoodCreateCheckSign() => checkSign(getBrotherhoodCreateCheck());

    public virtual string getBrotherhoodAnnouncement() => getBrotherhoodDesc() is var said && string.IsNullOrWhiteSpace(said) ? text("BroAnnounceHint") : said;
    public virtual string getBrotherhoodDesc() => brotherhood.Text("brotherhoodDesc");

    public virtual string getBrotherhoodMoneyNumber() => getNumberText(i.getBrotherhoodMoney());
    public virtual string getBrotherhoodMaterialNumber() => getNumberText(i.getBrotherhoodMaterial());
    public virtual string getBrotherhoodTimeSandNumber() => getNumberText(i.getBrotherhoodTimeSand());
    public virtual string getBrotherhoodCivResNumber() => getNumberText(brotherhood.Long("civilizationRes"));
}
