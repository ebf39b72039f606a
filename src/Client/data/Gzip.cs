using System.Buffers.Binary;
using System.IO.Compression;

namespace Quorvel.Client;

public static class Gzip
{
    public static byte[] Pack(byte[] bytes)
    {
        using var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest)) gzip.Write(bytes);
        return packed.ToArray();
    }

    /// <summary>Fails on bytes that aren't packed or are damaged, and on those that would grow beyond the limit.</summary>
    public static byte[] Unpack(byte[] bytes, int limit = int.MaxValue)
    {
        using var gzip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
        using var all = new MemoryStream();
        var chunk = new byte[16384];
        for (int read; (read = gzip.Read(chunk)) > 0;)
        {
            if (all.Length + read > limit) throw new InvalidDataException("A packed text is larger than allowed");
            all.Write(chunk, 0, read);
        }

        // The stream ends without a word where damaged bytes seem to ask for more; the last four tell the length.
        if (bytes.Length < 4 || BinaryPrimitives.ReadUInt32LittleEndian(bytes.AsSpan(^4..)) != all.Length) throw new InvalidDataException("A packed text breaks off");
        return all.ToArray();
    }
}
