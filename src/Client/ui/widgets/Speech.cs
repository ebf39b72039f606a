using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Something said in a chat. The player's own lines are blue and stand across from the others', paid ones are gold.</summary>
public sealed class Speech : Behaviour
{
    public void Show(bool own, bool paid)
    {
        Object.Get<VerticalLayout>().Align = own ? Align.TopRight : Align.TopLeft;
        Object.Children[0].Get<Panel>().Style = paid ? "rowReady" : own ? "rowOwn" : "row";
    }
}
