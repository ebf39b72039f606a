using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One part of a scroll's price, such as money or an item: how much of it the player or his brotherhood has, and how much is needed.</summary>
public class ScrollPrice : GameBehaviour
{
    [Scene] public Image icon, check;
    [Scene] public Text title, needed;

    /// <summary>Shows a price that the player pays from his stores, and when he will have earned enough.</summary>
    public void ShowPrice(string resource, long price)
    {
        Show(u.getResourceIcon(resource), u.getResourceShowName(resource), i.held(resource), price);
        // Arabic texts are stored in the order in which they are drawn, so only whole lines can be joined.
        if (u.getEarnedIn((resource, price)) is { } earned) title.Instead = title.Value + (i.lng.isArabic ? "\n" : ": ") + earned;
        StoreWay.Show(check, i, resource, price);
    }

    public void Show(Sprite picture, string name, long has, long needs)
    {
        Object.Active = true;
        var met = has >= needs;
        icon.Sprite = picture;
        (title.Value, title.Instead) = (name, null);
        needed.Value = (met ? u.getGreenText(u.getNumberText(has)) : u.getRedText(u.getNumberText(has))) + " / " + u.getNumberText(needs);
        check.ShowMet(met);
    }
}
