using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An amount, and as a bar how much that is of the most there can be.</summary>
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
