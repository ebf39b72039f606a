/*
 * Checks how tree text is read and printed, including malformed text, depth limits, very deep
 * trees and hostile sizes. Fixed examples come first; then random trees from RandomTree, which
 * MaskTests uses too, go through each conversion and must print the same text. Garbage is read
 * both by BSONObject and by Plainly, a slow reference parser in this class, and the outcomes must
 * match. The random seeds are fixed, so a failure can be repeated.
 */
using System.Globalization;
using System.Text;
using Quorvel.Client;
using Xunit;
using Xunit.Abstractions;

namespace Quorvel.Tests;

public class TreeTextTests(ITestOutputHelper output)
{
    /// <summary>
    /// Bad text gives a partial tree, not an error. "1 2" is no number, so it becomes null, and
    /// arrays don't print null elements although objects print null fields. A value without a name
    /// reuses the last one, hence two fields "a" for {"a":1,2}, and an unquoted name counts as
    /// empty. Fractions round halves to even, but an exponent without a point, as in 1e3, gives
    /// null.
    /// </summary>
    [Theory]
    [InlineData("""{"a":1,"b":[2,3],"c":"x","d":true,"e":null}""", """{"a":1,"b":[2,3],"c":"x","d":true,"e":null}""")]
    [InlineData(" [ 1 , 2 ]\n", "[1,2]")]
    [InlineData("[1,null,2]", "[1,2]")]
    [InlineData("[1,,2,]", "[1,2]")]
    [InlineData("[1 2]", "[]")]
    [InlineData("[1]x", "[1]")]
    [InlineData("[1][2,3]", "[1,[],3]")]
    [InlineData("[1,[2,3", "[1]")]
    [InlineData("{a:1}", """{"":1}""")]
    [InlineData("""{"a":1,2}""", """{"a":1,"a":2}""")]
    [InlineData("""{"a":1,"a":2}""", """{"a":1,"a":2}""")]
    [InlineData("""{"a":[1]:2}""", """{"a":2}""")]
    [InlineData("""{"a":[1]"b"}""", """{"a":"b"}""")]
    [InlineData("""{"a":"b,}c\"d","e":"\\"}""", """{"a":"b,}c\"d","e":"\\"}""")]
    [InlineData("\"INFINITY\"", "0")]
    [InlineData("TRUE", "true")]
    [InlineData("\"TRUE\"", "\"TRUE\"")]
    [InlineData("\"", "\"\"")]
    [InlineData("2.5", "2")]
    [InlineData("3.5", "4")]
    [InlineData("1.5e3", "1500")]
    [InlineData("1e3", "null")]
    [InlineData("12abc", "null")]
    [InlineData("NaN", "null")]
    [InlineData("9223372036854775807", "9223372036854775807")]
    [InlineData("[-9223372036854775808]", "[-9223372036854775808]")]
    [InlineData("", "null")]
    public void Text_is_parsed_into_a_tree(string text, string printed) => Assert.Equal(printed, new BSONObject(text).ToString());

    /// <summary>
    /// 1e300 throws although 1e3 merely gives null. The error reaches the caller from any depth, so
    /// there is no partial tree.
    /// </summary>
    [Theory]
    [InlineData("9223372036854775808")]
    [InlineData("1e300")]
    [InlineData("1e400")]
    [InlineData("""{"a":[1,{"b":[-9223372036854775809]}]}""")]
    public void A_number_beyond_64_bits_is_an_error(string text) => Assert.Throws<OverflowException>(() => new BSONObject(text));

    /// <summary>
    /// The inner array of the first text is never followed by the end of the outer one, and the
    /// value in the second is replaced by what follows the next colon. Neither number is ever
    /// converted; the test passes if nothing is thrown.
    /// </summary>
    [Theory]
    [InlineData("[[9223372036854775808]")]
    [InlineData("""{"a":[9223372036854775808]:1}""")]
    public void A_number_beyond_64_bits_isnt_an_error_in_an_element_that_is_dropped(string text) => new BSONObject(text);

