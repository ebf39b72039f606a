namespace Quorvel.Client;

/// <summary>
/// What everybody may know about the soldiers in a place of the battle map: not how many there are, but a grade from 0 to 9. It compares their
/// worth with that of the map's strongest garrison. A garrison worth an eighth of the strongest still gets about half the grade. This way, even
/// weak garrisons get different grades, and a weak player can see which of them he can beat. The server calculates the grades, and devices compare
/// them with the soldiers whom their player chooses.
/// </summary>
public static class Defence
{
    private const double Steps = 8;

    /// <summary>An army that is worth this many times as much as the other wins nine battles out of ten.</summary>
    private const double Clearly = 1.25;

    public static long GradeOf(long worth, long strongest) => worth == 0 ? 0 : 1 + (long)(Steps * Math.Cbrt((double)worth / Math.Max(1, strongest)));

    /// <summary>The most that a garrison of the given grade is worth.</summary>
    private static double WorthOf(int grade, long strongest) => Math.Min(1, Math.Pow(grade / Steps, 3)) * strongest;

    /// <summary>How many stars, from 0 to 5, show how well a place is defended. Each fight that is going on there adds one.</summary>
    public static int StarsOf(int grade, int fights) => Math.Clamp((grade + 2 * fights + 1) / 2, 0, 5);

    /// <summary>
    /// 1 if soldiers of the given worth are clearly stronger than a garrison of the given grade, -1 if they are clearly weaker, else 0.
    /// </summary>
    public static int Compare(long worth, int grade, long strongest) =>
        grade == 0 || Compare(worth, WorthOf(grade, strongest)) > 0 ? 1 : Math.Min(0, Compare(worth, WorthOf(grade - 1, strongest)));

    /// <summary>1 if the first army is clearly worth more than the other, -1 if it is clearly worth less, else 0.</summary>
    public static int Compare(long worth, double other) => worth >= Clearly * other ? 1 : Clearly * worth < other ? -1 : 0;
}
