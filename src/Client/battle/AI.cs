namespace Quorvel.Client;

/// <summary>
/// Which battles of the campaign the player has won, and which he may fight. Nothing in the game uses this class: the game
/// chooses campaign battles in <see cref="DataEngine.getCampaignMatch"/>.
/// </summary>
public class AI
{
    private const int Won = 1, Open = 2, Locked = 3;

    public DataEngine i;

    public virtual int getBattleStatus(int battleIndex)
    {
        var (battle, before) = (i.d.db.At("AI", "battle" + battleIndex), i.d.db.At("AI", "battle" + (battleIndex - 1)));
        if (battle.Int("won") == 1) return Won;
        return battle is not null && before.Int("won") == 1 && i.d.db.Int("buildings", "barrackLv") >= before.Int("unlockBarrackLv") ? Open : Locked;
    }
}
