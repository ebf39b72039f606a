/*
 * Checks the methods of UIEngine that turn the game's database into texts, sprites and progress
 * values, and the TextFilter methods that clean typed text. Game builds a GameState from a piece
 * of JSON, with a fixed clock and a UIEngine that points back to it. Its language object returns
 * the keys of texts, which is why expected values contain words such as "HourAgo". Tests that need
 * no data share the empty database of the field game, while the others build their own and set
 * activeBuildingID or aiOpp before they call getters that depend on them.
 */
using System.Diagnostics;
using System.Reflection;
using System.Text;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The getters of <see cref="UIEngine"/>, from which the screens take their texts, pictures and progress bars.</summary>
public class TextGetterTests
{
    /// <summary>
    /// The server time in milliseconds that Game sets. Times in the JSON below are relative to it:
    /// 1000000005000 is five seconds later.
    /// </summary>
    private const long Now = 1_000_000_000_000;

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so nothing that one case
    /// changes in this game reaches the next.
    /// </summary>
    private readonly GameState game = Game("{}");

    private UIEngine UI => game.u;

    /// <summary>
    /// Each row is one list of names separated by spaces, so a failure stops the rest of that row
    /// but not the other rows. The names are looked up by reflection, so renaming a getter in
    /// UIEngine breaks this test and not the build.
    /// </summary>
    [Theory]
    [InlineData("getCountdownText getCountdownDenseText getReadableCountdownText getTimeStampText getReadableTime getNumberText getGreenNumberText getGreenText getLightGreenText getRedText getAmbiguousNumberText censorInput getSprite")]
    [InlineData("getBuildingSprite getBuildingSpriteByType getBuildingSpriteByBID getBuildingUpgradeSpriteByBID getBuildingSpriteByInfo getBuildingNameByType getBuildingNameByBID getBuildingDescByType getBuildingDescByBID getBuildingLvByBID getBuildingLvNumberByBID getBuildingUpgradeLvByBID getBuildingUpgradeTimeByBID getBuildingUpgradeNoticeByBID getBuildingUpgradeNoticeByType getBuildingUpgradeProcessByBID getBankPrintTimeLeft getBankPrintProcess isBankPrinting getBankPrintProduction getBankPrintProductionProcess")]
    [InlineData("getCurrentMoney getCurrentMaterial getCurrentTimesand getCurrentCivilizationRes getCurrentGem getCurrentMoneyDetail getCurrentMaterialDetail getCurrentTimesandDetail getCurrentCivilizationResDetail getCurrentMoneyPercent getCurrentMaterialPercent getCurrentTimesandPercent getCurrentCivilizationResPercent getCurrentMoneyProduction getCurrentMaterialProduction getCurrentTimesandProduction getCurrentCivilizationResProduction getResourceIcon getResChestIcon getResourceShowName")]
    [InlineData("getActiveBuildingProduction getActiveBuildingProductionProcess getActiveBuildingStorage getActiveBuildingStorageProcess getActiveBuildingBoostStatus getActiveBuildingBoostLeft getActiveBuildingType getActiveBarrackUnitIcon getActiveBarrackUnitStar getActiveBarrackUnitStarCheck isActiveBuildingMaxLv isActiveBuildingUpgrading getActiveBuildingUpgradeMaterial getActiveBuildingUpgradeMaterialCheck getActiveBuildingUpgradePrestige getActiveBuildingUpgradePrestigeCheck getActiveBuildingUpgradePalaceIcon getActiveBuildingUpgradePalace getActiveBuildingUpgradePalaceCheck getActiveBuildingUpgradeCiv getActiveBuildingUpgradeCivCheck getActiveBuildingGains")]
    [InlineData("getCurrentLv getCurrentLvNumber getPlayerLvByPrestige getCurrentLvPercent getPlayerName getGloryMedals isUnitTypeUnlocked getUnitPhaseByType getCurrentUnitImageByType getUnitImageByTypePhase getCurrentUnitNameByType getUnitNameByTypePhase getCurrentUnitShowNameByType getUnitShowNameByTypePhase getUnitShowNameByName getUnitTypeByUnitName getUnitTypeShowName getUnitTypeStar getUnitOwnedByType getCurrentUnitPopulationByType getCurrentUnitPriceByType getCurrentUnitTimeSandByType getUnitAttribute getUnitBuff getUnitKingBuff getCurrentPopulationDesc getCurrentPopulationPercent getSpySkillNameByLv getSpySkillImageByLv getSpySkillDescByLv getSpyImage getIntelligenceDescByLv getCurrentSpyPopulationDesc getCurrentSpyPopulationPercent getSpyMarchCountdown getSpyMarchPercent")]
    [InlineData("getShieldCountdown getShieldAvaiableCountdown getKingAdvantageMainAttrDesc getKingAdvantageAttachAttrDesc getQualityColor getQualityText getStaminaInfo getStaminaPercent getAttackReportMsg getDefenseReportMsg getOppNameText getOppLvText getOppNationAB getOppNationName getOppNationIcon getOppBroName getOppBroIcon getOppHonorEstimateText getCampaignTimesDesc getCampaignTitle getCampaignDesc getCampaignTime getPlayerNation getPlayerNationFullName getPlayerNationImage getCountryIcon getCountryFullName")]
    [InlineData("getVIPTitle getVIPDescBeforeCurrentLv getVIPDescAfterCurrentLv getVIPShopDescByLv getVIPCampaignDescByLv getVIPShieldDescByLv getVIPBetDescByLv getVIPStreakDescByLv")]
    [InlineData("getShopItemIcon getShopItemGoodType getShopItemGoodIcon getShopItemGoodNr getShopItemGoodDesc isShopItemGemItem getShopItemGemPriceNr getShopItemArenaPriceNr getShopItemBroPriceNr getPlayerItemTitle getPlayerItemDesc getPlayerItemV2Title getPlayerItemV2Desc getPlayerItemV2Countdown isMatchBattling getMatchBattlingProcess getMatchBattlingCountdownText isBroBattling isCityBattling getAttackStaminaText getAttackStaminaChecksign getMatchTSText getMatchTSChecksign getRTSPositionTitle getRTSPositionDesc")]
    [InlineData("getScrollIDByName getItemIDByName getItemIDIntByName getInventoryItemName getInventoryItemKeyName getInventoryItemDesc getInventoryItemSprite getInventoryItemCountNr getInventoryItemCount getInventoryItemSellPriceNr getInventoryItemSellPrice")]
    [InlineData("getScrollUpgradeCount getScrollUpgradeCheck getScrollUpgradeCheckSign getScrollUpgradeResCountNr getScrollUpgradeResCount getScrollUpgradeResCheck getScrollUpgradeResCheckSign getScrollUpgradeSuccessRate isScrollMaximum getScrollUpgradeCountdown getScrollAttrBonus getScrollActivateCom1ID getScrollActivateCom2ID getScrollActivateComCount getScrollActivateComCheck getScrollActivateComCheckSign getScrollActiveItem1ID getScrollActiveItem2ID getScrollActiveItemCountNr getScrollActiveItemCount getScrollActiveItem1Check getScrollActiveItem2Check getScrollActiveItem1CheckSign getScrollActiveItem2CheckSign getScrollActiveResCountNr getScrollActiveResCount getScrollActiveResCheck getScrollActiveResCheckSign getScrollActiveTimeSandCountNr getScrollActiveTimeSandCount getScrollActiveTimeSandCheck getScrollActiveTimeSandCheckSign getScrollActiveMaxTimes2 getScrollActiveMaxTimes getScrollActiveTimesCheck getScrollActiveStorageCheck getScrollActiveTimes getScrollCraftCom1ID getScrollCraftCom2ID getScrollCraftItemCount getScrollCraftCom1Check getScrollCraftCom2Check getScrollCraftCom1CheckSign getScrollCraftCom2CheckSign getScrollCraftResCountNr getScrollCraftResCount getScrollCraftResCheck getScrollCraftResCheckSign getScrollCraftTimeSandCountNr getScrollCraftTimeSandCount getScrollCraftTimeSandCheck getScrollCraftTimeSandCheckSign")]
    [InlineData("getBroScrollActivateCom1ID getBroScrollActivateCom2ID getBroScrollActivateComCount getBroScrollActivateComCheck getBroScrollActivateComCheckSign getBroScrollAttrBonus getBroScrollActiveItem1ID getBroScrollActiveItem2ID getBroScrollActiveItemCountNr getBroScrollActiveItemCount getBroScrollActiveItem1Check getBroScrollActiveItem2Check getBroScrollActiveItem1CheckSign getBroScrollActiveItem2CheckSign getBroScrollActiveResCountNr getBroScrollActiveResCount getBroScrollActiveResCheck getBroScrollActiveResCheckSign getBroScrollActiveTimeSandCountNr getBroScrollActiveTimeSandCount getBroScrollActiveTimeSandCheck getBroScrollActiveTimeSandCheckSign getBroScrollActiveMaxTimes2 getBroScrollActiveMaxTimes getBroScrollActiveTimesCheck getBroScrollActiveStorageCheck getBroScrollActiveTimes getBroScrollIDByName getBroItemIDByName getBroItemIDIntByName getBroInventoryItemCountNr getBroInventoryItemCount")]
    [InlineData("getCivilizationKeyNameByID getCivilizationNameByID getCivilizationPriceByID getCivilizationPriceCheckByID getCivilizationDescByID getCivilizationCountdownByID getUpgradingCivilizationID getCivilizationCountdownWithName getCivilizationCountdownProcess getCivilizationBonusByID getCivilizationNeedsByID getCivilizationOpensByID")]
    [InlineData("getStrategyIcon getStrategyShowName getStrategyDesc getStrategyStrength getStrategyStrengthEffect getStrategyStrengthProcess getStrategyUpgradeMaterial getStrategyUpgradeMaterialCheckSign getStrategyUpgradeCivRes getStrategyUpgradeCivResCheckSign getStrategyUpgradeCountdown getStrategyUpgradeCountdownWithName getStrategyUpgradePrice getMagicIcon getMagicShowName getMagicDesc getMagicCountdown getMagicActivatePrice getUnitItemAtkBuff getUnitItemHealthBuff getUnitItemAtkBuffCountdown getUnitItemHealthBuffCountdown")]
    public void Every_getter_exists_and_works_with_an_empty_database(string names)
    {
        foreach (var name in names.Split(' '))
        {
            // GetMember returns all public overloads of the name, and each of them is checked and
            // called.
            var getters = typeof(UIEngine).GetMember(name, MemberTypes.Method, BindingFlags.Public | BindingFlags.Instance).Cast<MethodInfo>().ToArray();
            Assert.True(getters.Length > 0, name + " is missing");
            foreach (var getter in getters)
            {
                Assert.True(getter.IsVirtual, name + " isn't virtual");
                // The results are ignored, since only an exception counts here. Invoke wraps it in
                // a TargetInvocationException, so the real cause is the inner exception.
                getter.Invoke(UI, [.. getter.GetParameters().Select(parameter => Any(parameter.ParameterType))]);
            }
        }

        // A string gets "1", which can pass for an ID, a level or a name. Other types apart from
        // XSONObject get their default, such as 0 or false. A parameter of a class without a
        // parameterless constructor would make CreateInstance throw and needs a case of its own
        // here.
        static object Any(Type type) => type == typeof(string) ? "1" : type == typeof(XSONObject) ? XSONObject.obj : Activator.CreateInstance(type);
    }

