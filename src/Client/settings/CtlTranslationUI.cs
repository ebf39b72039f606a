using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks the player to translate some texts, one after another, and gives him a reward at the end.</summary>
public class CtlTranslationUI : GameBehaviour
{
    /// <summary>The keys of the texts that are left to translate. Null until the server has sent them, and again once the player has his reward.</summary>
    public XSONObject translationList;

    /// <summary>What the player has typed. It is updated when he leaves the input field.</summary>
    public string translation = "";

    [Scene("gemCount")] public Text gemCountText;
    [Scene("targetTitle")] public Text targetTitleText;
    [Scene("enContent")] public Text enContentText;
    [Scene("targetContent")] public Text targetContentText;
    [Scene("translationInput")] public InputField translationInputField;
    [Scene] public Text progress;
    [Scene] public SceneObject texts, nextButton, rewardButton;

    /// <summary>The list that is being translated, and how many texts it had at first. The screen may be closed and opened again in between.</summary>
    private (XSONObject List, int Count) begun;

    private bool isDone => translationList is { Count: 0 };

    public override void OnEnabled()
    {
        gemCountText.Value = u.getNumberText(i.translationGem);
        targetTitleText.Value = i.preferLng switch
        {
            "JP" => "日本語",
            "DE" => "Deutsche",
            "FR" => "Français",
            "ES" => "Español",
            "RU" => "Русский",
            "AR" => "عربى",
            _ => i.preferLng,
        };
        targetTitleText.Instead = i.lng.getText("Language" + i.preferLng);
        if (begun.List != translationList) begun = (translationList, translationList?.Count ?? 0);
        showText();
    }

    public virtual void OnEndEdit() => translation = u.censorInput(translationInputField.Value.Replace('\n', ' ')).Trim();

    public virtual void next()
    {
        if (translationList is not { Count: > 0 }) return;
        if (string.IsNullOrEmpty(translation))
        {
            u.toast(i.lng.getText("FeedbackEmpty"), "red");
            return;
        }
        i.r.uploadTranslation(Row.Of(("key", translationList[0].str), ("value", translation)));
        translationList.RemoveElement(0);
        if (isDone) i.noteTranslation();
        translationInputField.Value = translation = "";
        showText();
    }

    public virtual void getReward()
    {
        if (isDone) u.askRoom([("timeSand", DataEngine.TranslationTimeSand)], "ClaimAnyway", u.leavePopupUI);
    }

    /// <summary>Pays a player who has translated all texts, no matter how he leaves the screen, because this screen never opens for him again.</summary>
    public override void OnDisabled()
    {
        if (!i.enableFrameUpdate || !i.payTranslation()) return;
        translationList = null;
        u.flyGoods(rewardButton, "timeSand", "gem");
    }

    private void showText()
    {
        var isLeft = translationList is { Count: > 0 };
        texts.Active = nextButton.Active = progress.Object.Active = isLeft;
        rewardButton.Active = isDone;
        if (!isLeft) return;
        progress.Value = $"{begun.Count - translationList.Count + 1}/{begun.Count}";
        var key = translationList[0].str;
        (enContentText.Value, targetContentText.Value) = (i.lng.getENText(key), i.lng.getText(key));
    }
}
