using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Points at the notice's target, which is what the player should press. The target has a light and a frame around it, a hand on it, and words
/// next to it. The player can press the target as usual. While it is out of sight or covered, nothing is shown. If a notice has no target, its words
/// are in the middle of the view. A press on the words presses their button if there is one, otherwise the target.
/// </summary>
public class NoticePointer : GameBehaviour, IPointerClick
{
    private const float Border = 6, Gap = 16, HandRoom = 52, Margin = 8, TopBar = 52, Light = 360;

    private const float ReadingTime = 3;

    [Scene] public SceneObject frame, sheer, btnArea, circle, hand, bubble, next;
    [Scene("press")] public SceneObject pressArea;
    [Scene("bubbleTitle")] public Text bubbleText;

    /// <summary>The keys of the notice's words, and of its button's text; empty for none.</summary>
    public string says = "", asks = "";

    /// <summary>The paths of the possible targets. The notice points at the first one that can be pressed.</summary>
    public string[] targets = [];

    /// <summary>The key of the next notice. It appears as soon as its own target can be pressed.</summary>
    public string then = "";

    /// <summary>
    /// The side of the target where the words should be: "below", "left" or "right"; empty for above. If they would hide titles, tabs or
    /// buttons there, they move to a side where they hide less.
    /// </summary>
    public string side = "";

    /// <summary>How far above the middle of the view the words are if there is no target.</summary>
    public float lift;

    private readonly FreeSide freeSide = new();
    private string wordsSide;
    private long lookedIn = -2;
    private float readFor;
    private SceneObject[] things;
    private SceneObject sought;

    /// <summary>The first target, if the notice points at several in turn; otherwise null. The words are shown only at this target.</summary>
    private SceneObject spokenOf;

    /// <summary>The target's name, if a hand from below would cover it; otherwise null.</summary>
    private SceneObject caption;

    /// <summary>The target at which the notice is pointing now, or null.</summary>
    public SceneObject target { get; private set; }

    /// <summary>
    /// Whether the notice has something to point at. A notice without a target only needs the middle of the view to be free of windows.
    /// </summary>
    public bool pointsAtSomething => !isAside && (needsThing ? find() is not null : isOpen(new Vector2(Stage.View.Width, Stage.View.Height) / 2, u.buildingUI));

    /// <summary>
    /// A faster <see cref="pointsAtSomething"/> for callers that ask in each frame. It uses the
    /// target that the notice itself has just found.
    /// </summary>
    public bool hasPointed => needsThing ? (waits || Stage.Clock.Frames - lookedIn > 1 ? find() : target) is not null : pointsAtSomething;

    /// <summary>Whether a press is on the present target of a notice with several targets. The notice then stays for the next one.</summary>
    public bool goesOnAfter(Vector2 press) => targets.Length > 1 && frame.ActiveInScene && frame.Covers(press);

    /// <summary>
    /// Whether a press confirms that the player has read the notice. If there is no target, this can be any press;
    /// otherwise, it must be a press on a target that is only explained.
    /// </summary>
    public bool explains(Vector2 press) => speaksAlone || asks != "" && !hand.Active && frame.ActiveInScene && frame.Covers(press);

    /// <summary>Whether a notice that only explains something has been shown long enough to be read.</summary>
    public bool isRead => readFor >= ReadingTime;

    /// <summary>Whether the notice is on the screen and has words but no target.</summary>
    public bool speaksAlone => !needsThing && bubble.ActiveInScene;

    public virtual void OnPointerClick(PointerEvent pointer) => answer();

    public void answer()
    {
        var pressed = asks != "" ? next : pressArea.Active ? pressArea : target;
        if (pressed?.GetInChildren<Control>() is { } control) control.PressByKey();
        else pressed?.Get<IPointerDown>()?.OnPointerDown(Stage.Pointer.Event);
    }

    /// <summary>Whether the words cover an object.</summary>
    public bool hides(SceneObject other) => bubble.ActiveInScene && FreeSide.IsTouched(other, bubble.ScreenPoint(0, 0), bubble.ScreenPoint(1, 1));

    /// <summary>Whether the words go below the target, so that what is above it stays in view.</summary>
    protected virtual bool wordsBelow => side == "below";

    /// <summary>
    /// Whether the words may be on this side. If the target is the "Yes" button of a new building, the building is
    /// above it and the "No" button is to its left. Both must stay visible.
    /// </summary>
    private bool mayStand(string side) => target.Parent != u.temp || side is "below" or "right";

    protected virtual bool needsThing => targets.Length > 0;

    /// <summary>The share of the target's height that its picture fills, measured from the bottom.</summary>
    protected virtual float top => 1;

    /// <summary>How far the target's name reaches below the target. The frame goes around both.</summary>
    protected virtual float overhang => caption is null ? 0 : below(target, caption);

    protected static float below(SceneObject thing, SceneObject part) => part.ActiveInScene ? Math.Max(0, thing.ScreenPoint(0, 0).Y - part.ScreenPoint(0, 0).Y) : 0;

