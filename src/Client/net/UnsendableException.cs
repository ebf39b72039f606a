namespace Quorvel.Client;

/// <summary>A command's request can't be built, now or later: the link itself has not failed.</summary>
public sealed class UnsendableException(string command, Exception cause = null) : Exception(command + " can't be sent", cause);
