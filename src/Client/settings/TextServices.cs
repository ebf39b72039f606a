/*
 * Each request has three methods that share its name: one starts it, one ending in EncodeRequest
 * builds the message from the parameters and the session's values, and one ending in Succeeded
 * takes the reply. Feedback is answered through feedbackCallback, and the list of texts through
 * getTranslationListSucceeded.
 */
namespace Quorvel.Client;

/// <summary>The requests that send the player's feedback and translations to the server, and ask it for texts to translate.</summary>
public partial class RemoteDatabaseX
{
    public virtual void feedback(BSONObject par) => Each(par);
    public virtual void getTranslationList(BSONObject par = null) => Each(par);
    public virtual void uploadTranslation(BSONObject par) => Each(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject feedbackEncodeRequest(BSONObject par) =>
        Request("ServiceFeedback", par, Uuid, Ubid, Username, Password, ("sendTime", i.d.serverTime), "content");
    public virtual void feedbackSucceeded(BSONObject reply) => Answer(reply, nameof(i.feedbackCallback));

    public virtual BSONObject getTranslationListEncodeRequest(BSONObject par) =>
        Request("ServiceGetTranslationList", par, Uuid, ("Language", i.preferLng));
    public virtual void getTranslationListSucceeded(BSONObject reply) => Queue(reply, nameof(i.getTranslationListSucceeded));

    public virtual BSONObject uploadTranslationEncodeRequest(BSONObject par) =>
        Request("ServiceUploadTranslation", par, Uuid, ("lng", i.preferLng), "key", "value");
    /// <summary>
    /// Nothing waits for this reply: CtlTranslationUI.next drops the text from its list right after
    /// sending it.
    /// </summary>
    public virtual void uploadTranslationSucceeded(BSONObject reply) { }
}