    [Fact]
    public void Parsing_can_stop_at_a_given_depth_and_can_accept_only_objects_and_arrays()
    {
        const string text = """[[1,2],{"a":3}]""";
        // The root's children are level 0. At maxDepth 0 they are created but stay empty, and at
        // -1 the root itself does.
        Assert.Equal("[[],{}]", BSONObject.Create(text, maxDepth: 0).ToString());
        Assert.Equal("[[1,2],{\"a\":3}]", BSONObject.Create(text, maxDepth: 1).ToString());
        Assert.Equal("[]", BSONObject.Create(text, maxDepth: -1).ToString());

        var baked = BSONObject.Create("""{"a":[1, 2],"b":x}""", maxDepth: -1, storeExcessLevels: true);
        Assert.Equal(BSONObject.Type.BAKED, baked["a"].type);
        // Excess levels keep their text character for character, including the space in [1, 2] and
        // the x, which would otherwise be read as null.
        Assert.Equal("""{"a":[1, 2],"b":x}""", baked.ToString());

        Assert.True(BSONObject.Create("5", strict: true).IsNull);
        Assert.True(BSONObject.Create("[5]", strict: true).IsArray);
    }

    [Fact]
    public void The_indented_form_uses_tabs()
    {
        var tree = new BSONObject("""{"a":1,"b":[2,3],"c":{},"d":[null]}""");
        Assert.Equal("{\n\t\"a\":1,\n\t\"b\":[\n\t\t2,\n\t\t3\n\t],\n\t\"c\":{},\n\t\"d\":[]\n}", tree.ToString(true));
    }

    [Fact]
    public void Levels_beyond_a_hundred_are_not_printed()
    {
        var text = string.Concat(Enumerable.Repeat("[", 103)) + "1" + string.Concat(Enumerable.Repeat("]", 103));
        // 101 of the 103 levels are printed. The rest, including the 1, is left out without an
        // error, so such text doesn't bring back the whole tree.
        Assert.Equal(new string('[', 101) + new string(']', 101), new BSONObject(text).ToString());
    }

    [Fact]
    public void A_tree_gives_the_same_text_whether_it_is_printed_at_once_or_in_several_steps()
    {
        var big = BSONObject.arr;
        // Each number takes 13 digits and a comma, about 5.6 million characters in all, so that
        // printing needs more than one step.
        for (var i = 0; i < 400_000; i++) big.Add(1_000_000_000_000 + i);
        var items = new List<string>();
        for (var steps = big.PrintAsync(); steps.MoveNext();) items.Add(steps.Current);
        Assert.True(items.Count > 1);
        // Each step but the last yields null, meaning that there is more to do; the last yields
        // the whole text.
        Assert.All(items.SkipLast(1), Assert.Null);
        Assert.Equal(big.ToString(), items[^1]);

        for (var steps = big.BakeAsync(); steps.MoveNext();) Assert.Null(steps.Current);
        Assert.Equal(BSONObject.Type.BAKED, big.type);
        Assert.Equal(items[^1], big.ToString());
    }

    [Fact]
    public void Secrets_are_hidden_from_the_log()
    {
        var tree = new BSONObject("""{"a":[{"password":"x"}],"sessionID":[1]}""");
        Assert.Equal("""{"a":[{"password":"***"}],"sessionID":"***"}""", tree.ToLogString());
        // A baked node is only text, so the password has to be found there too and not just among
        // the fields.
        tree["a"].Bake();
        Assert.Equal("""{"a":[{"password":"***"}],"sessionID":"***"}""", tree.ToLogString());
    }

    [Fact]
    public void Random_trees_survive_print_and_parse()
    {
        var random = new Random(1);
        for (var round = 0; round < 2000; round++)
        {
            var tree = RandomTree(random, 0);
            var text = tree.ToString();
            Assert.Equal(text, new BSONObject(text).ToString());
            Assert.Equal(text, new BSONObject(tree.ToString(true)).ToString());
            Assert.Equal(text, tree.deepClone().ToString());
            Assert.Equal(text, BSONObject.binaryToObject(tree.toBinary()).ToString());
        }
    }

