/*
 * Tries out behaviours on the stage of a running client. Most tests attach one to a new object
 * below "startUI", let time pass with Advance so that it can work, and then read its effect on the
 * object or the game. The mask is taken from the client's own scene instead.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Small behaviors. So far, screens use only one of them: the mask that is active while the player shares something outside the game.</summary>
[Collection(ClientTrees.Name)]
public sealed class SceneHelperTests : IDisposable
{
    private readonly TestClient client = new();

    public void Dispose() => client.Dispose();

    private SceneObject New(Behaviour behaviour, bool active = true)
    {
        var item = new SceneObject(client.Stage, "item", client.Find("startUI")) { Active = active };
        item.Add(behaviour);
        return item;
    }

    /// <summary>
    /// The mask goes after 0.2 seconds if nothing is being shared or if the game has the focus
    /// again, and otherwise after 5. Each row looks 0.1 seconds before and after that moment: for
    /// 5, the mask is still there at 4.9 and gone at 5.1.
    /// </summary>
    [Theory]
    [InlineData(false, false, 0.2)]
    [InlineData(true, true, 0.2)]
    [InlineData(true, false, 5)]
    public void The_mask_stays_while_the_player_shares_something_but_only_for_a_few_seconds(bool sharing, bool focused, double seconds)
    {
        var mask = client.Find("ProtraitMask");
        (client.Game.sharing, mask.Active) = (sharing, true);
        if (focused) mask.Get<CtlProtraitMask>().OnFocus(true);
        client.Advance(seconds - 0.1);
        Assert.True(mask.Active);
        client.Advance(0.2);
        Assert.Equal((false, false), (mask.Active, client.Game.sharing));
    }

    [Fact]
    public void A_screen_can_block_taps_and_allow_them_again()
    {
        var hook = new CtlSwitchInputHook { blockOnEnable = true };
        New(hook);
        client.Advance(0.1);
        Assert.False(client.UI.allowInputHook);
        hook.allowInputHook();
        Assert.True(client.UI.allowInputHook);
    }

    [Fact]
    public void A_container_is_filled_with_ten_copies_of_a_template()
    {
        var container = New(new CtlDynamicCreate { Item = "Spinner" });
        client.Advance(0.1);
        Assert.Equal(10, container.Children.Count(child => child.Name.StartsWith("Item", StringComparison.Ordinal)));
    }

    [Fact]
    public void The_app_store_ids_of_the_program_and_its_successor_are_copied_from_the_game_state()
    {
        var mirror = new CtlRootVars();
        New(mirror);
        (client.Game.vantorRedirectID, client.Game.activeGoogleID) = ("next", "own");
        // The ids were set after the behaviour was attached, so it has to read them as time
        // passes.
        client.Advance(0.1);
        Assert.Equal(("next", "own", false), (mirror.vantorRedirectID, mirror.activeGoogleID, mirror.vantorRedirect));
    }

    [Fact]
    public void A_text_moves_through_its_box_again_and_again()
    {
        var box = new SceneObject(client.Stage, "box", client.Find("startUI"));
        box.Resize(new(60, 20));
        var text = new SceneObject(client.Stage, "text", box);
        text.Resize(new(500, 20));
        box.Add(new TextAutoPlay { textContent = text, speed = 100 });
        client.Advance(1.5);
        // At a speed of 100, the text has moved about 150 to the left after 1.5 seconds.
        Assert.InRange(text.AnchoredPosition.X, -155, -140);
        // Without a new round, the text would now be at about -175. Instead, it is back near the
        // right edge of the box, which is 60 wide.
        client.Advance(0.25);
        Assert.InRange(text.AnchoredPosition.X, 45, 65);
    }
}
