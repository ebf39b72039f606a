using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player is given, and what it is for.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject rewardUI;
    [Scene("rewardUI")] public CtlRewardUI ctlRewardUI;

    /// <summary>What was booked: "+35,000 Time sand, +42 Gems". What brought nothing isn't named.</summary>
    internal string getGainsText(params ReadOnlySpan<(string Resource, long Amount)> booked)
    {
        var told = "";
        foreach (var (resource, amount) in booked)
            if (amount > 0) told += (told == "" ? "+" : ", +") + getNumberText(amount) + " " + getResourceShowName(resource);
        return told;
    }

    /// <summary>Rewards were claimed: says what was booked.</summary>
    internal void tellClaimed(params ReadOnlySpan<(string Resource, long Amount)> booked) => toast((text("RewardsClaimed") + "\n" + getGainsText(booked)).TrimEnd(), "green");

    /// <summary>Where a thing that nobody can spend is needed; empty for what speaks for itself.</summary>
    /// <param name="type">The type, as rewards name it.</param>
    internal string getRewardUse(string type) => type switch
    {
        "item" => text("ForScrolls"),
        "policyItem" or "pearl" => text("ForPolicies"),
        "equipmentItem" or "obsidian" => text("ForEquipment"),
        "sceptre" => text("ForKing"),
        _ => "",
    };

    /// <summary>Opens the list of rewards that the player has just got, by where they come from.</summary>
    public virtual void showRewards(string source)
    {
        ctlRewardUI?.rewardSourece = source;
        rewardUI?.Active = true;
    }
}
