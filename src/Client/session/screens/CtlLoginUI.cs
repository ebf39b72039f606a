using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The log-in form for an existing account, either to play with it or to add it to this device's accounts.</summary>
public class CtlLoginUI : GameBehaviour
{
    /// <summary>The texts of the fields, stored whenever the player leaves one of them.</summary>
    public string username = "", password = "";

    [Scene("nameTitle")] public Text nameTitleText;
    [Scene("pwdTitle")] public Text pwdTitleText;
    [Scene("loginTitle")] public Text loginTitleText;
    [Scene("userNameObj")] public InputField userNameInputField;
    [Scene("passwordObj")] public InputField passwordInputField;

    public bool isAccountAdd;

    public virtual void OnEndEdit() => (username, password) = (TextFilter.name(userNameInputField.Value), passwordInputField.Value);
}