    /// <summary>The target that can be pressed now, or null.</summary>
    protected virtual SceneObject find()
    {
        things ??= [.. targets.Select(Stage.Screens.Find)];
        foreach (var thing in things)
            if (canPress(thing)) return thing;
        return null;
    }

    /// <summary>
    /// Whether the notice stays hidden for now. All notices wait while something is celebrated. Notices without a target also wait until
    /// no battle is going on and no window is in the middle of the view. Some notices wait while a building's buttons are open.
    /// </summary>
    public bool waits => u.ctlNoticeUI.activeUI == this && (u.ctlMoment.Object.Active || u.toastMsg.hasNextMoment || isAside || !needsThing && (u.isMatchBattling() || !pointsAtSomething));

    /// <summary>Whether a building's buttons are open while the notice points at the main display, or at nothing.</summary>
    private bool isAside => u.activePopupButtons is { Active: true } && (!needsThing || targets.Length > 0 && targets[^1].StartsWith("mainUI/", StringComparison.Ordinal));

    public override void OnFrame()
    {
        lookedIn = Stage.Clock.Frames;
        var found = needsThing && !waits ? find() : null;
        if (found != target) caption = captionOf(target = found);
        frame.Active = btnArea.Active = target is not null;
        // There is no hand on a target that is only explained, or that can't be pressed yet.
        circle.Active = hand.Active = target is not null && (target.GetInChildren<Control>()?.Interactable ?? asks == "");
        // On the paper of a window, the shade around the light would look like dirt.
        sheer.Active = target is not null && screenOf(target).Parent.Name != "popups";
        next.Active = asks != "";
        if (targets.Length > 1) spokenOf ??= target;
        bubble.Active = says != "" && !waits && (target is null ? !needsThing : spokenOf is null || spokenOf == target);
        if (bubble.Active && asks != "") readFor += Stage.Clock.TrueStep;
        bubble.Size = new Vector2(bubble.Width, bubbleText.Object.Height + (asks != "" ? 88 : 40));
        OnDisplayFrame(0);
    }

    /// <summary>Follows the target as it moves.</summary>
    public override void OnDisplayFrame(float seconds)
    {
        if (target is { Destroyed: false }) aim(target.ScreenPoint(0, 0), target.ScreenPoint(1, 1));
        else bubble.Position = new Vector3(Stage.View.Width / 2, Stage.View.Height / 2 + lift, 0);
    }

    /// <summary>
    /// Whether a target can be pressed: it is in sight, and nothing but the guide covers it. When a target's screen opens, the target is brought into view.
    /// </summary>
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

    /// <summary>
    /// Whether a press at a point of the view would reach an object if the guide weren't in the way. The
    /// answer is also false if a dialog of the object's own screen would take the press.
    /// </summary>
    protected bool isOpen(Vector2 at, SceneObject item, SceneObject thing = null) =>
        Stage.View.Contains(at) && Stage.At(at, except: Object.Parent) is { } top && top.IsBelow(item) && top.GetInParents<Dialog>() == (thing ?? item).GetInParents<Dialog>();

    private void bringIntoView(SceneObject thing)
    {
        if (thing.Parent.GetInParents<ScrollView>() is { } list)
        {
            // The whole row should come into view, not only the target.
            while (thing.Parent.Get<ILayoutGroup>() is null) thing = thing.Parent;
            list.ScrollTo(thing);
        }
        // A building's roof may be hidden behind the main display.
        else if ((thing.Parent == u.buildingUIRoot || !IsInSight(thing)) && thing.GetInParents<Layer>() is { Camera: not null }) u.cityCamera.Bring(at(thing, -0.5f), at(thing, 0.5f));

        static Vector2 at(SceneObject thing, float corner) => new(thing.Position.X + thing.Width * corner, thing.Position.Y + thing.Height * corner);
    }

    /// <summary>
    /// The target's name, if the hand would cover it. In the city this is always null, because buildings are large enough for both hand and name.
    /// </summary>
    private static SceneObject captionOf(SceneObject thing)
    {
        var name = thing?.Get<RTSLocation>() is { } place ? place.pill : thing?.GetInParents<Layer>() is { Camera: null } ? thing.GetInChildren<Text>()?.Object : null;
        return name is not null && thing.ScreenPoint().Y - name.ScreenPoint().Y is > HandRoom / 4 and < HandRoom ? name : null;
    }

    internal static bool IsInSight(SceneObject thing)
    {
        var at = thing.ScreenPoint();
        return thing.Stage.View.Contains(at) && thing.Parent.GetInParents<ScrollView>()?.Object.Covers(at) != false;
    }

    /// <summary>The screen to which a control belongs. An object in the city counts as its own screen.</summary>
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
        sheer.Size = Vector2.Max(new Vector2(Light), 4 * frame.Size);
        // The hand points from below, unless it would hide the target's name or leave the view there. In these cases, it points from above.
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

    /// <summary>The side that the notice asks for, unless the words hide less on a different one.</summary>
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
