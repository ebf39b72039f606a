/*
 * Checks the table of translated texts: how texts are read, which faults are reported, and how
 * references, families of keys and missing names are filled in. A key stands on a line of its own,
 * with indented lines for its languages below it, or one line with "*" for all languages. The
 * helper Read only reads; tests of references and comparisons between keys call Join afterwards,
 * and the test of missing names calls Name. Errors, warnings and ToJson then show the result.
 */
using Quorvel.Pack;
using Xunit;

namespace Quorvel.Tests;

public sealed class TextTableTests
{
    private const string Good = """
        # A remark
        Hours
          EN " [1] h"
          CN [1]小时
          TW [1]小時
          JP [1]時間
          DE " [1] Std."
          FR " [1] h"
          ES " [1] h"
          RU " [1] ч"
          AR [1] ساعة
        """;

    [Fact]
    public void Texts_are_written_unchanged_and_quotes_preserve_leading_spaces()
    {
        // The source holds a backslash and an n, not a line break. The JSON must hold the same two
        // characters, which a JSON reader turns into a line break.
        var table = Read(Good.Replace("[1]小时", "第一行\\n[1]"));

        Assert.Empty(table.Errors);
        Assert.Contains("\"Hours\":{\"EN\":\" [1] h\",\"CN\":\"第一行\\n[1]\",", table.ToJson());
    }

    [Theory]
    [InlineData("  RU \" [1] ч\"\n", "", "(2)", "lacks RU")]
    [InlineData("  RU \" [1] ч\"", "  RU", "(2)", "lacks RU")]
    [InlineData("[1]小時", "[2]小時", "(2)", "TW has the marks \"[2]\"")]
    [InlineData("[1]小時", "<color=#A12727>[1]</color>", "(2)", "TW has the marks")]
    [InlineData("[1]小時", "[1] \\t", "(2)", "no backslash")]
    [InlineData("[1]時間", "\" [1] h\"", "(2)", "JP is still English")]
    [InlineData("  JP", "  CN", "(6)", "has CN twice")]
    [InlineData("  JP", "  IT", "(6)", "expected a language")]
    [InlineData("  AR [1] ساعة", "  AR [1] ساعة\nHours", "(12)", "is already at a.txt(2)")]
    [InlineData("Hours", "Two hours", "(2)", "isn't a key")]
    [InlineData("\" [1] h\"\n  ES", "L'heure [1]\n  ES", "(2)", "FR has \"'\"")]
    [InlineData("\" [1] ч\"", "[1] - ч", "(2)", "RU has \"-\"")]
    [InlineData("\" [1] h\"\n  ES", "Tu t’enfuis [1]\n  ES", "(2)", "FR has \"Tu\"")]
    [InlineData("\" [1] ч\"", "Можешь [1]", "(2)", "RU has \"Можешь\"")]
    public void Each_fault_is_reported_with_its_line(string from, string to, string line, string problem)
    {
        Assert.Contains(from, Good);
        Assert.Contains(Read(Good.Replace(from, to)).Errors, error => error.StartsWith("a.txt" + line) && error.Contains(problem));
    }

    [Fact]
    public void Only_chat_messages_may_address_players_informally()
    {
        // One informal word in Russian and one in French give two errors under the key Hours, and
        // none once the key is TalkHours.
        var friendly = Good.Replace("\" [1] ч\"", "Твои [1] ч").Replace("\" [1] h\"\n  ES", "Tes [1] h\n  ES");
        Assert.Equal(2, Read(friendly).Errors.Count);
        Assert.Empty(Read(friendly.Replace("Hours", "TalkHours")).Errors);
    }

    [Fact]
    public void A_text_may_contain_other_texts()
    {
        var table = Read(Good + "\nWait\n  * {Hours}: {Hours}!\nLost\n  * {Nowhere}");
        table.Join();
        // The reference is replaced by the text of the same language, with its leading space;
        // hence the two spaces after the English colon.
        Assert.Contains("\"Wait\":{\"EN\":\" [1] h:  [1] h!\",\"CN\":\"[1]小时: [1]小时!\"", table.ToJson());
        Assert.Contains(table.Errors, error => error.StartsWith("a.txt(14)") && error.Contains("{Nowhere}"));
    }

