using System.Collections;
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Shows the text, scrolled so that the caret is in sight, and handles presses, drags and the wheel.</summary>
public sealed partial class InputField : IPointerDown, IPointerDrag, IPointerScroll, ISizeListener
{
    private const char Dot = '•';
    private const double BlinkTime = 0.53;
    private const float CaretWidth = 1.5f;

    /// <summary>The distance between a hint and the caret before it.</summary>
    private const float HintGap = 3;

    private const float FaintAlpha = 0.68f;

    private static readonly ThreadLocal<SKPaint> Paint = new(static () => new SKPaint());
    private static readonly Wait Blink = Wait.Seconds(BlinkTime);

    private SceneObject? area;
    private Text? label;
    private Ink? ink;
    private Routine? blinking;
    private double caretMoved;
    private bool caretShown;
    private Vector2 scrolled;
    private readonly List<SKRect> boxes = [];

    protected override string DefaultStyle => "field";

    /// <summary>A double click selects a word, and a hand that shakes meanwhile mustn't change that.</summary>
    bool IPointerDrag.DragsAtOnce => Stage.Pointer.Event.Clicks == 1;

    private bool ShowsPlaceholder => Value == "" && composed == "";

    /// <summary>
    /// Whether the text is aligned to the right. This depends on the direction in which the field's hint is read. If the hint has no letters,
    /// as in a field for numbers, the direction of the screen decides.
    /// </summary>
    private bool FromRight => placeholder.AsSpan().IndexOfAnyInRange('\uFB50', '\uFEFC') >= 0 || (Object.Mirrored && !placeholder.AsSpan().ContainsAnyExceptInRange(' ', '@'));

    /// <summary>How far the caret stands to the right of a hint's first letter. Negative unless the hint is read from right to left.</summary>
    private float BeforeHint => FromRight ? HintGap - CaretWidth : -HintGap;

    /// <summary>Whether some of the text is read from right to left.</summary>
    private bool IsMixed => label is not null && label.IsMixed;

    /// <summary>Whether the caret's line is read from right to left.</summary>
    private bool RunsLeft => IsMixed && label!.IsLineFromRight(Shown(text.Caret));

    private int LineStart => multiLine && label is not null ? FromShown(label.LineStart(Shown(text.Caret))) : 0;

    private int LineEnd => multiLine && label is not null ? FromShown(label.LineEnd(Shown(text.Caret))) : Value.Length;

    /// <summary>Draws the selection behind the letters or, in front of them, the caret and the line under composed text.</summary>
    private sealed class Ink(InputField field, bool below) : Graphic
    {
        public override SKRect Area(Vector2 size) => SKRect.Inflate(SKRect.Create(size.X, size.Y), field.label!.LineHeight, field.label.LineHeight);

        public override void Draw(SKCanvas canvas, Vector2 size)
        {
            if (below) field.DrawSelection(canvas);
            else field.DrawCaret(canvas);
        }
    }

    public override void OnCreated()
    {
        Object.Mirrors = false;
        area = new SceneObject(Stage, "(fieldArea)", Object);
        area.Add<Mask>();
        var line = new SceneObject(Stage, "(fieldText)", area);
        line.Add(new Ink(this, below: true) { BlocksPointer = false });
        label = line.Add(new Text { BlocksPointer = false, RichText = false });
        ink = line.Add(new Ink(this, below: false) { BlocksPointer = false });
        OnSizeChanged();
    }

    public void OnSizeChanged()
    {
        if (area is null) return;
        var room = Look?.Padding ?? default;
        area.PlaceBox(room.Left, room.Top, Math.Max(0, Object.Width - room.Left - room.Right), Math.Max(0, Object.Height - room.Top - room.Bottom), Anchor.Fill);
        ShowText();
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        Compose("", 0, keep: true);
        var place = PlaceAt(pointer, out var ahead);
        if (pointer.Clicks == 2) text.SelectWord(place);
        else if (pointer.Clicks > 2) text.Select(LineStart, LineEnd);
        else text.MoveTo(place, Stage.Keyboard.Shift, ahead);
        column = null;
        ShowCaret();
    }

    public void OnDrag(PointerEvent pointer)
    {
        text.MoveTo(PlaceAt(pointer, out var ahead), select: true, ahead);
        ShowCaret();
    }

    bool IPointerScroll.TakesScroll(PointerEvent pointer) =>
        multiLine && pointer.Pinch == 1 && label is not null && label.Object.Height > area!.Height;

    void IPointerScroll.OnScroll(PointerEvent pointer)
    {
        scrolled.Y -= pointer.Scroll.Y * label!.LineHeight * 2;
        PlaceText();
    }

    /// <summary>
    /// Where the caret goes when it moves down by the given number of lines, or up if the number is negative. Beyond the last or first line,
    /// it goes to the end or start of the text.
    /// </summary>
    private int LineAway(int lines)
    {
        var end = lines < 0 ? 0 : Value.Length;
        if (!multiLine || label is null) return end;
        var caret = label.CaretAt(Shown(text.Caret), text.Ahead);
        if (Math.Abs(caret.Y - label.CaretAt(Shown(end)).Y) < 1) return end;
        column ??= caret.X;
        return FromShown(label.IndexAt(new Vector2(column.Value, caret.Y + (lines + 0.5f) * label.LineHeight)));
    }

    private int PlaceAt(PointerEvent pointer, out bool ahead)
    {
        ahead = false;
        return label is null || ShowsPlaceholder ? 0 : FromShown(label.IndexAt(label.Object.FromScreen(pointer.Position), out ahead));
    }

