namespace Quorvel.Client;

/// <summary>The army leaves: every condition is checked first, then the march is paid for and ordered.</summary>
public partial class CtlWWDeployUI
{
    private int chosenIllusions => XSONObject.Decode(deployMulti);

    public virtual void delopyDo()
    {
        if (i.marchRefusalOf(ucid, i.cityData.At(ucid).Int("st")) is { } reason)
        {
            u.toast(i.lng.getText(reason), "red");
            return;
        }
        // Some of the soldiers may have fallen at home while the player was deciding whether to buy illusions, which make an army stronger.
        foreach (var type in Names.Units)
            if (tmpUnits["units"][type] is var chosen && chosen.Long("own") > pointer.Long(type, "own")) chosen.SetField("own", pointer.Long(type, "own"));
        if (calcDeployValue(tmpUnits, 1) == 0)
        {
            u.toast(i.lng.getText("DeployMoreHint"), "red");
            return;
        }
        deployCost();
        Object.Active = u.wwPreDeployUI.Active = false;
    }

    /// <summary>Orders the march. The order takes the soldiers out of the camps, and charges the player for the march and the illusions.</summary>
    public virtual void deployCost()
    {
        var (sand, gem) = (Math.Max(0, i.getCityDeployTS(ucid)), priceOf(chosenIllusions));
        var units = XSONObject.obj;
        foreach (var type in Names.Units)
            units.AddField(type, XSONObject.obj.With(("population", tmpUnits.Int("units", type, "population")), ("own", tmpUnits.Long("units", type, "own"))));
        var taken = XSONObject.obj.With(("tsCost", sand), ("units", units));
        if (gem > 0)
        {
            i.analysisEvent("gemWWIllusion", "", "", -gem);
            taken.AddField("gem", gem);
        }
        i.order(nameof(i.r.uploadCityBattleDetails), order(), taken);
    }

    private XSONObject order() => XSONObject.obj.With(
        ("ucid", ucid), ("username", i.d.username), ("id", i.getUUID()), ("uuid", i.getUUID()), ("ubid", i.getUBID()), ("type", "player"),
        ("units", tmpUnits["units"].deepClone()), ("deployMulti", chosenIllusions));
}
