using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Points at what the player should press: a light and a frame around it, a hand on it, and words next to it. The press goes to the thing itself; while
/// that can't be pressed, nothing is shown. Words without a thing stand in the middle. A press on the words counts for their button, if there is one,
/// otherwise for the thing.
/// </summary>
public class NoticePointer : GameBehaviour, IPointerClick
{
    /// <summary>The gaps between frame and thing and between words and frame, the room for the hand, and the margins at the view's edges.</summary>
    private const float Border = 6, Gap = 16, HandRoom = 52, Margin = 8, TopBar = 52, Light = 360;

    private const float ReadingTime = 3;

    [Scene] public SceneObject frame, sheer, btnArea, circle, hand, bubble, next;
    [Scene("press")] public SceneObject pressArea;
    [Scene("bubbleTitle")] public Text bubbleText;

    /// <summary>The keys of the notice's words, and of its button's text; empty for none.</summary>
    public string says = "", asks = "";

    /// <summary>The names of the things that it may point at: it takes the first that can be pressed.</summary>
    public string[] targets = [];

    /// <summary>The notice that follows as soon as the thing to which that one points can be pressed.</summary>
    public string then = "";

    /// <summary>
    /// Where the words stand: "below", "left" or "right"; otherwise above. Where they would hide a title, a tab or a button, they move to another side.
    /// </summary>
    public string side = "";

    /// <summary>How far above the view's middle words without a thing stand.</summary>
    public float lift;

    private readonly FreeSide freeSide = new();
    private string wordsSide;
    private long lookedIn = -2;
    private float readFor;
    private SceneObject[] things;
    private SceneObject sought;

    /// <summary>When there are several things on one way, the words belong to the first.</summary>
    private SceneObject spokenOf;

    /// <summary>The thing's name, if it is so close below the thing's middle that a hand from below would cover it.</summary>
    private SceneObject caption;

    /// <summary>The thing that the notice is pointing at, or null.</summary>
    public SceneObject target { get; private set; }

    /// <summary>Words without a thing need the middle of the view, and give way there to any window.</summary>
    public bool pointsAtSomething => !isAside && (needsThing ? find() is not null : isOpen(new Vector2(Stage.View.Width, Stage.View.Height) / 2, u.buildingUI));

    /// <summary>The same for callers that ask in each frame: it uses what the notice itself has just found.</summary>
    public bool hasPointed => needsThing ? (waits || Stage.Clock.Frames - lookedIn > 1 ? find() : target) is not null : pointsAtSomething;

    /// <summary>A press there is the one that the notice asks for, and leads to the next of its things.</summary>
    public bool goesOnAfter(Vector2 press) => targets.Length > 1 && frame.ActiveInScene && frame.Covers(press);

    /// <summary>The thing is only explained, so a press on it means that the player has understood; where there are only words, any press does.</summary>
    public bool explains(Vector2 press) => speaksAlone || asks != "" && !hand.Active && frame.ActiveInScene && frame.Covers(press);

    /// <summary>The notice only explains, and has been there long enough to be read.</summary>
    public bool isRead => readFor >= ReadingTime;

    /// <summary>The notice's words stand in the city, and point at nothing.</summary>
    public bool speaksAlone => !needsThing && bubble.ActiveInScene;

    public virtual void OnPointerClick(PointerEvent pointer) => answer();

    public void answer()
    {
        var pressed = asks != "" ? next : pressArea.Active ? pressArea : target;
        if (pressed?.GetInChildren<Control>() is { } control) control.PressByKey();
        else pressed?.Get<IPointerDown>()?.OnPointerDown(Stage.Pointer.Event);
    }

    /// <summary>Whether the words cover that object.</summary>
    public bool hides(SceneObject other) => bubble.ActiveInScene && FreeSide.IsTouched(other, bubble.ScreenPoint(0, 0), bubble.ScreenPoint(1, 1));

    /// <summary>What is above the thing should stay in view, too.</summary>
    protected virtual bool wordsBelow => side == "below";

    /// <summary>Above the Yes of a new building is the building itself, and on the left is No: words would hide them.</summary>
    private bool mayStand(string side) => target.Parent != u.temp || side is "below" or "right";

    protected virtual bool needsThing => targets.Length > 0;

    /// <summary>The share of the thing's height, from its foot, that its picture fills.</summary>
    protected virtual float top => 1;

