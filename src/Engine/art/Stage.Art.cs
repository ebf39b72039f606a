namespace Quorvel.Engine;

/// <summary>The look of this stage: all packaged recipes below "Art/", read when first asked for and drawn at the view's scale.</summary>
public sealed partial class Stage
{
    private SpriteLibrary? sprites;
    private Theme? theme;

    public SpriteLibrary Sprites => sprites ??= ReadSprites();

    public Theme Theme => theme ??= new Theme(Sprites);

    private SpriteLibrary ReadSprites()
    {
        var files = Resources.In("Art").Select(path => (path, Resources.Text(path)!)).ToList();
        if (files.Count == 0) files.Add(("none", """<Art><Sprite name="none" size="48 48" /></Art>"""));
        var library = new SpriteLibrary(files) { Scale = View.Scale };
        View.Changed += () => library.Scale = View.Scale;
        return library;
    }
}
