/*
 * Turns the command line into the settings of a server. Read first collects pairs of names and
 * values, then checks each value and fills in what wasn't given. The first mistake ends it with a
 * FormatException, whose message the program prints above the help.
 */
using System.Globalization;
using System.Net;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Reads the options with which the server is started as a program of its own.</summary>
internal static class ServerOptions
{
    public const string Help = """
        The game server of Quorvel, on its own

          --data FOLDER       keep the world in this folder (required)
          --port NUMBER       the first of three ports: game, chat and battle maps (4310)
          --listen ADDRESS    listen on this address (127.0.0.1); 0.0.0.0 stands for all IPv4 addresses, and :: for all IPv4 and IPv6 addresses
          --host NAME         send clients to this host; without it, they stay with the one that they have reached
          --help              print this text
        """;

    /// <summary>The highest first port: the other two come right after it.</summary>
    private const int HighestPort = IPEndPoint.MaxPort - 2;

    /// <summary>
    /// The option --help is absent, because the program answers it before it calls Read.
    /// </summary>
    private static readonly string[] names = ["--data", "--port", "--listen", "--host"];

    /// <exception cref="FormatException">An option is wrong. The message names it, and says why.</exception>
    public static ServerSettings Read(string[] arguments)
    {
        var chosen = new Dictionary<string, string>();
        for (var at = 0; at < arguments.Length; at += 2)
        {
            var name = arguments[at];
            if (!names.Contains(name)) throw new FormatException($"Unknown option: {name}");
            // The length is tested first, since the last name may have nothing after it. A value
            // can't begin with two hyphens, so "--data --port 5000" reports that --data needs a
            // value instead of using a folder named "--port".
            if (at + 1 == arguments.Length || arguments[at + 1] is "" or ['-', '-', ..]) throw new FormatException($"{name} needs a value");
            // If an option is given twice, the last value counts.
            chosen[name] = arguments[at + 1];
        }
        if (!chosen.TryGetValue("--data", out var folder)) throw new FormatException("--data is missing");
        var (port, listen) = (ServerAddress.UsualPort, IPAddress.Loopback);
        // NumberStyles.None accepts digits only, so a sign or a blank is refused and the port
        // can't be negative. The highest one, 65533, leaves 65534 and 65535 for the other two.
        if (chosen.TryGetValue("--port", out var number) && !(int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out port) && port <= HighestPort))
            throw new FormatException($"--port needs a number up to {HighestPort}, because the server also uses the next two ports, not {number}");
        // .NET would ignore the port in "[::]:5000".
        if (chosen.TryGetValue("--listen", out var address) && (address.Contains("]:") || !IPAddress.TryParse(address, out listen)))
            throw new FormatException($"--listen needs an IP address such as 0.0.0.0, not {address}");
        // The two addresses that stand for all are good for listening, but clients can't be sent
        // to them.
        if (chosen.TryGetValue("--host", out var host) && (host is "0.0.0.0" or "::" || Uri.CheckHostName(host) == UriHostNameType.Unknown))
            throw new FormatException($"--host needs a name or an address that players can reach, without a port, such as example.org, not {host}");
        // Port 5000 gives 5000, 5001 and 5002. Port 0 stays 0 for all three, so that each listener
        // takes any free port; adding to it would ask for ports 1 and 2.
        return new ServerSettings
        {
            Folder = folder, Listen = listen, TellsNews = true, MakesCopies = true, PublicHost = host,
            GamePort = port, ChatPort = port == 0 ? 0 : port + 1, RealTimePort = port == 0 ? 0 : port + 2,
        };
    }
}
