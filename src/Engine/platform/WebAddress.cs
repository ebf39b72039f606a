namespace Quorvel.Engine;

public static class WebAddress
{
    /// <summary>True for a complete https address. Only these are opened, because some other kinds of addresses start a program or read a file.</summary>
    public static bool IsSafe(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme == Uri.UriSchemeHttps && uri.Host.Length > 0;
}
