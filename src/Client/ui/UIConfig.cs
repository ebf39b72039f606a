using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Every image that the interface shows by name.</summary>
public class UIConfig(SpriteLibrary sprites)
{
    private readonly HashSet<string> missing = [];

    /// <summary>
    /// The picture with the given name or, if there is none, with the same name without accents. A missing picture is logged once, and the picture
    /// "none" takes its place.
    /// </summary>
    public virtual Sprite getSprite(string imgName)
    {
        if (sprites.Find(imgName) is { } sprite) return sprite;
        var key = XSONObject.RemoveDiacritics(imgName ?? "");
        sprite = sprites.Find(key);
        if (sprite is null && missing.Add(key)) xDebug.LogError("can't load " + key);
        return sprite ?? sprites.Find(SpriteLibrary.None);
    }
}