    /// <summary>
    /// The spans are in milliseconds. From half an hour on, the dense form has hours, minutes and
    /// seconds: 90,061,000 is 25:1:1. Below that it has minutes, seconds and hundredths, of which
    /// only the last are padded: 5050 is 0:5:05. The readable form has two neighboring units, and
    /// the age has one, rounded down. A negative span gives a fixed text in each form.
    /// </summary>
    [Theory]
    [InlineData(90_061_000, "25:1:1", "1D : 1H", "25HourAgo")]
    [InlineData(754_321, "12:34:32", "12M : 34S", "12MinAgo")]
    [InlineData(5050, "0:5:05", "0M : 5S", "0MinAgo")]
    [InlineData(1_800_000, "0:30:0", "30M : 0S", "30MinAgo")]
    [InlineData(1_799_999, "29:59:99", "29M : 59S", "29MinAgo")]
    [InlineData(3_600_000, "1:0:0", "1H : 0M", "1HourAgo")]
    [InlineData(-1, "", "- - -", "JustNow")]
    public void Spans_of_time_are_written_as_countdowns_and_as_ages(long span, string dense, string readable, string ago) =>
        Assert.Equal((dense, readable, ago), (UI.getCountdownDenseText(span), UI.getReadableCountdownText(span), UI.getTimeStampText(span)));

