using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The sign that shows whether a condition is met.</summary>
public static class CheckSign
{
    public static string Of(bool met) => met ? "button-ok" : "button-no";

    public static void ShowMet(this Image sign, bool met) => sign.SpriteName = Of(met);
}
