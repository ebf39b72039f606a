namespace Quorvel.Client;

/// <summary>For those who work on the tables of scrolls and items: names that name nothing, and pictures that are missing, are logged.</summary>
public partial class DataEngine
{
    /// <summary>Writes the numbers of the parts of each scroll into its row.</summary>
    public virtual void updateDBID()
    {
        check("Scrolls", NumberedIDs.Scrolls, 100, "part1", "part2");
        check("CompoundScrolls", NumberedIDs.CompoundScrolls, 50, "part1", "part2", "com1", "com2");
        for (var number = 1; number <= NumberedIDs.Most; number++)
            if (d.db.At("items", NumberedIDs.Items[number]) is { } item) u.getSprite(item.Text("itemName"));
    }

    private void check(string table, string[] ids, int last, params string[] parts)
    {
        for (var number = 1; number <= last; number++)
        {
            if (d.db.At(table, ids[number]) is not { } row) continue;
            u.getSprite(row.Text("scrollName"));
            foreach (var part in parts)
            {
                var name = row.Text(part);
                var id = part[0] == 'p' ? u.getItemIDByName(name) : u.getScrollIDByName(name);
                if (id != "") row.SetField(part + "ID", getNumberFromString(id));
                else xDebug.LogError($"{table} index {number} {part} {name} 数据错误");
            }
        }
    }
}
