using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// Shows one message after another on the game's banner, each for a second and a half. A message that can be pressed, has a second line or is
/// long stays for twice that time. If no other message waits and the player presses nothing, it stays for as long as it takes to read it. Only the last
/// message in the queue fades out. The countdowns are in frames.
/// </summary>
public class ToastMsg : GameBehaviour
{
    private const float ShownSeconds = 1.5f, LongSeconds = 3;

    /// <summary>The width of the longest message that can be read at a glance, in Latin letters.</summary>
    private const int GlanceWidth = 30;

    /// <summary>How many Latin letters a player who doesn't hurry reads in a second.</summary>
    private const float ReadInSecond = 12;

    /// <summary>How many typed messages may wait. If there are more, the oldest is dropped, so that the player sees what is being said now.</summary>
    private const int MostTyped = 4;

    /// <summary>For this long after a message has disappeared, a press at its place still counts as a press on the message.</summary>
    private const double LateSeconds = 0.5;

    /// <summary>The messages in the order in which they are shown. The first one is on the screen or waits for its delay to pass.</summary>
    public List<BSONObject> toastQueue = [];

    public bool isToasting, isDelaying;
    public float toastCountdown, delayCountdown, transitionCountdown;
    public string currentToast = "";
    public SKColorF currentColor;

    [Scene] public SceneObject toaster;
    [Scene("toaster/toasterBack")] public Graphic toasterImageComponent;
    [Scene("toaster/toasterText")] public Text toasterTextComponent;

    [Scene("mainUI/welcome")] public SceneObject greeting;

    [Scene("toaster/toastPlace")] public ToastPlace place;

    /// <summary>Shows that a press on the message opens a report.</summary>
    [Scene("toaster/more")] public Image moreSign;

    public float initBGAlpha, initTextAlpha;

    private double passedAt = double.MinValue;

    /// <summary>How much longer the shown message stays while the player is still reading it.</summary>
    private float unreadCountdown;

    /// <summary>The pointer's count of presses when the shown message had been there for its usual time. A player who then goes on has read enough.</summary>
    private int touches;

    public override void OnCreated() => (initBGAlpha, initTextAlpha) = (toasterImageComponent.Alpha, toasterTextComponent.Alpha);

    public virtual void toast(string msg, string color) => pushToast(Record(msg, color));

    /// <param name="sound">If this is null, a red message plays the sound of a refusal, and other messages are silent.</param>
    public virtual void toast(string msg, string color, string sound)
    {
        var record = Record(msg, color);
        if (sound is not null) record.AddField("sound", sound);
        pushToast(record);
    }

    /// <summary>Shows a message at a great moment. <see cref="CtlMoment"/> celebrates it with a large sign.</summary>
    /// <param name="urid">The report that a press on the message opens, or null.</param>
    public virtual void celebrate(string msg, string color, string sign, string sound, string urid)
    {
        var record = Record(msg, color);
        record.With(("sign", sign), ("sound", sound));
        if (urid is not null) record.AddField("urid", urid);
        pushToast(record);
    }

    public virtual void toast(string msg, string color, int delay)
    {
        var record = Record(msg, color);
        record.AddField("delay", delay);
        pushToast(record);
    }

    /// <summary>Shows what a player has typed, exactly as he typed it.</summary>
    public virtual void quote(string line)
    {
        if (toastQueue.Skip(1).Count(isTyped) >= MostTyped) toastQueue.RemoveAt(toastQueue.FindIndex(1, isTyped));
        pushToast(Record(line, "normal").With(("typed", true)));
    }

    /// <summary>
    /// Ends a great moment when a window with news opens over it. Unless the moment was nearly over, it is shown again afterwards.
    /// </summary>
    private void giveWay()
    {
        var (moment, isNew) = (toastQueue[0], toastCountdown > u.fps * ShownSeconds / 2);
        u.ctlMoment.Object.Active = false;
        endToast();
        if (isNew) toastQueue.Insert(0, moment);
    }

    public override void OnFrame()
    {
        if (toastQueue.Count > 0 && !isDelaying && !u.tellsNews) TakeUp(toastQueue[0]);
        if (isDelaying && !isToasting && --delayCountdown < 0) startToast();
        if (!isToasting) return;
        if (u.tellsNews && u.ctlMoment.Object.Active)
        {
            giveWay();
            return;
        }
        place.Follow();

        if (--toastCountdown > 1) touches = Stage.Pointer.Touches;
        var last = toastQueue.Count == 1 || u.tellsNews;
        if (last && transitionCountdown <= 1) endToast();
        else if (toastCountdown > 1 || last && --unreadCountdown > 0 && touches == Stage.Pointer.Touches) return;
        else if (last) Fade();
        // The sign of a great moment would seem to belong to an ordinary message that follows.
        else if (!u.ctlMoment.Object.Active || toastQueue[1]["sign"] is not null) nextToast();
    }

    public virtual SKColorF getColor(string name) => name switch
    {
        "red" => new SKColorF(0.87f, 0.1f, 0.1f, initTextAlpha),
        "green" => new SKColorF(0.55f, 1, 0.23f, initTextAlpha),
        _ => new SKColorF(1, 1, 1, initTextAlpha),
    };

    public virtual void startToast() => Show();

    /// <summary>Whether a message is at the given place, or was there a moment ago.</summary>
    public bool isAt(Vector2 place) => (isToasting || Stage.Clock.Seconds - passedAt < LateSeconds) && toasterImageComponent.Object.Covers(place);

    /// <summary>The report that the shown message tells of, or null.</summary>
    public string shownReport => isToasting ? toastQueue[0]["urid"]?.str : null;

