/*
 * Gives the UI engine its scene objects for the casino and its prize windows.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    [Scene] public SceneObject casinoUI, oneRewardUI, tenRewardsUI;
}
