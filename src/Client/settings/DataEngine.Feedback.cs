/*
 * Thanks the player for accepted feedback, or returns a refused text, read from the reply's order,
 * to the form.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual void feedbackCallback(BSONObject reply)
    {
        if (succeeded(reply)) u.toast(lng.getText("FeedbackThanks"), "green");
        else
        {
            u.ctlFeedbackUI?.takeBack(reply.Text("order", "content"));
            u.toast(lng.getText("FeedbackRefused"), "red");
        }
    }
}