    /// <summary>Converts a place in the value to an index in the shown text. They differ in a masked field, where each character is one dot.</summary>
    private int Shown(int place) => ShownLength(Value.AsSpan(0, place));

    private int ShownLength(ReadOnlySpan<char> part) => masked ? EditedText.Count(part) : part.Length;

    private int FromShown(int index)
    {
        if (!masked) return index;
        var place = 0;
        for (; index > 0 && place < Value.Length; index--) place += StringInfo.GetNextTextElementLength(Value, place);
        return place;
    }

    internal void ChangeSides() => ShowText();

    /// <summary>Call this after anything in the text has changed.</summary>
    private void ShowText()
    {
        if (label is null) return;
        label.Style = Style;
        label.Wrap = multiLine;
        label.AsTyped = !ShowsPlaceholder;
        label.FromRight = FromRight;
        label.Align = (multiLine, FromRight) switch
        {
            (true, true) => Align.TopRight,
            (true, false) => Align.TopLeft,
            (false, true) => Align.Right,
            _ => Align.Left,
        };
        var all = composed == "" ? Value : Value.Insert(text.Caret, composed);
        label.Value = ShowsPlaceholder ? placeholder : masked ? new string(Dot, EditedText.Count(all)) : all;
        ShowCaret();
    }

    internal override void Show()
    {
        base.Show();
        if (label is not null) label.Alpha = ShowsPlaceholder || !Interactable ? FaintAlpha : 1;
    }

    private void ShowCaret()
    {
        if (label is null) return;
        caretShown = true;
        caretMoved = Stage.Clock.Seconds;
        // While the field doesn't have the focus, it shows the beginning of a long text.
        if (!HasFocus) scrolled = new Vector2(label.IsLineFromRight(0) ? float.MaxValue : 0, 0);
        PlaceText();
        if (HasFocus)
        {
            var caret = Caret;
            var size = area!.Size;
            scrolled.X = Math.Clamp(scrolled.X, caret.X + CaretWidth - size.X, Math.Max(caret.X, caret.X + CaretWidth - size.X));
            scrolled.Y = multiLine ? Math.Clamp(scrolled.Y, caret.Y + label.LineHeight - size.Y, Math.Max(caret.Y, caret.Y + label.LineHeight - size.Y)) : 0;
            PlaceText();
            TellPlatform(caret);
        }
        ink!.Redraw();
        Show();
    }

    private void PlaceText()
    {
        var room = area!.Size;
        var size = new Vector2(
            multiLine ? room.X : Math.Max(room.X, label!.PreferredWidth + CaretWidth),
            multiLine ? Math.Max(room.Y, label!.PreferredHeight) : room.Y);
        scrolled = Vector2.Clamp(scrolled, Vector2.Zero, size - room);
        var gap = ShowsPlaceholder ? HintGap : 0;
        label!.Object.PlaceBox((FromRight ? 0 : gap) - scrolled.X, -scrolled.Y, size.X - Math.Max(gap, CaretWidth), size.Y, Anchor.TopLeft);
    }

    /// <summary>Tells the platform where the caret is, because input methods open their lists of candidates next to it.</summary>
    private void TellPlatform(Vector2 caret)
    {
        var corner = Object.ScreenPoint(0, 0);
        var distance = label!.Object.ScreenPoint(0, 0).X + caret.X - corner.X;
        Stage.Platform.BeginTextInput(corner, Object.ScreenPoint(1, 1) - corner, distance, masked);
    }

    /// <summary>The upper end of the caret, measured from the upper left corner of the text's box.</summary>
    public Vector2 Caret =>
        ShowsPlaceholder && FromRight ? new Vector2(label!.Object.Width, multiLine ? 0 : label.CaretAt(0).Y)
        : label!.CaretAt(Shown(text.Caret) + ShownLength(composed.AsSpan(0, composed == "" ? 0 : composedCaret)), text.Ahead && composed == "");

    private void StartBlinking()
    {
        blinking?.Stop();
        blinking = Run(Blinking());

        IEnumerator Blinking()
        {
            while (true)
            {
                yield return Blink;
                if (Stage.Clock.Seconds - caretMoved < BlinkTime) continue;
                caretShown = !caretShown;
                ink?.Redraw();
            }
        }
    }

    private void DrawSelection(SKCanvas canvas)
    {
        if (HasFocus && text.Start != text.End) Fill(canvas, Shown(text.Start), Shown(text.End), Stage.Theme.Color("steel").WithAlpha(90), underline: false);
    }

    private void DrawCaret(SKCanvas canvas)
    {
        if (!HasFocus) return;
        var color = Look?.Text().Color ?? SKColors.Black;
        var at = Shown(text.Caret);
        if (composed != "") Fill(canvas, at, at + ShownLength(composed), color, underline: true);
        if (!caretShown) return;
        var caret = Caret;
        if (ShowsPlaceholder) caret.X += BeforeHint;
        Paint.Value!.Color = color;
        canvas.DrawRect(SKRect.Create(caret.X, caret.Y + label!.LineHeight * 0.1f, CaretWidth, label.LineHeight * 0.8f), Paint.Value);
    }

    private void Fill(SKCanvas canvas, int from, int to, SKColor color, bool underline)
    {
        label!.Selection(from, to, boxes);
        Paint.Value!.Color = color;
        foreach (var box in boxes)
            canvas.DrawRect(underline ? SKRect.Create(box.Left, box.Bottom - 2, box.Width, 1) : box, Paint.Value);
    }
}
