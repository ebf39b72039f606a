using System.Globalization;
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

/// <summary>A stage with boxes that a test can press and drag by their names, and a list of the events that the boxes have received.</summary>
public sealed class Hands
{
    private readonly Dictionary<string, SceneObject> boxes = [];

    public Hands()
    {
        Sheet = new SceneObject(Stage, "sheet");
        Sheet.Add<Layer>();
    }

    public Stage Stage { get; } = new();

    public SceneObject Sheet { get; }

    public List<string> Heard { get; } = [];

    public sealed class Surface : Graphic
    {
        public override void Draw(SKCanvas canvas, Vector2 size) { }
    }

    /// <summary>Adds a box that can be pressed. Its upper left corner is measured from the parent's, with y down.</summary>
    public SceneObject Box(string name, SceneObject parent, float x, float y, float width, float height)
    {
        var box = new SceneObject(Stage, name, parent);
        box.PlaceBox(x, y, width, height, Anchor.TopLeft);
        box.Add<Surface>();
        return boxes[name] = box;
    }

    public void Say(string what) => Heard.Add(what);

    public void Frames(int count)
    {
        for (var i = 0; i < count; i++) Stage.Advance(Clock.FrameLength);
    }

    /// <summary>The middle of a box ("box"), or a place at a distance from it ("box+20,-5", y up).</summary>
    public Vector2 Place(string place)
    {
        var parts = place.Split('+');
        var point = boxes[parts[0]].ScreenPoint();
        if (parts.Length == 1) return point;
        var shift = parts[1].Split(',');
        return point + new Vector2(float.Parse(shift[0], CultureInfo.InvariantCulture), float.Parse(shift[1], CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// Carries out a list of actions, such as "press a; move b; release b; hide a; wheel a". To use a finger instead of the
    /// mouse, add its number: "press a 1".
    /// </summary>
    public void Do(string acts)
    {
        foreach (var act in acts.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var words = act.Split(' ');
            var finger = words.Length > 2 ? int.Parse(words[2], CultureInfo.InvariantCulture) : Pointer.Mouse;
            switch (words[0])
            {
                case "press": Stage.Pointer.Press(Place(words[1]), finger); break;
                case "move": Stage.Pointer.Move(Place(words[1]), finger); break;
                case "release": Stage.Pointer.Release(Place(words[1]), finger); break;
                case "wheel": Stage.Pointer.Scroll(Place(words[1]), new Vector2(0, -1)); break;
                case "hide": boxes[words[1]].Active = false; break;
                case "destroy": boxes[words[1]].Destroy(); break;
                case "unfocus": Stage.Focus(false); break;
                case "frame": Frames(1); break;
                case "wait": Frames(20); break;
                default: throw new ArgumentException(act);
            }
        }
    }
}
