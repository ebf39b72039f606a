using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The world's conversation over the battle map. Here it costs nothing.</summary>
public class RTSChatUI : WorldChatView
{
    /// <summary>The world has said something.</summary>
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

    /// <summary>A channel's list has changed.</summary>
    public virtual void newMsgReceieved(string msgType)
    {
        if (msgType == activeChannel) needUpdateList = true;
    }

    public override void sendMessage()
    {
        // What is said without a link waits for the next one.
        CheckLink();
        if (activeChannel == World && Say(World, World)) i.syncLocalDB();
    }
}

/// <summary>A message in the conversation.</summary>
public class RTSChatItem : CtlChatItem;
