using Quorvel.Client;

namespace Quorvel.Tests;

public class ServerAddressTests
{
    [Theory]
    [InlineData("example.org", "example.org", 4310)]
    [InlineData("10.0.0.2:99", "10.0.0.2", 99)]
    [InlineData("[::1]:99", "::1", 99)]
    [InlineData("2001:db8::1", "2001:db8::1", 4310)]
    public void Addresses_are_read_as_players_write_them(string text, string host, int port)
    {
        Assert.True(ServerAddress.TryParse(text, out var address));
        Assert.Equal(new ServerAddress(host, port), address);
    }

    [Theory]
    [InlineData("host:port")]
    [InlineData("host:99/path")]
    [InlineData("a b")]
    [InlineData("")]
    public void Other_texts_arent_addresses(string text) => Assert.False(ServerAddress.TryParse(text, out _));
}
