/*
 * Lists the sharing and review screens in the states to be looked at, and hands the list to Looks.
 * An entry names a screen and a state, and may add a step that prepares the game's data and
 * another that acts on the screen.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class PlatformLooks() : Looks(
[
    new("shareStartUI", "invitation"),
    new("postUI", "picture", Post),
    new("postUI", "copied", Post, game => game.On<CtlPostUI>("postUI").copyPost()),
    new("postUI", "saved", Post, game =>
    {
        var screen = game.On<CtlPostUI>("postUI");
        screen.savePictureButton.Interactable = false;
        /// <summary>
        /// Puts a long path into the text without saving a picture.
        /// </summary>
        screen.postStatus.Value = game.lng.getText("PictureSaved").Replace("[1]", "/home/maximilian/Pictures/Quorvel 2026-12-31 23-59-59.png");
    }),
    new("postUI", "not saved", Post, game => game.On<CtlPostUI>("postUI").postStatus.Value = game.lng.getText("PictureNotSaved").Replace("[1]", "/home/maximilian/Pictures")),
    new("guideUI", "share", Due, game => game.Press("guideUI/otherTab")),
    new("kingChestUI", "share", Due),
    new("reviewStartUI", "question", game => Ask(game, 1)),
    new("reviewStartUI", "second step", game => Ask(game, 2), game => game.On<CtlReviewUI>("reviewStartUI").confirm()),
    new("reviewStartUI", "reward", game => Ask(game, 3)),
])
{
    private static void Due(DataEngine game) => game.d.db["playerInfo"]["notice"].SetField("n31Finished", true);

    // Fills a post from the settings in the player's language and hands it to the ShareService, so
    // no sharing has to be started.
    private static void Post(DataEngine game)
    {
        var post = new SocialManager();
        post.setShareContent(game.d.db["gameSettings"]["shareContent"][game.preferLng], "");
        game.Object.Get<ShareService>().post = post.content;
    }

    private static void Ask(DataEngine game, int mode)
    {
        game.allowReviewDebug = true;
        game.d.db["playerInfo"].Set(("storeReviewed", false), ("storeReviewDeclined", 0));
        // Lists the client's own version, since other versions aren't asked. The spaces keep the
        // closing braces apart from those of the inserted value.
        game.d.db["gameSettings"].SetField("googlePlayRevControl", new XSONObject($$"""{"":{"versions":["{{game.clientVersion}}"],"mode":{{mode}} } }"""));
    }
}