    /// <summary>
    /// The separators stay and a question mark replaces each hidden digit, so the length still
    /// tells the size: 98,765 becomes 9?,???. The nine-digit number keeps two leading digits and
    /// the seven-digit one keeps a single digit. A negative number keeps its sign.
    /// </summary>
    [Theory]
    [InlineData(7, "?")]
    [InlineData(57, "5?")]
    [InlineData(98_765, "9?,???")]
    [InlineData(9_999_999, "9,???,???")]
    [InlineData(123_456_789, "12?,???,???")]
    [InlineData(3_000_000_000, "3,???,???,???")]
    [InlineData(-305, "-3?5")]
    public void An_ambiguous_text_shows_only_roughly_how_large_a_number_is(long number, string text) => Assert.Equal(text, UI.getAmbiguousNumberText(number));

    /// <summary>
    /// Double quotes become single ones, while the emoji and the backslash are dropped. The spaces
    /// on both sides of the emoji stay, hence the two spaces before "now".
    /// </summary>
    [Fact]
    public void Typed_text_loses_the_characters_that_would_break_other_texts() => Assert.Equal("say 'hi'  now", UI.censorInput("say \"hi\" 🎉 \\now"));

    /// <summary>
    /// These words would be read as numbers when the row is parsed again. censorInput adds a dot,
    /// so the value comes back as a string. Case and a leading space are kept, as " INFINITY"
    /// shows.
    /// </summary>
    [Theory, InlineData("NaN"), InlineData(" INFINITY"), InlineData("NEGINFINITY")]
    public void A_line_that_reads_as_a_number_arrives_as_a_text(string typed) =>
        Assert.Equal(typed + ".", new BSONObject(Row.Of(("Content", UI.censorInput(typed))).ToString())["Content"].str);

