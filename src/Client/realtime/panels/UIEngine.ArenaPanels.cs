using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Panels over the battle map, and the thrones that players win there.</summary>
public partial class UIEngine
{
    [Scene] public RTSChatUI rtsChatUI;
    [Scene("mainButtonsUI/rtsRankUI")] public RTSRankUI rtsRankUI;
    [Scene("throneInUI")] public RTSThroneUI throneInUICtl;
    [Scene("throneInRTS")] public RTSThroneUI throneInRTSCtl;

    /// <param name="throne">"World", or a nation.</param>
    internal Sprite getThroneIcon(string throne) => throne == "World" ? getSprite("btnWorld") : getCountryIcon(throne);

    /// <summary>The bonuses that come with a title, such as "emperor", with wide gaps between them.</summary>
    internal string drawnRTSPositionDesc(string position) => getRTSPositionDesc(position).Replace("% ", "%").Replace("%", "%   ").TrimEnd();
}
