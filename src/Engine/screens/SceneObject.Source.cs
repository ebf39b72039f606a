namespace Quorvel.Engine;

/// <summary>The data that the screen loader keeps with an object.</summary>
public sealed partial class SceneObject
{
    internal Markup? Markup { get; set; }

    /// <summary>True when the names of the objects below this one belong to a scope of their own.</summary>
    internal bool OpensScope { get; set; }

    /// <summary>The file and line that describe the object, or "" if it was made by code.</summary>
    public string Source => Markup is null ? "" : $"{Markup.File}:{Markup.Line}";

    /// <summary>
    /// The file and line that describe the object. If it comes from a template, this is the line at which the screen's own file uses the template.
    /// </summary>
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
