/*
 * Checks what the upgrade panel shows for a scroll that can be upgraded, is at the top level, is
 * being upgraded or has to wait for another. The panel takes its selection from the inventory
 * screen, so Show sets that first and then calls updateUI. Furnished builds the panel and the
 * objects it refers to by reflection.
 */
using System.Reflection;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class ScrollUpgradePanelTests
{
    [Fact]
    public void The_panel_offers_an_upgrade_or_says_which_upgrade_has_to_end_first()
    {
        using var client = TestClient.InCity();
        var (game, screen) = (client.Game, client.UI.ctlInventoryUI);
        var scrolls = game.d.db["scrolls"];
        // An upgrade takes three copies, so two at level 1 leave the button visible but disabled.
        scrolls["scroll18"].Set(("lv1Count", 2), ("lv2Count", 3), ("lv5Count", 3));
        scrolls["scroll22"].SetField("lv1Count", 3);
        game.d.db["playerInfo"]["money"].SetField("curPoints", 100_000);
        var panel = Furnished<CtlInventoryUpgrade>(client.Find("mainUI"));
        // The panel is switched on only after its fields are filled, so code that runs on
        // activation finds them set.
        panel.Object.Active = true;

        Show("scroll18", 1);
        Assert.Equal((true, true, false, "100%"), (panel.upgradeUI.Active, panel.upgradeButton.Active, panel.upgradeButton.Get<Button>().Interactable, panel.successRateText.Value));
        scrolls["scroll18"].SetField("lv1Count", 3);
        Show("scroll18", 1);
        Assert.True(panel.upgradeButton.Get<Button>().Interactable);
        Show("scroll18", 5);
        Assert.Equal((true, false, false), (panel.maxUI.Active, panel.upgradeUI.Active, panel.upgradeButton.Active));

        Assert.True(game.scrollUpgrade("scroll", "scroll18", 2));
        Show("scroll18", 2);
        Assert.Equal((true, true, false, false), (panel.upgradeUI.Active, panel.upgradingUI.Active, panel.upgradeButton.Active, panel.occupiedUI.Active));
        Assert.NotEqual("", panel.upgradeCountdownText.Value);
        Show("scroll22", 1);
        Assert.Equal((false, false, true), (panel.upgradeUI.Active, panel.upgradingUI.Active, panel.occupiedUI.Active));
        Assert.Contains("Archer: Aim", panel.occupiedNoticeText.Value);
        // While another scroll is selected, this moves the screen's selection to the one being
        // upgraded.
        panel.checkUpgrading();
        Assert.Equal(("scroll18", 2), (screen.activeItemIndex, screen.activeItemLv));

        void Show(string id, int level)
        {
            (screen.activeItemType, screen.activeItemIndex, screen.activeItemLv) = ("scroll", id, level);
            panel.updateUI();
        }
    }

    /// <summary>No screen contains the panel, so this makes the objects that its fields refer to.</summary>
    private static T Furnished<T>(SceneObject parent) where T : Behaviour, new() => (T)Furnish(typeof(T), parent);

    /// <summary>
    /// Fills the public fields marked as required and leaves optional ones alone. A field of
    /// another Behaviour type is built by recursion, so types that require each other in a circle
    /// would never finish.
    /// </summary>
    private static Behaviour Furnish(Type type, SceneObject parent)
    {
        var item = new SceneObject(parent.Stage, type.Name, parent) { Active = false };
        // The type is known only at run time, so the generic Add without parameters has to be
        // found and closed by reflection.
        var made = (Behaviour)typeof(SceneObject).GetMethods().First(method => method.Name == "Add" && method.IsGenericMethod && method.GetParameters().Length == 0).MakeGenericMethod(type).Invoke(item, []);
        foreach (var field in type.GetFields().Where(field => field.GetCustomAttribute<SceneAttribute>() is { Optional: false }))
            field.SetValue(made, field.FieldType == typeof(SceneObject) ? Pressed(item) : field.FieldType == typeof(SceneObject[]) ? new[] { Pressed(item) } : Furnish(field.FieldType, item));
        return made;
    }

    private static SceneObject Pressed(SceneObject parent)
    {
        // Image and Button are added because the panel's code and the test may ask any such object
        // for them.
        var item = new SceneObject(parent.Stage, "part", parent);
        item.Add<Image>();
        item.Add<Button>();
        return item;
    }
}
