/*
 * Fills the matched panel from the opponent that mode and oppID name. The entry point is
 * updateOppInfo, which refreshOppInfo calls after the layout is arranged. It activates one of the
 * player, campaign and brotherhood panels, fills that one, and then shows prize and army for
 * whichever kind it is. ShowArmy stores battleUnitsInfo, the shared record from which the troop
 * rows draw themselves. The campaign and brotherhood branches also set whether the normal search
 * and attack buttons can be used.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>The opponent, the loot that he could lose, and his army.</summary>
public partial class CtlBattleUI
{
    private static readonly SKColorF AtWar = new(1, 0, 0);

    // Only one of these three is shown at a time.
    [Scene] public SceneObject oppPlayerInfoUI, campaignInfoUI, oppBroInfoUI;

    [Scene] public SceneObject oppPlayerHonorUI, oppPlayerBroUI, oppPlayerETA, nationWarStatus;
    [Scene] public Text oppPlayerName, oppPlayerHonorEstimate, oppPlayerNationName, oppPlayerBroName, oppPlayerETANr;
    [Scene] public Image oppPlayerNationIcon, oppPlayerBroIcon, homeNation, enemyNation;

    [Scene] public Text campaignTitle, campaignName, campaignTimeNr, campaignDesc, campaignHint;

    /// <summary>The stars that the player has already won in this historical battle.</summary>
    [Scene] public Image campaignStars;

    [Scene] public Text oppBroTitle, oppBroPointsTitle, oppBroPointsEstimate, oppBroNationName, oppBroName, oppBroETANr;
    [Scene] public Image oppBroNationIcon, oppBroIcon;

    [Scene] public ResourceCell lootMoneyUI, lootMaterialUI, lootCivResUI, lootExpUI;
    [Scene("troops")] public List<CtlBattleIntelItem> troops;
    [Scene("broArmyUI")] public CtlBattleIntelItem broArmyCtl;
    /// <summary>The player's part of the bar that compares the two armies.</summary>
    [Scene] public Image ownShare;

    /// <summary>How much of the enemy must be destroyed for one, two and three stars.</summary>
    [Scene] public Text star1Rate, star2Rate, star3Rate;

    [Scene] public SceneObject normalMatchButton, normalAttackButton;

    public virtual void updateOppInfo() => i.guard(() =>
    {
        var shown = kind.look?.Opponent ?? OpponentLook.None;
        // Kinds without an opponent leave the panels and battleUnitsInfo untouched.
        if (shown == OpponentLook.None) return;
        oppPlayerInfoUI.Active = shown == OpponentLook.Player;
        campaignInfoUI.Active = shown == OpponentLook.Campaign;
        oppBroInfoUI.Active = shown == OpponentLook.Brotherhood;
        // Only ShowPlayer can turn this sign on, so clearing it first keeps a previous player's
        // war from showing beside a campaign or brotherhood.
        nationWarStatus.Active = false;
        if (oppPlayerInfoUI.Active) ShowPlayer();
        else if (campaignInfoUI.Active) ShowCampaign();
        else ShowBrotherhood();
        ShowPrize();
        ShowArmy();
    });

    private void ShowPlayer()
    {
        oppPlayerName.Value = u.getOppNameText(mode, oppID);
        oppPlayerHonorUI.Active = kind.hasHonor;
        if (kind.hasHonor) oppPlayerHonorEstimate.Value = u.getOppHonorEstimateText(mode, oppID);
        var brotherhood = u.getOppBroName(mode, oppID);
        // An empty name means that the player has no brotherhood; the old icon and name stay in
        // the hidden panel.
        oppPlayerBroUI.Active = brotherhood != "";
        if (brotherhood != "") (oppPlayerBroIcon.Sprite, oppPlayerBroName.Value) = (u.getOppBroIcon(mode, oppID), brotherhood);
        oppPlayerETA.Active = !kind.endsAtOnce;
        oppPlayerNationIcon.Sprite = u.getOppNationIcon(mode, oppID);
        oppPlayerNationName.Value = u.getOppNationName(mode, oppID);

        var nation = u.getOppNationAB(mode, oppID);
        // The mere presence of an entry for the nation counts as war, whatever the entry holds.
        nationWarStatus.Active = nation != "" && i.nationWarStatus.At(nation) is not null;
        oppPlayerNationName.Color = nationWarStatus.Active ? AtWar : Pressable.Available;
        if (nationWarStatus.Active) (homeNation.Sprite, enemyNation.Sprite) = (u.getPlayerNationImage(), u.getCountryIcon(nation));
    }

    private void ShowCampaign()
    {
        campaignName.Value = u.getCampaignTitle();
        campaignTimeNr.Value = u.getCampaignTime();
        campaignDesc.Value = u.getCampaignDesc();
        var stars = i.getCampaignStars();
        campaignStars.Object.Active = stars > 0;
        // The count picks the picture, so two stars use "stars2". With none, the image is already
        // hidden by the line above.
        campaignStars.SpriteName = "stars" + stars;
        campaignHint.Value = i.lng.getText(i.hasWonCampaigns ? "CampaignGoesOn" : "CampaignHint");
        var left = i.getAICampaignChanceLeft() >= 1;
        normalMatchButton.Allow(left);
        normalAttackButton.Allow(left);
    }

    private void ShowBrotherhood()
    {
        oppBroTitle.Value = u.getOppNameText(mode, oppID);
        oppBroPointsEstimate.Value = u.getOppHonorEstimateText(mode, oppID);
        oppBroNationIcon.Sprite = u.getOppNationIcon(mode, oppID);
        oppBroNationName.Value = u.getOppNationName(mode, oppID);
        oppBroIcon.Sprite = u.getOppBroIcon(mode, oppID);
        oppBroName.Value = u.getOppBroName(mode, oppID);
        // The campaign uses the same two buttons and may have disabled them when no battles were
        // left, so they are enabled again here.
        normalMatchButton.Allow(true);
        normalAttackButton.Allow(true);
    }

    /// <summary>Shows how much must be destroyed for each star, and the loot for all three.</summary>
    private void ShowPrize()
    {
        // Index counts from 0 and stars from 1, so the first label asks for the rate of star 1.
        foreach (var (at, rate) in new[] { star1Rate, star2Rate, star3Rate }.Index()) rate.Value = i.getStarRate(at + 1) + "%";
        lootExpUI.Show(true, "+" + i.getBattleExpInfo(mode, oppID, 3).Long("battleExp") + " Exp");
        // Kinds without loot leave this null, which hides the three loot cells and keeps the
        // lowered-loot heading from appearing.
        var loot = kind.hasLoot ? i.getBattleLootInfo(mode, oppID, 3) : null;
        lootMoneyUI.Show(loot is not null, loot.Text("oppLootMoneyText"));
        lootMaterialUI.Show(loot is not null, loot.Text("oppLootMaterialText"));
        lootCivResUI.Show(loot is not null, loot.Text("oppLootCivResText"));
        // Loot is pale if less than a tenth of it fits into the player's stores: he should spend something before he attacks.
        var (kinds, noRoom) = (0, new List<string>());
        // These three calls fill kinds and noRoom, so they must run before the heading is chosen.
        showRoom(lootMoneyUI, "money", "oppLootMoney");
        showRoom(lootMaterialUI, "material", "oppLootMaterial");
        showRoom(lootCivResUI, "civilizationRes", "oppLootCivRes");
        // Only one message fits into the heading. The pale amounts show what else wouldn't fit into the stores.
        var left = loot is null ? 100 : Round.ToInt(Math.Min(i.getMoneyReduce(), i.getMaterialReduce()) * 100);
        // The first matching case wins: nothing won has room, then loot is lowered, then some of
        // it has no room. With three kinds won, one without room and factors of 0.8 and 0.65, left
        // is 65 and the heading tells of lowered loot. The check for more than zero stops a battle
        // without winnings, where both counts are 0, from reporting full stores.
        lootTitle.Value = noRoom.Count > 0 && noRoom.Count == kinds ? i.lng.getText("BattlePrize") + "  " + u.getRedText(i.lng.getText("ResouceFull"))
            : left < 100 ? i.lng.getText("LootLowered").Replace("[1]", left + "%")
            : noRoom.Count > 0 ? u.getRedText(u.getNoRoomText(noRoom)) : i.lng.getText("BattlePrize");

        void showRoom(ResourceCell cell, string store, string field)
        {
            var won = loot.Long(field);
            if (won > 0) kinds++;
            // The division drops the remainder: 105 won gives a limit of 10, so the cell turns
            // pale when 9 or fewer fit. Below 10 won the limit is 0, and a full store alone
            // doesn't make the cell pale.
            var isLost = won > 0 && new StoreRoom(i, store).Fitting(won) < won / 10;
            // Setting 1 as well as 0.6 restores a cell that an earlier opponent's loot had made
            // pale.
            cell.number.Alpha = cell.icon.Alpha = isLost ? 0.6f : 1;
            if (isLost) noRoom.Add(store);
        }
    }

    private void ShowArmy()
    {
        // Must come before the rows are updated, because each reads this record and returns early
        // while it is null.
        battleUnitsInfo = i.getBattleUnitsInfo(mode, oppID);
        ownShare.Fill = i.getArmyShare(mode, oppID);
        foreach (var troop in troops) troop.updateUI();
        // Sorting follows the updates because updateUI computes each row's order, with absent
        // kinds after all present ones. The troops list can't be empty, and each child of the
        // shared parent needs a CtlBattleIntelItem to be compared.
        troops[0].Object.Parent.SortChildren(static (one, other) => one.Get<CtlBattleIntelItem>().order - other.Get<CtlBattleIntelItem>().order);
        broArmyCtl.Object.Active = battleUnitsInfo.Flag("hasBroArmy");
        if (broArmyCtl.Object.Active) broArmyCtl.updateUI();
    }
}
