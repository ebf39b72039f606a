/*
 * Turns the letter about a finished war into a result window. The show method fills the window and
 * keeps the letter, so it has to run before any button is used. From there, claim hands the letter
 * to fetchWarPrize, while close and goOn record it as seen through seeWarEnd. A first place is
 * celebrated by a coroutine that lands the stars; other results play one sound at once.
 */
using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The end of a war on the battle map: how the player ranked, and what he has won.</summary>
public class CtlWarEndUI : GameBehaviour
{
    private const int Medals = 3;

    [Scene] public Image sign;
    [Scene] public Text title, place, gems, throne, note;
    [Scene] public SceneObject sparks, table, prize, gem, crown, claimButton, nextButton, yield;
    [Scene] public Animator rays;

    /// <summary>The winner's stars. Players of all other ranks see <see cref="sign"/> instead.</summary>
    [Scene] public SceneObject stars;

    /// <summary>Three rows of the final standings. One of them is the player's own.</summary>
    [Scene("standings")] public List<RTSRankPlayer> standings;

    /// <summary>The resources and the honor that the player's cities on the map have brought him during the war.</summary>
    [Scene] public ResourceCell[] gains;

    private XSONObject mail;
    /// <summary>
    /// The star sequence last started, kept so that the next show can stop it before the two
    /// overlap.
    /// </summary>
    private Routine landing;

    public void show(XSONObject mail)
    {
        this.mail = mail;
        // The letter holds the rank as text, and int.Parse throws if that isn't a whole number.
        var (won, rank, isCrowned) = (mail.Long("rewards", "gem"), int.Parse(mail.Text("rank")), mail.HasField("throne"));
        // First place alone isn't "great": without gems, a throne or prizesWon, the title still
        // says WIN but the rays stay hidden.
        var (isFirst, isGreat) = (rank == 1, won > 0 || isCrowned || mail.HasField("prizesWon"));
        title.Value = i.lng.getText(isFirst ? "WIN" : isGreat ? "AmongTheBest" : "MsgRoundEndedTitle");
        place.Value = isFirst ? i.lng.getText("WarWon") : u.getWarEnd(mail);
        // With a prize, rank 2 gives "SC2" and rank 5 "btnMissions"; rank 2 without one gives
        // "btnRank".
        sign.SpriteName = isGreat && rank <= Medals ? "SC" + rank : isGreat ? "btnMissions" : "btnRank";
        (sign.Object.Active, stars.Active, sparks.Active) = (!isFirst, isFirst, false);
        ShowStandings();
        gems.Value = u.getNumberText(won);
        gem.Active = gems.Object.Active = won > 0;
        (throne.Value, crown.Active, throne.Object.Active) = (isCrowned ? u.getWarNote(mail) : "", isCrowned, isCrowned);
        prize.Active = won > 0 || isCrowned;
        // The war's note goes to the throne's text if there is a throne and here otherwise, so it
        // never appears twice.
        note.Value = isCrowned ? "" : u.getWarNote(mail);
        note.Object.Active = note.Value != "";
        (claimButton.Active, nextButton.Active) = (won > 0, won == 0);
        ShowYield(mail.At("paid"));
        // LandStars gives up when the window isn't active, so this has to come before it is
        // started.
        Object.Active = true;
        rays.Object.Active = isGreat;
        if (isGreat) rays.Play("Dawn");
        landing?.Stop();
        if (isFirst) landing = Run(LandStars());
        else Stage.Sound.PlayOnce(isGreat ? "victory" : "success");
    }

    public virtual void claim()
    {
        Object.Active = false;
        // Unlike close, this doesn't mark the letter as seen. The routine is started on u, not on
        // the window that was just hidden.
        u.Run(u.fetchWarPrize(mail));
    }

    public virtual void close()
    {
        Object.Active = false;
        i.seeWarEnd(mail);
        u.warEndSignal = true;
    }

    public virtual void goOn()
    {
        // Closing first lets seeWarEnd start the ten minutes in which nextWar can return a war.
        close();
        u.Run(u.findNextWar());
    }

    /// <summary>Shows the stars one after another, and then plays the fanfare.</summary>
    private IEnumerator LandStars()
    {
        foreach (var star in stars.Children) star.Active = false;
        yield return Wait.Seconds(0.25);
        foreach (var star in stars.Children)
        {
            // The window can be closed during a wait; the remaining stars and sounds are then
            // dropped.
            if (!Object.ActiveInScene) yield break;
            star.Active = true;
            star.Get<Animator>().Play("Won");
            Stage.Sound.PlayOnce("star");
            yield return Wait.Seconds(0.3);
        }
        if (!Object.ActiveInScene) yield break;
        sparks.Active = true;
        Stage.Sound.PlayOnce("victory");
    }

    private void ShowStandings()
    {
        var all = mail.At("standings");
        table.Active = all is { Count: > 0 };
        for (var at = 0; at < standings.Count; at++)
        {
            // Without standings, the comparison with null is false, so each row is hidden and the
            // list is never read.
            standings[at].Object.Active = at < all?.Count;
            if (!standings[at].Object.Active) continue;
            // Places count from 1 and rankIndex from 0, so place 4 becomes 3.
            standings[at].rankIndex = all[at].Int("place") - 1;
            standings[at].standing = new(all[at], all[at].Int("cities"), all[at].Long("points"), 0);
            standings[at].updateUI();
        }
    }

    private void ShowYield(XSONObject paid)
    {
        yield.Active = paid is { Count: > 0 };
        for (var at = 0; at < gains.Length; at++)
        {
            gains[at].Object.Active = at < paid?.Count;
            if (!gains[at].Object.Active) continue;
            // The order of the keys decides which cell shows which resource; entries beyond the
            // last cell aren't shown.
            gains[at].Show(paid.Long(paid.keys[at]));
            gains[at].icon.Sprite = u.getResourceIcon(paid.keys[at]);
        }
    }
}
