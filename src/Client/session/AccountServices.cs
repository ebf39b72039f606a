/*
 * Queues the account commands, builds their requests and takes in their replies. A command in
 * RemoteDatabaseX shares its name with an EncodeRequest and a Succeeded method in
 * SocketCallbackHandler. Registering sends keys made on the device, while logging in takes the
 * keys from the server's reply. Replies to registering, logging in and binding are left as text in
 * fields of i.r; the other two go to callbacks in DataEngine.
 */
namespace Quorvel.Client;

/// <summary>Getting an account, naming it, and logging in.</summary>
public partial class RemoteDatabaseX
{
    public virtual void register(BSONObject par) => EnqueueOnce(nameof(register), cloneRequest(par), NewKeys);
    public virtual void autoRegister(BSONObject par = null) => EnqueueOnce(nameof(autoRegister), cloneRequest(par), NewKeys);
    /// <summary>
    /// Needs no NewKeys, unlike registering, because loginSucceeded takes the keys from the reply.
    /// </summary>
    public virtual void login(BSONObject par) => Once(par);
    public virtual void loginTest(BSONObject par) => Once(par);
    public virtual void bindAccount(BSONObject par) => Once(par);
    public virtual void setInvitation(BSONObject par) => Once(par);

    /// <summary>
    /// Must run before the request is encoded, since registerEncodeRequest and
    /// autoRegisterEncodeRequest read aeskey and memkey to send them.
    /// </summary>
    private void NewKeys()
    {
        i.d.beginNewKeys();
        generateMemKey();
        generatePermAESKey();
    }
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject registerEncodeRequest(BSONObject par) => Request("ServiceRegister", par,
        "username", "password", "nation", "invitationCode", "longitude", "latitude",
        ("heartbeatInitSession", i.r.sessionID), ("permKey", i.r.aeskey), ("memKey", i.r.memkey));
    /// <summary>
    /// Keeps the whole reply without checking it, so whoever reads the text must find out whether
    /// the server agreed.
    /// </summary>
    public virtual void registerSucceeded(BSONObject reply) => i.r.reginResultStr = reply.ToString();

    public virtual BSONObject autoRegisterEncodeRequest(BSONObject par) => Fill(BSONObject.obj, par, ("serviceClass", "ServiceAutoRegister"),
        ("permKey", i.r.aeskey), ("memKey", i.r.memkey), ("clientLng", i.clientLng), ("heartbeatInitSession", i.r.sessionID));
    public virtual void autoRegisterSucceeded(BSONObject reply) => i.r.reginResultStr = reply.ToString();

    public virtual BSONObject loginEncodeRequest(BSONObject par) =>
        Request("ServiceLogin", par, "username", "password", ("heartbeatInitSession", i.r.sessionID));
    public virtual void loginSucceeded(BSONObject reply)
    {
        // A reply can also be a refusal, despite the method's name. The keys in use then stay as
        // they are, and just the text is passed on.
        if (DataEngine.succeeded(reply))
        {
            var player = reply["player"]["playerInfo"];
            // Comes before the keys change, the same order as in NewKeys.
            i.d.beginNewKeys();
            i.r.setKeys(player["permKey"].str, player["memKey"].n);
        }
        // Set after the keys, so that code which sees this text finds them already in place.
        i.r.reginResultStr = reply.ToString();
        xDebug.LogError($"登录数据 回复 {reply.ToLogString()}");
    }

    /// <summary>
    /// Sends neither session nor keys, and the reply replaces no keys: loginTestCallback just adds
    /// the account to the device and asks for a restart.
    /// </summary>
    public virtual BSONObject loginTestEncodeRequest(BSONObject par) => Request("ServiceLoginTest", par, "username", "password");
    public virtual void loginTestSucceeded(BSONObject reply) => Queue(reply, nameof(i.loginTestCallback));

    /// <summary>
    /// Sends the Uuid as well, which registering does not, because the account exists already and
    /// is only given a name and password.
    /// </summary>
    public virtual BSONObject bindAccountEncodeRequest(BSONObject par) =>
        Request("ServiceBindAccount", par, Uuid, "username", "password", "nation", "invitationCode", "longitude", "latitude");
    public virtual void bindAccountSucceeded(BSONObject reply)
    {
        // Set the new password at once: the next commands in the queue are about to be sent, and the server no longer accepts the old one.
        if (DataEngine.succeeded(reply) && reply["password"]?.str is { } password) i.d.password = password;
        i.r.bindAccountResultStr = reply.ToString();
    }

    public virtual BSONObject setInvitationEncodeRequest(BSONObject par) => Request("ServiceSetInvitation", par, Uuid, Password, "invitationCode");
    /// <summary>
    /// The callback stores the code on success, and has a message of its own for
    /// "verificationFailed".
    /// </summary>
    public virtual void setInvitationSucceeded(BSONObject reply) => Queue(reply, nameof(i.setInvitationCallback));
}