    [Fact]
    public void Texts_that_are_equal_in_English_must_be_equal_in_every_language()
    {
        var table = Read(Good + "\n" + Good.Replace("Hours", "Again") + "\n" + Good.Replace("Hours", "Time").Replace("Std.", "Stunden"));
        table.Join();
        Assert.StartsWith("a.txt(24): error TEXT: Time is Hours in English, but not in DE", Assert.Single(table.Errors));
    }

    [Fact]
    public void A_family_of_keys_has_a_text_for_each_matching_row_of_a_table()
    {
        var rows = new RowTables();
        rows.Read("b.txt", """
            table Goods
              text    kind colour
              number  price

            item   kind   colour  price
            good1  sword  Red     5
            good2  sword  Blue    7
            good3  cup    Blue    9
            """.Split('\n'));
        // The inner braces are resolved first: for good1, {{colour}} becomes {Red}, which is the
        // key of the text "red". good2 also matches the family, but its own text Excalibur wins.
        const string Texts = "\nRed\n  * red\nBlue\n  * blue\ngood2Name\n  * Excalibur\nGo!\n  * Go";
        var table = Read(Good + Texts + "\n{Goods kind=sword}Name\n  * A {{colour}} sword for {price}");
        table.Join(rows);
        Assert.Empty(table.Errors);
        Assert.Contains("\"good1Name\":{\"EN\":\"A red sword for 5\"", table.ToJson());
        Assert.Contains("\"good2Name\":{\"EN\":\"Excalibur\"", table.ToJson());
        Assert.DoesNotContain("good3", table.ToJson());

        var wrong = Read(Good + Texts + "\n{Goods kind=hat}Name\n  * Hat\n{Goods kind=cup}Name\n  * Cup {weight}\n{Goods colour=Blue}Name\n  * Blue");
        wrong.Join(rows);
        Assert.Equal(3, wrong.Errors.Distinct().Count());
        Assert.Contains(wrong.Errors, error => error.Contains("no row with \"hat\" as kind"));
        Assert.Contains(wrong.Errors, error => error.Contains("{weight}"));
        Assert.Contains(wrong.Errors, error => error.Contains("good3Name is already at a.txt(22)"));
    }

    [Fact]
    public void Texts_without_a_translation_are_English_in_a_draft()
    {
        // An empty DE line counts as missing, so DE is among the languages that Later lacks.
        // Missing translations are only a warning in a draft, but a text without English stays an
        // error, as there is nothing to fall back on.
        var table = Read(Good + "\nWait\n  * {Later} {Later}\nLater\n  EN \" [1] h\"\n  DE\nNone\n  DE Nichts", isDraft: true);
        table.Join();
        Assert.Contains("\"Wait\":{\"EN\":\" [1] h  [1] h\",\"CN\":\" [1] h  [1] h\"", table.ToJson());
        Assert.Equal("a.txt(14): warning TEXT: Later lacks CN, TW, JP, DE, FR, ES, RU, AR", Assert.Single(table.Warnings));
        Assert.StartsWith("a.txt(17): error TEXT: None lacks EN", Assert.Single(table.Errors));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_new_item_without_a_name_is_named_after_its_row_and_reported(bool isDraft)
    {
        // The second row gets item2Name, and its name silkCord is split at the capital into "Silk
        // Cord". The first keeps its own text. The name is filled in even when its absence is an
        // error.
        var (rows, table) = (new RowTables(), Read(Good + "\nitem1Name\n  * Plume", isDraft));
        rows.Read("b.txt", ["table Items text", "Feather  light", "silkCord  light"]);
        table.Name(RowNames.Of(rows));
        Assert.Contains("item2Name", Assert.Single(isDraft ? table.Warnings : table.Errors));
        Assert.Contains("\"item1Name\":{\"EN\":\"Plume\"", table.ToJson());
        Assert.Contains("\"item2Name\":{\"EN\":\"Silk Cord\",\"CN\":\"Silk Cord\"", table.ToJson());
    }

    private static TextTable Read(string source, bool isDraft = false)
    {
        var table = new TextTable(isDraft);
        table.Read("a.txt", source.Split('\n'));
        return table;
    }
}
