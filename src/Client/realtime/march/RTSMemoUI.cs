using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The form in which the holder of a place writes a memo for everybody who looks at the place.</summary>
public class RTSMemoUI : GameBehaviour
{
    private const int LongestText = 100;

    [Scene("memoInput")] public InputField memoInputField;

    public override void OnEnabled()
    {
        // This form must be drawn above the popup from which it was opened.
        Object.Index = Object.Parent.Children.Count - 1;
        memoInputField.SetSilently(u.rtsMap.getCity(u.rtsMap.activeLocationID).Text("memo"));
    }

    /// <summary>Closes the form together with the map.</summary>
    public override void OnDisabled() => Object.Active = false;

    /// <summary>Sends the memo. If it is empty, the place no longer has a memo.</summary>
    public virtual void announce()
    {
        // Requests can't contain line breaks. Each is replaced by a space, so that words don't run together.
        var memo = u.censorInput(memoInputField.Value.Replace('\n', ' '));
        if (memo.Length > LongestText) memo = memo[..(char.IsHighSurrogate(memo[LongestText - 1]) ? LongestText - 1 : LongestText)];
        i.r.rtsMemo(Row.Of(("uaid", i.activeUAID), ("targetCity", u.rtsMap.activeLocationID), ("memo", memo)));
        Object.Active = false;
    }
}
