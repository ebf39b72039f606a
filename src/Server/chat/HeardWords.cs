using System.Text.RegularExpressions;

namespace Quorvel.Server;

/// <summary>Finds out what a player's message in the chat is about, by typical words in each language.</summary>
internal static partial class HeardWords
{
    /// <summary>Words, and parts of longer words, that have to do with battles.</summary>
    private const string Battles =
        @"attack|\bwon\b(?!['’])|conquer|victor|defeat|dare|angriff|angreif|gewonnen|sieg|erober|attaqu|gagné|victoire|conqui|vaincu|ataca|ataque|ganado|gané|victoria|"
        + "атак|напад|побед|захват|выигра|هجوم|هاجم|فزت|انتصر|احتل|进攻|攻打|打赢|胜利|占领|攻下|進攻|打贏|勝利|佔領|攻め|勝った|勝ちました|征服";

    /// <summary>Greetings, or the first letters of greetings.</summary>
    private const string Greetings =
        @"hi\b|hello|hey\b|good morning|good evening|hallo|moin|servus|guten|bonjour|salut|bonsoir|coucou|hola|buen|привет|здравствуй|добрый|"
        + "مرحب|السلام|أهلا|أهلًا|你好|大家好|早|嗨|哈|こんにち|こんばん|おはよう|よろしく";

    /// <summary>Returns the topic from which a computer player chooses his answer to the text.</summary>
    /// <param name="isNew">Whether the player is new to the game. If so, his questions get helpful answers.</param>
    public static string Answer(string text, bool isNew)
    {
        var (asks, shouts) = (text.AsSpan().ContainsAny('?', '\uFF1F', '\u061F'), text.AsSpan().ContainsAny('!', '\uFF01'));
        if ((shouts || !asks) && IsAboutBattles().IsMatch(text)) return "TalkBattle";
        if (asks) return isNew ? "TalkHelp" : "TalkAnswer";
        return IsGreeting(text) ? "TalkHello" : "TalkReply";
    }

    /// <summary>Whether the text is a short line that begins with a greeting.</summary>
    private static bool IsGreeting(string text) => text.Length < 25 && BeginsWithGreeting().IsMatch(text);

    [GeneratedRegex(Battles, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex IsAboutBattles();

    [GeneratedRegex("^[¡ ]*(" + Greetings + ")", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex BeginsWithGreeting();
}