    /// <summary>What other devices can't show goes with everything that is joined to it. Simple signs and letters stay.</summary>
    [Theory]
    [InlineData("a👩\u200D❤\uFE0F\u200D👨b", "ab")]
    [InlineData("❤\uFE0F\u200D🔥", "")]
    [InlineData("🏳\uFE0F\u200D🌈🇩🇪👍🏽", "")]
    [InlineData("✌🏽 ❤\uFE0F", "✌ ❤\uFE0F")]
    [InlineData("葛\U000E0100城", "葛城")]
    public void Emoji_vanish_whole_as_they_are_typed(string typed, string kept) => Assert.Equal(kept, TextFilter.withoutEmoji(typed));

    /// <summary>The system's language library, which the server lacks, says which characters make up a letter.</summary>
    [Fact]
    public void Names_have_accented_letters_of_one_character_however_they_were_typed()
    {
        const char FirstKorean = '\uAC00';
        // The filter picks characters that are a composed letter and can also be taken apart. For
        // example, é is split into e and U+0301, and newName has to join them again. The range
        // ends before the Korean syllables and so also before the surrogates, on which
        // IsNormalized would throw when they stand alone.
        foreach (var letter in Enumerable.Range('\u00C0', FirstKorean - '\u00C0').Select(static code => $"{(char)code}"))
            if (letter.IsNormalized() && !letter.IsNormalized(NormalizationForm.FormD)) Assert.Equal(letter, TextFilter.newName(letter.Normalize(NormalizationForm.FormD)));
        // Both marks belong to the same letter and have a fixed order in Unicode, U+064E before
        // U+0651, so the swapped pair has to be sorted.
        Assert.Equal("محم\u064E\u0651د", TextFilter.newName("محم\u0651\u064Eد"));
    }

    /// <summary>A stranger can send such a name to the server, which reads it while everybody else waits.</summary>
    [Fact]
    public void Even_the_oddest_name_is_read_at_once()
    {
        var time = Stopwatch.StartNew();
        // The last mark sorts before U+0652, so it has to move past all 20,000 marks in front of
        // it. Work that grows with the square of the length would show here as a long delay.
        TextFilter.newName(new string('\u0652', 20_000) + "\u064B");
        Assert.True(time.Elapsed.TotalSeconds < 5);
    }

