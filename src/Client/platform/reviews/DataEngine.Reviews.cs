namespace Quorvel.Client;

/// <summary>
/// If the server allows it, players are asked to review the game in the store it came from.
/// Whoever returns from the store's page is rewarded, but only once.
/// </summary>
public partial class DataEngine
{
    /// <summary>How long the game waits after a refusal before it asks again. After the fourth refusal, it never asks again.</summary>
    private const long ReviewPause = 64_800_000;

    private const int MostReviewRefusals = 3;

    /// <summary>Whether the store's page has been opened. If so, the player is rewarded the next time the game gets the focus.</summary>
    public bool reviewing;

    /// <summary>The mode in which <see cref="CtlReviewUI"/> may ask for a review now; 0 if it may not ask.</summary>
    public virtual int isReviewAllowed()
    {
        if (allowReviewDebug) player.SetField("storeReviewNextNotice", d.serverTime);
        var notices = allowReviewDebug || player.Flag("notice", "n24Finished") && player.Flag("notice", "n33bFinished");
        var build = d.db.At("gameSettings", "googlePlayRevControl", activeGoogleInternalID);
        var listed = build.At("versions") is { } versions && versions.list.Any(version => version.str == clientVersion);
        var asksNoMore = !player.HasField("storeReviewDeclined") || player.Int("storeReviewDeclined") > MostReviewRefusals;
        if (asksNoMore) xDebug.Log("no further review is asked for");
        if (!player.HasField("storeReviewNextNotice") || d.serverTime < player.Long("storeReviewNextNotice")) return 0;
        if (!listed || asksNoMore || player.Flag("storeReviewed") || !notices || r is not { globalStatus: true }) return 0;
        var mode = build.Int("mode");
        analysisEvent("ReviewNotified", "", "", mode);
        return mode;
    }

    /// <summary>Opens the store's page. If that fails, there is no reward.</summary>
    public virtual void openStoreForReview()
    {
        analysisEvent("ReviewRedirectStore", "", "", 1);
        analysisEvent("ReviewRedirectGooglePlay", "", "", 1);
        reviewing = Stage.Platform.OpenWebAddress(getStorePage(activeGoogleID));
        if (!reviewing) u.toast(lng.getText("StoreNotOpened"), "red");
    }

    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus && reviewing) getReviewReward();
        else if (allowDebug) xDebug.Log("focus " + hasFocus);
    }

    public virtual void getReviewReward()
    {
        analysisEvent("ReviewRewarded", "", "", 1);
        reviewing = false;
        var settings = d.db["gameSettings"];
        var gems = settings.Int("reviewGem");
        reviewRewards = new XSONObject(
        [
            XSONObject.obj.With(("amount", gems), ("type", "gem")),
            .. Names.Qualities.Select(quality => kingReward(quality, settings.Int("reviewSceptre" + quality), "sceptre", "sceptre")),
            .. getKingAdvantageItem("", true, true).list.Skip(1 + Names.Qualities.Length),
        ]);
        player.Set(("storeReviewed", true), ("reviewRewarded", true));
        claimRewardInXSONArray(reviewRewards, false);
        u.showRewards("Review");
        sync.setKingData();
        syncLocalDB();
        u.toast(lng.getText("ReviewRewardNotice").Replace("[1]", gems.ToString()), "green");
    }

    public virtual void declineToReview()
    {
        analysisEvent("ReviewDeclined", "", "DamnIt", 1);
        player.Set(("storeReviewDeclined", player.Int("storeReviewDeclined") + 1), ("storeReviewNextNotice", d.serverTime + (allowDebug ? 0 : ReviewPause)));
        syncLocalDB();
    }
}
