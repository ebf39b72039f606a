using System.Runtime.Versioning;
using System.Security.Cryptography;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A key file that Windows encrypts, so that only the logged-in user can read it, and only on this computer.</summary>
public sealed class WindowsKeyStore(string path) : IKeyStore
{
    [SupportedOSPlatform("windows")]
    public byte[] read() => File.Exists(path) ? ProtectedData.Unprotect(SafeFile.Read(path), null, DataProtectionScope.CurrentUser) : null;

    [SupportedOSPlatform("windows")]
    public void write(byte[] key) => SafeFile.Write(path, ProtectedData.Protect(key, null, DataProtectionScope.CurrentUser));

    public string help => "AccountMoved";
}
