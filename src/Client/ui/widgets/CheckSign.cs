using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The sign beside a condition.</summary>
public static class CheckSign
{
    public static string Of(bool met) => met ? "button-ok" : "button-no";

    public static void ShowMet(this Image sign, bool met) => sign.SpriteName = Of(met);
}
