namespace Quorvel.Client;

/// <summary>How a building gets its place in the city, and keeps it.</summary>
public abstract partial class Building
{
    /// <summary>
    /// Adds the building to the player's records at the place where it stands now, and begins its first level. Returns
    /// its id, or null if no more buildings of this type are allowed.
    /// </summary>
    public virtual string initSetting()
    {
        var terms = new BuildTerms(i, type);
        if (!terms.hasRoom || levelRow(1) is not { } first) return buildingID;

        var made = XSONObject.obj.With(("lv", 0), ("type", type));
        addWork(made);
        made.With(("upgrading", true), ("upgradeUntil", i.d.serverTime + first.Long("buildTime") * 1000));
        addStock(made);
        setPlace(made, MathF.Round);

        buildings["buildingCount"].IncNumber(1);
        buildingID = buildings["buildingCount"].GetNumber().ToString();
        buildings.SetField(buildingID, made);
        buildings.SetField(counter("Nr"), terms.count + 1);
        (b, timer) = (true, 0);
        onPlaced();
        i.sync.setBuilding();
        i.syncLocalDB();
        return buildingID;
    }

    /// <summary>Adds this type's own fields to a new record, before the field "upgrading".</summary>
    protected virtual void addWork(XSONObject made) { }

    /// <summary>Adds this type's own fields to a new record, after the field "upgradeUntil".</summary>
    protected virtual void addStock(XSONObject made) { }

    protected virtual void onPlaced() { }

    /// <summary>Records where the building is now. The code that moved the building must save the record.</summary>
    public virtual void checkPosition()
    {
        var (place, known) = (Object.Position, record);
        if (known.Long("x") != (long)MathF.Floor(place.X) || known.Long("y") != (long)MathF.Floor(place.Y)) setPlace(known, MathF.Floor);
    }

    private void setPlace(XSONObject record, Func<float, float> whole)
    {
        var (place, turn, scale) = (Object.Position, Object.LocalEuler, Object.LocalScale);
        (string, float)[] values =
        [
            ("x", place.X), ("y", place.Y), ("z", place.Z),
            ("rx", turn.X), ("ry", turn.Y), ("rz", turn.Z), ("sx", scale.X), ("sy", scale.Y), ("sz", scale.Z),
        ];
        foreach (var (name, value) in values) record.SetField(name, whole(value));
    }
}
