namespace Quorvel.Server;

/// <summary>Ends a service without a change; the client gets the reason, one of those it has a text for.</summary>
internal sealed class Refusal(string reason) : Exception(reason);
