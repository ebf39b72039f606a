using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Two rings that fill alternately, or a spot that runs around. They show that something is under way.</summary>
public class AnimWait : GameBehaviour
{
    [Scene] public Image redCircle, blueCircle, redSpot;

    /// <summary>Whether a spot that runs around takes the place of the red ring. The blue ring then stands still.</summary>
    public bool isSpotMove;

    public float fillSeed = 1, fillStep = 0.026f, rotateSpeed = 10;

    private float fill;

    public override void OnFixedStep()
    {
        redCircle.Object.Active = !isSpotMove;
        blueCircle.Object.Active = true;
        redSpot.Object.Active = isSpotMove;
        if (isSpotMove)
        {
            var spot = redSpot.Object;
            spot.LocalEuler = spot.LocalEuler with { Z = (spot.LocalEuler.Z - rotateSpeed) % 360 };
            return;
        }
        fillSeed += fillStep;
        var preFill = fill;
        fill = MathF.Abs(MathF.Sin(fillSeed));
        redCircle.Fill = fill;
        redCircle.FillReverse = fill <= preFill;
        blueCircle.Fill = 1 - fill;
        blueCircle.FillReverse = fill > preFill;
    }
}
