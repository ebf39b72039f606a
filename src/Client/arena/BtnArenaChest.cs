/*
 * Claims the arena's reward on touch; getArenaRewards ignores early presses.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

public class BtnArenaChest : ChestButton
{
    public override void OnPointerDown(PointerEvent pointer) => i.getArenaRewards();
}