    /// <summary>
    /// Level 0 still gets the first picture, and level 40 gets palace6. The type is case-sensitive:
    /// "bank" is unknown and, like an empty type, gives the sprite named "none" and not null.
    /// </summary>
    [Theory]
    [InlineData("Palace", 0, "palace1")]
    [InlineData("Palace", 4, "palace3")]
    [InlineData("Palace", 40, "palace6")]
    [InlineData("Intelligence", 3, "intelligence2")]
    [InlineData("BlackSuite", 8, "blackSuite3")]
    [InlineData("ForeignMinistry", 15, "foreignMinistry3")]
    [InlineData("bank", 3, "none")]
    [InlineData("", 3, "none")]
    public void Buildings_look_different_at_higher_levels(string type, int level, string sprite) => Assert.Equal(sprite, UI.getBuildingSprite(type, level).Name);

    [Fact]
    public void A_bank_shows_its_level_and_the_progress_of_its_alchemy()
    {
        // Bank 1 is being upgraded and is printing, and bank 3 is idle at the highest level in the
        // data. Both doubleUntil times equal the server time, which counts as expired, so the
        // production figures below are not doubled.
        var ui = Game("""
            {"buildings":{"buildingCount":3,"1":{"type":"Bank","lv":1,"upgrading":true,"upgradeUntil":1000000005000,"printing":true,"harvestTime":1000003600000},
             "2":{"type":"Palace","lv":1},"3":{"type":"Bank","lv":2,"upgrading":false}},
             "Buildings":{"Palace":{"lv1":{"auto":2}},"Bank":{"lv1":{"auto":10,"print":1000},"lv2":{"auto":20,"print":4000,"buildTime":10}}},
             "playerInfo":{"money":{"curPoints":1234,"maxPoints":0,"doubleUntil":1000000000000},"timeSand":{"doubleUntil":1000000000000}}}
            """).u;
        // Level 2 takes 10 seconds to build and 5 of them are left, which gives 0.5.
        Assert.Equal(("Lv. 1", "Lv. 2", 0.5f), (ui.getBuildingLvByBID("1"), ui.getBuildingUpgradeLvByBID("1"), ui.getBuildingUpgradeProcessByBID("1")));
        // Bank 3 has no level 3 in the data, so dashes stand in place of a time.
        Assert.Equal(("0M : 10S", "-:-:-"), (ui.getBuildingUpgradeTimeByBID("1"), ui.getBuildingUpgradeTimeByBID("3")));
        // The harvest is one hour away and a print takes four, so three quarters are done: 1 - 1/4
        // = 0.75.
        Assert.Equal(("Alchemizing 1:0:0", 0.75f, "1,000/4Hour"), (ui.getBankPrintTimeLeft("1"), ui.getBankPrintProcess("1"), ui.getBankPrintProduction("1")));
        Assert.Equal(("AlchemyInactive", 1f), (ui.getBankPrintTimeLeft("3"), ui.getBankPrintProcess("3")));
        // Both banks count, even the one that is upgrading and printing: (10 + 20) × 120 = 3,600
        // an hour. Material has no producer and gives 0. With maxPoints at 0, nothing follows the
        // slash.
        Assert.Equal(("+3,600/Hour", "+0/Hour", "1,234/"), (ui.getCurrentMoneyProduction(), ui.getCurrentMaterialProduction(), ui.getCurrentMoneyDetail()));

        ui.activeBuildingID = "1";
        // Bank 1 alone yields 10 × 120 = 1,200. The bar compares its 10 with the 20 of level 2,
        // hence 0.5.
        Assert.Equal(("+1,200/Hour", 0.5f), (ui.getActiveBuildingProduction(), ui.getActiveBuildingProductionProcess()));
        Assert.Equal((false, true, "NotBoosting"), (ui.isActiveBuildingMaxLv(), ui.isActiveBuildingUpgrading(), ui.getActiveBuildingBoostLeft()));

        ui.activeBuildingID = "2";
        // The palace makes time sand at another rate than a bank makes money: 2 × 10,800 = 21,600.
        // As the only producer it also equals the total.
        Assert.Equal(("+21,600/Hour", "+21,600/Hour"), (ui.getActiveBuildingProduction(), ui.getCurrentTimesandProduction()));
        // The new end is 7,265 seconds after the server time, which is 2 hours, 1 minute and 5
        // seconds. The getter reads the database anew, so the change shows at once.
        ui.i.d.db["playerInfo"]["timeSand"].SetField("doubleUntil", 1_000_007_265_000);
        Assert.Equal("Boost100 2:1:5", ui.getActiveBuildingBoostLeft());
    }

