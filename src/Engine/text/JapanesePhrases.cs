namespace Quorvel.Engine;

/// <summary>
/// Finds where the phrases of a Japanese text begin, so that its lines end between them and not inside a word. A phrase is mostly a word
/// in kanji or katakana with its particles in hiragana: the next one begins where hiragana ends. It takes the characters one by one.
/// </summary>
internal struct JapanesePhrases
{
    /// <summary>A single one of these between two kanji belongs to a word such as 受け取る or 持ち物.</summary>
    private const string Joints = "いきぎしじちびみりえけげせべめれ";

    private int last;

    /// <summary>How many hiragana stand before the next character.</summary>
    private int hiragana;

    /// <summary>True inside an aside such as （主効果の10%）, which stays together.</summary>
    private bool isAside;

    /// <summary>True when the text has hiragana, and so is Japanese and not Chinese, or an aside that would be cut, as in ガレー船：士気（巻物）.</summary>
    public bool Found { get; private set; }

    public bool Begins(int character, int next)
    {
        var isHiragana = character is > 0x3040 and < 0x3097;
        var begins = character is '(' or '（' || (!isAside && (IsSign(last) || character is '「'
            || (hiragana > 0 && (isHiragana ? IsParticleBefore(character) || (IsPolite(character) && IsKanji(next)) : IsWholeBefore(character)))));
        isAside = character is '(' or '（' || (isAside && character is not (')' or '）'));
        hiragana = isHiragana ? hiragana + 1 : 0;
        Found |= isHiragana || character == '（';
        last = character;
        return begins;
    }

    /// <summary>Some particles are certain even before more hiragana, but the が of 上がる isn't one.</summary>
    private readonly bool IsParticleBefore(int character) =>
        last == 'を' || (hiragana == 1 && (last is 'は' or 'へ' || (last == 'が' && !"らりるれろっ".Contains((char)character))));

    private readonly bool IsWholeBefore(int character) =>
        !IsPolite(last) && !(hiragana == 1 && IsKanji(character) && Joints.Contains((char)last));

    /// <summary>The first character of a polite word: お越し, ご意見.</summary>
    private static bool IsPolite(int character) => character is 'お' or 'ご';

    private static bool IsKanji(int character) => character is '々' or (>= 0x4E00 and < 0xA000);

    private static bool IsSign(int character) =>
        character is ' ' or '　' or '、' or '，' or '。' or '！' or '？' or '：' or '・' or '…' or '）' or '」' or '!' or '?' or ')';
}
