using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A card with the reward for one tap on the special chest. It jumps out of the chest, stays for a moment and shrinks away.</summary>
public class CtlChestThing : ToastMsgFastElement
{
    private const float Flight = 0.35f, Leap = 60;

    /// <summary>Where the chest is and where the cards land, relative to this object. Cards that follow one another land far apart.</summary>
    private static readonly Vector2 chest = new(0, -350);
    private static readonly Vector2[] places = [new(-70, -68), new(210, -188), new(-210, -68), new(70, -188), new(210, -68), new(-70, -188), new(70, -68), new(-210, -188)];

    [Scene] public SceneObject card;

    private Vector2 place;
    private float age;

    /// <param name="number">How many cards came before this one.</param>
    public void Show(XSONObject thing, int number)
    {
        place = places[number % places.Length];
        toasterTextComponent.Instead = "";
        var reward = Get<CtlRewardUIItem>();
        reward.pointer = new XSONObject([thing]);
        reward.updateUI();
        Stage.Sound.PlayOnce("coin", 0.4f);
        OnDisplayFrame(0);
    }

    public override void OnDisplayFrame(float seconds)
    {
        age += seconds;
        var way = Math.Min(1, age / Flight);
        card.LocalPosition = new Vector3(Vector2.Lerp(chest, place, way) + new Vector2(0, Leap * 4 * way * (1 - way)), 0);
        var left = toastCountdown > 1 ? 1 : transitionCountdown / (u.fps * FadeSeconds);
        card.LocalScale = new Vector3(new Vector2(Math.Clamp(Math.Min(0.3f + 0.7f * way, left), 0, 1)), 1);
    }
}
