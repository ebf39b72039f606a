namespace Quorvel.Client;

/// <summary>For those who work on the tables of scrolls and items: logs names that don't exist, and pictures that are missing.</summary>
public partial class DataEngine
{
    /// <summary>Checks the tables, and stores the ids of each scroll's parts in its row, as numbers.</summary>
    public virtual void updateDBID()
    {
        check("Scrolls", "part1", "part2");
        check("CompoundScrolls", "part1", "part2", "com1", "com2");
        foreach (var item in d.db["items"].list) u.getSprite(item.Text("itemName"));
    }

    private void check(string table, params string[] parts)
    {
        foreach (var index in d.db.Keys(table))
        {
            var row = d.db[table][index];
            u.getSprite(row.Text("scrollName"));
            foreach (var part in parts)
            {
                var name = row.Text(part);
                var id = part[0] == 'p' ? u.getItemIDByName(name) : u.getScrollIDByName(name);
                if (id != "") row.SetField(part + "ID", getNumberFromString(id));
                else xDebug.LogError($"{table} index {getNumberFromString(index)} {part} {name} 数据错误");
            }
        }
    }
}
