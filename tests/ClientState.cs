namespace Quorvel.Tests;

/// <summary>
/// Tests that touch what a process has only one of (the trees' keys and write signals, the account's folder, the job queues,
/// the preferences, the log's switches) bear this collection's name and run one after another.
/// </summary>
public static class ClientState
{
    public const string Collection = "client state";
}
