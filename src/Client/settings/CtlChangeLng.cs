using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Lets the player choose the language that the game speaks after its next start.</summary>
public class CtlChangeLng : GameBehaviour
{
    [Scene("flagTW")] public Image traditionalCNImage;

    /// <summary>Shown while the game still speaks a language other than the chosen one.</summary>
    [Scene] public SceneObject lngHint;

    /// <summary>The language that is marked on the screen. The player still has to confirm it.</summary>
    public string choosenLng = "";

    public override void OnEnabled()
    {
        choosenLng = i.d.db.Text("playerInfo", "preferLng");
        showHint();
        if (i.d.db.Text("playerInfo", "nation") == "CN") traditionalCNImage.SpriteName = "CN";
    }

    public virtual void selectLng(string lng) => choosenLng = lng;

    public virtual void confirmChangeLng()
    {
        if (choosenLng == "" || choosenLng == i.d.db.Text("playerInfo", "preferLng")) return;
        i.d.db["playerInfo"].SetField("preferLng", choosenLng);
        i.d.writeToEncryptedFile("playerInfo");
        Preferences.Set(DataEngine.SpokenLanguage, choosenLng);
        u.toast(i.lng.getText("LngChanged"), "green");
        showHint();
    }

    private void showHint() => lngHint.Active = i.d.db.Text("playerInfo", "preferLng") != i.lng.lngName;
}
