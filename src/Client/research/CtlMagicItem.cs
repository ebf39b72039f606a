using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A kind of magic: what it does, whether it is active now, and what it costs.</summary>
public class CtlMagicItem : LiveView
{
    /// <summary>The scroll with this magic, for example "scroll6".</summary>
    public string scrollIndex;

    [Scene("magicIcon")] public Image magicIconImage;
    [Scene("magicName")] public Text magicNameText;
    [Scene("magicDesc")] public Text magicDescText;
    [Scene("magicCountdown")] public Text magicCountdownText;
    [Scene] public SceneObject works, activateButton;
    [Scene("activatePrice")] public Text activatePriceText;
    [Scene] public ReasonSign activateReason;

    public override void OnEnabled()
    {
        magicIconImage.Sprite = u.getMagicIcon(scrollIndex);
        // The table has only English texts, so the player is shown a translation instead.
        (magicNameText.Value, magicNameText.Instead) = (u.getMagicShowName(scrollIndex), i.lng.getText(scrollIndex + "Name"));
        (magicDescText.Value, magicDescText.Instead) = (u.getMagicDesc(scrollIndex), i.lng.getText(scrollIndex + "Desc"));
        base.OnEnabled();
    }

    public override void updateUI()
    {
        var left = i.getMagicCountdown(scrollIndex);
        u.showCountdown(magicCountdownText, left, u.getMagicCountdown(scrollIndex));
        works.Active = left > 0;
        activatePriceText.Value = u.getMagicActivatePrice(scrollIndex);
        activateButton.Allow(i.checkMagicGemCost(scrollIndex));
        if (i.isMagicHour(scrollIndex)) activateReason.SayLack("gem", i.getMagicGemCost(scrollIndex));
        else activateReason.Say(i.lng.getText(scrollIndex + "Hours"));
    }

    /// <summary>Asks before the magic is cast, so that a press by mistake or a second press costs nothing.</summary>
    public virtual void tryActivate()
    {
        if (i.isMagicHour(scrollIndex)) u.ctlConfirmUI.ask(i.lng.getText(scrollIndex + "Name") + "\n" + i.lng.getText("ShopActivateConfirm").Replace("[1]", u.getMagicActivatePrice(scrollIndex)), activate);
        else u.toast(i.lng.getText(scrollIndex + "Refused"), "red");
    }

    /// <summary>Casts the magic. If it is already active, it lasts longer.</summary>
    public virtual void activate()
    {
        var cast = i.checkMagicGemCost(scrollIndex) ? i.useScroll(scrollIndex) : null;
        if (cast.Flag("res")) u.celebrate(cast.Text("des"), magicIconImage.SpriteName, "success");
        else u.toast(i.lng.getText("MagicActivateFailed"), "red");
    }
}

/// <summary>The page with all magic, and the player's gems.</summary>
public class CtlMagicUI : LiveView
{
    [Scene] public Text gems;

    public override void updateUI() => gems.Value = u.getCurrentGem();
}
