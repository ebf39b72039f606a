using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// A row in a list of the world's cities: who holds the city, when it can be attacked, what the march there costs, and the loot for its holder.
/// </summary>
public partial class CtlWorldWarCityItem : GameBehaviour
{
    /// <summary>Seconds between two updates of the countdown and of the heart, which shows whether the city is a favorite.</summary>
    private const float FastCycle = 0.2f;

    private static readonly SKColorF Special = new(0.81f, 0.32f, 0.92f, 1), Great = new(0.92f, 0.15f, 0.22f, 0.68f), Small = new(0.27f, 0.13f, 0.85f, 0.59f);

    /// <summary>The city's id, and the name of the list that the row belongs to.</summary>
    public string ucid = "", mode = "";

    /// <summary>The city's live record, and its row in the world's table.</summary>
    public XSONObject dynPointer, staPointer;

    /// <summary>Whether the live record has to be read again.</summary>
    public bool dyPointerUpdate;

    /// <summary>Whether the row has been given a city. From then on, it updates itself.</summary>
    public bool allowUpdate;

    public float timer, fastTimer, randomCycle;

    public int star, cityOwnStatus;
    public string countryAB = "";

    /// <summary>The city's stars and the price of the march, as they were when the row last read the city's record: "st", "tsCost" and "tsCostText".</summary>
    public XSONObject cacheData;

    [Scene] public Image cityNation, cityFav, frontBG, cityNameBG, ownerBG, rankBG;
    [Scene] public Text cityName, cityLv, cityBonus;

    /// <summary>One object for each number of stars.</summary>
    [Scene] public SceneObject[] cityStarArray;

    private OnePress press;

    public override void OnEnabled()
    {
        cacheData ??= XSONObject.obj;
        if (randomCycle == 0) randomCycle = 0.7f + 0.3f * (float)Stage.Random.NextDouble();
    }

    public override void OnFixedStep()
    {
        if (!allowUpdate) return;
        if (timer < randomCycle) timer += (float)Clock.FixedLength;
        else
        {
            updateSec();
            timer = 0;
        }
        if (fastTimer < FastCycle) fastTimer += (float)Clock.FixedLength;
        else
        {
            updateFrame();
            fastTimer = 0;
        }
        if (!dyPointerUpdate) return;
        updateOnce();
        dyPointerUpdate = false;
    }

    public void show(string city, string list)
    {
        (ucid, mode) = (city, list);
        updateOnce();
        updateSec();
        updateFrame();
        allowUpdate = true;
        Object.Active = true;
    }

    public virtual void updateDyPointer() => dynPointer = i.cityXSON.At(ucid);

    /// <summary>Updates everything that stays the same until the city gets a new record.</summary>
    public virtual void updateOnce()
    {
        OnEnabled();
        forgetShown();
        tsIcon.Sprite = u.getResourceIcon("timeSand");
        if (!i.cityXSON.HasField(ucid)) return;
        updateDyPointer();
        staPointer = i.cityData[ucid];
        (star, countryAB) = (staPointer.Int("st"), staPointer.Text("co"));
        activeStarIndex(star);
        cityNation.Sprite = u.getSprite(countryAB);
        // Only the city's name is drawn, because the flag next to it shows the nation.
        cityName.Instead = u.getCityName(ucid);
        cityName.Value = u.getCountryFullName(countryAB) + " - " + cityName.Instead;
        cityLv.Value = "Lv. " + dynPointer.Int("lv");
        cityBonus.Value = i.bm.getCityBuffDesc(ucid);
        // Commas are drawn in place of the "|" between the bonuses, because a line could end with a "|". In Chinese and Japanese, each bonus has a
        // line of its own, because lines could otherwise end within a word. The colors are removed: some bonuses are red, which would look like a loss.
        cityBonus.Instead = UIEngine.withoutColors(cityBonus.Value).Replace(" | ", i.lng.lngName is "CN" or "TW" or "JP" ? "\n" : ", ");
        frontBG.Color = cityNameBG.Color = ownerBG.Color = rankBG.Color = i.isCityInSpecialList(ucid) ? Special : star >= 4 ? Great : Small;
        var cost = i.getCityDeployTS(ucid);
        cacheData.Set(("st", star), ("tsCost", cost), ("tsCostText", u.getNumberText(cost)));
    }

    public virtual void activeStarIndex(int index)
    {
        for (var at = 0; at < cityStarArray.Length; at++) cityStarArray[at].Active = at + 1 == index;
    }

    /// <summary>
    /// Adds the city to the favorites, or removes it from them. If it is removed while the favorites are listed, the next city takes over its row at once.
    /// </summary>
    public virtual void changeFavStatus()
    {
        if (!press.Take(i)) return;
        if (i.isCityFavoriate(ucid)) i.deleteCityFromFavoriate(ucid);
        else if (!i.addCityToFavoriate(ucid))
        {
            u.toast(i.lng.getText("FavHint"), "red");
            return;
        }
        updateFrame();
        if (u.ctlWorldWarUI.activeMode == "favoriate") u.ctlWorldWarUI.setFavoriatePageVars();
    }

    public virtual void loot() => i.occupiedCityLoot(ucid);

    /// <summary>Green for more than a third, otherwise red.</summary>
    public virtual SKColorF getValueColor(float fraction) => fraction > 0.33f ? new SKColorF(0.56f, 1, 0.3f, 0.92f) : new SKColorF(1, 0.18f, 0.3f, 0.92f);
}
