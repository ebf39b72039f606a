using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The menu of the chosen place on the battle map. It stays over the place while the map moves.</summary>
public class RTSLocationMenus : GameBehaviour
{
    /// <summary>How far the menu extends to the left of its place, to the right of it, and above it.</summary>
    private const float Side = 156;

    /// <summary>
    /// To keep clear of the arena's title at the window's upper edge, the menu moves down by at most this much. Farther down, it would cover
    /// the place's building, so it goes there only if part of it would otherwise be out of view.
    /// </summary>
    private const float Title = 44;

    [Scene] public SceneObject infoBtn, deployBtn, bombBtn, rallyDeployBtn;
    [Scene("infoTitle")] public Text infoTitleText;
    [Scene("deployTitle")] public Text deployTitleText;
    [Scene("rallyDeployTitle")] public Text rallyDeployTitleText;
    [Scene("bombTitle")] public Text bombTitleText;
    [Scene("deployBtn")] public Image deployBtnImage;
    [Scene("bombBtn")] public Image bombBtnImage;

    /// <summary>The popups that the menu's buttons open.</summary>
    public SceneObject infoUI, deployUI, bombUI;

    /// <summary>The place to which the menu belongs.</summary>
    public SceneObject attachObj;
    public string attachID;

    public override void OnEnabled()
    {
        infoTitleText.Value = i.lng.getText("BtnInfo");
        deployTitleText.Value = rallyDeployTitleText.Value = i.lng.getText("Deploy");
        bombTitleText.Value = i.lng.getText("StrategicWeapon");
        if (attachObj is not null) showDeed();
        foreach (var title in (ReadOnlySpan<Text>)[infoTitleText, deployTitleText, rallyDeployTitleText, bombTitleText]) title.Object.Parent.Width = title.PreferredWidth + 24;
    }

    public virtual void setAttachObj(SceneObject obj, string locationID)
    {
        (attachObj, attachID) = (obj, locationID);
        OnEnabled();
        follow();
        var isRally = UIEngine.isRallyPoint(locationID);
        deployBtn.Active = bombBtn.Active = !isRally;
        rallyDeployBtn.Active = isRally;
    }

    public override void OnDisplayFrame(float seconds) => follow();

    public virtual void infoPopup() => u.rtsMap.setPopupUI(infoUI);

    /// <summary>Opens the list of routes. If there is only one route, with nobody on it, the player chooses his soldiers at once.</summary>
    public virtual void deployPopup()
    {
        u.rtsMap.setPopupUI(deployUI);
        if (deployUI.Get<RTSLocationDeploy>() is { hasOneWay: true } ways) ways.normalMarchChannel.openDeployUI();
    }

    public virtual void bombPopup() => u.rtsMap.setPopupUI(bombUI);

    /// <summary>
    /// Keeps the menu over its place. Near the window's edges, it moves aside to stay in view, and when the place leaves the view, it closes.
    /// </summary>
    private void follow()
    {
        if (attachObj is null) return;
        var (at, view) = (u.rtsMap.MidCam.WorldToScreen(attachObj.Position), Stage.View);
        if (at.X < 0 || at.Y < 0 || at.X > view.Width || at.Y > view.Height) Object.Active = false;
        var top = view.Height - Side;
        var place = u.rtsMap.UICam.ScreenToWorld(at with { X = Math.Clamp(at.X, Side, view.Width - Side), Y = Math.Min(Math.Min(at.Y, top), Math.Max(at.Y, top) - Title) });
        Object.Position = new Vector3(place.X, place.Y, Object.Position.Z);
    }

    /// <summary>Labels the deploy button "Defense" for places of the player and his brotherhood, and "Attack" for all others.</summary>
    private void showDeed()
    {
        var isOurs = u.rtsMap.isOurs(attachID);
        deployBtnImage.SpriteName = isOurs ? "BtnResearch" : "BtnTrain";
        deployTitleText.Value = i.lng.getText(isOurs ? "Defense" : "Attack");
        // Even without a weapon, the button can be pressed: its popup says where to get one.
        bombBtnImage.Color = i.nextWeapon().Place is null ? Pressable.Unavailable : Pressable.Available;
    }
}
