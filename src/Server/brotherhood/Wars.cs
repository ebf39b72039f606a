using Quorvel.Client;
using static Quorvel.Client.BroWarStatus;

namespace Quorvel.Server;

/// <summary>Wars between two brotherhoods. They last a day: members fight the enemy's members for points, and the brotherhood with more points wins.</summary>
internal sealed class Wars(World world)
{
    private const string Kind = "broWar";
    private const long Length = Day;

    /// <summary>
    /// How many milliseconds a brotherhood waits for another one that is also searching for an enemy. After that, it fights a brotherhood of computer players.
    /// </summary>
    private const long Patience = 40_000;

    private const int Chances = 3, Honor = 10;
    private const long Prize = 50_000;

    public void Search(Brotherhood own)
    {
        if (own.Tree.Long("warStatus") != Peace) return;
        own.Tree.Set(("warStatus", Searching), ("warUntil", world.Now + Length));
        own.Keep();
    }

    /// <summary>
    /// Finds an enemy for a brotherhood that is searching, plays the computer players' battles that are due, and ends a war whose time is over.
    /// </summary>
    public void Advance(Brotherhood own)
    {
        var tree = own.Tree;
        if (tree.Long("warStatus") == Searching && FindEnemy(own) is { } found) Begin(own, found);
        if (tree.Long("warStatus") != AtWar) return;
        var enemy = EnemyOf(own);
        Fight(own, enemy);
        if (enemy is not null) Fight(enemy, own);
        if (tree.Long("warUntil") > world.Now) return;
        var (points, others) = (tree.Long("proPoints"), enemy?.Tree.Long("proPoints") ?? 0);
        End(own, points.CompareTo(others));
        if (enemy is not null) End(enemy, others.CompareTo(points));
    }

    /// <summary>Whether the brotherhoods of the two players are at war with each other, and the attacker still has a battle left.</summary>
    public bool MayFight(Player player, Player other)
    {
        if (world.Brotherhoods.Find(player.Brotherhood) is not { } own) return false;
        Advance(own);
        return own.Tree.Long("warStatus") == AtWar && own.Tree.Text("oppBro", "ubid") == other.Brotherhood && own.Members.Long(player.Id, "chanceLeft") > 0
            && world.Brotherhoods.Find(other.Brotherhood)?.Fights(other.Id) == true;
    }

    /// <summary>Adds the stars of a player's battle to his points and to his brotherhood's. Won or lost, the battle uses up one of his chances.</summary>
    public void Score(Player player, long stars)
    {
        if (world.Brotherhoods.Find(player.Brotherhood) is { } own) Score(own, EnemyOf(own), player.Id, stars);
    }

    /// <summary>Adds the stars of any member's battle, including a computer player's, and shows the enemy the new points.</summary>
    private static void Score(Brotherhood own, Brotherhood? enemy, string id, long stars)
    {
        var member = own.Members.Must(id);
        member.SetField("warPoints", member.Long("warPoints") + stars);
        member.SetField("chanceLeft", member.Long("chanceLeft") - 1);
        own.Add("proPoints", stars);
        own.Keep();
        if (enemy is null) return;
        var face = enemy.Tree.Must("oppBro");
        face.SetField("proPoints", own.Tree.Long("proPoints"));
        face.Must("members")[id]?.Set(("warPoints", member.Long("warPoints")), ("chanceLeft", member.Long("chanceLeft")));
        enemy.Keep();
    }

    /// <summary>
    /// Must be called when the last human player has left a brotherhood. If its enemy has only computer players, too, the war ends at once. Otherwise, somebody could
    /// found one brotherhood after another, and leave all possible enemies in wars for a day. If the brotherhood has broken up before any of its enemies has won a star,
    /// they are free, too: they have nobody to fight.
    /// </summary>
    public void CallOff(Brotherhood own)
    {
        if (own.Members.Count == 0) world.Store.Remove(Kind, own.Id);
        if (EnemyOf(own) is not { } enemy || enemy.People.Any() && (own.Members.Count > 0 || enemy.Tree.Long("proPoints") > 0)) return;
        foreach (var side in new[] { own, enemy })
        {
            side.Tree.SetField("warUntil", world.Now);
            End(side, outcome: 0);
        }
    }

    /// <summary>Shows the enemy a member's new name and the present nation of the member's brotherhood.</summary>
    public void Introduce(Brotherhood own, Player member)
    {
        if (EnemyOf(own) is not { } enemy) return;
        var face = enemy.Tree.Must("oppBro");
        face.SetField("brotherhoodNation", own.Tree.Text("brotherhoodNation"));
        face.Must("members")[member.Id]?.SetField("memberName", member.Name);
        enemy.Keep();
    }

