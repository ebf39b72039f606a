using System.Net;

namespace Quorvel.Tests;

/// <summary>The player reaches the server in all the ways in which friends reach each other over the internet.</summary>
public sealed class InternetTests : PlayedGame
{
    /// <summary>The server knows only the address at which the router has reached it. From outside, that address would lead nowhere.</summary>
    [AddressFact("127.0.0.2")]
    public void A_player_outside_plays_through_a_router_that_forwards_the_servers_three_ports()
    {
        using var router = new Relay(server, "127.0.0.2");
        PlayAt("127.0.0.2");
    }

    /// <summary>The game uses IPv6 because the server's IPv4 address is dead. But the server sees only the router's own connections, which use IPv4.</summary>
    [AddressFact("::1")]
    public void A_game_stays_with_IPv6_if_a_router_turns_its_connections_into_IPv4_ones()
    {
        using var router = new Relay(server, "::1");
        PlayAt("[::1]");
        game.ipv6Force = true;
        Upload();
        Assert.Equal((true, 0), (game.r.ipv6Only, game.r.failedTimes));
    }

    [AddressFact("::1")]
    public void A_server_that_listens_on_all_addresses_accepts_players_over_IPv4_and_IPv6()
    {
        server.Listen = IPAddress.IPv6Any;
        server.Restart();
        // The game keeps the name, because the address behind it may change.
        PlayAt("localhost");
        // If the IPv4 address fails later, the game may try the IPv6 address.
        Assert.True(game.r.serverAllowIPV6);
        PlayAt("[::1]");
    }

    [AddressFact("127.0.0.2")]
    public void A_server_that_was_started_with_a_host_name_sends_its_players_there()
    {
        server.PublicHost = "127.0.0.2";
        server.Restart();
        using var router = new Relay(server, "127.0.0.2");
        KillAndStart();
        client.Until(() => game.a.isConnected && game.rtsX.isConnected, 30);
        AssertIsAt("127.0.0.2");
    }

    /// <summary>Plays at the address with the city, the chat and a battle map.</summary>
    private void PlayAt(string host)
    {
        server.Host = host;
        KillAndStart();
        Upload();
        var line = $"Hello from {host}";
        client.Until(() => game.a.isConnected, 30);
        client.UI.setPopupUI(client.UI.chatUI, "");
        client.Advance(0.1);
        client.UI.ctlChatUI.msg = line;
        client.UI.ctlChatUI.sendMessage();
        client.Until(() => game.a.worldMsgReceived.list.Any(message => message["Content"].str == line), 30);
        CloseScreen();
        EnterMatch();
        AssertIsAt(host.Trim('[', ']'));
    }

    /// <summary>Checks to which host the game sends its commands, and where it looks for the chat and the battle maps.</summary>
    private void AssertIsAt(string host) => Assert.All([game.r.xioServerAddr, game.r.msgServerAddr, game.r.rtsServerAddr], place => Assert.Equal(host, place));
}
