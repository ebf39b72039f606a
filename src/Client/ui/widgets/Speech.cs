using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A message in a chat. The player's own messages are blue and on the right, those of others on the left. Paid messages are gold.
/// </summary>
public sealed class Speech : Behaviour
{
    public void Show(bool own, bool paid)
    {
        Object.Get<VerticalLayout>().Align = own ? Align.TopRight : Align.TopLeft;
        Object.Children[0].Get<Panel>().Style = paid ? "rowReady" : own ? "rowOwn" : "row";
    }
}
