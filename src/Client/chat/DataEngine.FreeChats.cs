namespace Quorvel.Client;

/// <summary>A number of messages a day to the world and to the nation cost nothing.</summary>
public partial class DataEngine
{
    /// <summary>Zero or less when none is left.</summary>
    public virtual int getFreeWorldChatCount() => d.db.Int("gameSettings", "maxFreeWorldChat") - player.Int("chatWorldSend");
    public virtual int getFreeNationChatCount() => d.db.Int("gameSettings", "maxFreeNationChat") - player.Int("chatNationSend");

    /// <summary>One more line was said in that channel today.</summary>
    internal void countChat(string channel) => player[channel == "Nation" ? "chatNationSend" : "chatWorldSend"].IncNumber(1);

    /// <summary>Begins a new day of messages when one is due.</summary>
    public virtual void checkChatReset()
    {
        if (isDayOver(player, "nextFreeChatReset")) player.Set(("chatWorldSend", 0), ("chatNationSend", 0));
    }
}
