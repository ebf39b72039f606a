namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class TwoDevicesTests
{
    [Theory, Trait(ClientTrees.Long, ""), InlineData(true), InlineData(false)]
    public void Two_devices_taking_turns_lose_nothing_and_double_nothing_whether_deeds_ask_for_saves_or_not(bool theyDo)
    {
        using var player = new TwoDevices { AllowsManualSync = theyDo };
        player.Play(8, minutes: 0.5);
        Assert.True(player.Faults.Count == 0, string.Join('\n', player.Faults));
    }

    [Fact, Trait(ClientTrees.Long, "")]
    public void Neither_a_full_disk_nor_a_clock_that_jumps_takes_anything_from_anybody()
    {
        using var player = new TwoDevices { DiskFills = true, ClockJumps = true };
        player.Play(6, minutes: 0.5);
        Assert.True(player.Faults.Count == 0, string.Join('\n', player.Faults));
        Assert.NotEqual(0, player.Refused);
        Assert.Contains("jumps of the clock", player.Deeds.Keys);
    }
}
