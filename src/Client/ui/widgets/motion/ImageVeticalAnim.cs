/*
 * Cycles an image through filling and fading, a small change per fixed step, with the phase field
 * carrying the state between steps.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Makes its image fill, fade, and start over.</summary>
public class ImageVeticalAnim : GameBehaviour
{
    public float fillSpeed = 0.03f, transSpeed = 0.03f;

    /// <summary>1 fills, 2 fades, 3 starts over.</summary>
    public int phase = 3;

    public Image image;

    public override void OnEnabled()
    {
        image = Get<Image>();
        image.Fill = 0;
    }

    public override void OnFixedStep()
    {
        // The phases are tested in turn without else, so a phase that ends hands over to the next
        // within the same step.
        if (phase == 1)
        {
            if (image.Fill < 1) image.Fill += fillSpeed;
            else phase = 2;
        }
        if (phase == 2)
        {
            if (image.Alpha > 0) image.Alpha -= transSpeed;
            else phase = 3;
        }
        if (phase != 3) return;
        image.Alpha = 1;
        image.Fill = 0;
        phase = 1;
    }
}
