using System.Collections;
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player has just been given.</summary>
public class CtlRewardUI : GameBehaviour
{
    private const float Opening = 0.2f, Pause = 0.07f;

    /// <summary>How many rows are seen at once.</summary>
    private const int MostRows = 3;

    private Routine dealing;

    /// <summary>Where the rewards came from. This decides which of the game state's lists is shown.</summary>
    public string rewardSourece = "";

    /// <summary>The list that is shown. If the game state has no list for the source, the caller sets this directly.</summary>
    public XSONObject pointer;

    [Scene] public SceneObject rewardObjList;

    /// <summary>The cards that have been made so far. They are reused.</summary>
    public List<CtlRewardUIItem> rewardItemList = [];
    [Scene("okTitle")] public Text okTitleText;
    [Scene] public SceneObject rewardWindow, nextButton;
    [Scene] public Button okButton;

    private Action next;
    private SceneObject origin;

    public override void OnEnabled()
    {
        OfferNext(null);
        ComeBackTo(null);
        pointer = rewardSourece switch
        {
            "WorldWar" => i.wwRewards,
            "Chest" => i.chestRewards,
            "Review" => i.reviewRewards,
            "Arena" => i.arenaRewards,
            "Honor" => i.honorRewards,
            "PVP" => i.pvpRewards,
            "BOX" => i.boxRewards,
            "expedition" => i.expeditionRewards,
            "Daily" => i.dailyRewards,
            "Casino" => i.casinoRewards,
            _ => pointer,
        };
        // Only three rows are seen at once, so the rarest rewards come first. Rewards without a "slotQuality" count as the rarest.
        int[] byWorth = [.. Enumerable.Range(0, pointer?.Count ?? 0).Where(at => !CtlRewardUIItem.isRepeated(pointer, at))
            .OrderByDescending(at => Array.IndexOf(Names.Qualities, pointer[at].Text("slotQuality")) is var quality and >= 0 ? quality : Names.Qualities.Length)];
        rewardItemList.Show(rewardObjList, "Reward", byWorth.Length, (item, at) =>
        {
            (item.pointer, item.index) = (pointer, byWorth[at]);
            item.updateUI();
            u.ctlNormal.getTally(item.type)?.Await(float.PositiveInfinity);
        });
        rewardWindow.Height = heightOf(Math.Clamp((byWorth.Length + 3) / 4, 1, MostRows));
        u.ctlAudio?.chestOpen();
        dealing?.Stop();
        dealing = Run(deal());
    }

    /// <summary>Shows the rewards one after another.</summary>
    private IEnumerator deal()
    {
        foreach (var item in rewardItemList)
        {
            item.Get<Animator>().Rest();
            item.Object.LocalScale = Vector3.Zero;
        }
        yield return Wait.Seconds(Opening);
        foreach (var item in rewardItemList)
        {
            item.Object.LocalScale = Vector3.One;
            if (!item.Object.Active) continue;
            item.Get<Animator>().Play("Given");
            Stage.Sound.PlayOnce("coin", 0.4f);
            yield return Wait.Seconds(Pause);
        }
    }

    /// <summary>Shows a button that opens the player's next chest, so that he can open all of them in this window.</summary>
    /// <param name="open">Opens the next chest and shows what was in it; null if there is no other chest.</param>
    public void OfferNext(Action open)
    {
        next = open;
        nextButton.Active = open is not null;
        if (open is not null) rewardWindow.Height = heightOf(MostRows);
        okTitleText.Style = okButton.Style = open is null ? "primary" : "steel";
        Get<Dialog>().Accept = open is null ? okButton : nextButton.Get<Button>();
    }

    public virtual void openNext()
    {
        var open = next;
        close();
        open?.Invoke();
        // With a fixed height, the button stays under the pointer.
        rewardWindow.Height = heightOf(MostRows);
    }

