using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The nations that are at war with the player's nation.</summary>
public class CtlNationWarStatusUI : GameBehaviour
{
    [Scene("statusList")] public List<CtlNationWarItem> statusItemList;
    [Scene] public SceneObject noNationWar;

    /// <summary>How many wars are shown.</summary>
    public int oldCount;

    private XSONObject shown;

    public override void OnEnabled()
    {
        oldCount = 0;
        foreach (var row in statusItemList) row.Object.Active = false;
        OnFrame();
    }

    public override void OnFrame()
    {
        var wars = i.nationWarStatus;
        var count = wars?.keys.Count ?? 0;
        noNationWar.Active = count == 0;
        // If one war has ended and another has begun, the count is the same, but the list is a new one.
        if (count == oldCount && ReferenceEquals(wars, shown)) return;
        (oldCount, shown) = (count, wars);
        for (var at = 0; at < statusItemList.Count; at++)
        {
            var row = statusItemList[at];
            row.Object.Active = at < count;
            if (at >= count) continue;
            row.enemyNationAB = wars.keys[at];
            row.updateUI();
        }
    }
}

/// <summary>The player's nation and one of its enemies.</summary>
public class CtlNationWarItem : GameBehaviour
{
    public string enemyNationAB = "";

    [Scene("MotherNation")] public Image MotherNationImage;
    [Scene("MotherNationName")] public Text MotherNationNameText;
    [Scene("EnemyNation")] public Image EnemyNationImage;
    [Scene("EnemyNationName")] public Text EnemyNationNameText;

    public virtual void updateUI()
    {
        (MotherNationImage.Sprite, MotherNationNameText.Value) = (u.getPlayerNationImage(), u.getPlayerNationFullName());
        (EnemyNationImage.Sprite, EnemyNationNameText.Value) = (u.getCountryIcon(enemyNationAB), u.getCountryFullName(enemyNationAB));
    }
}
