namespace Quorvel.Client;

/// <summary>The address of a game server. Players write it as "example.org", "example.org:4310", "::1" or "[::1]:4310".</summary>
public readonly record struct ServerAddress(string Host, int Port)
{
    /// <summary>The port that a server uses unless it is told otherwise.</summary>
    public const int UsualPort = 4310;

    public override string ToString()
    {
        var host = Host.Contains(':') ? $"[{Host}]" : Host;
        return Port == UsualPort ? host : $"{host}:{Port}";
    }

    public static bool TryParse(string text, out ServerAddress address)
    {
        (address, text) = (default, text.Trim());
        if (Uri.CheckHostName(text) == UriHostNameType.IPv6 && text[0] != '[') text = $"[{text}]";
        if (!Uri.TryCreate("tcp://" + text, UriKind.Absolute, out var place)) return false;
        if (place.PathAndQuery is not ("" or "/") || place.UserInfo != "" || place.DnsSafeHost == "" || place.Port == 0) return false;
        address = new ServerAddress(place.DnsSafeHost, place.IsDefaultPort || place.Port < 0 ? UsualPort : place.Port);
        return true;
    }
}
