using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Enlarges a picture that is smaller than the window, so that it covers the whole window.</summary>
public class CoversView : GameBehaviour
{
    public override void OnEnabled()
    {
        Stage.View.Changed += Fit;
        Fit();
    }

    public override void OnDisabled() => Stage.View.Changed -= Fit;

    private void Fit()
    {
        var view = Stage.View;
        var scale = Math.Max(1, Math.Max(view.Width / Object.Width, view.Height / Object.Height));
        Object.LocalScale = new Vector3(scale, scale, 1);
    }
}
