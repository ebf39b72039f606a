/*
 * Plays the welcome banner once and then destroys its object. OnFrame waits until the game is
 * ready, then picks the picture for the player's language and starts the coroutine startAnim. That
 * moves "_SliceAmount" from 100 down to 0 to show the banner, and back up past 99 to dissolve it.
 */
using System.Collections;
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The banner that greets the player when the city opens. It grows while it appears spot by spot, stays for a moment, and dissolves.</summary>
public class AnimWelcome : GameBehaviour
{
    private const string SliceAmount = "_SliceAmount";
    private const float LargestScale = 130;

    public float fadeInStep, fadeOutStep, scaleStep, showTime, delay;

    private Image image;
    private bool animInited;

    public override void OnEnabled()
    {
        image = Get<Image>();
        animInited = false;
    }

    public override void OnFrame()
    {
        if (animInited || !u.initFinished || !i.enableFrameUpdate) return;
        image.SpriteName = "welcome" + i.preferLng;
        // Later frames return early because of this flag, so only one coroutine changes the image.
        animInited = true;
        Run(startAnim());
    }

    public virtual IEnumerator startAnim()
    {
        image.SetFloat(SliceAmount, 100);
        var growth = scaleStep * Stage.Clock.Step;
        for (var timer = 0f; timer <= delay; timer += Stage.Clock.Step) yield return null;
        while (image.GetFloat(SliceAmount) >= 1)
        {
            image.SetFloat(SliceAmount, image.GetFloat(SliceAmount) - fadeInStep * Stage.Clock.Step);
            // Width and height stop at 130: 129 plus a growth of 3 gives 130. Depth is restored
            // below, since the limit covers it too.
            var scale = Vector3.Min(Object.LocalScale + new Vector3(growth, growth, 0), new Vector3(LargestScale));
            Object.LocalScale = scale with { Z = Object.LocalScale.Z };
            yield return null;
        }
        // The loop can end anywhere below 1, even under 0, so the value is set exactly.
        image.SetFloat(SliceAmount, 0);
        for (var timer = 0f; timer <= showTime; timer += Stage.Clock.Step) yield return null;
        while (image.GetFloat(SliceAmount) <= 99)
        {
            image.SetFloat(SliceAmount, image.GetFloat(SliceAmount) + fadeOutStep * Stage.Clock.Step);
            yield return null;
        }
        OnAnimEnd();
    }

    public virtual void OnAnimEnd() => Object.Destroy();
}