    /// <summary>How far the thing's name hangs below it: the frame goes around both.</summary>
    protected virtual float overhang => caption is null ? 0 : below(target, caption);

    protected static float below(SceneObject thing, SceneObject part) => part.ActiveInScene ? Math.Max(0, thing.ScreenPoint(0, 0).Y - part.ScreenPoint(0, 0).Y) : 0;

    /// <summary>The thing that can be pressed now, or null.</summary>
    protected virtual SceneObject find()
    {
        things ??= [.. targets.Select(Stage.Screens.Find)];
        foreach (var thing in things)
            if (canPress(thing)) return thing;
        return null;
    }

    /// <summary>
    /// The notice waits while a great moment is shown. Words without a thing also wait for the end of a battle, and a building's menu is spared words
    /// about other things.
    /// </summary>
    public bool waits => u.ctlNoticeUI.activeUI == this && (u.ctlMoment.Object.Active || u.toastMsg.hasNextMoment || isAside || !needsThing && (u.isMatchBattling() || !pointsAtSomething));

    /// <summary>A building's menu is open, and the notice is about the main display, or about no thing at all.</summary>
    private bool isAside => u.activePopupButtons is { Active: true } && (!needsThing || targets.Length > 0 && targets[^1].StartsWith("mainUI/", StringComparison.Ordinal));

    public override void OnFrame()
    {
        lookedIn = Stage.Clock.Frames;
        var found = needsThing && !waits ? find() : null;
        if (found != target) caption = captionOf(target = found);
        frame.Active = btnArea.Active = target is not null;
        // What is only explained needn't be pressed, and what can't be pressed yet shouldn't be.
        circle.Active = hand.Active = target is not null && (target.GetInChildren<Control>()?.Interactable ?? asks == "");
        // On a window's paper the shade would look like dirt.
        sheer.Active = target is not null && screenOf(target).Parent.Name != "popups";
        next.Active = asks != "";
        if (targets.Length > 1) spokenOf ??= target;
        bubble.Active = says != "" && !waits && (target is null ? !needsThing : spokenOf is null || spokenOf == target);
        if (bubble.Active && asks != "") readFor += Stage.Clock.TrueStep;
        bubble.Size = new Vector2(bubble.Width, bubbleText.Object.Height + (asks != "" ? 88 : 40));
        OnDisplayFrame(0);
    }

    /// <summary>Follows the thing as it moves.</summary>
    public override void OnDisplayFrame(float seconds)
    {
        if (target is { Destroyed: false }) aim(target.ScreenPoint(0, 0), target.ScreenPoint(1, 1));
        else bubble.Position = new Vector3(Stage.View.Width / 2, Stage.View.Height / 2 + lift, 0);
    }

    /// <summary>The thing can be pressed: nothing but the guide covers it. If it appears out of sight, it is brought into view.</summary>
    protected bool canPress(SceneObject thing)
    {
        if (!thing.ActiveInScene)
        {
            if (sought == thing) sought = null;
            return false;
        }
        if (sought != thing) bringIntoView(sought = thing);
        return IsInSight(thing) && isOpen(thing.ScreenPoint(), screenOf(thing), thing);
    }

    /// <summary>Nothing but the guide covers the object at that place of the view, nor does one of the object's own windows cover a thing in it.</summary>
    protected bool isOpen(Vector2 at, SceneObject item, SceneObject thing = null) =>
        Stage.At(at, except: Object.Parent) is { } top && top.IsBelow(item) && top.GetInParents<Dialog>() == (thing ?? item).GetInParents<Dialog>();

    private void bringIntoView(SceneObject thing)
    {
        if (thing.Parent.GetInParents<ScrollView>() is { } list)
        {
            // The whole row that the thing is in comes into view.
            while (thing.Parent.Get<ILayoutGroup>() is null) thing = thing.Parent;
            list.ScrollTo(thing);
        }
        // A building's roof may be hidden behind the main display.
        else if ((thing.Parent == u.buildingUIRoot || !IsInSight(thing)) && thing.GetInParents<Layer>() is { Camera: not null }) u.cityCamera.Bring(at(thing, -0.5f), at(thing, 0.5f));

        static Vector2 at(SceneObject thing, float corner) => new(thing.Position.X + thing.Width * corner, thing.Position.Y + thing.Height * corner);
    }

