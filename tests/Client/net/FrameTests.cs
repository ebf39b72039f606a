/*
 * Checks the format of a frame, which Join builds and Split takes apart, and the encryption of its
 * secret part, which Seal makes and Open reverses. The tests are independent of each other and
 * need no connection.
 */
using System.Text;
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class FrameTests
{
    private static readonly byte[] key = Encoding.Latin1.GetBytes("ABCDEFGHIJKLMNOP");

    [Fact]
    public void The_parts_of_a_frame_are_length_then_unencrypted_tree_then_delimiter_then_secret_bytes()
    {
        var naked = ScriptedServer.Tree("""{"c":"pelmo","v":"12345678901234567890"}""");

        var frame = Frame.Join(naked, [1, 2, 3]);

        // The length is big-endian and doesn't count its own four bytes: 40 for the tree, 8 for
        // the delimiter and 3 secret bytes make 51, or 0x33.
        Assert.Equal("00000033", Convert.ToHexString(frame[..4]));
        Assert.Equal(naked.ToString(), Encoding.UTF8.GetString(frame[4..^11]));
        Assert.Equal("0F0F0F0F0F0F0F0F010203", Convert.ToHexString(frame[^11..]));
    }

    [Fact]
    public void Tabs_and_line_feeds_are_removed_and_all_other_characters_arrive()
    {
        var tree = BSONObject.obj;
        tree.SetField("text", "a\tb\nc\rÄ東");
        Assert.Equal("abc\rÄ東", Frame.Open(Frame.Seal(tree, key), key)["text"].str);
    }

    [Fact]
    public void Long_texts_arrive_intact_even_if_a_buffer_ends_in_the_middle_of_a_letter()
    {
        // The pair takes 3 + 2 bytes in UTF-8, about 100,000 in total. Starts of 0, 1 and 2 bytes
        // shift the letters against the borders of a buffer.
        foreach (var start in new[] { "", "x", "xy" })
        {
            var text = start + string.Concat(Enumerable.Repeat("東é", 20_000));
            var tree = BSONObject.obj;
            tree.SetField("text", text);
            Assert.Equal(text, Frame.Open(Frame.Seal(tree, key), key)["text"].str);
        }
    }

    [Fact]
    public void Only_the_first_delimiter_ends_the_unencrypted_tree()
    {
        // The secret contains the delimiter's eight bytes itself, and Split must leave them alone.
        var secret = new byte[] { 1, 15, 15, 15, 15, 15, 15, 15, 15, 2 };
        var (naked, rest) = Frame.Split(Frame.Join(ScriptedServer.Tree("""{"c":"x"}"""), secret).AsSpan(Frame.LengthSize));
        Assert.Equal("x", naked["c"].str);
        Assert.Equal(secret, rest);
    }

    [Fact]
    public void Secret_bytes_with_one_changed_bit_cant_be_opened()
    {
        // The fixed seed makes a failure repeatable, and the growing list varies the length of the
        // secret.
        var random = new Random(1);
        for (var length = 0; length < 60; length++)
        {
            var numbers = string.Join(',', Enumerable.Range(0, length).Select(_ => random.Next(100_000)));
            var secret = Frame.Seal(new BSONObject("{\"request\":\"success\",\"numbers\":[" + numbers + "],\"last\":1}"), key);
            for (var at = 0; at < secret.Length; at++)
            {
                // The second flip below restores the byte, so exactly one bit is wrong at a time.
                secret[at] ^= 1;
                Assert.ThrowsAny<Exception>(() => Frame.Open(secret, key));
                secret[at] ^= 1;
            }
        }
    }
}
