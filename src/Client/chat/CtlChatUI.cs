using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The chat's three channels. Each day, the player can write a number of free lines to the world and to the nation. Further lines cost gems.
/// Lines to the brotherhood are always free. The world's lines are shown in the player's language if they can be translated.
/// </summary>
public class CtlChatUI : WorldChatView
{
    private const string Nation = "Nation", Brotherhood = "Brotherhood";

    [Scene] public CtlMutexContainer tabs;
    [Scene] public SceneObject worldTab, nationTab, brotherhoodTab, translation, gemSendBtn;
    [Scene("sendButton")] public SceneObject freeSendBtn;
    [Scene] public Text sendCountdown, gemPrice;
    [Scene] public ReasonSign gemReason;

    // Set when the channel that is shown has new lines.
    public bool needUpdateBroList, needUpdateNationList, needUpdateWorldList;

    internal override BSONObject messages => activeChannel switch
    {
        Brotherhood => i.getBroChatMessages(),
        Nation => i.a?.nationMsgReceived,
        _ => i.a?.worldMsgReceived,
    };

    private bool costsGems => activeChannel != Brotherhood && freeLines < 1;

    /// <summary>How many free lines the player has left. Lines that haven't been published yet are already subtracted.</summary>
    private int freeLines => (activeChannel == Nation ? i.getFreeNationChatCount() : i.getFreeWorldChatCount()) - (i.a?.countFreeLines(activeChannel) ?? 0);

    private long price => activeChannel == Brotherhood ? 0 : i.d.db.Long("gameSettings", activeChannel == Nation ? "nationChatPrice" : "worldChatPrice");

    public override void OnEnabled()
    {
        base.OnEnabled();
        fillWorldMessageList();
    }

    public override void OnFrame()
    {
        if (needUpdateBroList) fillBroMessageList();
        if (needUpdateNationList) fillNationMessageList();
        if (needUpdateWorldList) fillWorldMessageList();
        needUpdateBroList = needUpdateNationList = needUpdateWorldList = false;
        // A player who has left his brotherhood no longer sees its channel.
        var isMember = u.isPlayerInBrotherhood();
        if (brotherhoodTab.Active != isMember) brotherhoodTab.Active = isMember;
        if (activeChannel == Brotherhood)
        {
            if (!isMember) fillWorldMessageList();
            else if (u.ctlNoticeSystem.newBroChatReceived) u.ctlNoticeSystem.broChatChecked();
        }
        base.OnFrame();
    }

    /// <summary>Must be called when a channel has a new line.</summary>
    public virtual void newMsgReceieved(string msgType)
    {
        if (msgType != activeChannel) return;
        if (msgType == Brotherhood) needUpdateBroList = true;
        else if (msgType == Nation) needUpdateNationList = true;
        else needUpdateWorldList = true;
    }

    public virtual void fillBroMessageList() => ShowChannel(Brotherhood, brotherhoodTab);
    public virtual void fillNationMessageList() => ShowChannel(Nation, nationTab);
    public virtual void fillWorldMessageList() => ShowChannel(World, worldTab);

    public virtual void updateBtn() => ShowLink();

    /// <summary>Shows on the send button what the next line costs, or how many free lines are left. If no line can be sent, a sign says why.</summary>
    protected override void ShowLink()
    {
        i.checkChatReset();
        var (paid, counts) = (costsGems, activeChannel != Brotherhood);
        (freeSendBtn.Active, gemSendBtn.Active, sendCountdown.Object.Active) = (!paid, paid, counts && !paid);
        if (paid) gemPrice.Value = $"{price}";
        else if (counts) (sendCountdown.Value, sendCountdown.Instead) = ($"{freeLines}", i.lng.getText("ChatFreeLines").Replace("[1]", $"{freeLines}"));
        sendReason.Say(isConnected || paid ? null : i.lng.getText("ChatConnecting"));
        gemReason.Say(isConnected || !paid ? null : i.lng.getText("ChatConnecting"));
        if (isConnected && paid) gemReason.SayLack("gem", price);
    }

    public override void sendMessage()
    {
        if (activeChannel == Brotherhood)
        {
            sayToBrotherhood();
            return;
        }
        // If the free lines have run out, this shows a button with the price in gems instead. The line is sent only if the player presses that button.
        updateBtn();
        if (costsGems) return;
        // Without a connection, the player is only warned. His line is kept, and sent when there is a connection again.
        CheckLink();
        if (!Say(activeChannel, group, isFree: true)) return;
        if (activeChannel == World) i.setDailyTaskNumber("task12", 1);
        updateBtn();
        i.syncLocalDB();
    }

    /// <summary>Sends a line that costs gems. Without a connection, nothing is sent or paid.</summary>
    public virtual void gemSend()
    {
        // A new day may have begun, and then the next line is free.
        updateBtn();
        var cost = price;
        if (!costsGems || i.d.db.Long("playerInfo", "gem") < cost || !CheckLink() || !Say(activeChannel, group)) return;
        i.incGem(-cost);
        i.analysisEvent(activeChannel == Nation ? "gemNationChat" : "gemWorldChat", "", "", -cost);
        incSend();
        i.syncLocalDB();
    }

    public virtual void incSend()
    {
        i.countChat(activeChannel);
        updateBtn();
    }

    private string group => activeChannel == Nation ? i.getPlayerNation() : World;

    private void ShowChannel(string channel, SceneObject tab)
    {
        if (channel != activeChannel) BeginAnew();
        activeChannel = channel;
        tabs.setActiveChild(tab);
        translation.Active = channel == World;
        updateBtn();
    }
}
