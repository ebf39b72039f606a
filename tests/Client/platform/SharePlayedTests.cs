/*
 * Shares a picture of the city by clicking from the guide or from an empty chest slot to the post
 * screen, where it is saved to a folder. The tests compare gems, VIP points and chests before and
 * after, and look at the file itself. While sharing goes on, disablePositionDetect is set; a saved
 * picture or a closed screen must clear it again, but a failed attempt must not.
 */
using Quorvel.Client;
using SkiaSharp;

namespace Quorvel.Tests;

/// <summary>A player shares a picture of his city. Two screens offer this, and the tests click through both.</summary>
[Collection(ClientTrees.Name)]
public sealed class SharePlayedTests : IDisposable
{
    private readonly TestServer server = new();
    private readonly TestClient client;

    public SharePlayedTests()
    {
        client = new TestClient(server: server);
        client.PlayAsGuest();
        // Without this notice he counts as a newcomer, to whom sharing isn't offered.
        player["notice"].SetField("n31Finished", true);
    }

    private XSONObject player => client.Game.d.db["playerInfo"];
    /// <summary>
    /// The types of his chests, separated by spaces; empty if he has none.
    /// </summary>
    private string Chests => string.Join(' ', player["king"]["chest"]["slotData"].list.Select(chest => chest["type"].str));

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
    }

    private void Open()
    {
        client.Click("mainUI/btnGuide/(Button)");
        client.Advance(0.1);
    }

    [Fact]
    public void Saving_the_citys_picture_is_rewarded_once_a_day()
    {
        Open();
        client.Click("guideUI/shareBtn");
        client.Click("shareStartUI/okButton");
        Assert.True(client.Game.disablePositionDetect);
        client.Click("postUI/copyPostButton");
        Assert.Contains("Quorvel", client.Stage.Clipboard.Text);
        // Taken just before the first saving, so the differences below count what both savings
        // give together.
        var (gems, points) = (player.Long("gem"), client.Game.getVIPPoints());
        client.Click("postUI/savePictureButton");
        client.Until(() => player.Long("gem") > gems, 10);
        var file = Assert.Single(Directory.GetFiles(client.Platform.PicturesFolder));
        Assert.Contains(file, client.Text("postUI/postStatus"));
        // Disposes the bitmap at once, since only its size matters.
        using (var picture = SKBitmap.Decode(file)) Assert.Equal((1440, 960), (picture.Width, picture.Height));

        // Saves a second time by a direct call. The reward must stay at 5 gems and 1 point instead
        // of 10 and 2.
        client.Find("postUI").Get<CtlPostUI>().savePicture();
        client.Click("postUI/closeButton");
        client.Advance(1);
        Assert.Equal((5, 1, "shareChest", false), (player.Long("gem") - gems, client.Game.getVIPPoints() - points, Chests, client.Game.disablePositionDetect));
        Assert.False(client.Shows("guideUI/shareRow"));
    }

    /// <summary>The letters of some names are in none of the game's own fonts. Until a font of the system is found, boxes are drawn in their place.</summary>
    [Fact]
    public void The_name_on_the_citys_picture_has_no_boxes_in_place_of_letters()
    {
        // Armenian letters, written as escapes.
        client.Game.d.username = "\u0531\u0580\u0561\u0574";
        client.UI.photographCity().Dispose();
        // Measured before the test waits for fonts. Had the picture been drawn with boxes, the
        // width would change once the right font is there.
        var shown = client.UI.postmarkName.PreferredWidth;
        client.UI.postmarkName.AwaitFonts();
        Assert.Equal(client.UI.postmarkName.PreferredWidth, shown);
    }

    [Fact]
    public void A_chest_slot_offers_a_reward_for_sharing_the_city_but_a_player_who_doesnt_share_gets_nothing()
    {
        client.Click("mainUI/chestButton");
        var place = client.UI.activePopupUI.Get<CtlKingChestUI>().slotItemList[0];
        Assert.Equal(client.Game.lng.getText("ChestShareUnlock"), place.needOccupyHintText.Value);
        client.Click(place.Object.ScreenPoint());
        client.Click("shareStartUI/okButton");
        var gems = player.Long("gem");
        client.Click("postUI/closeButton");
        client.Advance(0.5);
        Assert.Equal((gems, "", false, false), (player.Long("gem"), Chests, client.Game.disablePositionDetect, client.Game.sharing));
        // Closing the post counts as declining, so the slot no longer makes the offer.
        Assert.NotEqual(client.Game.lng.getText("ChestShareUnlock"), place.needOccupyHintText.Value);
    }

    [Fact]
    public void A_player_whose_picture_cant_be_saved_can_try_again()
    {
        // A file that bears the folder's name makes saving fail. Deleting it later clears the way
        // for the second attempt.
        File.WriteAllText(client.Platform.PicturesFolder, "in the way");
        client.Game.startFBMsgShare();
        client.Advance(0.1);
        client.Click("postUI/savePictureButton");
        client.Until(() => client.Text("postUI/postStatus") != "", 10);
        // The failure leaves the sharing open, which is why he can press the button again.
        Assert.True(client.Game.disablePositionDetect);
        File.Delete(client.Platform.PicturesFolder);
        client.Click("postUI/savePictureButton");
        client.Until(() => !client.Game.disablePositionDetect, 10);
        Assert.Single(Directory.GetFiles(client.Platform.PicturesFolder));
    }
}
