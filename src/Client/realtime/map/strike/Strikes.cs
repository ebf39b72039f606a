using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Creates planes, missiles and explosions over the battle map.</summary>
internal static class Strikes
{
    /// <summary>
    /// Creates an object from a template, and shows it over the map. Its size in the window doesn't depend on how far the map is zoomed at that moment.
    /// </summary>
    public static SceneObject Launch(this UIEngine u, string template, Vector3 place)
    {
        var item = u.Stage.Templates.Instantiate(template, u.rtsOverlayUI);
        item.LocalScale = new Vector3(1 / u.rtsOverlayCamera.Zoom);
        item.LocalPosition = place;
        item.Active = true;
        return item;
    }
}
