/*
 * Creates the stage's Screens and Templates on first use, then keeps them.
 */
namespace Quorvel.Engine;

public sealed partial class Stage
{
    private Screens? screens;
    private Templates? templates;

    public Screens Screens => screens ??= new Screens(this);

    public Templates Templates => templates ??= new Templates(this);
}