    /// <summary>Call this with the popup that was closed to show this window. When this window closes, that popup opens again.</summary>
    public void ComeBackTo(SceneObject popup) => origin = popup;

    private static int heightOf(int rows) => 166 + 122 * rows;

    /// <summary>Closes the window and lets the rewards fly to the main display. The numbers there don't rise until the rewards arrive.</summary>
    public virtual void close()
    {
        Object.Active = false;
        foreach (var item in rewardItemList)
            if (item.Object.Active) u.flyGoods(item.Object, item.type);
        u.setPopupUI(origin, "");
    }
}

/// <summary>One of the rewards that the player has been given.</summary>
public class CtlRewardUIItem : GameBehaviour
{
    private static readonly string[] marks = ["type", "index", "slotID", "slotQuality"];

    public XSONObject pointer;
    public int index;

    /// <summary>The kind of reward, such as "money", "scroll" or "policyItem".</summary>
    public string type => pointer[index].Text("type");

    /// <summary>Whether the same reward comes earlier in the list, too. If so, the earlier one's card shows the total, and this one needs no card.</summary>
    public static bool isRepeated(XSONObject rewards, int index)
    {
        for (var at = 0; at < index; at++)
            if (isSame(rewards[at], rewards[index])) return true;
        return false;
    }

    [Scene("rewardBG")] public Image rewardBGImage;
    [Scene("rewardIcon")] public Image rewardIconImage;
    [Scene("rewardName")] public Text rewardNameText;
    [Scene("rewardNr")] public Text rewardNrText;
    [Scene] public Text rewardUse;

    public virtual void updateUI()
    {
        if (index >= pointer.Count)
        {
            xDebug.LogError("index 超过了rewards的最大范围");
            return;
        }
        var reward = pointer[index];
        var id = reward.Text("slotID");
        rewardUse.Value = u.getRewardUse(type);
        switch (type)
        {
            case "money" or "material" or "civilizationRes" or "timeSand" or "gem":
                Show(u.getResChestIcon(type), u.getResourceShowName(type), u.getNumberText(total("amount")), "");
                break;
            case "scroll" or "item":
                Show(u.getInventoryItemSprite(type, reward.Text("index")), u.getInventoryItemName(type, reward.Text("index")), u.getNumberText(total("")), "");
                // The name is drawn without "(Scroll)" or "(Item)", because the picture shows which of the two it is.
                rewardNameText.Instead = i.lng.getText(reward.Text("index") + "Name");
                break;
            case "policyItem" or "equipmentItem" or "sceptre":
                Show(u.getSprite(id + "K"), i.lng.getText(id + "Name"), total("slotCount").ToString(), "item" + reward.Text("slotQuality") + "BG");
                break;
            case "pearl" or "obsidian":
                Show(u.getSprite(id + "K"), i.lng.getText(id + "Name"), total("slotCount").ToString(), "itemYellowBG");
                break;
            case "arenaCoin":
                Show(u.getSprite(type), i.lng.getText("ArenaCoin"), u.getNumberText(total("amount")), "");
                break;
        }
    }

    private static bool isSame(XSONObject one, XSONObject other) => Array.TrueForAll(marks, mark => one.Text(mark) == other.Text(mark));

    /// <param name="field">The field with the amount. Without a field, each record counts as one.</param>
    private long total(string field)
    {
        var sum = 0L;
        for (var at = 0; at < pointer.Count; at++)
            if (isSame(pointer[at], pointer[index])) sum += field == "" ? 1 : pointer[at].Long(field);
        return sum;
    }

    private void Show(Sprite icon, string name, string number, string quality)
    {
        rewardIconImage.Sprite = icon;
        (rewardNameText.Value, rewardNameText.Instead) = (name, null);
        rewardNrText.Value = number;
        rewardBGImage.Object.Active = quality != "";
        if (quality != "") rewardBGImage.Sprite = u.getSprite(quality);
    }
}
