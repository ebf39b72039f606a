/*
 * Checks that ServerAddress.TryParse trims spaces and a final slash, lowers the case, strips IPv6
 * brackets and fills in port 4310 when the text has none.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class ServerAddressTests
{
    [Theory]
    [InlineData("example.org", "example.org", 4310)]
    [InlineData("10.0.0.2:99", "10.0.0.2", 99)]
    [InlineData("[::1]:99", "::1", 99)]
    [InlineData("2001:DB8::1", "2001:db8::1", 4310)]
    [InlineData("fe80::1%eth0", "fe80::1%eth0", 4310)]
    [InlineData(" Example.org/ ", "example.org", 4310)]
    public void Addresses_are_read_as_players_write_them(string text, string host, int port)
    {
        Assert.True(ServerAddress.TryParse(text, out var address));
        Assert.Equal(new ServerAddress(host, port), address);
    }

    /// <summary>
    /// A bad port, such as 0 or 70000, makes the whole text invalid; it doesn't fall back to 4310.
    /// </summary>
    [Theory]
    [InlineData("host:port")]
    [InlineData("host:0")]
    [InlineData("host:70000")]
    [InlineData("host:99/path")]
    [InlineData("http://host")]
    [InlineData("a b")]
    [InlineData("")]
    public void Other_texts_arent_addresses(string text) => Assert.False(ServerAddress.TryParse(text, out _));
}
