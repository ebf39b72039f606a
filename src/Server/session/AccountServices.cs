/*
 * Creates accounts and ties them to sessions. Registration, whether with a chosen name or as a
 * trial, runs through Create and Place and, like a log-in, ends in Admit, which makes the session
 * the player's current one and sends the whole database. Binding later turns a trial account into
 * a named one without a new log-in. Registering and binding both accept a repeated request,
 * because the client may have lost the first reply.
 */
using System.Security.Cryptography;
using System.Text.RegularExpressions;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Accounts and sessions: registration, log-in, keys, invitations, and names for trial accounts.</summary>
internal sealed partial class AccountServices(World world, Invitations invitations)
{
    /// <summary>Clients send this command whenever they open the player's city.</summary>
    internal const string RealTimeStart = "ServiceInitRTSSession";

    /// <summary>
    /// The method chosen for each command decides what is proven beforehand. For commands that
    /// anybody may call, request.Player is null, so their handlers must find the player themselves,
    /// as OpenRealTimeLink does with Owner.
    /// </summary>
    public void Enter(Services services)
    {
        services.ForAnybody("ServiceTunnelTest", (_, _) => { });
        services.ForNewPasswords("ServiceRegister", Register);
        services.ForAnybody("ServiceAutoRegister", RegisterTrial);
        services.ForNames("ServiceLogin", LogIn);
        services.ForNames("ServiceLoginTest", TestLogIn);
        services.ForNewPasswords("ServiceBindAccount", Bind);
        services.ForDevices("ServiceGetKey", GetKeys);
        services.ForPlayers("ServiceSetInvitation", SetInvitation);
        services.ForAnybody(RealTimeStart, OpenRealTimeLink);
    }

    private void Register(Request request, BSONObject reply)
    {
        var (name, password) = (TypedText.Name(request.Text("username")), request.Text("password"));
        var player = AlreadyMade(request);
        // True also when there is no player yet, because null differs from the name. A repeated
        // request with the same name skips the creation and is only admitted again.
        if (player?.Name != name)
        {
            player = Create(request, Unused(name), password, request.PasswordHash, request.Text("nation"));
            Place(player, request.Number("latitude"), request.Number("longitude"));
            // The result is ignored, so a code that isn't accepted doesn't stop the registration.
            // SetInvitation, in contrast, refuses it.
            invitations.Follow(player, request.Text("invitationCode"));
        }
        Admit(request, reply, player, password);
    }

    private void RegisterTrial(Request request, BSONObject reply)
    {
        var password = Password.Draw();
        var hash = Password.Hash(password, drawn: true);
        var player = AlreadyMade(request);
        // A repeated request has drawn another password by now. The account keeps its name and
        // takes the new password, so that the one in this reply is valid.
        if (player is not null) world.Players.Rename(player, player.Name, password, hash);
        else
        {
            string name;
            // The upper bound is exclusive, so the number has six digits, from 100000 to 999999.
            // It is drawn again until no player has the name.
            do name = "Guest" + RandomNumberGenerator.GetInt32(100_000, 1_000_000);
            while (world.Players.Named(name) is not null);
            var nation = NationOf(request.Text("clientLng"));
            player = Create(request, name, password, hash, nation);
            // Must follow Create, which sets IsTrial to false.
            player.IsTrial = true;
            var capital = GeographyTables.Capital(nation);
            Place(player, capital.Long("la"), capital.Long("lo"));
        }
        Admit(request, reply, player, password);
    }

    private void LogIn(Request request, BSONObject reply) => Admit(request, reply, request.Player, request.Text("password"));

    /// <summary>
    /// Only checks the name and password: without Admit, the player's current session stays in
    /// place.
    /// </summary>
    private static void TestLogIn(Request request, BSONObject reply)
    {
        reply.AddField("uuid", request.Player.Id);
        reply.AddField("username", request.Player.Name);
        reply.AddField("password", request.Text("password"));
    }

    /// <summary>
    /// Gives a trial account a name and a password. The request contains only the new password, since the player is already logged in.
    /// </summary>
    private void Bind(Request request, BSONObject reply)
    {
        var player = Owner(request);
        var (name, password) = (TypedText.Name(request.Text("username")), request.Text("password"));
        if (player.IsTrial)
        {
            // Unused throws before Rename runs, so a name that is taken leaves the trial account
            // as it was.
            world.Players.Rename(player, Unused(name), password, request.PasswordHash);
            player.IsTrial = false;
            player.Nation = Nation(request.Text("nation"));
            PlayerDatabase.SkipNationPrize(world, player);
            world.Brotherhoods.Rename(player);
            Place(player, request.Number("latitude"), request.Number("longitude"));
            world.Cities.Introduce(player);
            invitations.Follow(player, request.Text("invitationCode"));
        }
        else if (player.Name != name || !world.Players.Knows(player.Id, password)) throw new Refusal("alreadyBind");

        // Reached after a first binding and also after a repeated one, where name and password
        // match the account already bound. Both get the same kind of reply.
        reply.AddField("username", name);
        reply.AddField("password", password);
        reply.AddField("nation", player.Nation);
        reply.AddField("isAuto", false);
        reply.AddField("longitude", request.Number("longitude"));
        reply.AddField("latitude", request.Number("latitude"));
        // Read from the player and not from the request, so the reply shows the code that was
        // really recorded.
        reply.AddField("invitationCode", player["interact"].Text("invitationCode"));
    }

