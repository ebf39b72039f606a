namespace Quorvel.Engine;

/// <summary>
/// Windows open on its object and in front of it. What lies behind stays drawn meanwhile. Where several are shown, the lowest counts; none may lie
/// in a frame.
/// </summary>
public sealed class Foreground : Behaviour;
