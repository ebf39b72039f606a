/*
 * Shows one message as a row of the mailbox. CtlMessageUI sets index and calls manualUpdate; after
 * that, OnFrame repeats the call whenever FillTime has passed on the server's clock. Each call
 * reads the message anew by its index, writes the texts, and lets ShowRewards set the row's
 * height, which depends on those texts.
 */
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A message, and the rewards that came with it.</summary>
public partial class CtlMessageItem : GameBehaviour
{
    private const long FillTime = 1000;
    private static readonly Vector2 Words = new(680, 60), WordsAboveRewards = new(552, 40);
    private const float Top = 34, Height = 112, Least = 68, Edge = 10;

    public string umid;

    /// <summary>The message's place in the mailbox.</summary>
    public int index;

    /// <summary>The server's time at which the row is refreshed again.</summary>
    public long nextUpdate;

    [Scene("msgTitle")] public Text msgTitleText;
    [Scene("msgContent")] public Text msgContentText;
    [Scene("msgTime")] public Text msgTimeText;
    [Scene] public SceneObject msgRewards, claimButton, checkButton;
    [Scene] public ResourceCell rewardMoney, rewardMaterial, rewardTimeSand, rewardCivRes, rewardGem, rewardChest;
    [Scene("claimButtonTitle")] public Text claimButtonTitleText;
    [Scene("checkButtonTitle")] public Text checkButtonTitleText;
    [Scene("delButton")] public BtnDeleteMsg ctlDelButton;

    public override void OnFrame()
    {
        if (i.d.serverTime <= nextUpdate) return;
        nextUpdate = i.d.serverTime + FillTime;
        manualUpdate();
    }

    public virtual void manualUpdate()
    {
        // After a deletion there may be no message left at this index, so the row hides itself.
        if (i.getMessageByIndex(index) is not { } message)
        {
            Object.Active = false;
            return;
        }
        // Claiming and deleting go by umid, because the same index can mean another message once
        // the mailbox changes.
        umid = ctlDelButton.umid = message.Text("umid");
        var (title, content) = Told(message);
        msgTitleText.Value = escapex(title);
        msgContentText.Value = escapex(content);
        // Here, the name of the player's own nation is red, as if it had lost.
        msgContentText.Instead = message.Text("msgType") == "NationMission" ? UIEngine.withoutColors(msgContentText.Value) : null;
        u.showAge(msgTimeText, i.d.serverTime - message.Long("timeStamp"));
        ShowRewards(message);
    }

    /// <summary>
    /// The row is refreshed only after a payout, through the callback; claimMail does nothing if
    /// the message is gone or already claimed.
    /// </summary>
    public virtual void claimRewards() => u.claimMail(umid, claimButton, manualUpdate);

    public virtual void jumpToShop() => u.jumpToShopInventory();

    public virtual string escapex(string text) => text.Replace("\\n", "\n");

    private void ShowRewards(XSONObject message)
    {
        var rewards = UIEngine.RewardsOf(message);
        var any = rewards.Count > 0;
        var claimed = message.Flag("rewardClaimed");
        msgRewards.Active = any;
        // A message without rewards still gets the button if it has the field "rewardClaimed" and
        // that isn't true.
        claimButton.Active = !claimed && (any || message.HasField("rewardClaimed"));
        // A row without rewards is only as high as its text.
        var isPlain = !any && !claimButton.Active;
        msgContentText.Object.Resize(isPlain ? Words : WordsAboveRewards);
        // A plain row adds 34 and 10 to the text's height: 40 gives 84, 20 gives 68 instead of 64,
        // and 90 gives 112 instead of 134.
        Object.Resize(new(Object.Width, isPlain ? Math.Clamp(Top + msgContentText.PreferredHeight + Edge, Least, Height) : Height));
        checkButton.Active = claimed && rewards.At("chest") is not null;
        // "vipPoints" has no cell here, so a message that brings only these shows the rewards area
        // without an amount.
        foreach (var (cell, kind) in new[]
            { (rewardMoney, "money"), (rewardMaterial, "material"), (rewardTimeSand, "timeSand"), (rewardCivRes, "civilizationRes"), (rewardGem, "gem"), (rewardChest, "chest") })
            cell.Show(rewards.Long(kind) > 0, u.getNumberText(rewards.Long(kind)));
    }
}
