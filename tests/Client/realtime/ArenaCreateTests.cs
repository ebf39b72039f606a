/*
 * Checks how the form for a new arena treats its input. Each case puts one typed text into an
 * otherwise acceptable form, runs checkFilledData, and compares its result, the text left in that
 * field and the number of messages shown. Numbers out of range are corrected silently, while
 * overlong or missing text and words in number fields are refused with one message.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class ArenaCreateTests
{
    /// <summary>
    /// The order must match the field numbers of the cases and the assignments in the test. Each
    /// text passes the check, so a refusal can come only from the replaced one.
    /// </summary>
    private static readonly string[] sound = ["Our arena", "secret", "5", "900", "3", "20000", "20000", "20000"];

    /// <summary>The fields, numbered from 0: name, password, least honor, most honor, VIP level, money, material, civilization resources.</summary>
    [Theory]
    [InlineData(0, "ten signs!", "ten signs!", true)]
    [InlineData(0, "eleven sign", "eleven sig", false)]
    [InlineData(1, "much too long", "much too l", false)]
    [InlineData(2, "0", "1", true)]
    [InlineData(2, "", "", false)]
    [InlineData(3, "10000", "9999", true)]
    [InlineData(3, "9998", "9998", true)]
    [InlineData(4, "0", "1", true)]
    [InlineData(4, "11", "10", true)]
    [InlineData(5, "500", "10000", true)]
    [InlineData(6, "10001", "10001", true)]
    [InlineData(7, "many", "many", false)]
    public void The_form_corrects_numbers_and_refuses_other_mistakes(int field, string typed, string left, bool isFine)
    {
        var root = new SceneObject(new Stage(), "Root") { Active = false };
        var toasts = root.Add(new Toasts());
        var game = new DataEngine { lng = new LngManager() };
        var form = root.Add(new RTSArenaCreate { i = game, u = toasts });
        InputField[] fields = [.. sound.Select((text, at) => new SceneObject(root.Stage, $"f{at}", root).Add(new InputField { Value = at == field ? typed : text }))];
        (form.nameInputField, form.passwordInputField, form.honorMinInputField, form.honorMaxInputField) = (fields[0], fields[1], fields[2], fields[3]);
        (form.vipInputField, form.moneyInputField, form.materialInputField, form.civResInputField) = (fields[4], fields[5], fields[6], fields[7]);
        // The tuple is evaluated from left to right, so the check has run before the field and the
        // counter are read. For example, 11 in field 4 becomes 10 and is accepted without a
        // message, but "eleven sign" is cut to ten characters and still refused.
        Assert.Equal((isFine, left, isFine ? 0 : 1), (form.checkFilledData(), fields[field].Value, toasts.Shown));
    }

    private sealed class Toasts : UIEngine
    {
        public int Shown { get; private set; }

        /// <summary>
        /// Counts the call and drops the text, so the test doesn't depend on the wording.
        /// </summary>
        public override void toast(string msg, string color) => Shown++;
    }
}
