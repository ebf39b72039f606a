namespace Quorvel.Client;

/// <summary>Thrown when a command's request can't be built. Trying again wouldn't help, and the link itself hasn't failed.</summary>
public sealed class UnsendableException(string command, Exception cause = null) : Exception(command + " can't be sent", cause);
