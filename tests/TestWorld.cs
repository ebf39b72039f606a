namespace Quorvel.Tests;

/// <summary>One game server for all tests that only need some world to play in. It starts when the first of them needs it.</summary>
public static class TestWorld
{
    private static readonly Lazy<TestServer> started = new(() => Afterwards.Ending(new TestServer()));

    public static TestServer Server => started.Value;
}
