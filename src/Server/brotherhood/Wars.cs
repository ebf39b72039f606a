using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A war lasts a day: members beat the enemy's members for points, and whose brotherhood has more wins.</summary>
internal sealed class Wars(World world)
{
    public const int Peace = 0, Searching = 1, AtWar = 2;

    private const long Length = 24 * 3_600_000L;
    private const int Chances = 3;

    public void Search(Brotherhood brotherhood)
    {
        if (brotherhood.Tree["warStatus"].n != Peace) return;
        brotherhood.Tree.SetField("warStatus", Searching);
        brotherhood.Keep();
    }

    /// <summary>Finds an enemy for who searches, and ends a war whose time is over.</summary>
    public void Advance(Brotherhood brotherhood)
    {
        var tree = brotherhood.Tree;
        if (tree["warStatus"].n == Searching) FindEnemy(brotherhood);
        if (tree["warStatus"].n != AtWar) return;
        var enemy = world.Brotherhoods.Find(tree["oppBro"]["ubid"].str);
        if (enemy is not null) Watch(brotherhood, enemy);
        if (tree["warUntil"].n <= world.Now)
        {
            var (own, other) = (tree["proPoints"].n, enemy?.Tree["proPoints"].n ?? 0);
            End(brotherhood, tree["oppBro"], own.CompareTo(other));
            if (enemy is not null) End(enemy, enemy.Tree["oppBro"], other.CompareTo(own));
        }
    }

    /// <summary>A computer's brotherhood fights on through the day; the members see how far the enemy has come.</summary>
    private void Watch(Brotherhood brotherhood, Brotherhood enemy)
    {
        var passed = Length - Math.Clamp(brotherhood.Tree["warUntil"].n - world.Now, 0, Length);
        var points = enemy.IsComputer ? enemy.Members.list.Count * Chances * passed / Length : enemy.Tree["proPoints"].n;
        if (brotherhood.Tree["oppBro"]["proPoints"]?.n == points) return;
        enemy.Tree.SetField("proPoints", points);
        enemy.Keep();
        brotherhood.Tree["oppBro"].SetField("proPoints", points);
        brotherhood.Keep();
    }

    /// <summary>Their brotherhoods are at war with each other, and the player hasn't fought all his battles yet.</summary>
    public bool MayFight(Player player, Player other)
    {
        if (world.Brotherhoods.Find(player.Brotherhood) is not { } brotherhood) return false;
        Advance(brotherhood);
        return brotherhood.Tree["warStatus"].n == AtWar && brotherhood.Tree["oppBro"]["ubid"].str == other.Brotherhood && brotherhood.Members[player.Id]["chanceLeft"].n > 0;
    }

    /// <summary>A battle takes one of the player's chances, won or lost.</summary>
    public void Score(Player player, long stars)
    {
        var brotherhood = world.Brotherhoods.Find(player.Brotherhood);
        var own = brotherhood.Members[player.Id];
        own.SetField("warPoints", own["warPoints"].n + stars);
        own.SetField("chanceLeft", own["chanceLeft"].n - 1);
        brotherhood.Add("proPoints", stars);
        brotherhood.Keep();
    }

    private void FindEnemy(Brotherhood brotherhood)
    {
        var honor = brotherhood.Tree["gloryMedals"].n;
        var enemy = world.Brotherhoods.All().Where(other => other.Id != brotherhood.Id && other.Tree["warStatus"].n != AtWar)
            .MinBy(other => Math.Abs(other.Tree["gloryMedals"].n - honor)) ?? world.Brotherhoods.In("US").FirstOrDefault(other => other.Id != brotherhood.Id);
        if (enemy is null) return;
        Begin(brotherhood, enemy);
        Begin(enemy, brotherhood);
    }

    private void Begin(Brotherhood brotherhood, Brotherhood enemy)
    {
        var tree = brotherhood.Tree;
        var face = BSONObject.obj;
        foreach (var field in new[] { "ubid", "lv", "totalContribution", "brotherhoodName", "brotherhoodIcon", "brotherhoodNation", "gloryMedals", "proPoints", "members" })
            face.AddField(field, enemy.Tree[field].Copy());
        tree.SetField("oppBro", face);
        tree.SetField("warStatus", AtWar);
        tree.SetField("warUntil", world.Now + Length);
        tree.SetField("proPoints", 0);
        foreach (var member in brotherhood.Members.list)
        {
            member.SetField("warPoints", 0);
            member.SetField("chanceLeft", Chances);
        }
        brotherhood.Keep();
    }

    /// <param name="outcome">Above 0 for the winner, below for the loser.</param>
    private void End(Brotherhood brotherhood, BSONObject enemy, int outcome)
    {
        var tree = brotherhood.Tree;
        var prize = outcome > 0 ? 100_000 * tree["lv"].n : 0;
        brotherhood.Add("money", prize);
        brotherhood.Add("material", prize);
        tree["warReports"].Add(Row.Of(
            ("warResult", outcome > 0 ? 1 : outcome < 0 ? 2 : 3), ("proBro", Row.Of(("proPoints", tree["proPoints"].n))),
            ("oppBro", Row.Of(
                ("brotherhoodNation", enemy["brotherhoodNation"].str), ("brotherhoodIcon", enemy["brotherhoodIcon"].str), ("brotherhoodName", enemy["brotherhoodName"].str))),
            ("rewards", Row.Of(("moneyRewards", prize), ("materialRewards", prize), ("civResRewards", 0))), ("timeStamp", world.Now)));
        tree.SetField("warStatus", Peace);
        tree.SetField("warUntil", 0);
        brotherhood.Keep();
    }
}
