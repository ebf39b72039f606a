using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Asks the player to review the game in the app store. If the question names a reward, a yes opens the store's page. If it names none,
/// a yes leads to a second question, and only a yes to that one opens the page.
/// </summary>
public class CtlReviewUI : GameBehaviour
{
    private const int WithStars = 2, WithReward = 3;

    [Scene] public SceneObject infoLable, phase1UI, phase2UI, phase2Info, phase2Stars;
    [Scene("phase2Info")] public Text phase2InfoText;
    [Scene("infoLable")] public Text infomation;

    /// <summary>The answer of <see cref="DataEngine.isReviewAllowed"/> when this screen opened.</summary>
    public int activeReviewMode;

    public override void OnEnabled()
    {
        phase2InfoText.Value = i.lng.getText("NormalReview2");
        activeReviewMode = i.isReviewAllowed();
        if (activeReviewMode == 0)
        {
            Object.Active = false;
            return;
        }
        (phase1UI.Active, phase2UI.Active) = (true, false);
        if (activeReviewMode != WithReward) phase2Stars.Active = activeReviewMode == WithStars;
        infomation.Value = activeReviewMode == WithReward ? promotion() : i.lng.getText("NormalReview1");
    }

    public override void OnFrame()
    {
        if (i.r is { globalStatus: false }) Object.Active = false;
    }

    public virtual void confirm()
    {
        if (activeReviewMode == WithReward) openStore();
        else (phase1UI.Active, phase2UI.Active) = (false, true);
    }

    public virtual void phase2Confirm() => openStore();

    public virtual void cancel() => decline();

    public virtual void phase2Cancel() => decline();

    private string promotion()
    {
        var settings = i.d.db["gameSettings"];
        var isChinese = i.preferLng == "CN";
        var value = settings.Int(isChinese ? "reviewValueRMB" : "reviewValueDollar");
        return i.lng.getText(value > 0 ? "ReviewPromo" : "ReviewPromoGems").Replace("[2]", u.getGreenText(isChinese ? value + "元" : "$" + value))
            .Replace("[1]", u.getGreenText(settings.Int("reviewGem").ToString()));
    }

    private void openStore()
    {
        i.openStoreForReview();
        close("confirmReview");
    }

    private void decline()
    {
        i.declineToReview();
        close("declineReview");
    }

    private void close(string category)
    {
        u.reviewStartUI.Active = false;
        i.analysisEvent(category, "", "", 1);
    }
}
