namespace Quorvel.Client;

/// <summary>The "warStatus" of a brotherhood's record.</summary>
public static class BroWarStatus
{
    public const int Peace = 0, Searching = 1, AtWar = 2;
}
