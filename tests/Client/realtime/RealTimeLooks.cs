using Quorvel.Client;

namespace Quorvel.Tests;

public class RealTimeLooks() : Looks(
[
    new("mainButtonsUI", "map", game => game.OpenArena()),
]);
