using System.Collections;
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows the prizes of a bet one after another, and then says what won't fit into the stores. The player gets the prizes when he closes this window.
/// </summary>
public class CtlCasinoRewardUI : GameBehaviour
{
    /// <summary>The seconds between two prizes, and the seconds before the first one, in which the wheel turns until it has almost stopped.</summary>
    private const float Pause = 0.12f, Suspense = 1.6f;

    /// <summary>What the wheel shows, clockwise from its top.</summary>
    private static readonly string[] sorts = ["money", "scroll", "material", "item", "timeSand", "civilizationRes"];

    [Scene] public SceneObject lost;
    [Scene] public ResourceCell lostMoney, lostMaterial, lostTimeSand, lostCivRes;

    /// <summary>
    /// Turns until the sign for the first prize's kind is at the top. In the window for ten prizes, the wheel disappears when the first prize appears.
    /// </summary>
    [Scene] public Animator wheel;
    [Scene] public SceneObject turning;

    [Scene("casinoUI")] public CtlCasinoUI ctlCasinoUI;

    [Scene("prizes")] public List<CtlCasinoRewardItem> cells;

    private Routine dealing;

    public override void OnEnabled()
    {
        lost.Active = false;
        u.ctlAudio?.chestOpen();
        dealing = Run(deal());
    }

    public override void OnDisabled() => dealing?.Stop();

    private void tellLost()
    {
        foreach (var cell in (ReadOnlySpan<ResourceCell>)[lostMoney, lostMaterial, lostTimeSand, lostCivRes])
        {
            var room = new StoreRoom(i, cell.resource);
            var noRoom = room.Lost(Math.Min(i.won(cell.resource), room.filled - room.size));
            cell.Show(noRoom);
            lost.Active |= noRoom > 0;
        }
    }

    /// <summary>
    /// Closes the window and lets the prizes fly to their counters. Call this in the frame in which the prizes are booked. Returns false if the window
    /// wasn't open.
    /// </summary>
    internal bool Close()
    {
        if (!Object.Active) return false;
        Object.Active = false;
        foreach (var cell in cells) u.flyGoods(cell.Object, cell.type);
        return true;
    }

    private IEnumerator deal()
    {
        foreach (var cell in cells) cell.Object.Active = false;
        turning.Active = true;
        wheel.Rest();
        wheel.Object.LocalEuler = new Vector3(0, 0, 360f / sorts.Length * Array.IndexOf(sorts, ctlCasinoUI.rewards?[0].Text("type")));
        wheel.Play("Spin");
        yield return Wait.Seconds(Suspense);
        turning.Active = cells.Count == 1;
        foreach (var cell in cells)
        {
            cell.Object.Active = true;
            cell.Get<Animator>().Play("Dealt");
            Stage.Sound.PlayOnce("coin", 0.4f);
            yield return Wait.Seconds(Pause);
        }
        // The player should see what he has won before he reads what is lost.
        tellLost();
    }
}

/// <summary>One of the prizes.</summary>
public class CtlCasinoRewardItem : GameBehaviour
{
    [Scene] public Image rewardIcon;
    [Scene] public Text rewardName, rewardNr;

    [Scene("casinoUI")] public CtlCasinoUI ctlCasinoUI;

    /// <summary>The prize's index in <see cref="CtlCasinoUI.rewards"/>.</summary>
    public int index;

    internal string type = "";

    public override void OnEnabled()
    {
        if (ctlCasinoUI.rewards is not { } prizes || index >= prizes.Count)
        {
            xDebug.LogError("index 超过了rewards的最大范围");
            return;
        }
        type = prizes[index].Text("type");
        var id = prizes[index].Text("index");
        var isThing = type is "scroll" or "item";
        rewardIcon.Sprite = isThing ? u.getInventoryItemSprite(type, id) : u.getResChestIcon(type);
        rewardName.Value = isThing ? u.getInventoryItemName(type, id) : u.getResourceShowName(type);
        // This is the name without the word for "scroll" or "item", because the picture already shows which of them it is.
        rewardName.Instead = isThing ? i.lng.getText(id + "Name") : null;
        rewardNr.Value = isThing ? "1" : u.getNumberText(prizes[index].Long("amount"));
    }
}
