namespace Quorvel.Client;

/// <summary>What a soldier costs follows from how strong he is, and how long he trains from what he costs.</summary>
public static class SoldierPrice
{
    private const float HealthForOneAttack = 2.76f;

    /// <summary>In money. Small prices are exact, larger ones full tens or hundreds.</summary>
    public static int Of(int atk, int health)
    {
        var raw = (int)Math.Round((double)(atk + health / HealthForOneAttack));
        return raw switch
        {
            <= 100 => raw,
            < 1000 => (int)MathF.Floor(raw / 10f) * 10,
            _ => (int)MathF.Floor(raw / 100f) * 100,
        };
    }

    /// <summary>In time sand.</summary>
    public static int TrainTime(int price) => (int)Math.Round(Math.Pow(price, 0.556f) * 2.3f);
}
