using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A key file that only its owner can read, for machines without a key store of their own.</summary>
public sealed class KeyFile(string path) : IKeyStore
{
    public byte[] read() => File.Exists(path) ? SafeFile.Read(path) : null;

    public void write(byte[] key) => SafeFile.Write(path, key);
}
