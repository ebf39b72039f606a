using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Says what an arena costs, and how long its war still lasts, before the player enters it.</summary>
public class RTSJoinConfirmUI : LiveView
{
    /// <summary>The arena's record from the list of arenas.</summary>
    public XSONObject sourceData;

    public bool honorOK, moneyOK, materialOK, civResOK;

    [Scene("joinTitle")] public Text titleText;
    [Scene("joinDesc")] public Text descText;
    [Scene("joinBtnTitle")] public Text joinBtnTitleText;
    [Scene] public SceneObject joinBtn, closing;
    [Scene] public Text timeLeft;
    [Scene] public ArenaPrice price;

    /// <summary>Called several times a second, because the player's resources may change while he decides.</summary>
    public override void updateUI()
    {
        if (sourceData.Text("uaid") == "")
        {
            Object.Active = false;
            return;
        }
        Object.Active = true;
        var terms = new ArenaTerms(i, sourceData.Text("arenaType"));
        (honorOK, moneyOK, materialOK, civResOK) = (terms.hasHonor, terms.hasMoney, terms.hasMaterial, terms.hasCivilizationRes);
        titleText.Value = u.getArenaTitle(sourceData);
        descText.Value = i.lng.getText(sourceData.Text("arenaType") + "ArenaDesc");
        var isOutmatched = i.isOutmatched(sourceData);
        descText.Instead = isOutmatched ? i.lng.getText("ArmiesOutmatch") : null;
        descText.Style = isOutmatched ? "bad" : "label";
        closing.Active = sourceData.HasField("until");
        u.showCountdown(timeLeft, Math.Max(0, sourceData.Long("until") - i.d.serverTime));
        price.Show(terms, "-");
        (joinBtnTitleText.Value, joinBtnTitleText.Instead) = (i.lng.getText("Join"), i.lng.getText("BtnJoinBattle"));
        joinBtn.Allow(terms.isMet);
    }

    public virtual void joinArena() => i.joinArena(sourceData.Text("uaid"), sourceData.Text("arenaType"));
}
