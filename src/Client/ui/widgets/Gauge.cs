using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An amount, and a bar that shows how close it is to the greatest possible amount.</summary>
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
