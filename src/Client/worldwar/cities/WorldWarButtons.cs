using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Shows another page of the list.</summary>
public class BtnWorldWarSetPage : GameBehaviour, IPointerDown
{
    private static readonly SKColorF Shown = new(1, 0, 0.3f, 1), Other = new(0.09f, 0.32f, 0, 1);

    public int pageNumber;

    [Scene("pageNr")] public Text pageNrText;

    public CtlWorldWarUI ctlWorldWarUI => u.ctlWorldWarUI;

    public virtual void setPageNumber(int page)
    {
        pageNumber = page;
        pageNrText.Value = page.ToString();
    }

    public override void OnFrame()
    {
        var isShown = pageNumber == ctlWorldWarUI.activePageNumber;
        pageNrText.Color = isShown ? Shown : Other;
        Get<Button>().ShowReady(isShown);
    }

    public virtual void OnPointerDown(PointerEvent pointer) => ctlWorldWarUI.setPage(pageNumber);
}

/// <summary>Opens one of the lists of cities, and is highlighted while that list is shown.</summary>
public class BtnWorldWarSwitchCity : GameBehaviour, IPointerDown
{
    private static readonly SKColorF Chosen = new(0.43f, 1, 0.83f, 0.59f), OtherSpecial = new(1, 0.45f, 0.45f, 1), Other = new(1, 1, 1, 1);

    /// <summary>Which list the button opens: one of these is true.</summary>
    public bool isNearby, isOccupied, isSpecial, isFavoriate, isHomeland, isMajor, isNation;

    /// <summary>
    /// The code of the nation whose cities an "isNation" button lists. It is empty for the search button, which only opens the search and is
    /// highlighted while the cities that were found are listed.
    /// </summary>
    public string targetNation = "";

    /// <summary>The list that was shown when the button last updated its colors.</summary>
    public string oldMode;

    [Scene] public Image tabImage;
    [Scene] public Panel tabBack;

    public CtlWorldWarUI ctlWorldWarUI => u.ctlWorldWarUI;

    private string mode =>
        isOccupied ? "occupied" : isNearby ? "nearby" : isFavoriate ? "favoriate" : isHomeland ? "homeland" : isMajor ? "major" : isNation ? "nation" : "special";

    public override void OnEnabled() => oldMode = null;

    public override void OnFrame()
    {
        if (oldMode == ctlWorldWarUI.activeMode) return;
        oldMode = ctlWorldWarUI.activeMode;
        var isChosen = oldMode == mode;
        tabImage.Color = isChosen ? Chosen : isSpecial ? OtherSpecial : Other;
        tabBack.Style = isChosen ? "primary" : "pill";
        Object.GetInChildren<Text>().Style = isChosen ? "label" : "light";
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        ctlWorldWarUI.showCities();
        if (isNearby) ctlWorldWarUI.setNearbyPageVars();
        else if (isOccupied) ctlWorldWarUI.setOccupiedPageVars();
        else if (isSpecial) ctlWorldWarUI.setSpecialPageVars();
        else if (isFavoriate) ctlWorldWarUI.setFavoriatePageVars();
        else if (isHomeland) ctlWorldWarUI.setHomelandPageVars();
        else if (isMajor) ctlWorldWarUI.setMajorPageVars();
        else if (targetNation != "") ctlWorldWarUI.setNationPageVars(targetNation);
    }
}

/// <summary>Shows a page, such as a ranking, in place of the cities. The next press shows the cities again.</summary>
public class BtnWorldWarPage : GameBehaviour, IPointerDown
{
    public SceneObject page;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (page.Active) u.ctlWorldWarUI.showCities();
        else u.ctlWorldWarUI.showPage(page);
    }
}
