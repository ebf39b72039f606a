using System.Runtime.Versioning;
using System.Security.Cryptography;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A key file that Windows encrypts, so that only the logged-in user can read it.</summary>
[SupportedOSPlatform("windows")]
public sealed class WindowsKeyStore(string path) : IKeyStore
{
    public byte[] read() => File.Exists(path) ? ProtectedData.Unprotect(SafeFile.Read(path), null, DataProtectionScope.CurrentUser) : null;

    public void write(byte[] key) => SafeFile.Write(path, ProtectedData.Protect(key, null, DataProtectionScope.CurrentUser));
}