    [Fact]
    public void Barracks_say_what_their_next_level_needs()
    {
        // Each requirement is missed, most by just one: star 1 of 2, material 99 of 100, palace
        // level 1 of 2, and civilization 4 has an empty entry. The checks below therefore all have
        // to be false.
        var ui = Game("""
            {"buildings":{"palaceLv":1,"2":{"type":"Barrack","lv":1}},"units":{"lightInfantry":{"star":1,"unitPhase":1}},"playerInfo":{"prestige":1800,"material":{"curPoints":99}},
             "Civilizations":{"civilization4":{}},"Units":{"Archer":{"unitType":"lightInfantry"},"Swordsman":{"unitType":"heavyInfantry"}},
             "Buildings":{"Barrack":{"lv1":{"unlockUnit":"Archer","starNeed":2},"lv2":{"unlockUnit":"Swordsman","buildMaterial":100,"unlockPalaceLv":2,"unlockCiv":4}}}}
            """).u;
        ui.activeBuildingID = "2";
        Assert.Equal(("2Star Archer", false), (ui.getActiveBarrackUnitStar(), ui.getActiveBarrackUnitStarCheck()));
        Assert.Equal(("100", false), (ui.getActiveBuildingUpgradeMaterial(), ui.getActiveBuildingUpgradeMaterialCheck()));
        Assert.Equal(("Palace Lv. 2", false), (ui.getActiveBuildingUpgradePalace(), ui.getActiveBuildingUpgradePalaceCheck()));
        Assert.Equal(("Civilization civilizationName4", false), (ui.getActiveBuildingUpgradeCiv(), ui.getActiveBuildingUpgradeCivCheck()));
        // 1800 prestige is exactly where level 3 begins, so the progress toward the next level is
        // 0.
        Assert.Equal((3, "3", 0f), (ui.getCurrentLvNumber(), ui.getCurrentLv(), ui.getCurrentLvPercent()));
        Assert.Equal("UnlockUnitNotice", ui.getBuildingUpgradeNoticeByBID("2"));
    }

    /// <summary>
    /// The picture, the name and the shown name treat odd phases differently. Phase 0 of the light
    /// infantry has a picture but an empty name, and its shown name uses phase 1. Phase 9 of the
    /// heavy infantry is kept as 9 in the shown name.
    /// </summary>
    [Theory]
    [InlineData("lightInfantry", 0, "Archer", "", "lightInfantry1")]
    [InlineData("heavyInfantry", 9, "Swordsman", "Swordsman", "heavyInfantry9")]
    [InlineData("cavalry", 4, "Chariot", "", "cavalry4")]
    [InlineData("airForce", 1, "AirForce", "AirForce", "airForce1")]
    [InlineData("navy", 3, "Battleship", "Battleship", "navy3")]
    public void Soldiers_have_a_name_and_a_picture_for_each_phase(string type, int phase, string sprite, string name, string shown) =>
        Assert.Equal((sprite, name, shown), (UI.getUnitImageByTypePhase(type, phase).Name, UI.getUnitNameByTypePhase(type, phase), UI.getUnitShowNameByTypePhase(type, phase)));

    [Fact]
    public void The_campaign_shows_the_number_of_battles_today_and_the_year_of_the_historical_battle()
    {
        var ui = Game("""
            {"battles":{"aiBattleCount":3},"gameSettings":{"constControl":{"AI_MAXTIMES_PERDAY":5},"vip":{"v1":{"points":10,"extraCampaign":2}}},
             "playerInfo":{"vip":{"currentPoints":10}}}
            """).u;
        ui.i.aiOpp = new XSONObject("""{"battleID":"Cannae","battleTime":"218 BC"}""");
        // The limit is the 5 battles a day plus 2 from VIP level 1, which 10 points just reach.
        // The title is made from the battleID, and "BC" is replaced by a translated text.
        Assert.Equal(("3 / 7", "218 DateBC", "CannaeName"), (ui.getCampaignTimesDesc(), ui.getCampaignTime(), ui.getCampaignTitle()));
        // Asking for the countdown also sets aiBattleCount back to 0 here. The parts of a tuple
        // are evaluated from left to right, so the second one sees the new value. This line must
        // stay below the one that expects 3 battles.
        Assert.Equal(("", 0), (ui.getCampaignCountdown(), ui.i.d.db.Int("battles", "aiBattleCount")));
    }

