using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// One opponent of an expedition: his city, the chest that he leaves when he is beaten, and his army if the player has chosen him.
/// </summary>
public class CtlExpeditionEnemyUI : GameBehaviour
{
    /// <summary>The opponent's place in the expedition, from 0.</summary>
    public int place;

    /// <summary>When the screen stops showing the fight against this opponent, in the server's time.</summary>
    public long battleUntil;

    public bool isFighting => battleUntil > i.d.serverTime;

    [Scene("number")] public Text numberText;
    [Scene("playerName")] public Text playerNameText;
    [Scene("playerNation")] public Image playerNationImage;
    [Scene("playerNationName")] public Text playerNationNameText;
    [Scene("army")] public List<CtlExpeditionUnitItem> units;
    [Scene] public SceneObject details, ring, swords, wonSigns, battlingCover, battleChest, resetUI, expeditionResetBtn;
    [Scene("battleProcess")] public Image battleProcessImage;
    [Scene("battleCountdown")] public Text battleCountdownText;
    [Scene] public SceneObject[] stars;
    [Scene] public ReasonSign resetReason;
    [Scene("battleChest")] public Animator chestAnimator;
    [Scene("expeditionResetPrice")] public Text expeditionResetPriceText;
    [Scene("battleResultNotice")] public Text battleResultNoticeText;

    private CtlExpeditionUI screen => field ??= Object.GetInParents<CtlExpeditionUI>();
    private XSONObject shown, lost;
    private int price;

    public virtual void updateUI()
    {
        if (i.expeditionOppList[place] is var opponent && opponent != shown) introduce(opponent);
        var chosen = screen.chosen == place;
        (details.Active, ring.Active) = (chosen, chosen);
        var (fight, left) = (i.getExpeditionFight(place), battleUntil - i.d.serverTime);
        var (fighting, won) = (fight is not null && left > 0, fight.Int("stars"));
        battlingCover.Active = fighting;
        wonSigns.Active = !fighting && won > 0;
        resetUI.Active = !fighting && fight is not null && won < 1;
        swords.Active = fighting || resetUI.Active;
        if (fighting)
        {
            battleProcessImage.Fill = 1 - (float)left / CtlExpeditionUI.BattleTime;
            u.showCountdown(battleCountdownText, left);
        }
        else if (won > 0)
        {
            stars.Show(won);
            var closed = !fight.Flag("claimed");
            battleChest.Allow(closed);
            chestAnimator.Call(closed);
        }
        else if (fight is not null)
        {
            // The price of reviving the army depends only on the army that set out, so it is calculated once for each defeat.
            if (lost != fight) (lost, price) = (fight, i.getExpeditionResurrectPrice());
            expeditionResetPriceText.Value = u.getNumberText(price);
            expeditionResetBtn.Allow(i.d.db.Long("playerInfo", "gem") >= price);
            resetReason.SayLack("gem", price);
            // If the player has too few gems, a sign covers the button's title, so the text above the button says what the button does.
            battleResultNoticeText.Value = i.lng.getText(resetReason.Object.Active ? "Resurrect" : "LOST");
        }
    }

    /// <summary>Shows this opponent's soldiers instead of another opponent's.</summary>
    public virtual void choose()
    {
        screen.chosen = place;
        screen.updateUI();
    }

    /// <summary>Whether this opponent's chest can be seen and is still closed.</summary>
    public bool hasChest => !isFighting && i.getExpeditionFight(place) is { } fight && fight.Int("stars") > 0 && !fight.Flag("claimed");

    public virtual void claimRewards()
    {
        if (i.claimExpeditionChest(place) && screen.enemyItemList.Find(static opponent => opponent.hasChest) is { } next) u.ctlRewardUI.OfferNext(next.claimRewards);
    }

    private void introduce(XSONObject opponent)
    {
        shown = opponent;
        var nation = opponent.Text("playerInfo", "nation");
        numberText.Value = (place + 1).ToString();
        playerNameText.Value = opponent.Text("playerInfo", "username");
        (playerNationImage.SpriteName, playerNationNameText.Value) = (nation, u.getCountryFullName(nation));
        foreach (var soldiers in units) soldiers.show(opponent.At("units", soldiers.unitType));
    }
}

/// <summary>One type of an opponent's soldiers.</summary>
public class CtlExpeditionUnitItem : GameBehaviour
{
    public string unitType;

    [Scene("UnitIcon")] public Image UnitIconImage;
    [Scene] public Text UnitNr, UnitHPNr, UnitAtkNr;
    [Scene] public SceneObject[] stars;

    public virtual void show(XSONObject soldiers)
    {
        Object.Active = soldiers.Int("own") > 0;
        if (!Object.Active) return;
        UnitIconImage.Sprite = u.getUnitImageByTypePhase(unitType, Math.Max(1, soldiers.Int("unitPhase")));
        UnitNr.Value = u.getNumberText(soldiers.Long("own"));
        (UnitHPNr.Value, UnitAtkNr.Value) = (u.getNumberText(soldiers.Long("health")), u.getNumberText(soldiers.Long("atk")));
        stars.Show(soldiers.Int("star"));
    }
}

/// <summary>What is left of one type of the player's soldiers.</summary>
public class CtlExpeditionLeftUnit : GameBehaviour
{
    public string unitType;

    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("ownCount")] public Text ownCountText;
    [Scene] public SceneObject[] stars;

    public virtual void updateUI()
    {
        var open = u.isUnitTypeUnlocked(unitType);
        stars.Show(u.getShownStars(unitType));
        unitIconImage.Sprite = u.getCurrentUnitImageByType(unitType);
        unitIconImage.Color = open ? Pressable.Available : Pressable.Unavailable;
        ownCountText.Value = open ? u.getNumberText(i.d.db.Long("playerInfo", "expedition", "units", unitType, "own")) : "- -";
    }
}
