using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A form for creating an arena. So far, it only checks and corrects what the player has typed, and no screen uses it.</summary>
public class RTSArenaCreate : GameBehaviour
{
    private const string Words = "111";
    private const int LongestText = 10, MostHonor = 9999, LeastStake = 10_000;

    [Scene("uiTitle")] public Text uiTitleText;
    [Scene("wagerTitle")] public Text wagerTitleText;
    [Scene("nameTitle")] public Text nameTitleText;
    [Scene("honorTitle")] public Text honorTitleText;
    [Scene("vipTitle")] public Text vipTitleText;
    [Scene("passwordTitle")] public Text passwordTitleText;
    [Scene("nameInput")] public InputField nameInputField;
    [Scene("honorMinInput")] public InputField honorMinInputField;
    [Scene("honorMaxInput")] public InputField honorMaxInputField;
    [Scene("vipInput")] public InputField vipInputField;
    [Scene("passwordInput")] public InputField passwordInputField;
    [Scene("moneyInput")] public InputField moneyInputField;
    [Scene("materialInput")] public InputField materialInputField;
    [Scene("civResInput")] public InputField civResInputField;

    public override void OnEnabled()
    {
        foreach (var title in new[] { uiTitleText, wagerTitleText, nameTitleText, honorTitleText, vipTitleText, passwordTitleText }) title.Value = i.lng.getText(Words);
        nameInputField.Placeholder = vipInputField.Placeholder = i.lng.getText("NameHint");
        honorMinInputField.Placeholder = passwordInputField.Placeholder = i.lng.getText("PwdHint");
        foreach (var field in new[] { honorMaxInputField, moneyInputField, materialInputField, civResInputField }) field.Placeholder = i.lng.getText("InvitationHint");
    }

    /// <summary>Moves numbers into their ranges. Warns the player and returns false if a text is too long or something isn't a number.</summary>
    public virtual bool checkFilledData()
    {
        var isFine = fits(nameInputField) && fits(passwordInputField)
            && keep(honorMinInputField, 1, int.MaxValue) && keep(honorMaxInputField, int.MinValue, MostHonor) && keep(vipInputField, 1, DataEngine.HighestVIPLevel)
            && keep(moneyInputField, LeastStake, int.MaxValue) && keep(materialInputField, LeastStake, int.MaxValue) && keep(civResInputField, LeastStake, int.MaxValue);
        if (!isFine) u.toast(i.lng.getText(Words), "red");
        return isFine;
    }

    public virtual void createWorld() => checkFilledData();

    /// <summary>Shortens a text that is too long, and then returns false, so that the player checks what is left.</summary>
    private static bool fits(InputField field)
    {
        if (field.Value.Length <= LongestText) return true;
        field.Value = field.Value[..LongestText];
        return false;
    }

    private static bool keep(InputField field, int least, int most)
    {
        if (!int.TryParse(field.Value, CultureInfo.InvariantCulture, out var number)) return false;
        field.Value = Math.Clamp(number, least, most).ToString(CultureInfo.InvariantCulture);
        return true;
    }
}
