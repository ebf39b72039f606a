namespace Quorvel.Client;

/// <summary>Marks on the buttons of the main display. Others tell here, from any thread, that something new has come.</summary>
public class CtlNoticeSystem : GameBehaviour
{
    public volatile bool newBroChatReceived, newNationChatReceived, newWorldChatReceived;
    public volatile bool newAttackReport, newDefenseReport, newMsgReceieved, newBroApplicant, newInventoryAdded;
}
