using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class LngManagerTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public LngManagerTests() => FileIO.persistentPath = folder.Path;

    public void Dispose() => folder.Dispose();

    [Theory]
    [InlineData("EN", "Log in", "")]
    [InlineData("CN", "登录", "Log in")]
    [InlineData("TW", "登入", "Log in")]
    [InlineData("JP", "ログイン", "Log in")]
    [InlineData("DE", "Anmelden", "Log in")]
    [InlineData("FR", "Se connecter", "Log in")]
    [InlineData("ES", "Entrar", "Log in")]
    [InlineData("RU", "Войти", "Log in")]
    [InlineData("AR", "ﻝﻮﺧﺩ", "Log in")]
    public void Texts_come_in_the_players_language_and_in_English(string language, string text, string english)
    {
        var lng = Speak(language);

        Assert.Equal((text, english), (lng.getText("BtnLogin"), lng.getENText("BtnLogin")));
    }

    [Fact]
    public void An_Arabic_text_keeps_its_placeholders() =>
        Assert.Contains(" [1] ", Speak("AR").getText("MaintenanceGlobalStatus"));

    /// <summary>
    /// Some texts of the language table look like parts of a time or a reward, but aren't. They must not change the order in which the real parts are drawn.
    /// The space between an inserted value and the rest of the sentence must stay.
    /// </summary>
    [Fact]
    public void Arabic_times_and_rewards_are_read_from_the_right()
    {
        var lng = Speak("AR");
        var (day, hour, gold, received) = (lng.getText("D"), lng.getText("H"), lng.getText("Gold"), lng.getText("RewardClaimMsg"));

        Assert.Equal($"{hour}23 : {day}6", lng.arrange($"6{day} : 23{hour}", typed: false));
        Assert.Equal(received.Replace("[1]", $"<color=#1BE800FF>+5 {gold}</color> "),
            lng.arrange(received.Replace("[1]", $" <color=#1BE800FF>{gold} +5</color>"), typed: false));
    }

    /// <summary>
    /// The language table also has texts such as "from [1]", in which a value replaces the "[1]". A number with Arabic words after it must not be
    /// mistaken for such a value.
    /// </summary>
    [Theory]
    [InlineData("CouncilWWBuff")]
    [InlineData("BuffInTotal")]
    [InlineData("Reduce")]
    public void A_number_before_Arabic_words_is_drawn_on_their_right(string key)
    {
        var lng = Speak("AR");
        Assert.Equal(lng.getText(key).Trim() + " 4.5%", lng.arrange("4.5%" + lng.getText(key), typed: false));
    }

    /// <summary>If the game searched such a line for its own words, it would stand still for seconds.</summary>
    [Theory, InlineData("قصري Lv. 5، بقي 2 ساعة"), InlineData("Lv. 5"), InlineData("ﺓﺪﻤﻟ Lv. 5 ")]
    public void What_a_player_typed_stays_as_it_is(string typed)
    {
        var line = string.Concat(Enumerable.Repeat(typed, 60));
        Assert.Equal(line, Speak("AR").arrange(line, typed: true));
    }

    [Fact]
    public void A_typed_name_is_joined_where_the_game_has_put_it_into_its_own_words() =>
        Assert.Equal("/home/" + ArabicShaper.Shape("سارة") + "/a.png :ﺓﺭﻮﺼﻟﺍ", Speak("AR").arrange("/home/سارة/a.png :ﺓﺭﻮﺼﻟﺍ", typed: true));

    /// <summary>
    /// The code has its own list of the Arabic words that need a colon when a name follows them. If the language table changes such a word, the
    /// list must change, too.
    /// </summary>
    [Theory]
    [InlineData("MainAttr")]
    [InlineData("Civilization")]
    [InlineData("Brotherhood")]
    public void Arabic_words_that_need_a_colon_before_a_name_are_known(string key) => Assert.True(ArabicWords.IsHead(Speak("AR").getText(key)));

    [Fact]
    public void A_missing_key_gives_an_empty_text_and_is_logged()
    {
        using var log = new LogLines();
        xDebug.allowLog = true;

        Assert.Equal("", Speak("DE").getText("NoSuchKey"));
        Assert.Equal(["多国 key 不存在 NoSuchKey"], log.Errors);
    }

    [Fact]
    public void Stored_updates_add_and_replace_texts_of_their_language()
    {
        folder.Write("DE.bytes", "\uFEFF{\"BtnLogin\":\"Los\",\"New\":\"Eins\\nZwei\",\"Broken\":null,\"Sure\":\"Ja\"}\n");
        var lng = Speak("DE");

        Assert.Equal(("Los", "Eins\nZwei", "Ja"), (lng.getText("BtnLogin"), lng.getText("New"), lng.getText("Sure")));
        Assert.Equal(("Log in", ""), (lng.getENText("BtnLogin"), lng.getENText("New")));
        lng.changeLngName("EN");
        Assert.Equal(("Log in", "", ""), (lng.getText("BtnLogin"), lng.getText("New"), lng.getENText("BtnLogin")));
    }

    [Theory]
    [InlineData("DE", "DE", "Neu\\n", "Log in")]
    [InlineData("DE", "EN", "Anmelden", "Neu\\n")]
    [InlineData("DE", "FR", "Anmelden", "Log in")]
    [InlineData("CN", "EN", "登录", "Log in")]
    public void A_live_update_changes_only_the_texts_of_its_language_and_is_kept(string spoken, string updated, string text, string english)
    {
        var lng = Speak(spoken);

        lng.updateLngData(updated, new XSONObject("{\"BtnLogin\":\"Neu\\n\"}"));

        Assert.Equal((text, english), (lng.getText("BtnLogin"), lng.getENText("BtnLogin")));
        Assert.Equal("Neu\n", Speak(updated).getText("BtnLogin"));
    }

    [Fact]
    public void An_update_for_an_unknown_language_touches_no_file()
    {
        Speak("EN").updateLngData("../EN", new XSONObject("{\"BtnLogin\":\"x\"}"));

        Assert.Empty(Directory.GetFiles(folder.Path));
        Assert.False(File.Exists(Path.Combine(folder.Path, "../EN.bytes")));
    }

    private static LngManager Speak(string language)
    {
        var lng = new LngManager();
        lng.init(language, new DataEngine());
        return lng;
    }
}
