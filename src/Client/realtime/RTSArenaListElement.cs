using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An open arena in the list: who fights there, what it costs to enter, and the button that enters it.</summary>
public class RTSArenaListElement : GameBehaviour
{
    /// <summary>The arena's record; null if this row isn't needed.</summary>
    public XSONObject sourceData;
    public string uaid, arenaType;

    [Scene("status")] public Text statusText;
    [Scene("worldName")] public Text worldNameText;
    [Scene("worldDesc")] public Text worldDescText;
    [Scene("infoTitle")] public Text infoTitleText;
    [Scene("joinedNumber")] public Text joinedNumberText;
    [Scene("enterBtnTitle")] public Text enterBtnTitleText;
    [Scene] public SceneObject enterBtn, vsPanel, outmatched;
    [Scene] public Image worldIcon, vs1, vs2;
    [Scene] public ArenaPrice price;

    public virtual void updateUI()
    {
        Object.Active = sourceData is not null;
        if (sourceData is null) return;
        uaid = sourceData.Text("uaid");
        show();
    }

    /// <summary>
    /// Takes the player to the arena if he has already joined it or if joining costs nothing. Otherwise, he is first asked whether he wants to pay.
    /// </summary>
    public virtual void openConfirmUI()
    {
        var entrance = u.ctlRTSEntranceUI;
        if (isJoined)
        {
            u.returnToArena(uaid);
            return;
        }
        if (new ArenaTerms(i, arenaType).isFree)
        {
            i.joinArena(uaid, arenaType);
            return;
        }
        entrance.rtsJoinConfirmUI.sourceData = sourceData;
        entrance.joinConfirmUI.Active = true;
    }

    /// <summary>Says which friend is in a quick war or, if nobody has begun it yet, how friends find each other there. Otherwise null.</summary>
    private string advice =>
        sourceData.Text("friend") is { Length: > 0 } friend ? i.lng.getText("FriendsWar").Replace("[1]", u.getTypedText(friend))
        : arenaType != "Match" || sourceData.Int("playerCount") > 0 ? null
        : i.lng.getText(sourceData.Flag("lastTooEasy") ? "MatchTooEasy" : "NewMatchDesc");

    private bool isJoined => u.ctlRTSEntranceUI.playerArenas.HasField(uaid);

    private void show()
    {
        statusText.Value = isJoined ? u.getGreenText(i.lng.getText("Joined")) : u.getRedText(i.lng.getText("NotJoined"));
        // Players see this text without the red color, which would suggest war or loss.
        statusText.Instead = isJoined ? null : i.lng.getText("NotJoined");
        (enterBtnTitleText.Value, enterBtnTitleText.Instead) = isJoined ? (i.lng.getText("BtnEnter"), null) : (i.lng.getText("Join"), i.lng.getText("BtnJoinBattle"));
        enterBtn.Allow(true);
        // The button to press next is golden. If the player isn't in any arena, it's the button of the first quick war, where his friends may already be.
        var entrance = u.ctlRTSEntranceUI;
        var isNext = isJoined || sourceData.Text("arenaType") == "Match" && entrance.playerArenas.Count == 0 && entrance.arenaList[0]?.Text("uaid") == uaid;
        (enterBtn.Get<Button>().Style, enterBtnTitleText.Style) = isNext ? ("primary", "onGold") : ("steel", "lightHeading");
        Get<Panel>().ShowReady(isJoined);
        arenaType = sourceData.Text("arenaType");
        infoTitleText.Value = i.lng.getText("Joined") + " :";
        infoTitleText.Instead = i.lng.getText("ArenaPlayers");
        outmatched.Active = !isJoined && i.isOutmatched(sourceData);
        price.Object.Active = !isJoined;
        price.Show(new ArenaTerms(i, arenaType));
        if (u.getArenaName(sourceData) is not { } name) return;
        (worldNameText.Value, worldNameText.Instead) = (name, u.getArenaTitle(sourceData));
        (worldDescText.Value, worldDescText.Instead) = (i.lng.getText(arenaType + "ArenaDesc"), advice);
        joinedNumberText.Value = u.getNumberText(sourceData.Long("playerCount")) + (arenaType == "Match" ? "/" + u.getNumberText(sourceData.Long("maxCount")) : "");
        var (icon, against) = u.getArenaSigns(sourceData);
        (worldIcon.Object.Active, vsPanel.Active) = (against is null, against is not null);
        (against is null ? worldIcon : vs1).Sprite = u.getSprite(icon);
        if (against is not null) vs2.Sprite = u.getSprite(against);
    }
}
