namespace Quorvel.Client;

/// <summary>Makes its object's picture pulse while the player's brotherhood is at war.</summary>
public class AnimBroWarNotice : GameBehaviour
{
    public override void OnFrame()
    {
        if (i.isPlayerInBrotherhood()) Get<AnimColorSin>().allowAnim = i.isBrotherhoodInWar();
    }
}
