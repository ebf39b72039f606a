using System.Buffers;
using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Quorvel.Client;

public static class Gzip
{
    public static byte[] Pack(byte[] bytes)
    {
        using var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest)) gzip.Write(bytes);
        return packed.ToArray();
    }

    private const int NumberAt = 4;

    /// <summary>Other clients may pack their requests with a library that writes the time there, in seconds since 1970. No command has such a high number.</summary>
    private const uint HighestNumber = 100_000_000;

    /// <summary>How many bytes are packed or unpacked at a time. Most messages are much smaller.</summary>
    private const int Part = 16384;

    /// <summary>
    /// Packs a text as UTF-8, converting it part by part to save memory. The number is stored in the header, in place of the file's time.
    /// </summary>
    public static byte[] Pack(ReadOnlySpan<char> text, uint number = 0)
    {
        using var packed = new MemoryStream();
        var part = ArrayPool<byte>.Shared.Rent(Part);
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest))
        {
            var letters = Encoding.UTF8.GetEncoder();
            for (var isDone = false; !isDone;)
            {
                letters.Convert(text, part, flush: true, out var read, out var written, out isDone);
                gzip.Write(part, 0, written);
                text = text[read..];
            }
        }
        ArrayPool<byte>.Shared.Return(part);
        var bytes = packed.ToArray();
        BinaryPrimitives.WriteUInt32LittleEndian(bytes.AsSpan(NumberAt), number);
        return bytes;
    }

    /// <summary>The number in the header of packed bytes, or 0 if there is none.</summary>
    public static uint Number(ReadOnlySpan<byte> packed) =>
        packed.Length >= NumberAt + sizeof(uint) && BinaryPrimitives.ReadUInt32LittleEndian(packed[NumberAt..]) is <= HighestNumber and var number ? number : 0;

    /// <summary>Fails if the bytes aren't packed, are damaged, or would grow beyond the limit.</summary>
    public static byte[] Unpack(byte[] bytes, int limit)
    {
        using var all = new MemoryStream();
        Unpack(bytes, limit, all.Write);
        return all.ToArray();
    }

    /// <summary>Unpacks a text into borrowed memory. Fails in the same cases as <see cref="Unpack(byte[], int)"/>.</summary>
    public static TextBuffer UnpackText(byte[] bytes, int limit)
    {
        var text = new TextBuffer();
        try
        {
            var letters = Encoding.UTF8.GetDecoder();
            Unpack(bytes, limit, part => text.Append(part, letters));
            return text;
        }
        catch
        {
            text.Dispose();
            throw;
        }
    }

    private static void Unpack(byte[] bytes, int limit, Action<ReadOnlySpan<byte>> take)
    {
        using var gzip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
        var (part, length) = (ArrayPool<byte>.Shared.Rent(Part), 0L);
        for (int read; (read = gzip.Read(part)) > 0;)
        {
            if ((length += read) > limit) throw new InvalidDataException("A packed text is larger than allowed");
            take(part.AsSpan(0, read));
        }
        ArrayPool<byte>.Shared.Return(part);

        // Damaged bytes may end too early without an error, so the length must match the one in the last four bytes.
        if (bytes.Length < 4 || BinaryPrimitives.ReadUInt32LittleEndian(bytes.AsSpan(^4..)) != length) throw new InvalidDataException("A packed text is incomplete");
    }
}
