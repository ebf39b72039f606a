using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Creates planes, missiles and explosions over the battle map.</summary>
internal static class Strikes
{
    /// <summary>Creates an object over the map from a template, equally large in the window at any zoom.</summary>
    public static SceneObject Launch(this UIEngine u, string template, Vector3 place)
    {
        var item = u.Stage.Templates.Instantiate(template, u.rtsOverlayUI);
        item.LocalScale = new Vector3(1 / u.rtsOverlayCamera.Zoom);
        item.LocalPosition = place;
        item.Active = true;
        return item;
    }
}
