using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>On the battle map, the newcomer takes part in one quick war a day, with half of his soldiers.</summary>
public sealed partial class Newcomer
{
    /// <summary>The day of his last war.</summary>
    private long warDay;

    /// <summary>Closes the screen that reports the end of a war. The prize is in his mail.</summary>
    private void ReadWarEnd()
    {
        if (client.Shows("warEndUI")) client.Click("warEndUI/closeButton");
    }

    /// <summary>Sends his soldiers to a rally point and from there to the nearest free place. Then he leaves the map without waiting for the outcome.</summary>
    private string PlayQuickWar()
    {
        var today = game.d.serverTime / 86_400_000;
        if (!IsOpen("arena") || !Fights || warDay == today || game.rtsX is not { isConnected: true }) return null;
        if (Names.Units.All(type => db.Int("units", type, "own") < 2)) return null;
        warDay = today;

        var (ui, army) = (client.UI, game.getCurrentUnitTotalValue());
        game.initRTSDataReceieved = false;
        game.getRTSInitData();
        client.Until(() => game.initRTSDataReceieved, 30);
        var match = ui.ctlRTSEntranceUI.arenaList.list.First(arena => arena.Text("arenaType") == "Match");
        game.joinArena(match.Text("uaid"), "Match");
        client.Until(() => ui.RTSUI.Active && !ui.waiting, 30);

        var places = db.At("gameSettings", "RTSLocations");
        var free = ui.rtsMap.arenaDataPointer["cities"].keys.Where(id => !UIEngine.isRallyPoint(id) && ui.rtsMap.getCity(id).Text("ownerInfo", "uuid") == "").ToList();
        var (rally, goal) = (from point in places.keys where UIEngine.isRallyPoint(point) from place in free orderby Distance(point, place) select (point, place)).First();
        Send("camp", rally, share: 2);
        client.Until(() => ui.rtsMap.getPlayerCityTroops(rally) is not null, 60);
        Send(rally, goal, share: 1);
        ui.exitRTSSignal = true;
        client.Until(() => ui.cityScreens.Active && !ui.waiting && !ui.RTSBG.Active, 30);
        return $"conquers {goal}, with {army - game.getCurrentUnitTotalValue()} of {army}";

        void Send(string from, string to, int share)
        {
            var map = ui.rtsMap;
            (map.activeLocationID, map.activeDeployChannelID) = (to, "normal");
            map.setPopupUI(map.cityDeployUI);
            var form = map.rtsLocationDeploy.channelDeployUI;
            form.Active = true;
            var source = from == "camp" ? form.Get<RTSDeployUI>().campDeploySource : form.Get<RTSDeployUI>().cityItemList.Find(place => place.sourceID == from);
            source.chooseAll();
            foreach (var name in source.newDeploy["units"].keys) source.newDeploy["units"].SetField(name, source.newDeploy["units"].Int(name) / share);
            source.tryDeplpy();
            map.unsetPopupUI();
            client.Until(() => player["orders"].Count == 0 && game.r.cmds.Count == 0, 60);
        }

        double Distance(string one, string other) => Math.Pow(places.Long(one, "x") - places.Long(other, "x"), 2) + Math.Pow(places.Long(one, "y") - places.Long(other, "y"), 2);
    }
}
