using System.Buffers.Binary;
using System.Text;

namespace Quorvel.Client;

/// <summary>
/// One message on the wire, in either direction: its length (4 bytes, big-endian), a tree
/// that isn't enciphered, eight delimiter bytes, and secret bytes, if any.
/// </summary>
public static class Frame
{
    /// <summary>The size of the length field. The length in it doesn't count these bytes.</summary>
    public const int LengthSize = 4;

    /// <summary>Messages larger than this, packed or unpacked, are refused.</summary>
    public const int LargestSize = 64 << 20;

    public static ReadOnlySpan<byte> Delimiter => [0x0F, 0x0F, 0x0F, 0x0F, 0x0F, 0x0F, 0x0F, 0x0F];

    public static int ReadLength(ReadOnlySpan<byte> start) => BinaryPrimitives.ReadInt32BigEndian(start);

    /// <summary>Builds a frame, including its length field.</summary>
    public static byte[] Join(BSONObject naked, ReadOnlySpan<byte> secret = default)
    {
        var open = Text(naked);
        var frame = new byte[LengthSize + open.Length + Delimiter.Length + secret.Length];
        BinaryPrimitives.WriteInt32BigEndian(frame, frame.Length - LengthSize);
        open.CopyTo(frame, LengthSize);
        Delimiter.CopyTo(frame.AsSpan(LengthSize + open.Length));
        secret.CopyTo(frame.AsSpan(LengthSize + open.Length + Delimiter.Length));
        return frame;
    }

    /// <summary>Splits the bytes after the length field. Fails if they hold no delimiter, or no tree before it.</summary>
    public static (BSONObject Naked, byte[] Secret) Split(ReadOnlySpan<byte> frame)
    {
        var end = frame.IndexOf(Delimiter);
        if (end < 0) throw new InvalidDataException("A frame without a delimiter");
        return (Tree(frame[..end]), frame[(end + Delimiter.Length)..].ToArray());
    }

    /// <summary>Turns a tree into secret bytes: packs it together with the command's number, if any, and enciphers the result.</summary>
    public static byte[] Seal(BSONObject secret, byte[] key, uint number = 0)
    {
        using var text = Print(secret);
        return Cipher.Encrypt(Gzip.Pack(text.Text, number), key);
    }

    /// <summary>The tree that <see cref="Seal"/> has sealed. Fails if the bytes were changed or sealed with a different key.</summary>
    public static BSONObject Open(byte[] secret, byte[] key)
    {
        using var text = Gzip.UnpackText(Cipher.Decrypt(secret, key), LargestSize);
        return Tree(text.Text);
    }

    internal static byte[] Text(BSONObject tree)
    {
        using var text = Print(tree);
        return Encoding.UTF8.GetBytes(text.ToString());
    }

    internal static BSONObject Tree(ReadOnlySpan<byte> text) => Tree(Encoding.UTF8.GetString(text));

    private static TextBuffer Print(BSONObject tree)
    {
        var text = tree.ToBuffer();
        text.Remove('\t', '\n');
        return text;
    }

    private static BSONObject Tree(ReadOnlySpan<char> text)
    {
        var tree = new BSONObject(text);
        return tree.IsObject ? tree : throw new InvalidDataException("A frame's text isn't a tree");
    }
}
