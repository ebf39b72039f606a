using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The parts of the row that change while it shows a city.</summary>
public partial class CtlWorldWarCityItem
{
    [Scene] public SceneObject notOccupiedUI, occupiedUI, tsContainer, currentRankContainer;
    [Scene] public Text notOccupiedTitle, ownerBroName, ownerPlayerName, tsNumber, currentRank;
    [Scene] public Image ownerNation, ownerBroIcon, tsIcon, tsCheck, lootButtonChest;
    [Scene] public Button deployButton, lootButton;
    [Scene] public Text deployButtonTitle, deployButtonCountdown, lootButtonCountdown, lootButtonChanceLeft;

    /// <summary>Soldiers can be sent from the end of the city's protection until the end of its attack window. All times are in server time.</summary>
    public long protectUntil, deployStart, deployEnd;

    private readonly CityCountdown countdown = new();
    private string shownTitle;
    private XSONObject rankOf;
    private int shownLoot = -1;

    private bool isOpen => i.d.serverTime > deployStart && i.d.serverTime <= deployEnd;

    /// <summary>Updates the holders, the buttons and the price of the march.</summary>
    public virtual void updateSec()
    {
        OnEnabled();
        if (!i.cityXSON.HasField(ucid))
        {
            Object.Active = false;
            return;
        }
        updateDyPointer();
        findWindow();
        cityOwnStatus = i.getCityOwnStatus(dynPointer);
        showOwners();
        showButtons();
        tsNumber.Value = cacheData["tsCostText"]?.str ?? u.getCityDeployTS(ucid);
        if (cacheData["tsCost"] is null) tsCheck.Sprite = u.getCityDeployTSCheckSprite(ucid);
        else tsCheck.ShowMet(i.held("timeSand") >= cacheData.Long("tsCost"));
    }

    public virtual void updateFrame()
    {
        if (dynPointer is null) return;
        findWindow();
        var favourite = i.isCityFavoriate(ucid);
        (cityFav.SpriteName, cityFav.Color) = (favourite ? "heart" : "heartEmpty", favourite ? Pressable.Available : Pressable.Unavailable);
        countdown.Show(u, deployButtonCountdown, deployStart, deployEnd);
    }

    private void findWindow()
    {
        protectUntil = deployStart = dynPointer.Long("pu2");
        deployEnd = deployStart + i.getCityAttackWindowMilli(ucid, star);
    }

    private void showOwners()
    {
        var isHeld = dynPointer["ownerList3"] is { Count: > 0 };
        (notOccupiedUI.Active, occupiedUI.Active) = (!isHeld, isHeld);
        if (!isHeld) return;
        var own = cityOwnStatus == 1;
        var owner = own ? i.d.db["playerInfo"] : dynPointer["ownerInfo3"];
        var brotherhood = !own ? owner.At("brotherhood") : i.isPlayerInBrotherhood() ? i.d.db["brotherhood"] : null;
        ownerNation.Sprite = u.getCountryIcon(owner.Text("nation"));
        // The row already shows the flag of the city's nation, so a holder from that nation needs no flag.
        ownerNation.Object.Active = owner.Text("nation") != countryAB;
        ownerPlayerName.Value = owner.Text("username");
        ownerBroName.Object.Active = ownerBroIcon.Object.Active = brotherhood is not null;
        if (brotherhood is null) return;
        ownerBroName.Value = ownerBroIcon.Get<Tip>().Value = brotherhood.Text("brotherhoodName");
        ownerBroIcon.Sprite = u.getSprite(brotherhood.Text("brotherhoodIcon"));
    }

    private void showButtons()
    {
        var (own, left) = (cityOwnStatus == 1, i.getOccupiedCityLootLeft(ucid));
        var loots = own && i.d.serverTime <= deployStart && left >= 1;
        (deployButton.Object.Active, lootButton.Object.Active, tsContainer.Active, currentRankContainer.Active) = (!loots, loots, true, isOpen);
        var calls = isOpen && i.wasAttacked(dynPointer);
        if (loots) showLoot(left);
        else
        {
            deployButton.Object.Allow(isOpen);
            // While no soldiers can be sent to the city, the button looks like a part of the row.
            (deployButton.Style, deployButton.BlocksPointer) = (!isOpen ? "" : calls ? "primary" : "steel", isOpen);
            (deployButtonTitle.Style, deployButtonCountdown.Style) = isOpen && !calls ? ("light", "lightSmall") : ("label", "number");
            say(!isOpen ? "Waiting" : own ? "Defense" : "BtnAttack");
            countdown.Show(u, deployButtonCountdown, deployStart, deployEnd);
        }
        // The row is gold only while the player himself has something to do: open a chest, or defend his own city.
        Get<Button>().ShowReady(calls || loots && lootButton.Interactable);
        if (!isOpen || rankOf == dynPointer) return;
        rankOf = dynPointer;
        currentRank.Value = u.getCityDeployRank(staPointer, dynPointer);
        // A player who doesn't fight for the city has no place in its ranking.
        rankBG.Object.Active = currentRank.Object.Active = i.getCityDeployRank(staPointer, dynPointer) > 0;
    }

    private void showLoot(int left)
    {
        var pause = i.getOccupiedCityLootCountdown(ucid);
        var ready = pause <= 0;
        (lootButtonCountdown.Object.Active, lootButtonChanceLeft.Object.Active, lootButtonChest.Object.Active) = (!ready, ready, ready);
        lootButton.Object.Allow(ready);
        if (!ready) u.showCountdown(lootButtonCountdown, pause);
        if (left == shownLoot) return;
        shownLoot = left;
        lootButtonChanceLeft.Value = left.ToString();
    }

    private void say(string title)
    {
        if (title == shownTitle) return;
        shownTitle = title;
        deployButtonTitle.Value = i.lng.getText(title);
    }

    private void forgetShown()
    {
        (shownTitle, rankOf, shownLoot) = (null, null, -1);
        countdown.Forget();
    }
}
