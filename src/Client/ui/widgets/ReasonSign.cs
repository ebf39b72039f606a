using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Covers a button that can't be pressed, and says why.</summary>
public class ReasonSign : GameBehaviour
{
    [Scene] public Text words, amount, until;
    [Scene] public SceneObject lack;
    [Scene] public Image missing;

    /// <param name="reason">Null if the button can be pressed: then the sign is hidden.</param>
    public void Say(string reason)
    {
        Object.Active = reason is not null;
        (words.Object.Active, lack.Active) = (true, false);
        words.Value = reason ?? "";
    }

    /// <summary>
    /// Says how much of the resource the player lacks to pay the price, and when the city will have earned it. The sign
    /// is hidden if he can pay.
    /// </summary>
    public void SayLack(string resource, long price)
    {
        var more = price - (resource == "gem" ? i.d.db.Long("playerInfo", "gem") : i.held(resource));
        Object.Active = more > 0;
        if (more <= 0) return;
        (words.Object.Active, lack.Active) = (false, true);
        (missing.Sprite, amount.Value) = (u.getResourceIcon(resource), i.lng.getText("Lacking").Replace("[1]", u.getNumberText(more)));
        until.Value = u.getEarnedIn((resource, price)) ?? "";
        until.Object.Active = until.Value != "";
    }
}
