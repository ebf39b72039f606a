using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The world's chat, shown on top of the battle map. Messages are free here.</summary>
public class RTSChatUI : WorldChatView
{
    /// <summary>Whether new messages have arrived in the world's chat.</summary>
    public volatile bool needUpdateList;

    [Scene("sendButton")] public SceneObject freeSendBtn;

    internal override BSONObject messages => i.a?.worldMsgReceived;

    public override void OnEnabled()
    {
        base.OnEnabled();
        fillWorldMessageList();
    }

    public override void OnFrame()
    {
        if (needUpdateList) fillWorldMessageList();
        needUpdateList = false;
        base.OnFrame();
    }

    public virtual void updateBtn()
    {
        i.checkChatReset();
        freeSendBtn.Active = true;
    }

    public virtual void fillWorldMessageList()
    {
        activeChannel = World;
        updateBtn();
        currentMessageCount = -1;
    }

    /// <summary>Called when the list of a channel's messages has changed.</summary>
    public virtual void newMsgReceieved(string msgType)
    {
        if (msgType == activeChannel) needUpdateList = true;
    }

    public override void sendMessage()
    {
        // Without a connection, the player is only warned. His message is kept, and sent when there is a connection again.
        CheckLink();
        if (activeChannel == World && Say(World, World)) i.syncLocalDB();
    }
}

/// <summary>A message in the chat.</summary>
public class RTSChatItem : CtlChatItem;