    [Fact]
    public void The_wording_of_a_report_depends_on_the_kind_of_battle()
    {
        // The result 1 means that the attacker won, so the defender's text says defeated. "target"
        // shares the texts of "normal". Joining strings turns null into nothing, so a kind of
        // battle without a text leaves only the space.
        var lines = new[] { "normal", "target", "campaign", "broWar", "spyMarch", "arena", "worldWar" }.Select(mode => UI.getAttackReportMsg(mode, 1, "x") + " " + UI.getDefenseReportMsg(mode, 1, "x"));
        Assert.Equal(["NormalAtkWon NormalDefenseDefeated", "NormalAtkWon NormalDefenseDefeated", "CampaignAtkWon ", "BroWarAtkWon BroWarDefenseDefeated", "SpyMarchFinished ", "ArenaAtkWon ArenaDefenseDefeated", " "], lines);
        // The joined lines above can't tell null from an empty text, so the null is checked here
        // by itself.
        Assert.Null(UI.getDefenseReportMsg("campaign", 0, "x"));
    }

    [Fact]
    public void Tags_that_players_typed_are_shown_as_typed()
    {
        const string name = "<color=#FFFFFF00>X</color>";
        // getTypedText has to be applied first, so that only the player's tags are shown as typed
        // and the red tag around them still works. If the typed tags were taken as markup, the
        // text would be only as wide as the X. The plain text, with RichText off, gives the full
        // width.
        var told = new SceneObject(new Stage(), "told").Add(new Text { Value = UI.getRedText(UI.getTypedText(name)) });
        var plain = new SceneObject(new Stage(), "plain").Add(new Text { RichText = false, Value = name });
        Assert.Equal(plain.PreferredWidth, told.PreferredWidth);
    }

    [Fact]
    public void A_resource_package_fills_a_percentage_of_the_free_space_in_a_store()
    {
        var ui = Game("""
            {"playerInfo":{"money":{"curPoints":0,"maxPoints":1001},"material":{"curPoints":0,"maxPoints":1003}},
             "gameSettings":{"shopControl":{"resource":{"gold":{"goodType":"money","refill":50},"goods":{"goodType":"material","refill":50}}},
              "RTSPositions":{"port":{"money":20,"hp":105}},"itemControl":{"allAtk7Day":{"scope":"all","subType":"atk","buffEffect":10}}}}
            """).u;
        // Both stores are empty, so half of the whole store is filled, and halves are rounded to
        // the even number: 500.5 becomes 500 and 501.5 becomes 502. An unknown item counts as 1,
        // and an unknown shield gives an empty text.
        Assert.Equal(("500", "502", "1", ""), (ui.getShopItemGoodNr("resource", "gold", false), ui.getShopItemGoodNr("resource", "goods", false), ui.getShopItemGoodNr("item", "none", false), ui.getShopItemGoodNr("shield", "x", false)));
        // The two values are read differently: money 20 is the bonus itself, while hp is measured
        // against 100, so 105 gives -5%.
        Assert.Equal("MoneyBonus +20% HpBonus -5%", ui.getRTSPositionDesc("port"));
        // The entry holds no duration. The 7 days stand only in its key, allAtk7Day.
        Assert.Equal("AllUnits <color=#A12727>atk</color> + <color=#005C00>10</color>%, 7 D", ui.getPlayerItemDesc("allAtk7Day"));
        // For a quality it doesn't know, getQualityText returns an empty text and drops the x as
        // well.
        Assert.Equal(("<color=#9b00ffff>x</color>", ""), (ui.getQualityText("Purple", "x"), ui.getQualityText("Gold", "x")));
    }

    /// <summary>A game that shows the key of each text instead of the text itself.</summary>
    private static GameState Game(string db)
    {
        var game = new GameState(db) { lng = new GameState.Keys(), bm = new BuffManager() };
        game.d.serverTime = Now;
        // The game and its UIEngine refer to each other, so the game has to exist first. The buff
        // manager is initialized last, when the texts, the clock and the UIEngine are in place.
        game.u = new UIEngine { i = game, config = new UIConfig(GameArt.Library()) };
        game.bm.init(game);
        return game;
    }
}
