using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's brotherhood.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject
        broInitUI, broCreateUI, broJoinUI, broInfoUI, broApplicantsUI, broBarrackUI, broTrainUI,
        broInventoryUI, broBuffUI, broHallUI, broChatUI, broWarUI, broManageUI, broWantedUI, broBorrowUI;

    public virtual bool isPlayerInBrotherhood() => i.d.db.Text("interact", "ubid") != "";
    public virtual Sprite getBrotherhoodIconImage() => getSprite(i.d.db.Text("brotherhood", "brotherhoodIcon"));
    public virtual Sprite getBrotherhoodNationImage() => getSprite(i.d.db.Text("brotherhood", "brotherhoodNation"));
    public virtual string getBrotherhoodName() => i.d.db.Text("brotherhood", "brotherhoodName");
    public virtual string getBrotherhoodCreatorName() => i.d.db.Text("brotherhood", "president");
    public virtual string getBrotherhoodHonor() => getNumberText(i.d.db.Long("brotherhood", "gloryMedals"));
}
