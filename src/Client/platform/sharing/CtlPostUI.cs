using System.Collections;
using System.Globalization;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// The screen on which the player shares a picture of his city, with a short text as his post. The share
/// succeeds as soon as the picture is saved. If he closes the screen without saving it, the share is canceled.
/// </summary>
public class CtlPostUI : GameBehaviour
{
    [Scene] public Photo cityPhoto;
    [Scene] public Text postText, postStatus;
    [Scene] public Button savePictureButton;
    [Scene("Root")] public ShareService service;

    private bool saving;

    public override void OnEnabled()
    {
        cityPhoto.Picture = u.photographCity();
        postText.Value = service.post?.ToString() ?? "";
        postStatus.Value = "";
        savePictureButton.Interactable = !saving;
    }

    public override void OnDisabled()
    {
        if (!saving) service.end(ShareState.Cancel, null);
    }

    public virtual void copyPost()
    {
        Stage.Clipboard.Text = postText.Value;
        postStatus.Value = i.lng.getText("PostCopied");
    }

    public virtual void savePicture()
    {
        if (saving || !savePictureButton.Interactable) return;
        saving = true;
        savePictureButton.Interactable = false;
        u.Run(save(cityPhoto.Picture));
    }

    private IEnumerator save(SKImage picture)
    {
        var (folder, file, fault) = (Stage.Platform.PicturesFolder, "", (Exception)null);
        var job = new Gear("method", () =>
        {
            try
            {
                Directory.CreateDirectory(folder);
                file = freeName(folder);
                using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
                SafeFile.Write(file, data.AsSpan());
            }
            catch (Exception exception)
            {
                fault = exception;
            }
        });
        job.run();
        while (!job.gearUp) yield return null;
        saving = false;
        if (fault is null)
        {
            postStatus.Value = i.lng.getText("PictureSaved").Replace("[1]", file);
            service.end(ShareState.Success, Row.Of(("file", file)));
            yield break;
        }
        Log.Error("The city's picture can't be saved", fault);
        postStatus.Value = i.lng.getText("PictureNotSaved").Replace("[1]", folder);
        savePictureButton.Interactable = true;
        if (!Object.Active) service.end(ShareState.Cancel, null);
    }

    /// <summary>A free file name, so that no picture replaces another.</summary>
    private static string freeName(string folder)
    {
        var name = Path.Combine(folder, "Quorvel " + DateTime.Now.ToString("yyyy-MM-dd HH-mm-ss", CultureInfo.InvariantCulture));
        var file = name + ".png";
        for (var number = 2; File.Exists(file); number++) file = $"{name} ({number}).png";
        return file;
    }
}
