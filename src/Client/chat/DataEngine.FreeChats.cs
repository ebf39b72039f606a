namespace Quorvel.Client;

/// <summary>Each day, a player can write a few free lines in the world's chat, and a few in his nation's.</summary>
public partial class DataEngine
{
    /// <summary>How many free lines the player has left today. If he has none, the number is zero or negative.</summary>
    public virtual int getFreeWorldChatCount() => d.db.Int("gameSettings", "maxFreeWorldChat") - player.Int("chatWorldSend");
    public virtual int getFreeNationChatCount() => d.db.Int("gameSettings", "maxFreeNationChat") - player.Int("chatNationSend");

    /// <summary>Counts a line that the player has written in a channel today.</summary>
    internal void countChat(string channel) => player[channel == "Nation" ? "chatNationSend" : "chatWorldSend"].IncNumber(1);

    /// <summary>Gives the player new free lines when a new day has begun.</summary>
    public virtual void checkChatReset()
    {
        if (isDayOver(player, "nextFreeChatReset")) player.Set(("chatWorldSend", 0), ("chatNationSend", 0));
    }
}
