using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// How a building reacts to the pointer. The building under the pointer lights up and shows its whole name, even if the others show only their
/// levels. A chosen building stands on a bright plot, and the names and bars of the others fade. They also fade while the guide points at a building.
/// </summary>
public partial class CtlBuildingAnimation : IPointerHover
{
    private const float Pale = 0.45f;

    private bool pointedAt;
    private float signsAlpha = 1;

    /// <summary>Whether the player points at the building, has chosen it, or is led to it by the guide.</summary>
    private bool isSpokenOf => pointedAt || (u.activePopupButtons is not null ? u.activeBuildingObj : u.ctlNoticeUI?.building) == Object;

    void IPointerHover.OnPointerEnter(PointerEvent pointer) => pointAt(true);

    void IPointerHover.OnPointerExit(PointerEvent pointer) => pointAt(false);

    private void pointAt(bool now)
    {
        if (pointedAt == now) return;
        pointedAt = activeSprite.Lit = growth.Lit = now;
        // The whole name may cover the names of the neighbors, so it's drawn above them.
        panelLayer.Order += now ? 1 : -1;
    }

    private void answerPointer()
    {
        var choosing = u.activePopupButtons is not null;
        var chosen = choosing && u.activeBuildingObj == Object;
        plot.Object.Active = isMoving || chosen;
        plot.SpriteName = isMoving ? "plot" : "plotChosen";
        plot.Color = !isMoving ? Pressable.Available : isColliding ? Colliding : Free;
        var asked = choosing ? u.activeBuildingObj : u.ctlNoticeUI?.building;
        showSigns(asked is null || asked == Object || pointedAt ? 1 : Pale);
        panelLayer.Object.LocalScale = new Vector3(readable, readable, 1);
    }

    private void showSigns(float alpha)
    {
        if (signsAlpha == alpha) return;
        signsAlpha = alpha;
        foreach (var sign in panelLayer.Object.Children)
        {
            sign.Get<Panel>().Alpha = alpha;
            foreach (var part in sign.Children) part.Get<Graphic>().Alpha = alpha;
        }
    }
}