    /// <summary>Whether a great moment is being shown or is waiting.</summary>
    public bool hasMoments => toastQueue.Exists(static toast => toast["sign"] is not null);

    /// <summary>Whether a great moment follows the shown message, and no window is open.</summary>
    public bool hasNextMoment => isToasting && toastQueue.Count > 1 && toastQueue[1]["sign"] is not null && place.opened is null && !u.tellsNews;

    /// <summary>Replaces the shown message with the next one.</summary>
    public virtual void nextToast()
    {
        toastQueue.RemoveAt(0);
        renewToast();
    }

    /// <summary>Shows the first message as if it had just arrived.</summary>
    public virtual void renewToast()
    {
        Read(toastQueue[0]);
        Show();
    }

    public virtual void endToast()
    {
        isToasting = isDelaying = false;
        toastCountdown = 0;
        passedAt = Stage.Clock.Seconds;
        toastQueue.RemoveAt(0);
        currentToast = toasterTextComponent.Value = "";
        toaster.Active = false;
    }

    /// <summary>Removes a message that is no longer true, whether it is on the screen or still waiting.</summary>
    internal void withdraw(string msg)
    {
        if (currentToast == msg) endToast();
        toastQueue.RemoveAll(toast => toast["msg"].str == msg);
    }

    /// <summary>Ends the shown message early because the player has seen it.</summary>
    public virtual void endEarly()
    {
        toastCountdown = transitionCountdown = 0;
        u.ctlMoment.Object.Active = false;
    }

    /// <summary>
    /// Queues a message. If it is already on the screen, its time starts again; if it is already waiting, it isn't queued twice.
    /// </summary>
    public virtual void pushToast(BSONObject request)
    {
        var msg = request["msg"].str;
        if (string.IsNullOrEmpty(msg)) return;
        if (msg == currentToast)
        {
            renewToast();
            return;
        }
        for (var at = isDelaying ? 1 : 0; at < toastQueue.Count; at++)
            if (toastQueue[at]["msg"].str == msg) return;
        enqueue(request);
        xDebug.Log("++++++ toastQueue added msg: " + request);
    }

    /// <summary>
    /// Puts a message before all that matter less. Only a great moment also interrupts the message on the screen, which is then shown again afterwards.
    /// </summary>
    private void enqueue(BSONObject request)
    {
        var (at, first) = (toastQueue.Count, request["sign"] is null || isToasting && u.tellsNews ? 1 : 0);
        while (at > first && weight(toastQueue[at - 1]) < weight(request)) at--;
        toastQueue.Insert(at, request);
        if (at > 0) return;
        if (isToasting) renewToast();
        else isDelaying = false;
    }

    private static bool isTyped(BSONObject toast) => toast.HasField("typed");

    /// <summary>Great moments matter most, and what players have typed matters less than the game's own messages.</summary>
    private static int weight(BSONObject toast) => toast["sign"] is not null ? 2 : isTyped(toast) ? 0 : 1;

    private static BSONObject Record(string msg, string color) => Row.Of(("msg", msg), ("color", color));

    private void TakeUp(BSONObject record)
    {
        Read(record);
        delayCountdown = record["delay"] is { } delay ? u.fps * delay.n / 10 : 0;
        isDelaying = true;
    }

    private void Read(BSONObject record) => (currentToast, currentColor) = (record["msg"].str, getColor(record["color"]?.str));

    /// <summary>Whether a message has two lines or a long one. Chinese and Japanese characters are twice as wide as Latin letters.</summary>
    private static bool isLong(string msg) => msg.Contains('\n') || widthOf(msg) > GlanceWidth;

    private static int widthOf(string msg) => msg.Sum(static letter => letter < '\u2E80' ? 1 : 2);

    private void Show()
    {
        toaster.Active = isToasting = true;
        place.Find();
        toastCountdown = u.fps * (shownReport is null && !isLong(currentToast) ? ShownSeconds : LongSeconds);
        transitionCountdown = u.fps;
        // Great moments and what players have typed can be read again elsewhere.
        unreadCountdown = weight(toastQueue[0]) == 1 ? u.fps * (widthOf(UIEngine.withoutColors(currentToast)) / ReadInSecond - LongSeconds) : 0;
        toasterTextComponent.Dots = isTyped(toastQueue[0]);
        toasterTextComponent.RichText = toasterTextComponent.Thousands = !toasterTextComponent.Dots;
        toasterTextComponent.Value = currentToast;
        toasterTextComponent.Color = currentColor;
        toasterImageComponent.Alpha = initBGAlpha;
        moreSign.Alpha = 1;
        moreSign.Object.Active = toasterImageComponent.BlocksPointer = shownReport is not null;
        var sound = toastQueue[0]["sound"]?.str ?? (toastQueue[0]["color"]?.str == "red" ? "error" : null);
        if (toastQueue[0]["sign"] is not { } sign)
        {
            if (sound is not null) Stage.Sound.PlayOnce(sound);
            return;
        }
        // A great moment matters more than the greeting.
        if (greeting is { Destroyed: false }) greeting.Active = false;
        u.ctlMoment.Begin(sign.str, sound, toastQueue[0]["color"].str == "green");
        u.ctlMoment.StandBeside(place.opened is null ? null : place.Object);
    }

    /// <summary>
    /// Fades the words faster than the banner. Otherwise a window's title would show through the banner between the words, and nobody could read
    /// either.
    /// </summary>
    private void Fade()
    {
        var passed = 1 - --transitionCountdown / u.fps;
        moreSign.Alpha = Math.Max(0, 1 - 2 * passed);
        toasterTextComponent.Alpha = initTextAlpha * moreSign.Alpha;
        toasterImageComponent.Alpha = initBGAlpha * Math.Max(0, 1 - 1.4f * passed);
    }
}
