namespace Quorvel.Client;

/// <summary>How long letters stay in a mailbox. The server follows the same rules as the devices, so that the player's next device has the same letters.</summary>
public static class MailboxRules
{
    private const long OldMessage = 2 * Day, ClaimedMessage = Hour, CityReward = 12 * Hour;

    /// <summary>Whether the letter brings something that the player hasn't claimed yet.</summary>
    public static bool HasPrize<T>(this T? letter) where T : TreeNode<T>, new() => letter.At("rewardClaimed") is { b: false };

    /// <summary>
    /// Why a letter must be deleted; null while it may stay. A prize waits until the player claims it, except for a brotherhood's spoils. A letter without a time
    /// never counts as too old.
    /// </summary>
    public static string? Outdated<T>(this T? letter, long now) where T : TreeNode<T>, new()
    {
        if (letter.At("timeStamp") is null) return null;
        var age = now - letter.Long("timeStamp");
        if (letter.HasPrize()) return letter.Text("msgType") == "BroCityRewards" && age > CityReward ? " 清除12小时之前 的联盟奖励信息 " : null;
        if (age > OldMessage) return " 清除2天之前的信息 ";
        return letter.Flag("rewardClaimed") && age > ClaimedMessage ? " 清除1小时之前 获得奖励的信息 " : null;
    }

    /// <summary>
    /// Of too many letters, finds the one that must go first: the oldest without an unclaimed prize. But if unclaimed prizes would take up more than four fifths
    /// of the mailbox, the oldest of them goes, so that there is always room for news.
    /// </summary>
    public static int FirstToGo<T>(IReadOnlyList<T> letters, int most) where T : TreeNode<T>, new()
    {
        var prizesGo = 5 * letters.Count(HasPrize) > 4 * most;
        return letters.Index().First(letter => letter.Item.HasPrize() == prizesGo).Index;
    }
}
