using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A brotherhood's record, and what happens to it.</summary>
internal sealed class Brotherhood(World world, BSONObject tree)
{
    public const string Kind = "brotherhoods";

    /// <summary>The soldiers whom a member got last, in his section "interact".</summary>
    public const string Lent = "lent";

    public BSONObject Tree => tree;
    public string Id => tree.Text("ubid");
    public string Name => tree.Text("brotherhoodName");
    public BSONObject Members => tree.Must("members");

    /// <summary>The members' accounts.</summary>
    public IEnumerable<Player> Players => Members.keys.Select(world.Players.Find).OfType<Player>();

    public Player President => world.Players.Of(Members.keys.First(IsPresident));

    /// <summary>Name and icon, for lists and reports.</summary>
    public BSONObject Badge => Row.Of(("brotherhoodName", Name), ("brotherhoodIcon", tree.Text("brotherhoodIcon")));

    /// <summary>As a member gets it who has the tables of levels already.</summary>
    public BSONObject Sent => BrotherhoodRecord.Whole(tree, withTables: false);

    public BSONObject Whole() => BrotherhoodRecord.Whole(tree, withTables: true);

    /// <summary>Stores the changes; members see them with their next heartbeats.</summary>
    public void Keep()
    {
        tree.SetField("version", tree.Long("version") + 1);
        world.Store.Keep(Kind, Id, tree);
    }

    /// <summary>Takes over a whole record that has been changed.</summary>
    public void Take(BSONObject whole)
    {
        var changed = BrotherhoodRecord.Stored(whole);
        foreach (var name in changed.keys) tree.SetField(name, changed[name]);
        Keep();
    }

    public bool HasPeople => Players.Any(static player => !player.IsComputer);

    public bool IsLedByComputer => President.IsComputer;

    public bool IsFull => Members.Count >= tree.Long("maxMember");

    public bool IsPresident(string player) => Members[player]?.Long("president") == 1;

    public bool IsOfficer(string player) => Members[player] is { } member && (member.Long("president") == 1 || member.Long("officer") == 1);

    /// <summary>He takes part in its war. Others have joined since it began, or sit it out to make the sides alike.</summary>
    public bool Fights(string player) => Members[player]?.HasField("warBlock") == false;

    public void Join(Player player, bool founds = false)
    {
        if (player.Brotherhood != "" || IsFull) throw new Refusal("verificationFailed");
        Enter(player, founds);
        if (founds) tree.SetField("president", player.Name);
        world.Brotherhoods.ForgetApplications(player);
        Count();
        Introduce(player);
    }

    /// <summary>In both wars everybody sees at once whose fellow he is.</summary>
    private void Introduce(Player player)
    {
        world.Cities.Introduce(player);
        world.RealTimeArenas.Introduce(player);
    }

    /// <summary>Several computer players at once, who belong nowhere yet.</summary>
    public void Welcome(IReadOnlyCollection<Player> players)
    {
        foreach (var player in players) Enter(player);
        Count();
        foreach (var player in players) Introduce(player);
    }

    private void Enter(Player player, bool founds = false)
    {
        Members.AddField(player.Id, Row.Of(
            ("memberID", player.Id), ("memberName", player.Name), ("president", founds ? 1 : 0), ("officer", founds ? 1 : 0),
            ("contribution", 0), ("totalContribution", 0), ("lv", 1), ("gloryMedals", player.Honor), ("warPoints", 0), ("chanceLeft", 0)));
        if (tree.Long("warStatus") == BroWarStatus.AtWar) Members.Must(player.Id).SetField("warBlock", true);
        player["interact"].SetField("ubid", Id);
        player.Keep("interact");
    }

    /// <summary>The member bears another name now, and may live elsewhere: a president takes his brotherhood along.</summary>
    public void Rename(Player player)
    {
        Members.Must(player.Id).SetField("memberName", player.Name);
        if (IsPresident(player.Id))
        {
            tree.Set(("president", player.Name), ("brotherhoodNation", player.Nation));
            world.Council.Show(this);
        }
        Keep();
        world.Wars.Introduce(this, player);
        if (IsPresident(player.Id)) world.Cities.Introduce(this);
    }

    /// <summary>The member's honor has changed since the others were last told.</summary>
    public void Honor(Player player)
    {
        if (Members[player.Id] is not { } member || member.Long("gloryMedals") == player.Honor) return;
        member.SetField("gloryMedals", player.Honor);
        Count();
    }

    /// <summary>A leaving president hands over; the last member takes the brotherhood with him.</summary>
    public void Leave(Player player)
    {
        var presided = IsPresident(player.Id);
        Members.RemoveField(player.Id);
        player["interact"].SetField("ubid", "");
        CallSoldiersHome(player);
        player.Keep("interact");
        Introduce(player);
        if (Members.Count == 0)
        {
            world.Store.Remove(Kind, Id);
            world.BrotherhoodLife.Forget(this);
            return;
        }
        if (presided) Lead(Heir.Id);
        Count();
    }

