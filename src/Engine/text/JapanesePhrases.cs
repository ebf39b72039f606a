namespace Quorvel.Engine;

/// <summary>
/// Finds the places where the phrases of a Japanese text begin, so that lines end between phrases and not inside words. Usually a phrase is a word in
/// kanji or katakana followed by its particles in hiragana, so the next phrase begins where the hiragana ends.
/// Call <see cref="Begins"/> for each character in turn.
/// </summary>
internal struct JapanesePhrases
{
    /// <summary>If a single one of these is between two kanji, it belongs to a word, such as 受け取る or 持ち物.</summary>
    private const string Joints = "いきぎしじちびみりえけげせべめれ";

    private int last;

    /// <summary>The number of hiragana right before the next character.</summary>
    private int hiragana;

    /// <summary>True inside a remark in parentheses, such as （主効果の10%）, which is kept on one line.</summary>
    private bool isAside;

    /// <summary>
    /// Whether lines should end between phrases: either the text contains hiragana, so it is Japanese and not Chinese, or it contains a
    /// remark that would otherwise be cut, as in ガレー船：士気（巻物）.
    /// </summary>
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

    /// <summary>Whether the last character is surely a particle, although more hiragana follow. The が of 上がる, for example, isn't one.</summary>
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
