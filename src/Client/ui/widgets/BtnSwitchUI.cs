using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows one screen in place of another. If the new screen needs the world's tables, it opens after they have been loaded.</summary>
public class BtnSwitchUI : GameBehaviour, IPointerDown
{
    public SceneObject currentUI, targetUI;
    public bool needFilesLoaded;

    public virtual void OnPointerDown(PointerEvent pointer) => Run(pointerDown());

    public virtual IEnumerator pointerDown()
    {
        if (needFilesLoaded)
        {
            u.waiting = true;
            while (!i.fileLoaded) yield return null;
            u.waiting = false;
            xDebug.Log("需要文件载入完毕，执行下一步");
        }
        currentUI.Active = false;
        targetUI.Active = true;
    }
}
