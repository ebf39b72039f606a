using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The form for a new account: a name, a password, an optional invitation code, and the nation of the player's city.</summary>
public partial class CtlRegisterUI : GameBehaviour
{
    /// <summary>The longest name that the server accepts for players and brotherhoods.</summary>
    public const int LongestName = 18;

    internal const int LongestPassword = 18;

    /// <summary>Whether the form gives a name to the account of the guest who is playing now, instead of making a new account.</summary>
    public bool isBind;

    /// <summary>The texts of the fields, stored whenever the player leaves one of them.</summary>
    public string username = "", password = "", invitationStr = "";

    [Scene] public Text title;
    [Scene("nameTitle")] public Text nameTitleText;
    [Scene("pwdTitle")] public Text pwdTitleText;
    [Scene("nationTitle")] public Text nationTitleText;
    [Scene("invitationTitle")] public Text invitationTitleText;
    [Scene] public SceneObject invitation;
    [Scene("regBtnTitle")] public Text regBtnTitleText;
    [Scene("userNameObj")] public InputField userNameInputField;
    [Scene("passwordObj")] public InputField passwordInputField;
    [Scene("invitationCode")] public InputField invitationCode_Input;

    /// <summary>
    /// Whether the password was too long and was cut, and the player hasn't edited it since.
    /// If he registered now, he wouldn't know his own password.
    /// </summary>
    internal bool isPasswordCut { get; private set; }

    private double nameCutAt = -1;

    /// <summary>
    /// Whether the press that is handled now has also ended the edit of a name that was too long. The player hasn't seen yet what is left of the name, and can
    /// never change it.
    /// </summary>
    internal bool isNameJustCut => nameCutAt == Stage.Clock.Seconds;

    public override void OnCreated() => passwordInputField.Changed += _ => isPasswordCut = false;

    public override void OnEnabled()
    {
        title.Value = i.lng.getText(isBind ? i.registerTip : "BtnRegister");
        // A guest sees the field for a friend's code only in his first two days. Later, he can enter the code in the settings.
        invitation.Active = !isBind || i.d.db.Text("interact", "invitationCode") == "" && i.d.serverTime - i.d.db.Long("playerInfo", "createTime") < 2 * Day;
        if (nation != "") return;
        nationName_Text.Value = i.lng.getText("RegNationNeed");
        if (nationLoaded) ChooseHome();
    }

    public override void OnFrame()
    {
        if (!nationLoaded && u.countryArray is not null) createNationView();
    }

    public virtual void OnEndEdit()
    {
        if (userNameInputField.FitName(LongestName))
        {
            nameCutAt = Stage.Clock.Seconds;
            u.toast(i.lng.getText("MaxUsername"), "red");
        }
        if (passwordInputField.Value.Length > LongestPassword)
        {
            isPasswordCut = true;
            passwordInputField.SetSilently(passwordInputField.Value[..LongestPassword]);
            u.toast(i.lng.getText("MaxPwd"), "red");
        }
        (username, password, invitationStr) = (userNameInputField.Value, passwordInputField.Value, TextFilter.name(invitationCode_Input.Value));
    }
}