    internal static BSONObject RandomTree(Random random, int depth)
    {
        // Below depth 5 only the first four cases, the plain values, can be drawn, so the
        // recursion ends. Above that, half of the nodes are containers.
        var node = random.Next(depth > 5 ? 4 : 8) switch
        {
            0 => BSONObject.CreateStringObject(Word(random)),
            1 => BSONObject.Create(random.NextInt64(long.MinValue, long.MaxValue)),
            2 => BSONObject.Create(random.Next(1000)),
            3 => BSONObject.Create(random.Next(2) == 0),
            4 or 5 => BSONObject.arr,
            _ => BSONObject.obj,
        };
        // The nested draw favours small containers, and Next(0) is allowed and gives 0. In objects
        // a repeated word replaces the earlier field.
        for (var fields = node.isContainer ? random.Next(random.Next(20)) : 0; fields > 0; fields--)
            if (node.IsArray) node.Add(RandomTree(random, depth + 1));
            else node.SetField(Word(random), RandomTree(random, depth + 1));
        return node;
    }

    /// <summary>
    /// The verbatim string contains a backslash and a t, not a tab. Backslashes are doubled because
    /// a single one at the end of a word would escape the closing quote in the printed text.
    /// </summary>
    private static string Word(Random random) => string.Concat(Enumerable.Range(0, random.Next(8)).Select(_ => @"ab é漢{}[],:\t 1"[random.Next(14)])).Replace("\\", "\\\\");

    /// <summary>
    /// Reads a hundred thousand texts, made of random pieces or cut off somewhere, and
    /// compares each result with that of a much simpler parser.
    /// </summary>
    [Fact]
    public void Garbage_is_read_just_as_a_much_simpler_parser_reads_it()
    {
        string[] pieces = ["{", "}", "[", "]", ",", ":", "\"", "\\", " ", "\n", "1", "-", "2.5", "true", "null", "x", "\"a\"", "\"b\":", "[1,2]", "{\"c\":3}", "99999999999999999999"];
        var random = new Random(2);
        for (var round = 0; round < 100_000; round++)
        {
            string text;
            if (round % 4 == 0)
            {
                text = RandomTree(random, 2).ToString();
                // The cut may fall anywhere, from the empty text to the complete one.
                text = text[..random.Next(text.Length + 1)];
            }
            else text = (random.Next(3) == 0 ? "" : random.Next(2) == 0 ? "[" : "{") + string.Concat(Enumerable.Range(0, random.Next(24)).Select(_ => pieces[random.Next(pieces.Length)]));

            var expected = Outcome(() => Plainly(text));
            var actual = Outcome(() => new BSONObject(text).ToString());
            // The assertion shows only the two outcomes, so the text that caused them is written
            // out here.
            if (expected != actual) output.WriteLine($"{round}: {text}");
            Assert.Equal(expected, actual);
        }
    }

    private static string Outcome(Func<string> read)
    {
        try
        {
            return read();
        }
        catch (OverflowException)
        {
            // Turns the error into a value, so that both parsers must overflow on the same texts.
            // Any other exception fails the test.
            return "overflow";
        }
    }

    private const string Blanks = " \r\n\t\uFEFF";

