using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Makes a row or card gold, for example because it can be used now or because it is the player's own.</summary>
public static class ReadyRow
{
    public static void ShowReady(this Panel row, bool ready) => row.Style = ready ? "rowReady" : "row";

    public static void ShowReady(this Button card, bool ready) => card.Style = ready ? "noteReady" : "note";
}
