/*
 * Runs two long games with TwoDevices and fails if the player has collected any fault, whose texts
 * then become the message of the assertion.
 */
namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class TwoDevicesTests
{
    [Theory, Trait(ClientTrees.Long, ""), InlineData(true), InlineData(false)]
    public void Nothing_is_lost_or_doubled_between_two_devices_even_if_methods_dont_save_their_changes(bool theyDo)
    {
        using var player = new TwoDevices { AllowsManualSync = theyDo };
        player.Play(8, minutes: 0.5);
        Assert.True(player.Faults.Count == 0, string.Join('\n', player.Faults));
    }

    [Fact, Trait(ClientTrees.Long, "")]
    public void Neither_a_full_disk_nor_a_clock_that_jumps_causes_any_loss()
    {
        using var player = new TwoDevices { DiskFills = true, ClockJumps = true };
        player.Play(6, minutes: 0.5);
        Assert.True(player.Faults.Count == 0, string.Join('\n', player.Faults));
        // Without a refusal or a jump of the clock, the run would pass without having met the
        // conditions it is about.
        Assert.NotEqual(0, player.Refused);
        Assert.Contains("jumps of the clock", player.Deeds.Keys);
    }
}