    /// <summary>The simple parser: cuts out each element and reads it separately.</summary>
    private static string Plainly(string text)
    {
        text = text.Trim(Blanks.ToCharArray());
        if (text == "") return "null";
        if (text.ToLowerInvariant() is "true" or "false" or "null") return text.ToLowerInvariant();
        // The last character is dropped without checking that it is a quote, so "abc without its
        // closing quote is read as "ab".
        if (text[0] == '"') return text.Length < 2 ? "\"\"" : $"\"{text[1..^1]}\"";
        if (text[0] is not ('[' or '{')) return PlainNumber(text);

        var isObject = text[0] == '{';
        var elements = new List<string>();
        // Start is where the current element begins, and depth counts the brackets open inside the
        // root, so 0 means directly in it. The key outlives its element, which is how a value
        // without a name gets the previous one.
        var (start, depth, quoted, afterColon, key) = (1, 0, false, false, "");
        for (var i = 1; i < text.Length; i++)
        {
            var c = text[i];
            if (Blanks.Contains(c)) continue;
            // A backslash hides the next character outside strings too.
            if (c == '\\') { i++; continue; }
            if (c == '"' && !quoted)
            {
                quoted = true;
                // A quote directly in an object starts the element anew, so in {"a":[1]"b"} the
                // [1] is forgotten.
                if (depth == 0 && isObject) start = i;
                continue;
            }
            if (quoted && c != '"') continue;
            // Before the colon a string is the name; after it, the string is part of the value and
            // must not change the key.
            if (quoted && depth == 0 && isObject && !afterColon) key = text[(start + 1)..i];
            quoted = false;
            // Each further colon moves the start again, so the last value wins: {"a":[1]:2} gives
            // 2.
            if (c == ':' && isObject && depth == 0) (start, afterColon) = (i + 1, true);
            if (c is '[' or '{') depth++;
            if (c is ']' or '}') depth--;
            // An element ends at a comma directly in the root, or at any character once the depth
            // is below 0. In [1][2,3] the first ] ends 1 at depth -1, the next [ only returns to
            // 0, and the comma cuts out "[2", which reads as []. Then 3 follows, giving [1,[],3].
            if (depth >= 0 && (depth > 0 || c != ',')) continue;
            var element = start < i ? text[start..i].Trim(Blanks.ToCharArray()) : "";
            (start, afterColon) = (i + 1, false);
            if (element == "") continue;
            var value = Plainly(element);
            if (isObject) elements.Add($"\"{key}\":{value}");
            else if (value != "null") elements.Add(value);
        }
        // The bracket is added even if the text never closed it; an element that was still open is
        // lost, so [1,[2,3 gives [1].
        return (isObject ? '{' : '[') + string.Join(',', elements) + (isObject ? '}' : ']');
    }

    private static string PlainNumber(string text)
    {
        if (!double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value)) return "null";
        // Math.Round takes halves to even, and checked makes a value beyond 64 bits throw instead
        // of giving an arbitrary number.
        if (text.Contains('.')) return checked((long)Math.Round(value)).ToString(CultureInfo.InvariantCulture);
        // Throws a FormatException, which Outcome doesn't catch, on forms such as 1e3. The random
        // pieces can't produce an exponent, and new ones shouldn't either.
        return long.Parse(text, CultureInfo.InvariantCulture).ToString(CultureInfo.InvariantCulture);
    }

    [Fact]
    public void A_tree_of_ten_thousand_levels_can_be_read_copied_compared_and_merged()
    {
        const int levels = 10_000;
        // Each level is an object and an array, so 20,000 containers are nested. Code that
        // recursed once per container could overflow the stack, which ends the whole test process
        // instead of failing one test.
        var text = new StringBuilder().Insert(0, "{\"a\":[", levels).Append("1").ToString() + new StringBuilder().Insert(0, "]}", levels);
        var tree = new XSONObject(text);
        var copy = tree.deepClone();
        Assert.True(tree.Equals(copy));
        Assert.True(tree.Copy().IsObject);
        Assert.Equal(tree.GetHashCode(), copy.GetHashCode());
        tree.ToBSONObject().ToXSONObject().Merge(copy);
        copy.Merge(tree);

        var depth = 0;
        // Each step passes one object and one array; the innermost element is the number 1, where
        // looking up "a" gives null and ends the loop.
        for (var node = copy; node["a"] is { } inner; node = inner[0]) depth++;
        Assert.Equal(levels, depth);
    }

    [Fact]
    public async Task A_megabyte_of_garbage_is_read_within_seconds()
    {
        foreach (var piece in new[] { "[", "{\"a\":", "[[]x", "[1][", "x[]", "\"", "\\", "{\"a\":[1]:", "]", "   [x" })
        {
            // Each text has about a million characters, so a parser that rescanned the rest at
            // each bracket would need far longer than the limit.
            var text = "[" + string.Concat(Enumerable.Repeat(piece, 1_000_000 / piece.Length));
            await Task.Run(() => new BSONObject(text)).WaitAsync(TimeSpan.FromSeconds(20));
        }
    }
}
