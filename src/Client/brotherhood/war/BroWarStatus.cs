namespace Quorvel.Client;

/// <summary>The values of "warStatus" in a brotherhood's record.</summary>
public static class BroWarStatus
{
    public const int Peace = 0, Searching = 1, AtWar = 2;
}
