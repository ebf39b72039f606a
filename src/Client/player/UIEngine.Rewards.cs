using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Texts about rewards: what the player is given, and what it is for.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject rewardUI;
    [Scene("rewardUI")] public CtlRewardUI ctlRewardUI;

    /// <summary>The given amounts as a text: "+35,000 Time sand, +42 Gems". Resources with an amount of 0 are left out.</summary>
    internal string getGainsText(params ReadOnlySpan<(string Resource, long Amount)> booked)
    {
        var told = "";
        foreach (var (resource, amount) in booked)
            if (amount > 0) told += (told == "" ? "+" : ", +") + getNumberText(amount) + " " + getResourceShowName(resource);
        return told;
    }

    /// <summary>After a player has claimed rewards, tells him what he actually received.</summary>
    internal void tellClaimed(params ReadOnlySpan<(string Resource, long Amount)> booked) => toast((text("RewardsClaimed") + "\n" + getGainsText(booked)).TrimEnd(), "green");

    /// <summary>Says what a reward is good for if it can't simply be spent; empty for a reward that needs no explanation.</summary>
    /// <param name="type">The reward's "type".</param>
    internal string getRewardUse(string type) => type switch
    {
        "item" => text("ForScrolls"),
        "policyItem" or "pearl" => text("ForPolicies"),
        "equipmentItem" or "obsidian" => text("ForEquipment"),
        "sceptre" => text("ForKing"),
        _ => "",
    };

    /// <summary>Opens the list of the rewards that the player has just received from a source.</summary>
    public virtual void showRewards(string source)
    {
        ctlRewardUI?.rewardSourece = source;
        rewardUI?.Active = true;
    }
}
