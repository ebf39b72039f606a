using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Measures the number of frames per second, and shows it to developers.</summary>
public class CtlFPS : GameBehaviour
{
    /// <summary>The seconds between two results, and the seconds left until the next one.</summary>
    public float fpsUpdateInterval = 0.5f, fpsTimeleft;

    /// <summary>The sum of the frame rates since the last result. Divided by <see cref="frames"/>, it gives the next result.</summary>
    public float accum;
    public int frames;

    public float fps;

    [Scene("fpsLabel")] public Text fpsLabelText;

    public override void OnStarted() => fpsTimeleft = fpsUpdateInterval;

    public override void OnDisplayFrame(float seconds)
    {
        if (seconds <= 0) return;
        fpsTimeleft -= seconds;
        accum += 1 / seconds;
        frames++;
        if (fpsTimeleft > 0) return;
        fps = accum / frames;
        fpsLabelText.Value = FormattableString.Invariant($"FPS {fps:0.00}");
        (fpsTimeleft, accum, frames) = (fpsUpdateInterval, 0, 0);
    }
}
