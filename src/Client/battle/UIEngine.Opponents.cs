using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Names, flags and emblems of the opponents in each kind of battle. An id is a key in the list of opponents for that kind.</summary>
public partial class UIEngine
{
    public virtual string getOppNameText(string mode, string id) => opponent(mode, id).Text("playerInfo", "username");

    public virtual string getOppLvText(string mode, string id) =>
        text("PlayerLv") + " " + getPlayerLvByPrestige(opponent(mode, id).At("playerInfo") is { } info ? info.Int("prestige") : 1);

    public virtual string getOppNationAB(string mode, string id) => opponent(mode, id).Text("playerInfo", "nation");
    public virtual string getOppNationName(string mode, string id) => getOppNationAB(mode, id) is { Length: > 0 } nation ? getCountryFullName(nation) : "";
    public virtual Sprite getOppNationIcon(string mode, string id) => spriteOf(getOppNationAB(mode, id));

    public virtual string getOppBroName(string mode, string id) => opponent(mode, id).Text("brotherhood", "brotherhoodName");
    public virtual Sprite getOppBroIcon(string mode, string id) => spriteOf(opponent(mode, id).Text("brotherhood", "brotherhoodIcon"));

    /// <summary>How much honor the player would gain by a victory with three stars, and lose by a defeat.</summary>
    public virtual string getOppHonorEstimateText(string mode, string id)
    {
        if (!i.getBattleKind(mode).hasHonor || opponent(mode, id) is not { } found) return "";
        var honor = i.getBattleHonorInfo(i.getPlayerHonor(), found.Int("battles", "gloryMedals"), 3, false);
        return "+" + honor.Long("attackWin") + " / " + text("Lose") + honor.Long("attackLose");
    }

    private XSONObject opponent(string mode, string id) => i.getBattleKind(mode).getOpponent(id);

    private Sprite spriteOf(string name) => getSprite(name is { Length: > 0 } ? name : SpriteLibrary.None);
}
