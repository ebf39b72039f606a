using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The size at which a place is drawn, and what the player sees and hears when somebody takes it.</summary>
public partial class RTSLocation
{
    /// <summary>The widths of labels are multiples of this: labels of the same width cost less to draw.</summary>
    private const float WidthStep = 12;

    /// <summary>A strike that was ordered this many milliseconds ago is over.</summary>
    private const int FreshStrike = 10_000;

    /// <summary>Below this zoom, names would overlap.</summary>
    private const float NamesFrom = 0.4f;

    private static readonly (string Plane, string Explosion)[] Weapons = [("Bomber", "Firestorm"), ("Jet", "Nova"), ("Crimson", "Blast")];

    private float fittedZoom;
    private long lastStrike;

    /// <summary>Who held the place when it was last shown; the record itself may have changed since.</summary>
    private string lastOwner;

    /// <summary>The fire or dust that shows the latest change of the holder.</summary>
    private SceneObject change;

    public override void OnDisplayFrame(float seconds)
    {
        if (fittedZoom != rtsMap.MidCam.Zoom) fitZoom();
    }

    /// <summary>
    /// Keeps the place's labels and signs the same size at any zoom. Only its building gets smaller when the player zooms out. The building has three sizes,
    /// with a picture for each, so that no picture has to be stretched.
    /// </summary>
    private void fitZoom()
    {
        var (zoom, wasFar) = (rtsMap.MidCam.Zoom, isFar);
        fittedZoom = zoom;
        if (isFar != wasFar) showPoints();
        var share = zoom > 0.68f ? 1 : zoom > 0.46f ? MathF.Sqrt(0.5f) : 0.5f;
        Object.LocalScale = new Vector3(1 / zoom);
        body.LocalScale = new Vector3(share);
        pill.LocalPosition = new Vector3(0, -12 - 24 * share, 0);
        ownTroops.LocalPosition = new Vector3(0, -32 - 24 * share, 0);
        details.LocalPosition = new Vector3(Math.Clamp(0, -roomTo(rtsMap.zoom.cameraLeftLimit), roomTo(rtsMap.zoom.cameraRightLimit)), (ownTroops.Active ? -68 : -48) - 24 * share, 0);
    }

    /// <summary>How far the details of the place can move toward an edge of the map without being cut off.</summary>
    private float roomTo(float edge) => Math.Abs(edge - Object.LocalPosition.X) * fittedZoom - details.Width / 2 - 4;

    private bool isFar => fittedZoom < NamesFrom;

    /// <summary>
    /// Shows the place's name and points. When the player has zoomed out far, only the chosen place shows its name.
    /// The name of any other place appears when the pointer rests on it.
    /// </summary>
    private void showPoints()
    {
        var points = dynCityPointer.Int("points");
        bonusInfoText.Instead = points <= 0 ? null : isFar && !chosen.Active ? $"{points}" : $"{getLocationName()}  {points}";
        fitLabel(pill, bonusInfoText);
    }

    private static void fitLabel(SceneObject label, Text text) =>
        label.Width = MathF.Ceiling((text.PreferredWidth + 14) / WidthStep) * WidthStep;

    /// <summary>Shows the latest strike on this place, unless it was already shown.</summary>
    private void flyStrike()
    {
        var at = dynCityPointer.Long("strike", "at");
        if (at == lastStrike || at < rtsMap.now - FreshStrike) return;
        lastStrike = at;
        var call = Get<CtlRTSSkillCall>();
        (call.planeName, call.expName) = Weapons[Stage.Random.Next(Weapons.Length)];
        call.activate();
    }

    /// <summary>
    /// Forgets the holder, so that a change that happens while the map is closed isn't shown as an event later. A place that burns now mustn't burn in the next war.
    /// </summary>
    public override void OnDisabled()
    {
        lastOwner = null;
        change?.Destroy();
    }

    /// <summary>Shows that the place has a new holder. The player hears it only if the place is in view.</summary>
    private void tellChange()
    {
        var before = lastOwner;
        lastOwner = owner;
        tellOwn(before);
        if (before is null || before == owner || owner == "") return;
        nationIconImage.Get<Animator>().Play("FlagRaised");
        var isTaken = before != "";
        change?.Destroy();
        change = Stage.Templates.Instantiate(isTaken ? "RTS/CityFalls" : "RTS/CityTaken", body);
        if (!isTaken) change.Child("scraps").Get<Particles>().Color = Stage.Theme.CodeColors.Image(domeImage.Color);
        var at = rtsMap.MidCam.WorldToScreen(Object.Position);
        if (Stage.View.Contains(new Vector2(at.X, at.Y))) Stage.Sound.PlayOnce(isTaken ? "cityFalls" : "sel_drum", isTaken ? 0.8f : 0.5f);
    }
}
