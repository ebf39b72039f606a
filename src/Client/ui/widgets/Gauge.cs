using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An amount, and a bar that shows its share of the most there can be.</summary>
public class Gauge : GameBehaviour
{
    [Scene] public Image icon, bar;
    [Scene] public Text number;

    public void Show(Sprite picture, string amount, float share)
    {
        icon.Sprite = picture;
        number.Value = amount;
        bar.Fill = share;
    }
}
