using System.Collections;

namespace Quorvel.Client;

/// <summary>
/// Answers about the world's cities are read and merged while the game goes on. The next reply waits only until this one's parts are taken:
/// otherwise older records could replace newer ones.
/// </summary>
public partial class DataEngine
{
    /// <summary>Received records by city id that wait to be merged.</summary>
    public XSONObject nearbyCitiesData = XSONObject.obj, occupiedCitiesData = XSONObject.obj, majorCitiesData = XSONObject.obj, requestedCitiesData = XSONObject.obj;

    private XSONObject receivedArmies = XSONObject.obj;

    /// <summary>The best players and brotherhoods of the war, first places first.</summary>
    public XSONObject wwPlayerRankArray = XSONObject.arr, wwBrotherhoodRankArray = XSONObject.arr;

    /// <summary>Cities have been received.</summary>
    public volatile bool initCitiesDataReceieved;

    /// <summary>A merge is running. Parts that arrive meanwhile are dropped, and asked for again.</summary>
    public volatile bool citiesDataHandling;

    private readonly Lock merging = new(), partsGate = new();

    /// <summary>Parts have been taken since the last merge began. A merge without parts would take the player's cities away.</summary>
    private bool cityPartsWait;

    public virtual void uploadCityBattleValueCallback(BSONObject reply) { }

    /// <summary>The city may have closed while the order was on its way, or the player may have left his brotherhood.</summary>
    public virtual void uploadCityBattleDetailsCallback(BSONObject reply)
    {
        if (reply["failReason"]?.str == "verificationFailed") u.toast(lng.getText(refusedAt(reply.Text("order", "ucid"))), "red");
        else if (!succeeded(reply)) showErrorInfo(reply);
        else if (reply["order"] is { } army) countCityArmy(army["ucid"].str, isRenewed(reply));
    }

    /// <summary>
    /// The text that says why the server refused an army. The city may be open again: the order may have waited for a
    /// connection since it was last open.
    /// </summary>
    private string refusedAt(string ucid) =>
        getUBID() == "" ? "AllianceMemberOnly" : checkCityDeployTime(ucid, cityData.At(ucid).Int("st")) ? "MarchRefused" : "AttackTimeMissed";

    private void countCityArmy(string ucid, bool isRenewed)
    {
        addChest("worldWarChest");
        addChest("specialChest");
        player.SetField("wwBattleCount", player.Long("wwBattleCount") + 1);
        tk.needUpdate = true;
        incDailyTaskNumber("task6", 1);
        hurryArmies();
        if (!isRenewed) u.toast(lng.getText(isCityOwner(ucid) ? "GuardsOnTheirWay" : "DeployWaitServer"), "green");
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

    /// <summary>The screen that waits for the first answer goes on, even if the parts were dropped, or merged along with another answer's.</summary>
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

    /// <summary>False for a refusal, which changes nothing.</summary>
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

    /// <summary>Only the war's own screen waits for cities. Elsewhere, the player is waiting for something else, and that wait goes on.</summary>
    private void endCityWait()
    {
        if (u.worldWarUI is { ActiveInScene: true }) u.waiting = false;
    }
}
