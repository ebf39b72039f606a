using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A model of a game of chance, which no screen uses. Each round pays the bet times a random factor. In the three "foreplay" modes, the factor is
/// corrected, so that over a cycle of twelve rounds the player wins about as much as he stakes. A thrust pays very little in two rounds, and a lot
/// in the third. A moan lasts two rounds, and each of them pays about as much as the bet.
/// </summary>
public class BehaviorReaction : Behaviour
{
    private const int CycleLength = 12, FirstRounds = 100, FirstBet = 5;

    public float randomLimitFloor, randomLimitCeil;

    /// <summary>Both are added to each random number. The first one is the correction for what the player has lost so far; the second is always 0.</summary>
    public float randomLocalRevision, randomGlobalRevision;

    /// <summary>The last round's factor.</summary>
    public float random;

    public bool isThrustOn, isMoanOn, isForeplayNormalOn, isForeplayHardOn, isForeplaySoftOn, isZeroSumOn;

    // A random whole number is always below its ceiling, so with this floor and ceiling, a thrust always has 2 low rounds.
    public int thrustDownTimesFloor = 2, thrustDownTimesCeil = 3, thrustDownTimesLeft;
    public float thrustDownFloor = 0.01f, thrustDownCeil = 0.3f, thrustBounceFloor = 1.5f, thrustBounceCeil = 2.5f;
    public int thrustRoundPassed;

    public int moanUpTimesFloor = 2, moanUpTimesCeil = 3, moanUpTimesLeft;
    public float moanUpFloor = 0.4f, moanUpCeil = 0.7f;
    public int moanRoundPassed;

    /// <summary>What the player staked and won in the last round, and in all rounds since the last cycle that ended in a "foreplay" mode.</summary>
    public float input, output, sumInput, sumOutput;

    public int roundIndex, totalRounds;

    public override void OnStarted()
    {
        (randomLocalRevision, randomGlobalRevision, sumInput, sumOutput, roundIndex) = (0, 0, 0, 0, 0);
        for (var round = 0; round < FirstRounds; round++) ForeplaySoft(FirstBet);
    }

    public override void OnFrame() { }

    public virtual void ZeroSum(int bet)
    {
        draw(0.01f, 0.99f);
        xDebug.Log("Zero sum play");
        play(bet);
        if (roundIndex == CycleLength) endCycle();
    }

    public virtual void ForeplayNormal(int bet) => playCorrected(bet, 0.25f, 0.75f);
    public virtual void ForeplayHard(int bet) => playCorrected(bet, 0.01f, 0.99f);
    public virtual void ForeplaySoft(int bet) => playCorrected(bet, 0.3f, 0.7f);

    /// <summary>Sets the mode for the next round. A cycle begins with one round of pure chance and five normal ones. Then a random mode follows.</summary>
    public virtual void determineMode()
    {
        if (roundIndex == 0) setReactionMode("zeroSum");
        else if (roundIndex is >= 1 and <= 5) setReactionMode("foreplayNormal");
        if (roundIndex != 6) return;
        switch (Stage.Random.NextSingle())
        {
            case <= 0.5f:
                setReactionMode("thrust");
                thrustDownTimesLeft = Stage.Random.Next(thrustDownTimesFloor, thrustDownTimesCeil);
                break;
            case <= 0.75f:
                setReactionMode("moan");
                moanUpTimesLeft = Stage.Random.Next(moanUpTimesFloor, moanUpTimesCeil);
                break;
            default:
                setReactionMode("foreplayNormal");
                break;
        }
    }

    public virtual void doBet(int bet)
    {
        if (isZeroSumOn) ZeroSum(bet);
        else if (isThrustOn) Thrust(bet);
        else if (isMoanOn) Moan(bet);
        else if (isForeplayNormalOn) ForeplayNormal(bet);
        else if (isForeplayHardOn) ForeplayHard(bet);
        else if (isForeplaySoftOn) ForeplaySoft(bet);
    }

    public virtual void Thrust(int bet)
    {
        if (thrustDownTimesLeft < 0) return;
        randomLocalRevision = 0;
        var isLow = thrustDownTimesLeft > 0;
        if (isLow) draw(thrustDownFloor, thrustDownCeil);
        else draw(thrustBounceFloor, thrustBounceCeil);
        play(bet);
        if (isLow)
        {
            thrustDownTimesLeft--;
            return;
        }
        thrustRoundPassed++;
        setReactionMode("zeroSum");
    }

    public virtual void Moan(int bet)
    {
        if (moanUpTimesLeft < 0) return;
        if (moanUpTimesLeft == 0)
        {
            moanRoundPassed++;
            setReactionMode("zeroSum");
            doBet(bet);
            return;
        }
        randomLocalRevision = 0;
        draw(moanUpFloor, moanUpCeil);
        play(bet);
        moanUpTimesLeft--;
    }

    /// <summary>An unknown name changes nothing.</summary>
    public virtual void setReactionMode(string mode)
    {
        if (mode is not ("thrust" or "moan" or "foreplayNormal" or "foreplayHard" or "foreplaySoft" or "zeroSum")) return;
        (isThrustOn, isMoanOn, isForeplayNormalOn) = (mode == "thrust", mode == "moan", mode == "foreplayNormal");
        (isForeplayHardOn, isForeplaySoftOn, isZeroSumOn) = (mode == "foreplayHard", mode == "foreplaySoft", mode == "zeroSum");
        xDebug.Log("Mode set to " + mode);
    }

    public virtual void buff() { }

    /// <summary>Plays a round that makes up for the player's losses so far. The first round of a cycle is left to chance.</summary>
    private void playCorrected(int bet, float floor, float ceil)
    {
        if (roundIndex == 0)
        {
            ZeroSum(bet);
            return;
        }
        randomLocalRevision = sumInput == 0 ? 0 : (sumInput - sumOutput) / sumInput;
        draw(floor, ceil);
        play(bet);
        if (roundIndex != CycleLength) return;
        endCycle();
        sumInput = sumOutput = 0;
    }

    private void draw(float floor, float ceil)
    {
        (randomLimitFloor, randomLimitCeil) = (floor, ceil);
        random = (floor + Stage.Random.NextSingle() * (ceil - floor) + randomLocalRevision + randomGlobalRevision) * 2;
    }

    private void play(int bet)
    {
        input = bet;
        sumInput += input;
        output = bet * random;
        sumOutput += output;
        roundIndex++;
        xDebug.Log($"{totalRounds} {roundIndex} {input} {output} {randomLocalRevision}");
    }

    private void endCycle()
    {
        xDebug.Log($"{totalRounds} {sumInput} {sumOutput} {sumOutput - sumInput}");
        roundIndex = 0;
        totalRounds++;
    }
}
