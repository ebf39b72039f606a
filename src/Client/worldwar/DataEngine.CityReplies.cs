using System.Collections;

namespace Quorvel.Client;

/// <summary>
/// The server's answers about the world's cities, which are read and merged on background threads. They are read one after another, because
/// otherwise older records could replace newer ones. If an answer is read while an earlier one is being merged, its rankings are kept, but its
/// cities are dropped.
/// </summary>
public partial class DataEngine
{
    /// <summary>The received records that haven't been merged yet, by city id.</summary>
    public XSONObject nearbyCitiesData = XSONObject.obj, occupiedCitiesData = XSONObject.obj, majorCitiesData = XSONObject.obj, requestedCitiesData = XSONObject.obj;

    private XSONObject receivedArmies = XSONObject.obj;

    /// <summary>The best players and the best brotherhoods of the war, in the order of their ranks.</summary>
    public XSONObject wwPlayerRankArray = XSONObject.arr, wwBrotherhoodRankArray = XSONObject.arr;

    /// <summary>True after cities have been received.</summary>
    public volatile bool initCitiesDataReceieved;

    /// <summary>
    /// True while received cities are being merged. Parts of answers that arrive during that time are dropped, and asked for again later.
    /// </summary>
    public volatile bool citiesDataHandling;

    private readonly Lock merging = new(), partsGate = new();

    /// <summary>
    /// True if new parts have arrived since the last merge began. Each merge empties the parts, so a merge without new ones would make it look
    /// as if the player had lost all his cities.
    /// </summary>
    private bool cityPartsWait;

    public virtual void uploadCityBattleValueCallback(BSONObject reply) { }

    /// <summary>
    /// Handles the answer to an order that sends an army to a city. The server refuses such an order if, for example, the city has closed while
    /// the order was on its way, or the player has left his brotherhood.
    /// </summary>
    public virtual void uploadCityBattleDetailsCallback(BSONObject reply)
    {
        if (reply["failReason"]?.str == "verificationFailed") u.toast(lng.getText(refusedAt(reply.Text("order", "ucid"))), "red");
        else if (!succeeded(reply)) showErrorInfo(reply);
        else if (reply["order"] is { } army) countCityArmy(army["ucid"].str, isLate(reply));
    }

    /// <summary>
    /// The key of the text that says why the server refused an army. If the city is open now, the text names no reason: the order may have
    /// waited for a connection while the city closed and opened again.
    /// </summary>
    private string refusedAt(string ucid) =>
        getUBID() == "" ? "AllianceMemberOnly" : checkCityDeployTime(ucid, cityData.At(ucid).Int("st")) ? "MarchRefused" : "AttackTimeMissed";

    private void countCityArmy(string ucid, bool isLate)
    {
        addChest("worldWarChest");
        addChest("specialChest");
        player.SetField("wwBattleCount", player.Long("wwBattleCount") + 1);
        tk.needUpdate = true;
        incDailyTaskNumber("task6", 1);
        hurryArmies();
        if (!isLate) u.toast(lng.getText(isCityOwner(ucid) ? "GuardsOnTheirWay" : "DeployWaitServer"), "green");
    }

    public virtual void queryCitiesDataCallback(BSONObject reply)
    {
        holdNonBlocking(reply);
        Run(takeCities(reply, isFirst: true));
    }

    public virtual void queryCitiesDataByIDsCallback(BSONObject reply)
    {
        holdNonBlocking(reply);
        Run(takeCities(reply, isFirst: false));
    }

    public virtual IEnumerator receievedInitCitiesData() => finished(receievedInitCitiesDataThread);
    public virtual IEnumerator receievedCitiesData() => finished(receievedCitiesDataThread);

    /// <summary>
    /// Merges the first answer. The screen that was waiting for this answer then goes on, even if the answer's parts were dropped, or were already
    /// merged along with those of another answer.
    /// </summary>
    public virtual void receievedInitCitiesDataThread()
    {
        mergeParts();
        u.ctlWorldWarUI?.initDataReceieved = true;
        endCityWait();
    }

    public virtual void receievedCitiesDataThread()
    {
        mergeParts();
        endCityWait();
    }

    private IEnumerator takeCities(BSONObject reply, bool isFirst)
    {
        var isTaken = false;
        yield return finished(() => isTaken = readCities(reply, isFirst));
        if (isTaken) yield return isFirst ? receievedInitCitiesData() : receievedCitiesData();
    }

    private static IEnumerator finished(Action work)
    {
        var job = new Gear("method", work);
        job.run();
        while (!job.gearUp) yield return null;
    }

    /// <summary>Reads an answer. If the server has refused the request, this returns false and all records stay as they are.</summary>
    private bool readCities(BSONObject reply, bool isFirst)
    {
        try
        {
            if (wwDebug) FileIO.writeStringToFile(reply.ToLogString(), isFirst ? nameof(queryCitiesDataCallback) : nameof(queryCitiesDataByIDsCallback));
            if (!succeeded(reply) || reply["citiesData"] is not { IsObject: true } received)
            {
                xDebug.Log("查询城市失败 " + reply["failReason"]?.str);
                if (isFirst) endCityWait();
                return false;
            }
            var cities = received.ToXSONObject();
            takeParts(cities);
            if (cities["playerRankData3"] is { } players)
            {
                wwPlayerRankArray = players;
                if (isFirst) u.ctlWorldWarUI?.playerRankDataReceieved = true;
            }
            if (cities["brotherhoodRankData3"] is { } brotherhoods)
            {
                wwBrotherhoodRankArray = brotherhoods;
                if (isFirst) u.ctlWorldWarUI?.brotherhoodRankDataReceieved = true;
            }
            return initCitiesDataReceieved = true;
        }
        finally
        {
            finishNonBlocking(reply);
        }
    }

    private void takeParts(XSONObject cities)
    {
        lock (partsGate)
        {
            if (citiesDataHandling) return;
            nearbyCitiesData = cities["nearbyCitiesData"] ?? nearbyCitiesData;
            occupiedCitiesData = cities["occupiedCitiesData3"] ?? occupiedCitiesData;
            majorCitiesData = cities["majorCitiesData"] ?? majorCitiesData;
            requestedCitiesData = cities["requestedCitiesData"] ?? requestedCitiesData;
            receivedArmies = cities["ownArmies"] ?? receivedArmies;
            cityPartsWait = true;
        }
    }

    private void mergeParts()
    {
        lock (merging)
        {
            lock (partsGate)
            {
                if (!cityPartsWait) return;
                (cityPartsWait, citiesDataHandling) = (false, true);
            }
            try
            {
                handleCitiesData();
            }
            finally
            {
                citiesDataHandling = false;
            }
        }
    }

    /// <summary>
    /// Ends the player's wait for the cities. Only the war's own screen waits for them: on any other screen he is waiting for something
    /// else.
    /// </summary>
    private void endCityWait()
    {
        if (u.worldWarUI is { ActiveInScene: true }) u.waiting = false;
    }
}
