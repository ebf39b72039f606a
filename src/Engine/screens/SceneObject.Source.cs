namespace Quorvel.Engine;

/// <summary>What the screen loader remembers of an object.</summary>
public sealed partial class SceneObject
{
    internal Markup? Markup { get; set; }

    /// <summary>Names below it are its own.</summary>
    internal bool OpensScope { get; set; }

    /// <summary>File and line that describe it, or "" when code made it.</summary>
    public string Source => Markup is null ? "" : $"{Markup.File}:{Markup.Line}";

    /// <summary>The same in its screen's own file, where the template is used that describes it.</summary>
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