    /// <summary>The brotherhood with which this one is at war. Null if there is no war, or if the enemy has broken up.</summary>
    private Brotherhood? EnemyOf(Brotherhood own) =>
        world.Brotherhoods.Find(own.Tree.Text("oppBro", "ubid")) is { } enemy && enemy.Tree.Long("warStatus") == AtWar && enemy.Tree.Text("oppBro", "ubid") == own.Id ? enemy : null;

    /// <summary>
    /// Returns another brotherhood that is searching or, after a while, one that has only computer players. So no player is drawn into a war for which his
    /// brotherhood hasn't searched.
    /// </summary>
    private Brotherhood? FindEnemy(Brotherhood own)
    {
        if (world.Brotherhoods.SearchingEnemies(own).FirstOrDefault(other => CanBeEven(own, other)) is { } other) return other;
        if (world.Brotherhoods.HaveOtherPlayers(own) && world.Now < own.Tree.Long("warUntil") - Length + Patience) return null;
        // This makes the nation's brotherhoods if there are none yet. One of them is weak enough for newcomers.
        world.Brotherhoods.In(own.Tree.Text("brotherhoodNation"));
        var enemy = world.Brotherhoods.ComputerEnemy(own);
        // The enemy's last war may have run out of time while nobody looked. If so, this ends it. But a search that its last player has left behind must not go on:
        // two such brotherhoods could look at each other without end.
        if (enemy?.Tree.Long("warStatus") == AtWar) Advance(enemy);
        return enemy;
    }

    private void Begin(Brotherhood own, Brotherhood enemy)
    {
        var armies = Rivals.Measure(world, [.. own.Active, .. enemy.Active]);
        Rivals.Recruit(world, enemy, own, armies);
        var fighters = Math.Min(Expected(own), Expected(enemy));
        Muster(own, enemy, fighters, armies);
        Muster(enemy, own, fighters, armies);
        foreach (var (one, other) in new[] { (own, enemy), (enemy, own) })
        {
            var face = BSONObject.obj;
            foreach (var field in new[] { "ubid", "lv", "totalContribution", "brotherhoodName", "brotherhoodIcon", "brotherhoodNation", "gloryMedals", "proPoints", "members" })
                face.AddField(field, other.Tree.Must(field).Copy());
            foreach (var id in other.Members.keys.Where(id => !other.Fights(id))) face.Must("members").RemoveField(id);
            one.Tree.Set(("oppBro", face), ("warStatus", AtWar), ("warUntil", world.Now + Length));
            one.Keep();
            Tell(one, Row.Of(("msgType", "BroWarBegun"), ("enemy", other.Name)));
            world.SmallTalk.Speak(one, "TalkWar");
        }
    }

    /// <summary>
    /// Chooses the members who fight, and spreads the battles of computer players over the day. If this side has more members than the enemy, some computer
    /// players sit the war out, beginning with those whose honor differs most from the enemy's. The <see cref="Rivals"/> of the enemy's players are the
    /// last to sit out.
    /// </summary>
    private void Muster(Brotherhood own, Brotherhood enemy, int fighters, Dictionary<string, long> armies)
    {
        var (honor, rivals) = (enemy.Tree.Long("gloryMedals") / enemy.Members.Count, Rivals.Of(own, enemy, armies));
        var computers = own.Members.list.Where(member => world.Players.Find(member.Text("memberID")) is { IsComputer: true })
            .OrderByDescending(member => rivals.IndexOf(member.Text("memberID")) is >= 0 and var at ? at : int.MaxValue)
            .ThenByDescending(member => Math.Abs(member.Long("gloryMedals") - honor)).ToList();
        var surplus = Math.Min(Expected(own) - fighters, computers.Count);
        foreach (var member in own.Members.list)
        {
            member.RemoveField("warBlock");
            member.Set(("warPoints", 0), ("chanceLeft", Chances));
        }
        foreach (var member in computers.Take(surplus)) member.Set(("warBlock", true), ("chanceLeft", 0));
        own.Tree.SetField("proPoints", 0);

        var (battles, fighting) = (BSONObject.arr, computers.Skip(surplus).ToList());
        var usual = fighting.Select(static member => member.Long("gloryMedals")).DefaultIfEmpty(0).Average();
        var planned = Enumerable.Repeat(fighting, Chances).SelectMany(static all => all)
            .Select(member => (At: world.Now + Random.Shared.NextInt64(20 * Minute, Length - 20 * Minute), member)).OrderBy(static battle => battle.At);
        foreach (var (at, member) in planned)
            battles.Add(Row.Of(("at", at), ("by", member.Text("memberID")), ("stars", Stars(member.Long("gloryMedals"), usual))));
        world.Store.Keep(Kind, own.Id, Row.Of(("battles", battles)));
    }

