/*
 * A press claims the honor reward; getHonorRewards itself ignores it until it's due.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

public class BtnHonorChest : ChestButton
{
    public override void OnPointerDown(PointerEvent pointer) => i.getHonorRewards();
}
