namespace Quorvel.Client;

/// <summary>
/// What soldiers cost. Their strength determines the price in money, and that determines the price in time sand. The server uses this, too.
/// </summary>
public static class SoldierPrice
{
    /// <summary>The price in money. Above 100 it is rounded down to a multiple of 10, and from 1000 on to a multiple of 100.</summary>
    public static int Of(int atk, int health) => Exact(atk, health) switch
    {
        <= 100 and var price => price,
        < 1000 and var price => price / 10 * 10,
        var price => price / 100 * 100,
    };

    public static int Of(XSONObject soldiers) => Of(soldiers.Int("atk"), soldiers.Int("health"));

    /// <summary>The price in money before it is rounded down. Right after an upgrade to a better unit, soldiers cost exactly this.</summary>
    public static int Exact(int atk, int health) => Round.ToInt(atk + health / 2.76f);

    /// <summary>The price in time sand.</summary>
    public static int TrainTime(int price) => Round.ToInt(Math.Pow(price, 0.556f) * 2.3f);
}
