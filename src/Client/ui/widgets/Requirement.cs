using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Something that the player needs, with a sign that tells whether he has it. The sign is smaller if he has it, so that what is missing
/// stands out.
/// </summary>
public class Requirement : GameBehaviour
{
    [Scene] public Image icon, check;
    [Scene] public Text needed;

    /// <summary>Shows how much the player already has of what he needs.</summary>
    [Scene(Optional = true)] public Text held;

    /// <summary>Fills and shows the requirement, and returns whether it is met.</summary>
    /// <param name="earned">A text that says when the city will have earned enough; null if there is nothing to say.</param>
    public bool Show(Sprite picture, string needs, string has, bool met, string earned = null)
    {
        Object.Active = true;
        icon.Sprite = picture;
        needed.Value = met ? needs : u.getRedText(needs);
        held?.Value = met ? u.getGreenText(has) : u.getRedText(has);
        held?.Instead = earned is null ? null : held.Value + "\n" + earned;
        check.ShowMet(met);
        check.Object.LocalScale = met ? new Vector3(0.7f, 0.7f, 1) : Vector3.One;
        return met;
    }
}
