using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The list of flags from which the player chooses his nation.</summary>
public partial class CtlRegisterUI
{
    public string nation = "";

    /// <summary>The position of the player's future city, in hundredths of a degree.</summary>
    public int longitude, latitude;

    [Scene("nationIcon")] public Image nationIcon_Image;
    [Scene("nationName")] public Text nationName_Text;
    [Scene("nationList")] public List<CtlNationItem> nationItemList;
    [Scene] public ScrollView nationScroll;

    /// <summary>Shown until the world's tables have been loaded.</summary>
    [Scene] public SceneObject nationsWaiting;

    public bool nationLoaded;

    public virtual void createNationView()
    {
        nationLoaded = true;
        nationsWaiting.Active = false;
        for (var at = 0; at < nationItemList.Count; at++)
        {
            var item = nationItemList[at];
            item.Object.Active = at < u.countryArray.Count;
            if (!item.Object.Active) continue;
            item.nation = u.countryArray[at].str;
            item.manualUpdate();
        }
        ChooseHome();
    }

    /// <summary>Chooses a nation, and its capital as the place of the player's city.</summary>
    public virtual void setChosenNationIcon(string nation)
    {
        this.nation = nation;
        nationIcon_Image.SpriteName = nation;
        nationIcon_Image.Object.Active = true;
        nationName_Text.Value = i.lng.getText(nation);
        if (i.countryCapitalMap?[nation]?.str is { } capital && i.cityData[capital] is { } city)
            (longitude, latitude) = ((int)city["lo"].GetNumber(), (int)city["la"].GetNumber());
        else xDebug.LogError("no capital of " + nation);
    }

    public virtual void setNationSliderPosition(string nation)
    {
        if (nationItemList.Find(item => item.nation == nation) is { } item) nationScroll.ScrollTo(item.Object);
    }

    /// <summary>
    /// Chooses the nation that the form starts with: for a guest, the nation of his city; for a new player, the region set in his system.
    /// </summary>
    private void ChooseHome()
    {
        if (nation != "") return;
        var region = isBind ? i.d.db.Text("playerInfo", "nation") : Stage.Platform.Language.ToUpperInvariant().Replace("GB", "UK").Split('-', '_') is [_, .., var last] ? last : "";
        if (nationItemList.Exists(item => item.nation == region))
        {
            setChosenNationIcon(region);
            setNationSliderPosition(region);
        }
    }
}
