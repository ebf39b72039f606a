namespace Quorvel.Engine;

/// <summary>What the screen loader remembers of an object.</summary>
public sealed partial class SceneObject
{
    internal Markup? Markup { get; set; }

    /// <summary>True when the names below it belong to a scope of its own.</summary>
    internal bool OpensScope { get; set; }

    /// <summary>File and line that describe it, or "" when code made it.</summary>
    public string Source => Markup is null ? "" : $"{Markup.File}:{Markup.Line}";

    /// <summary>The same or, for what a template describes, the place in the screen's own file that uses the template.</summary>
    internal string SourceInScreen
    {
        get
        {
            var screen = this;
            while (screen is not null && screen.Markup?.Kind != "Screen") screen = screen.Parent;
            for (var item = this; item is not null; item = item.Parent)
                for (var markup = item.Markup; markup is not null; markup = markup.User)
                    if (markup.File == screen?.Markup?.File) return $"{markup.File}:{markup.Line}";
            return "";
        }
    }
}
