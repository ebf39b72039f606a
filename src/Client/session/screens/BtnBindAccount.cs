using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the form in which a guest gives his account a name and a password.</summary>
public class BtnBindAccount : GameBehaviour, IPointerDown
{
    [Scene("startUI")] public CtlStartUI ctlStartUI;
    [Scene("registerUI")] public CtlRegisterUI ctlRegisterUI;

    public override void OnEnabled() => Get<Tip>()?.Key = i.registerTip;

    public override void OnFrame() => Object.Allow(i.d?.db.Flag("playerInfo", "isAuto") == true);

    public virtual void OnPointerDown(PointerEvent pointer) => Run(pointerDown());

    /// <summary>Opens the form as soon as the world's tables are loaded. The nations in the form come from them.</summary>
    public virtual IEnumerator pointerDown()
    {
        u.unsetPopupUI();
        u.waiting = true;
        while (!i.fileLoaded) yield return null;
        u.waiting = false;
        xDebug.Log("需要文件载入完毕，执行下一步");
        (ctlRegisterUI.isBind, ctlRegisterUI.nation) = (true, "");
        ctlStartUI.activeRegister = true;
        i.t.pause();
        u.mainUI.Active = false;
        u.buildingUI?.Active = false;
        u.startUI.Active = true;
    }
}