    /// <summary>In the city there is none: its buildings are large enough for both hand and name.</summary>
    private static SceneObject captionOf(SceneObject thing)
    {
        var name = thing?.Get<RTSLocation>() is { } place ? place.pill : thing?.GetInParents<Layer>() is { Camera: null } ? thing.GetInChildren<Text>()?.Object : null;
        return name is not null && thing.ScreenPoint().Y - name.ScreenPoint().Y is > HandRoom / 4 and < HandRoom ? name : null;
    }

    internal static bool IsInSight(SceneObject thing)
    {
        var (at, view) = (thing.ScreenPoint(), thing.Stage.View);
        return at.X >= 0 && at.Y >= 0 && at.X < view.Width && at.Y < view.Height && thing.Parent.GetInParents<ScrollView>()?.Object.Covers(at) != false;
    }

    /// <summary>The screen that a control belongs to; things of the city stand for themselves.</summary>
    private static SceneObject screenOf(SceneObject thing)
    {
        while (thing.Parent is { } above && above.Get<Layer>() is null && above.Parent?.Get<Layer>() is null) thing = above;
        return thing;
    }

    private void aim(Vector2 low, Vector2 high)
    {
        var (middle, size) = ((low + high) / 2, high - low);
        foreach (var part in (ReadOnlySpan<SceneObject>)[sheer, btnArea, circle]) part.Position = new Vector3(middle, 0);
        btnArea.Size = size;
        var aside = caption is null ? 0 : Math.Max(0, (caption.Width - size.X) / 2);
        var (from, to) = (low - new Vector2(aside, overhang), new Vector2(high.X + aside, low.Y + size.Y * top));
        (frame.Position, frame.Size) = (new Vector3((from + to) / 2, 0), to - from + new Vector2(2 * Border));
        // A larger thing needs a larger light.
        sheer.Size = Vector2.Max(new Vector2(Light), 4 * frame.Size);
        // At the lower edge of the view, and where it would hide the thing's name, the hand comes from above.
        var handBelow = middle.Y > HandRoom && caption is null;
        hand.Position = new Vector3(middle.X + 15, middle.Y + (handBelow ? -25 : 25), 0);
        hand.LocalScale = new Vector3(1, handBelow ? 1 : -1, 1);
        if (bubble.Active) placeWords((from + to) / 2, (to - from) / 2 + new Vector2(Gap), handBelow);
    }

    private void placeWords(Vector2 middle, Vector2 reach, bool handBelow)
    {
        if (freeSide.HasMoved(target, bubble.Size)) wordsSide = chooseSide(middle, reach, handBelow);
        bubble.Position = new Vector3(inView(wordsAt(wordsSide, middle, reach, handBelow)), 0);
    }

    /// <summary>The side that the notice names, unless another one hides less.</summary>
    private string chooseSide(Vector2 middle, Vector2 reach, bool handBelow)
    {
        var (wanted, screen) = (side is "left" or "right" ? side : wordsBelow ? "below" : "above", screenOf(target));
        return freeSide.Choose(screen.Parent.Name is "popups" or "overlays" ? screen : u.mainUI, wanted, side =>
        {
            if (!mayStand(side)) return null;
            var place = wordsAt(side, middle, reach, handBelow);
            var moved = inView(place) - place;
            var fits = side is "left" or "right" ? moved.X == 0 : side is "above" or "below" ? moved.Y == 0 : moved == default;
            return fits ? place + moved : null;
        });
    }

    private Vector2 wordsAt(string side, Vector2 middle, Vector2 reach, bool handBelow) => middle + side switch
    {
        "left" => new Vector2(-reach.X - bubble.Width / 2, 0),
        "right" => new Vector2(reach.X + bubble.Width / 2, 0),
        "above right" => new Vector2(reach.X + bubble.Width / 2, reach.Y + bubble.Height / 2),
        "above left" => new Vector2(-reach.X - bubble.Width / 2, reach.Y + bubble.Height / 2),
        "below" => new Vector2(0, -Math.Max(reach.Y, handBelow ? HandRoom : 0) - bubble.Height / 2),
        _ => new Vector2(0, Math.Max(reach.Y, handBelow ? 0 : HandRoom) + bubble.Height / 2),
    };

    private Vector2 inView(Vector2 place)
    {
        var half = bubble.Size / 2;
        return Vector2.Clamp(place, half + new Vector2(Margin), new Vector2(Stage.View.Width - Margin, Stage.View.Height - TopBar) - half);
    }
}
