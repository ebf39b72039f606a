namespace Quorvel.Client;

/// <summary>
/// What everybody may know of the soldiers in a place of the battle map: not how many they are, but a grade from 0 to 9 by what they are worth beside the map's
/// strongest garrison. The server grades by it, and devices compare the soldiers whom their player chooses.
/// </summary>
public static class Defence
{
    private const int Steps = 8;

    /// <summary>Worth so much more than the others, an army wins nine battles of ten.</summary>
    private const double Clearly = 1.25;

    public static long GradeOf(long worth, long strongest) => worth == 0 ? 0 : 1 + Steps * worth / Math.Max(1, strongest);

    /// <summary>Up to five: each fight for the place adds one.</summary>
    public static int StarsOf(int grade, int fights) => Math.Clamp((grade + 2 * fights + 1) / 2, 0, 5);

    /// <summary>1 where soldiers worth so much are clearly stronger than a garrison of that grade, -1 where they are clearly weaker, else 0.</summary>
    public static int Compare(long worth, int grade, long strongest) =>
        grade == 0 || Compare(worth, grade * strongest / Steps) > 0 ? 1 : Math.Min(0, Compare(worth, (grade - 1) * strongest / Steps));

    /// <summary>The same for two armies.</summary>
    public static int Compare(long worth, long other) => worth >= Clearly * other ? 1 : Clearly * worth < other ? -1 : 0;
}
