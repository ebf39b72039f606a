namespace Quorvel.Engine;

/// <summary>The stage's sprites and theme. They are made from the packaged recipe files in "Art/", and drawn at the view's scale.</summary>
public sealed partial class Stage
{
    private SpriteLibrary? sprites;
    private Theme? theme;

    public SpriteLibrary Sprites => sprites ??= ReadSprites();

    public Theme Theme => theme ??= new Theme(Sprites);

    private SpriteLibrary ReadSprites()
    {
        var library = new SpriteLibrary(Resources.Reading("Art", ReadRecipes)) { Scale = View.Scale };
        View.Changed += () => library.Scale = View.Scale;
        return library;
    }

    private static ArtBook ReadRecipes()
    {
        var files = Resources.In("Art").Select(path => (path, Resources.Text(path)!)).ToList();
        if (files.Count == 0) files.Add(("none", """<Art><Sprite name="none" size="48 48" /></Art>"""));
        return new ArtBook(files);
    }
}
