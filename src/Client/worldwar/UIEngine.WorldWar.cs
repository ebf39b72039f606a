using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screens of the war over the world's cities.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject worldWarUI, wwPreDeployUI, wwDeployUI;
    [Scene("worldWarUI")] public CtlWorldWarUI ctlWorldWarUI;

    /// <summary>The time sand that an army's march to the city costs, and the player's discount.</summary>
    public virtual string getCityDeployTS(string ucid) => $"{getNumberText(i.getCityDeployRawTS(ucid))} -{Round.ToInt((1 - i.getWWTSBuff()) * 100)}%";

    public virtual Sprite getCityDeployTSCheckSprite(string ucid) => checkSign(i.checkCityDeployTS(ucid));

    /// <summary>Shows how long soldiers can still be sent to a city.</summary>
    public void showClosing(Text label, long left)
    {
        showCountdown(label, left);
        label.Instead = left < 0 ? null : text("Closing") + " " + label.Value;
    }

    /// <summary>A city's name. Seven capitals have a name in each of the game's languages; all other cities have only one name.</summary>
    public string getCityName(string ucid) => i.lng.nameOf(ucid) is { Length: > 0 } name ? name : i.cityData.At(ucid).Text("na");

    /// <summary>Says how many soldiers are left of a city's garrison: "Garrison: 198".</summary>
    public string getGarrisonText(XSONObject garrison) =>
        text("CityDefense") + ": " + getNumberText(garrison.list.Sum(static soldiers => soldiers.Long("own")));

    /// <summary>The player's rank among those who fight for the city, as in "Ranked #2".</summary>
    /// <param name="staPointer">The city in the world's table.</param>
    /// <param name="dynPointer">Its live record.</param>
    public virtual string getCityDeployRank(XSONObject staPointer, XSONObject dynPointer) =>
        i.getCityDeployRank(staPointer, dynPointer) is > 0 and var rank ? $"{text("Ranked")} #{rank}" : text("Unranked");
}
