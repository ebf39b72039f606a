using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A war between two nations.</summary>
public class RTSNationWarItem : GameBehaviour
{
    private static readonly SKColorF Master = new(0.05f, 0.59f, 0.05f, 1), Subject = new(0.68f, 0.23f, 0.09f, 1);

    /// <summary>The war's record. "isHomeMaster" says whether the player's nation is ahead.</summary>
    public XSONObject sourceData;

    [Scene("homeNationBG")] public Image homeNationBGImage;
    [Scene("enemyNationBG")] public Image enemyNationBGImage;
    [Scene("homeNationTitle")] public Text homeNationTitleText;
    [Scene("enemyNationTitle")] public Text enemyNationTitleText;

    public virtual void updateUI()
    {
        var leads = sourceData.Flag("isHomeMaster");
        (homeNationBGImage.Color, enemyNationBGImage.Color) = leads ? (Master, Subject) : (Subject, Master);
        homeNationTitleText.Value = enemyNationTitleText.Value = "";
    }
}

/// <summary>A nation that could be challenged.</summary>
public class RTSNationWarCandidate : GameBehaviour
{
    public string nationAB;
    public XSONObject sourceData;

    public virtual void updateUI() { }
}
