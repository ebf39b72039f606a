using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The signs of a building: its name and level, and bars for its upgrade and its work. In a large city, names are shown only
/// where there is space for them, and bars are short.
/// </summary>
public partial class CtlBuildingAnimation
{
    /// <summary>
    /// In a city with up to this many buildings, all of them show their names. In a larger city, or one that is zoomed out, a building whose
    /// name would cover a neighbor's name or roof shows only its level, until the player points at it or chooses it.
    /// </summary>
    private const int NamedBuildings = 12;

    private const int LongestLine = 16;

    /// <summary>The sizes of the bars: short ones hold only the time.</summary>
    private const float LongBar = 168, Bar = 112, ShortBar = 76, BarHeight = 18, BarEnds = 14, LineHeight = 14;

    private static readonly Vector2 NameFrame = new(18, 5);

    /// <summary>The width of a level that is shown without the building's name.</summary>
    private const float LevelWidth = 44;

    [Scene] public SceneObject namePanel, upgradePanel, finishPanel, workPanel;
    [Scene("panels")] public Layer panelLayer;
    [Scene("buildingName")] public Text buildingNameText;
    [Scene("countdown")] public Text countdownText;
    [Scene("ctProcess")] public Image ctProcessImage;
    [Scene("finishPrice")] public Text finishPriceText;
    [Scene("workCountdown")] public Text workCountdownText;
    [Scene("workProcess")] public Image workProcessImage;

    private string namedIn, waitsFor;
    private bool isBrief, isCrowded;

    /// <summary>The size of the building's whole name, with the level.</summary>
    internal Vector2 nameSize { get; private set; }

    /// <summary>Whether there is space for the building's whole name, and for its work in words. <see cref="RoomForNames"/> sets this.</summary>
    internal bool hasRoomForName, hasRoomForWords = true;

    /// <summary>The area that the building's whole name would cover, as its middle and half its size. The areas below have the same form.</summary>
    internal (Vector2 Middle, Vector2 Half) namePlace
    {
        get
        {
            var (panels, half) = (panelLayer.Object, nameSize * readable / 2);
            return (new Vector2(panels.Position.X, panels.Position.Y + panels.Height / 2 * readable - half.Y), half);
        }
    }

    /// <summary>What the level would cover if it were shown without the name.</summary>
    internal (Vector2 Middle, Vector2 Half) levelPlace => namePlace with { Half = new Vector2(Math.Min(nameSize.X, LevelWidth), nameSize.Y) * readable / 2 };

    /// <summary>What the bar of the building's work or upgrade covers, while there is one.</summary>
    internal (Vector2 Middle, Vector2 Half) workPlace
    {
        get
        {
            var (name, half) = (namePlace, new Vector2(workPanel.Active ? LongBar : upgradePanel.Active ? Bar : 0, BarHeight) * readable / 2);
            return (name.Middle - new Vector2(0, name.Half.Y + half.Y), half);
        }
    }

    /// <summary>What the building's walls and roof cover.</summary>
    internal (Vector2 Middle, Vector2 Half) picturePlace => (new Vector2(Object.Position.X, Object.Position.Y), Object.Size / 3);

    /// <summary>How much the signs have to be enlarged so that words stay readable when the city is zoomed out.</summary>
    private float readable => Math.Max(1, 1 / u.buildingCamera.Zoom);

    public virtual void updatePanelInfo()
    {
        if (isMoving)
        {
            hidePanels();
            return;
        }
        namePanel.Active = true;
        isCrowded = (u.buildingUIRoot.Children.Count > NamedBuildings || readable > 1) && !isSpokenOf;
        // Updating all countdowns of a large city in every frame would create a lot of garbage.
        if (!tellName() && !Stage.Clock.IsCalmFrame) return;
        tellUpgrade();
        tellWork(building.workText);
    }

    private void hidePanels() => namePanel.Active = upgradePanel.Active = finishPanel.Active = workPanel.Active = false;

    /// <summary>Shows the building's name, or only its level if there is no space for the name. Returns false if the sign hasn't changed.</summary>
    private bool tellName()
    {
        var brief = isCrowded && !hasRoomForName;
        if (namedIn == i.lng.lngName && isBrief == brief) return false;
        (namedIn, isBrief) = (i.lng.lngName, brief);
        buildName = u.getBuildingNameByType(buildType);
        buildingNameText.Value = buildName + " Lv. " + buildLv;
        buildingNameText.Instead = inLines([.. buildName.Split(' '), "Lv. " + buildLv]);
        namePanel.Size = nameSize = buildingNameText.Object.Size + NameFrame;
        if (!brief) return true;
        buildingNameText.Instead = buildLv.ToString();
        namePanel.Size = buildingNameText.Object.Size + NameFrame;
        return true;
    }

    /// <summary>
    /// Whether a building already shows the price for finishing it at once. Only one building does so at a time, because the texts of
    /// neighbors would cover one another.
    /// </summary>
    private bool isFinishingTold => u.buildingUIRoot.Children.Any(static item => item.Get<CtlBuildingAnimation>() is { finishPanel.Active: true });

    private void tellUpgrade()
    {
        // During the tutorial no time passes, and a countdown would stand still.
        upgradePanel.Active = isUpgrading && !u.tutorialUI.Active;
        upgradePanel.Width = isCrowded ? ShortBar : Bar;
        finishPanel.Active = isUpgrading && i.tellsOfFinishing(buildingPointer) && (finishPanel.Active || !isFinishingTold);
        if (finishPanel.Active) finishPriceText.Value = u.getNumberText(i.priceToEnd(buildingPointer));
        if (!isUpgrading) return;
        u.showCountdown(countdownText, buildingPointer.Long("upgradeUntil") - i.d.serverTime);
        ctProcessImage.Fill = u.getBuildingUpgradeProcessByBID(buildingID);
    }

    /// <param name="work">The work in words; null for none.</param>
    private void tellWork(string work)
    {
        workPanel.Active = work is not null;
        if (work is null) return;
        var brief = isCrowded || !hasRoomForWords && !isSpokenOf;
        // Finished work that only waits for space in a store has no time left to show.
        var waits = brief && building.workLeft <= 0;
        u.showCountdown(workCountdownText, building.workLeft, brief && !waits ? null : work);
        tellWait(waits ? work : null);
        workPanel.Size = waits
            ? new(workCountdownText.PreferredWidth + BarEnds, BarHeight + LineHeight * workCountdownText.Instead.Count('\n'))
            : new(brief ? ShortBar : LongBar, BarHeight);
        workProcessImage.Fill = building.workProcess;
    }

    /// <summary>Shows what finished work waits for, in several lines if the text is long.</summary>
    private void tellWait(string words)
    {
        if (waitsFor == words) return;
        waitsFor = words;
        workCountdownText.Instead = words is null ? null : inLines(words.Split(' '));
    }

    private static string inLines(params ReadOnlySpan<string> words)
    {
        var (text, length) = (words[0], words[0].Length);
        foreach (var word in words[1..])
        {
            var breaks = length + word.Length >= LongestLine;
            text += (breaks ? '\n' : ' ') + word;
            length = word.Length + (breaks ? 0 : length + 1);
        }
        return text;
    }
}
