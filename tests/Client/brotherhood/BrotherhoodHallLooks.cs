/*
 * Lists the states in which the brotherhood's screens are looked at, and hands them to Looks. Each
 * entry names a screen and a state. The first action, if there is one, prepares the game, and the
 * second presses or opens something on the screens. Found and Choose serve several entries, and
 * both set the player's rank first.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class BrotherhoodHallLooks() : Looks(
[
    new("broInfoUI", "waiting", game => game.d.db.SetField("brotherhood", XSONObject.CreateStringObject(""))),
    new("broHallUI", "officer"),
    new("broHallUI", "president", game => game.RankIn("president")),
    new("broHallUI", "member at war", game =>
    {
        game.RankIn("member");
        game.GoToWar();
    }),
    new("broHallUI", "just founded", Found),
    new("broApplicantsUI", "officer", null, game => game.Press("broInfoUI/applicantsTab")),
    new("broApplicantsUI", "member", game => game.RankIn("member"), game => game.Press("broInfoUI/applicantsTab")),
    new("broApplicantsUI", "empty", Found, game => game.Press("broInfoUI/applicantsTab")),
    new("broAnnounceUI", "empty", game => game.RankIn("president")),
    new("broManageUI", "officer seen by president", game => Choose(game, "president", "m2")),
    new("broManageUI", "member seen by officer", game => Choose(game, "officer", "m7")),
    new("broManageUI", "oneself", game => Choose(game, "member", game.d.uuid)),
    new("broConfirmUI", "leaving", game => Choose(game, "member", game.d.uuid), game => game.u.ctlBroManageUI.openQuitConfirm()),
    new("broConfirmUI", "leaving nobody behind", game =>
    {
        Found(game);
        Choose(game, "president", game.d.uuid);
    }, game => game.u.ctlBroManageUI.openQuitConfirm()),
    new("broConfirmUI", "passing the lead", game => Choose(game, "president", "m2"), game => game.u.ctlBroManageUI.openPromoteConfirm()),
])
{
    /// <summary>The founder is the only member, and the brotherhood owns nothing yet.</summary>
    private static void Found(DataEngine game)
    {
        game.RankIn("president");
        var own = game.d.db["brotherhood"];
        // The ids are copied first, because the loop removes entries from the record it reads them
        // from.
        foreach (var id in own["members"].keys.ToArray())
            if (id != game.d.uuid) own["members"].RemoveField(id);
        own["members"][game.d.uuid].Set(("contribution", 0), ("totalContribution", 0));
        own.SetField("applicants", XSONObject.obj);
        // currentMember is stored apart from the list of members, so it must be set to 1 to agree
        // with the one entry left.
        own.Set(("lv", 1), ("totalContribution", 0), ("currentMember", 1), ("money", 0), ("material", 0), ("timeSand", 0), ("civilizationRes", 0), ("gloryMedals", 12), ("brotherhoodDesc", ""));
    }

    // Sets the member whom the manage screen is about, without a click in the hall. The
    // confirmations that some entries open from there depend on it.
    private static void Choose(DataEngine game, string rank, string member)
    {
        game.RankIn(rank);
        game.u.ctlBroManageUI.targetUUID = member;
    }
}
