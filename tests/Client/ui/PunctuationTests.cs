/*
 * Checks how lines that the game has put together are rewritten to the typographic habits of the
 * player's language: spaces around signs, digit separators, quotes, dashes, and some words such as
 * level or points. Each row of the theory passes one line and a language code straight to
 * Punctuation.Write and compares the whole result, so a change to one rule can break rows that
 * were written for another. The fact goes through LngManager.arrange instead, where a flag tells
 * the player's own words from the game's. The tests share no state and can run in any order.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// Whether a spaced plus is a sum or a sign depends on what stands before it, even across a color
/// tag. After a number it keeps a no-break space, so "145K + 100" ends in "+_100", while after a
/// word "Attack + 18%" becomes "Attack +18%". Russian nouns also follow the number: 20 takes
/// "очков", 22 "очка" and 1 "очко".
/// </summary>
public class PunctuationTests
{
    /// <summary>In the second text of each case, "_" stands for a no-break space.</summary>
    [Theory]
    [InlineData("EN", "Gold income : 1,234,567 + 2.5%", "Gold income: 1,234,567 +_2.5%")]
    [InlineData("EN", "Attack<color=#005C00> + 18%</color>, 145K + 100", "Attack<color=#005C00> +18%</color>, 145K +_100")]
    [InlineData("EN", "Winter's Coming", "Winter’s Coming")]
    [InlineData("JP", "+ 130 %", "+130%")]
    [InlineData("DE", "Gold : 1,234,567<color=#005C00> + 2.5%</color>", "Gold: 1.234.567<color=#005C00> +_2,5_%</color>")]
    [InlineData("DE", "Angriff + <color=#005C00>20</color>%, 7 T", "Angriff +<color=#005C00>20</color>_%, 7 T")]
    [InlineData("FR", "Marine: Or : 1,234 (30 %)", "Marine_: Or_: 1_234 (30_%)")]
    [InlineData("RU", "+8250", "+8_250")]
    [InlineData("RU", "Lv. 5", "Ур._5")]
    [InlineData("RU", "Дом шпионов\nLv. 4", "Дом шпионов\nУр._4")]
    [InlineData("RU", "Галера: РазмахLv.1 +1", "Галера: Размах ур._1 +1")]
    [InlineData("RU", "+60 Exp", "+60 опыта")]
    [InlineData("RU", "Тяжёлая пехота Атака +5% | +20 Очки", "Тяжёлая пехота: Атака +5_% | +20 очков")]
    [InlineData("ES", "Infantería ligera Vida +4%", "Infantería ligera: Vida +4_%")]
    [InlineData("JP", "攻城兵器 体力 +10%", "攻城兵器：体力 +10%")]
    [InlineData("TW", "海軍 攻擊 +7%", "海軍：攻擊 +7%")]
    [InlineData("FR", "Armée de l’air Attaque +6%", "Armée de l’air_: Attaque +6_%")]
    [InlineData("DE", "Günstigere Militärbauten +1%", "Günstigere Militärbauten +1_%")]
    [InlineData("RU", "Флот - Галера", "Флот — Галера")]
    [InlineData("EN", "Navy - Galley", "Navy – Galley")]
    [InlineData("RU", "+22 Очки, +1 Очки", "+22 очка, +1 очко")]
    [InlineData("RU", "Место #2", "Место: 2")]
    [InlineData("JP", "順位 #2", "順位：2")]
    [InlineData("FR", "Plus d’or (10% de plus); pour tous", "Plus d’or (10_% de plus)_; pour tous")]
    [InlineData("FR", "villes perdues : Rome; soldats tombés : 1,258; fin", "villes perdues_: Rome_; soldats tombés_: 1_258_; fin")]
    [InlineData("JP", "金貨の生産が増える(<color=#005C00>10%</color>アップ); 全プレイヤーに", "金貨の生産が増える（<color=#005C00>10%</color>アップ）。全プレイヤーに")]
    [InlineData("CN", "各国一较高下（持续一天）; 所有玩家", "各国一较高下（持续一天）。所有玩家")]
    [InlineData("RU", "Макс. Честь 2,600", "Макс. честь 2_600")]
    [InlineData("RU", "Флот <color=#9E1B1B>Атака</color> + <color=#005C00>20</color>%, 1 д", "Флот: <color=#9E1B1B>Атака</color> +<color=#005C00>20</color>_%, 1_д")]
    [InlineData("ES", "+1,060 Exp", "+1.060 exp.")]
    [InlineData("JP", "+60 Exp", "経験値+60")]
    [InlineData("CN", "+60 Exp", "+60 经验")]
    [InlineData("CN", "轻步兵, 重步兵 : 攻击<color=#005C00> + 20%</color>, 1 天", "轻步兵、重步兵：攻击<color=#005C00>+20%</color>，1天")]
    [InlineData("JP", "軽歩兵 : 攻撃力<color=#005C00> + 20%</color>, 1 日", "軽歩兵：攻撃力<color=#005C00>+20%</color>、1日")]
    [InlineData("TW", "25分 : 0秒", "25分鐘")]
    [InlineData("DE", "TempoLv.1 +1", "Tempo Lv._1 +1")]
    [InlineData("FR", "Lv. 5, VIP Lv. 10", "Niv._5, VIP Niv._10")]
    [InlineData("FR", "Attaque +300: niveau 2 dans 4 heures", "Attaque +300_: niveau_2 dans 4_heures")]
    [InlineData("EN", "+ 100 %", "+100%")]
    [InlineData("FR", "+ 100 %", "+100_%")]
    [InlineData("EN", "Bonus: 10% !", "Bonus: 10%!")]
    [InlineData("FR", "Bonus : 10% !", "Bonus_: 10_%_!")]
    [InlineData("AR", "?", "؟")]
    [InlineData("AR", "10% !", "10%!")]
    [InlineData("AR", "ﺔﻋﺮﺳ +10 %", "ﺔﻋﺮﺳ +10%")]
    // Times, versions, names with digits, and numbers in Arabic texts stay as they are.
    [InlineData("DE", "6T : 23h 2:30:00 v1.25.300 Guest634645", "6T : 23h 2:30:00 v1.25.300 Guest634645")]
    [InlineData("AR", "1,234 : 5%", "1,234 : 5%")]
    public void Punctuation_and_numbers_follow_the_players_language(string language, string made, string drawn) =>
        Assert.Equal(drawn.Replace('_', '\u00A0'), Punctuation.Write(made, language));

    /// <summary>
    /// The same line goes in twice and only the flag differs, so the flag alone must account for
    /// the different results.
    /// </summary>
    [Fact]
    public void What_a_player_typed_stays_as_it_is()
    {
        // Without a call to init, only the language's name is set here, and arrange has to manage
        // with that.
        var german = new LngManager { lngName = "DE" };
        // German rules would alter both the space before the colon and the comma, so this fails if
        // typed text is rewritten at all.
        Assert.Equal("Gold : 1,234", german.arrange("Gold : 1,234", typed: true));
        // The space before the colon goes and the grouping comma becomes a point. Without this
        // check, an arrange that did nothing would pass.
        Assert.Equal("Gold: 1.234", german.arrange("Gold : 1,234", typed: false));
    }
}
