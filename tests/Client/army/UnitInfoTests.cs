/*
 * Checks how the values of one army entry become rows of text. Two components on the same panel
 * read the same sourceData: CtlUnitInfo fills and hides its rows when the panel becomes active,
 * and CtlGeneralInfo is asked for single values.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class UnitInfoTests
{
    [Fact]
    public void An_entry_in_an_armys_list_leaves_out_values_that_are_zero_or_missing()
    {
        using var client = TestClient.InCity();
        client.Game.GatherArmy();
        // This gives armor a bonus of 50%, which is why 10 is shown with +5 below.
        client.Game.bm.lightInfantry.SetField("armor", 50);
        // The panel stays inactive until the fields of both components are set, because activating
        // it makes them read those fields.
        var panel = new SceneObject(client.Stage, "panel", client.Find("mainUI")) { Active = false };
        var (unit, general) = (panel.Add<CtlUnitInfo>(), panel.Add<CtlGeneralInfo>());
        (unit.unitType, general.unitKey) = ("lightInfantry", "lightInfantry");
        unit.sourceData = general.sourceData = new XSONObject("{}");
        foreach (var (name, value) in new[] { ("unitPhase", 2), ("own", 1500), ("atk", 1234), ("armor", 10), ("atkSplash", 0) }) unit.sourceData.AddField(name, value);
        unit.attributes = [Row("atk"), Row("armor"), Row("atkSplash"), Row("miss")];
        panel.Active = true;

        // atkSplash is 0 and miss isn't in the data, so both rows disappear.
        Assert.Equal([true, true, false, false], unit.attributes.Select(row => row.Object.Active));
        Assert.Equal(("1,234", "10<color=#A12727>+5</color>"), (unit.attributes[0].nrText.Value, unit.attributes[1].nrText.Value));
        // CtlGeneralInfo returns the plain value without the bonus, and an empty text for a
        // missing one.
        Assert.Equal(("10", ""), (general.getSpecialUnitAttribute("armor"), general.getSpecialUnitAttribute("miss")));

        CtlUnitAttribute Row(string value)
        {
            var row = new SceneObject(client.Stage, value, panel).Add<CtlUnitAttribute>();
            row.value = value;
            row.nrText = new SceneObject(client.Stage, "nr", row.Object).Add<Text>();
            return row;
        }
    }
}