    private static void GetKeys(Request request, BSONObject reply)
    {
        reply.AddField("permKey", request.Player.PermanentKey);
        reply.AddField("memKey", request.Player.MemoryKey);
    }

    private void SetInvitation(Request request, BSONObject reply)
    {
        if (!invitations.Follow(request.Player, request.Text("invitationCode"))) throw new Refusal("verificationFailed");
        reply.AddField("invitationCode", request.Player["interact"].Text("invitationCode"));
    }

    /// <summary>
    /// The heartbeat isn't affected by this: it compares player.Session, which is a separate field.
    /// </summary>
    private void OpenRealTimeLink(Request request, BSONObject reply) => Owner(request).RealTimeSession = request.Session.Id;

    /// <summary>The account that this request has already created, or null. A client sends the request again if the reply was lost.</summary>
    private Player? AlreadyMade(Request request) =>
        world.Players.Find(request.Session.Player) is { } player && player.PermanentKey == request.Text("permKey") ? player : null;

    private Player Create(Request request, string name, string password, string hash, string nation)
    {
        var key = request.Text("permKey");
        // Checked before the account is added. A missing key arrives as "" and is refused.
        // AlreadyMade later recognises a repeated registration by this key.
        if (!KeyLetters().IsMatch(key)) throw new Refusal("verificationFailed");
        world.Newcomers.Admit(request.From);
        var player = world.Players.Add(name, password, hash);
        player.HasPlayed = false;
        world.Newcomers.Note(player);
        player.Nation = Nation(nation);
        player.IsTrial = false;
        player.PermanentKey = key;
        player.MemoryKey = request.Number("memKey");
        PlayerDatabase.Create(world, player);
        return player;
    }

    /// <summary>Logs the player in. From now on, the account belongs to this session.</summary>
    private void Admit(Request request, BSONObject reply, Player player, string password)
    {
        world.Sessions.Proven(request.Session, player.Id);
        if (player.IsPutBack) player.Send(Row.Of(("msgType", "PutBack"), ("to", world.CourseBegan)));
        // From here on, a heartbeat from the player's earlier session is refused with multiLogin,
        // unless it opens its session anew.
        player.Session = request.Session.Id;
        // The player's data was last completed for other tables. It is completed before Whole
        // builds the reply, so that the reply already contains the additions.
        if (player.TablesSum != world.TablesSum)
        {
            PlayerDatabase.Complete(world, player);
            player.TablesSentTo = request.Session.Id + world.TablesSum;
        }
        player.Redeliver();
        reply.AddField("player", PlayerDatabase.Whole(world, player, password));
    }

    /// <summary>
    /// The uuid in the request must name the player whom this session has already proven; knowing
    /// another player's uuid isn't enough.
    /// </summary>
    private Player Owner(Request request) =>
        request.Session.Player == request.Text("uuid") && world.Players.Find(request.Session.Player) is { } player
            ? player : throw new Refusal("authenticationFailed");

    private string Unused(string name) => world.Players.Named(name) is null ? name : throw new Refusal("usernameTaken");

    /// <summary>
    /// Gives the code back unchanged if the nation has a capital in the tables, so the capital's
    /// place can be looked up afterwards.
    /// </summary>
    private static string Nation(string code) => GeographyTables.Capital(code) is null ? throw new Refusal("verificationFailed") : code;

    private static void Place(Player player, long latitude, long longitude)
    {
        var place = player["playerInfo"].Must("location");
        // Values out of range are moved to the nearest limit and not refused: a latitude of 9500
        // is stored as 9000.
        place.SetField("latitude", Math.Clamp(latitude, -9000, 9000));
        place.SetField("longitude", Math.Clamp(longitude, -18000, 18000));
        player.Keep("playerInfo");
    }

    /// <summary>
    /// Each result must have a capital in the geography tables, since Nation refuses it otherwise.
    /// "AR" becomes "EG", and a missing or unlisted language becomes "US".
    /// </summary>
    private static string NationOf(string language) => language switch
    {
        "CN" or "TW" or "JP" or "DE" or "FR" or "ES" or "RU" => language,
        "AR" => "EG",
        _ => "US",
    };

    [GeneratedRegex("^[A-Z]{16}$")]
    private static partial Regex KeyLetters();
}