    /// <summary>Friends don't fall to a computer player: people come first, then officers, then who has given most.</summary>
    private Player Heir => Players.OrderBy(static player => player.IsComputer)
        .ThenByDescending(player => Members.Long(player.Id, "officer")).ThenByDescending(player => Members.Long(player.Id, "totalContribution")).First();

    /// <summary>The borrowed soldiers whom he still has; never more than he got.</summary>
    private void CallSoldiersHome(Player player)
    {
        var lent = player["interact"][Lent];
        player["interact"].RemoveField(Lent);
        var army = player["units"]["broArmy"];
        if (lent is not null)
        {
            // While his device hasn't told that it heard the yes, they are all there.
            var left = Orders.Has(player, nameof(RemoteDatabaseX.brotherhoodBorrowUnits)) ? lent.Long("amount") : army.Long("own");
            var home = tree.Must("units").Must(lent.Text("unitType"));
            home.SetField("own", home.Long("own") + Math.Clamp(left, 0, lent.Long("amount")));
            CountSoldiers();
        }
        if (army is not { Count: > 0 }) return;
        player["units"].SetField("broArmy", BSONObject.obj);
        player.Keep("units");
    }

    /// <summary>A member becomes officer, an officer president; he hears of it.</summary>
    public void Promote(string id)
    {
        var member = Members[id] ?? throw new Refusal("verificationFailed");
        if (member.Long("officer") == 1) Lead(id);
        else
        {
            member.SetField("officer", 1);
            Tell(id, "PromoteToOfficer");
        }
        Keep();
    }

    /// <summary>Notes what a member has given, and how far that has brought them all.</summary>
    public void Credit(string member, long points)
    {
        KeepLevel();
        var giver = Members.Must(member);
        foreach (var field in new[] { "contribution", "totalContribution" }) giver.SetField(field, giver.Long(field) + points);
        giver.SetField("lv", BrotherhoodTables.Level(giver.Long("totalContribution")));
        tree.SetField("totalContribution", tree.Long("totalContribution") + points);
        tree.SetField("lv", BrotherhoodTables.Level(tree.Long("totalContribution")));
    }

    /// <summary>A level that was reached by an older table stays, and goes on from where it begins now. False when nothing was missing.</summary>
    public bool KeepLevel()
    {
        var begin = BrotherhoodTables.Begin(tree.Long("lv"));
        if (tree.Long("totalContribution") >= begin) return false;
        tree.SetField("totalContribution", begin);
        return true;
    }

    /// <summary>Raises the buffs to what is usual at this level. False when none was below that.</summary>
    public bool Strengthen()
    {
        var (buffs, raised) = (tree.Must("memberBuff"), false);
        foreach (var index in BrotherhoodTables.Buffs.keys)
        {
            var usual = BrotherhoodTables.UsualBuff(index, tree.Long("lv"));
            if ((buffs[index]?.Long("curLv") ?? 0) >= usual) continue;
            buffs.SetField(index, Row.Of(("curLv", usual)));
            raised = true;
        }
        return raised;
    }

    /// <summary>Pays from the funds, all or nothing.</summary>
    public void Pay(params ReadOnlySpan<(string Fund, long Amount)> costs)
    {
        foreach (var (fund, amount) in costs)
            if (amount < 0 || tree.Long(fund) < amount) throw new Refusal("verificationFailed");
        foreach (var (fund, amount) in costs) tree.SetField(fund, tree.Long(fund) - amount);
    }

    /// <summary>No fund grows beyond what devices can count.</summary>
    public void Add(string fund, long amount) => tree.SetField(fund, Math.Min(int.MaxValue, tree.Long(fund) + amount));

    /// <summary>Counts anew how many places the soldiers take.</summary>
    public void CountSoldiers() =>
        tree.Must("barrack").SetField("currentPopulation", Names.Units.Sum(name => tree.Long("units", name, "own") * GameTables.Population(name)));

    /// <summary>Adds to a list of the record, of which every member gets the newest.</summary>
    public void Note(string list, BSONObject entry)
    {
        const int Newest = 20;
        var kept = BSONObject.arr;
        foreach (var known in tree.Must(list).list.Append(entry).TakeLast(Newest)) kept.Add(known);
        tree.SetField(list, kept);
    }

    /// <summary>An entry of "wantedList" that nobody has avenged yet, or null.</summary>
    public BSONObject? Wanted(string? id) => tree.Must("wantedList").list.FirstOrDefault(entry => entry.Text("urid") == id && !entry.Flag("broRevenged"));

    private void Lead(string id)
    {
        var next = Members.Must(id);
        foreach (var member in Members.list) member.SetField("president", 0);
        next.Set(("president", 1), ("officer", 1));
        tree.SetField("president", next.Text("memberName"));
        world.Council.Show(this);
        Tell(id, "PromoteToLeader");
    }

    private void Tell(string id, string message)
    {
        if (world.Players.Find(id) is { IsComputer: false } player) player.Send(Row.Of(("msgType", message)));
    }

    /// <summary>Counts members and honor anew.</summary>
    public void Count()
    {
        tree.SetField("currentMember", Members.Count);
        tree.SetField("gloryMedals", Members.list.Sum(member => member.Long("gloryMedals")));
        Keep();
    }
}
