namespace Quorvel.Client;

/// <summary>Makes the picture next to it pulse while the player's brotherhood is at war.</summary>
public class AnimBroWarNotice : GameBehaviour
{
    public override void OnFrame()
    {
        if (i.isPlayerInBrotherhood()) Get<AnimColorSin>().allowAnim = i.isBrotherhoodInWar();
    }
}
