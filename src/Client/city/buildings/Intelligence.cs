namespace Quorvel.Client;

/// <summary>Plans the war, and knows what others may learn of this city.</summary>
public class Intelligence : Building
{
    protected override bool countsHighest => false;
}
