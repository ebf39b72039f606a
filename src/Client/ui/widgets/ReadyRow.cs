using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Gold is the row or card of what can be done now, and in ranks the player's own.</summary>
public static class ReadyRow
{
    public static void ShowReady(this Panel row, bool ready) => row.Style = ready ? "rowReady" : "row";

    public static void ShowReady(this Button card, bool ready) => card.Style = ready ? "noteReady" : "note";
}
