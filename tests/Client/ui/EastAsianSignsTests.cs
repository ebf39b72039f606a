/*
 * Checks how finished Chinese and Japanese texts are corrected before they are drawn, by comparing
 * each made text with the expected one.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class EastAsianSignsTests
{
    /// <summary>
    /// The same sign is treated by its surroundings. A colon after a word becomes full-width, but
    /// between two units of time it disappears, and a part that is zero goes with it: "0分 : 45秒"
    /// becomes "45秒". Commas within numbers such as 1,234,500 stay, as does a wholly English text.
    /// Color tags must survive unchanged, even where a space or sign next to them is replaced.
    /// </summary>
    [Theory]
    [InlineData("攻撃力 +10: 軽歩兵, 重歩兵", "攻撃力 +10：軽歩兵、重歩兵")]
    [InlineData("弓兵: 狙い", "弓兵：狙い")]
    [InlineData("主効果 : <color=#005C00>金貨</color>, 資材", "主効果：<color=#005C00>金貨</color>、資材")]
    [InlineData("兵舎 Lv. 11, 化学", "兵舎 Lv. 11、化学")]
    [InlineData("帆布 (アイテム)", "帆布（アイテム）")]
    [InlineData("攻撃力 + 20%, 1 日", "攻撃力+20%、1日")]
    [InlineData("<color=#A12727>攻撃力</color> +\u00A0<color=#005C00>20</color>%", "<color=#A12727>攻撃力</color>+<color=#005C00>20</color>%")]
    [InlineData("金貨<color=#005C00> + 7%</color> (主効果の10%)", "金貨<color=#005C00>+7%</color>（主効果の10%）")]
    [InlineData("熟練度: 120", "熟練度：120")]
    [InlineData("評価 (96.8%)", "評価（96.8%）")]
    [InlineData("緑 - 王笏 +3", "緑 - 王笏 +3")]
    [InlineData("+30 / 敗北 -1", "+30 / 敗北 -1")]
    [InlineData("100/100  (2分ごとに+1)", "100/100（2分ごとに+1）")]
    [InlineData("たまります。 次まで", "たまります。次まで")]
    [InlineData("6日 : 23時間", "6日23時間")]
    [InlineData("次は11時間: 6分後", "次は11時間6分後")]
    [InlineData("0分 : 45秒", "45秒")]
    [InlineData("10分 : 0秒", "10分")]
    [InlineData("1日 : 0時間", "1日")]
    [InlineData("25天 : 10小时", "25天10小时")]
    [InlineData("6天 : 0小時", "6天")]
    [InlineData("3小时 : 53分", "3小时53分")]
    [InlineData("1274 年（公元前）", "公元前1274年")]
    [InlineData("1274 年（西元前）", "西元前1274年")]
    [InlineData("奪った都市 ローマ, パリ; 失った都市 リヨン; 倒れた兵士 258", "奪った都市 ローマ、パリ；失った都市 リヨン；倒れた兵士 258")]
    [InlineData("阵亡的士兵：258; 失去的城市：罗马", "阵亡的士兵：258；失去的城市：罗马")]
    [InlineData("資材 1,234,500", "資材 1,234,500")]
    [InlineData("Fox, Wolf: 2 days; 3 left", "Fox, Wolf: 2 days; 3 left")]
    public void Chinese_and_Japanese_texts_follow_their_own_rules_for_punctuation_and_for_times_and_years(string made, string drawn) => Assert.Equal(drawn, EastAsianSigns.Write(made));
}
