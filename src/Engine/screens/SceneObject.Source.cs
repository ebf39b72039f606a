namespace Quorvel.Engine;

/// <summary>What the screen loader remembers of an object.</summary>
public sealed partial class SceneObject
{
    internal Markup? Markup { get; set; }

    /// <summary>Names below it are its own.</summary>
    internal bool OpensScope { get; set; }

    /// <summary>File and line that describe it, or "" when code made it.</summary>
    public string Source => Markup is null ? "" : $"{Markup.File}:{Markup.Line}";
}
