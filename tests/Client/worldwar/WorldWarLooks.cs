/*
 * Gives the base class Looks a table of states of the battle entrance and the world war screen.
 * Each entry has a step that prepares the game's data. Where a state is reached only by pressing
 * something, a second step does that, because it needs the controls of the open screen.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class WorldWarLooks() : Looks(
[
    new("battleEntranceUI", "war locked", game => game.d.db["buildings"].SetField("palaceLv", 1)),
    new("battleEntranceUI", "war waiting", game => game.initCitiesDataReceieved = false),
    new("worldWarUI", "no city", game => game.LoadWar(0), game => game.Press("worldWarUI/occupiedTab")),
    new("worldWarUI", "own cities", game => game.LoadWar()),
    new("worldWarUI", "nearby", game => game.LoadWar(), game => game.Press("worldWarUI/nearbyTab")),
    new("worldWarUI", "poor", game =>
    {
        /// <summary>
        /// The war is loaded first, so that nothing LoadWar writes can replace the 3 points set
        /// next.
        /// </summary>
        game.LoadWar();
        game.d.db["playerInfo"]["timeSand"].Set(("curPoints", 3), ("maxPoints", 2_800_000));
    }, game => game.Press("worldWarUI/specialCityTab")),
    new("worldWarUI", "world", game => game.LoadWar(), game => game.Press("worldWarUI/worldTab")),
    new("worldWarUI", "no favorites", game => game.LoadWar(), game => game.Press("worldWarUI/favoriateTab")),
    new("worldWarUI", "search", game => game.LoadWar(), game =>
    {
        game.Press("worldWarUI/searchTab");
        var search = game.On<CtlWWSearchNationUI>("worldWarUI/searchNationUI");
        // The text is put in directly instead of being typed, so the end of the input has to be
        // reported by hand.
        search.nationInputField.SetSilently("de");
        search.OnEndEdit();
    }),
    new("worldWarUI", "nations at war", game => game.LoadWar(), game => game.Press("worldWarUI/nationWarWay")),
    new("worldWarUI", "peace", game =>
    {
        game.LoadWar();
        game.nationWarStatus = XSONObject.obj;
    }, game => game.Press("worldWarUI/nationWarWay")),
    new("worldWarUI", "players", game => game.LoadWar(), game => game.Press("worldWarUI/playerRankWay")),
    new("worldWarUI", "brotherhoods", game => game.LoadWar(), game => game.Press("worldWarUI/broRankWay")),
    new("worldWarUI", "cities of a brotherhood", game => game.LoadWar(), game =>
    {
        game.Press("worldWarUI/broRankWay");
        // This button belongs to the ranking of brotherhoods, so that page has to be opened first.
        game.Press("worldWarUI/occupiedButton");
    }),
    new("worldWarUI", "nobody fights yet", game =>
    {
        game.LoadWar();
        game.wwPlayerRankArray = XSONObject.arr;
    }, game => game.Press("worldWarUI/playerRankWay")),
]);
