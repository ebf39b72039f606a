namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class TwoDevicesTests
{
    [Fact, Trait(ClientTrees.Long, "")]
    public void Two_devices_in_turns_lose_nothing_and_double_nothing()
    {
        using var player = new TwoDevices();
        player.Play(8, minutes: 0.5);
        Assert.True(player.Faults.Count == 0, string.Join('\n', player.Faults));
    }
}