    /// <summary>Only computer players sit a war out. So neither side may have more than twice as many human players as the other has fighters.</summary>
    private static bool CanBeEven(Brotherhood own, Brotherhood enemy) => own.Active.Count() <= 2 * Expected(enemy) && enemy.Active.Count() <= 2 * Expected(own);

    /// <summary>How many members will probably fight. For players who have stopped playing, the enemy needs nobody.</summary>
    private static int Expected(Brotherhood own) => Math.Max(1, own.Computers.Count() + own.Active.Count());

    private void Fight(Brotherhood own, Brotherhood? enemy)
    {
        if (world.Store.Find(Kind, own.Id)?["battles"] is not { Count: > 0 } battles || battles[0].Long("at") > world.Now) return;
        var left = BSONObject.arr;
        foreach (var battle in battles.list)
            if (battle.Long("at") > world.Now) left.Add(battle);
            else if (own.Members.HasField(battle.Text("by"))) Score(own, enemy, battle.Text("by"), battle.Long("stars"));
        world.Store.Keep(Kind, own.Id, Row.Of(("battles", left)));
    }

    /// <summary>
    /// How many stars a computer player wins in a battle: usually one or two, but more if he is strong or lucky. On average, the computer players of both
    /// sides win the same number of stars. Otherwise a player's three battles would hardly ever decide the war.
    /// </summary>
    private static long Stars(long honor, double usual)
    {
        var strength = Math.Clamp(Math.Log2((honor + 100.0) / (usual + 100.0)), -0.5, 0.5);
        var luck = Random.Shared.NextDouble() + Random.Shared.NextDouble() - 1;
        return (long)Math.Clamp(Math.Round(1.5 + strength + 1.3 * luck), 0, 3);
    }

    /// <param name="outcome">Above 0 if the brotherhood has won, below 0 if it has lost, 0 for a tie.</param>
    private void End(Brotherhood own, int outcome)
    {
        var (tree, enemy, ended) = (own.Tree, own.Tree["oppBro"], own.Tree.Long("warUntil"));
        // If nobody has won anything, there is no prize. Otherwise, two leaders could agree on a war without battles each day.
        var share = outcome > 0 ? 2 : outcome == 0 && tree.Long("proPoints") > 0 ? 1 : 0;
        var (prize, honor) = (Prize * tree.Long("lv") * share / 2, Honor * share / 2);
        own.Add("money", prize);
        own.Add("material", prize);
        own.Note("warReports", Row.Of(
            ("warResult", outcome > 0 ? 1 : outcome < 0 ? 2 : 3), ("proBro", Row.Of(("proPoints", tree.Long("proPoints")))),
            ("oppBro", Row.Of(
                ("brotherhoodNation", enemy.Text("brotherhoodNation")), ("brotherhoodIcon", enemy.Text("brotherhoodIcon")), ("brotherhoodName", enemy.Text("brotherhoodName")))),
            ("rewards", Row.Of(("moneyRewards", prize), ("materialRewards", prize), ("civResRewards", 0))), ("timeStamp", ended)));
        tree.Set(("warStatus", Peace), ("warUntil", 0));
        world.Store.Remove(Kind, own.Id);
        if (honor > 0)
            foreach (var player in own.Players.Where(player => own.Fights(player.Id))) own.Members.Must(player.Id).SetField("gloryMedals", player.Honor += honor);
        own.Count();
        // Whoever comes back after a while reads how the last war ended, and nothing about those before it.
        foreach (var player in own.People) player.Withdraw("BroWar");
        Tell(own, Row.Of(
            ("msgType", outcome > 0 ? "BroWarWon" : outcome < 0 ? "BroWarLost" : "BroWarTied"), ("enemy", enemy.Text("brotherhoodName")), ("prize", $"{prize}"), ("honor", $"{honor}"),
            ("enemyGone", world.Brotherhoods.Find(enemy.Text("ubid")) is not { Members.Count: > 0 })), ended);
    }

    private static void Tell(Brotherhood own, BSONObject message, long at = long.MaxValue)
    {
        foreach (var player in own.People) player.Send(message.Copy(), at);
    }
}
