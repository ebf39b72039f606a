/*
 * Checks how coastlines are cut at the 180th meridian, first on small hand-written rings and then
 * on the packaged world. The ring test calls Cut directly and compares the longitudes that the
 * parts cover. The two map tests turn a latitude and longitude into map coordinates with
 * Mercator.Place, ask for the land and shore in a small rectangle around them, and test points
 * against these paths.
 */
using Quorvel.Pack;
using SkiaSharp;
using Xunit;

namespace Quorvel.Tests;

public class CoastsTests
{
    /// <summary>
    /// A ring is a closed coastline, given as the longitudes and latitudes of its points. Each expected part is given as the longitudes that it covers.
    /// </summary>
    [Theory]
    [InlineData("10 0 20 0 20 10 10 10 10 0", "10..20")]
    [InlineData("170 60 -170 60 -170 70 170 70 170 60", "170..180 -180..-170")]
    [InlineData("-170 60 -170 70 170 70 170 60 -170 60", "-180..-170 170..180")]
    [InlineData("180 60 -170 60 -170 70 180 70 180 60", "-180..-170")]
    [InlineData("0 -70 90 -70 180 -75 -90 -70 0 -70", "0..180 -180..0")]
    public void A_ring_that_crosses_the_180th_meridian_is_cut_into_parts_that_end_there(string ring, string parts)
    {
        // Chunk pairs the numbers, longitude first: "10 0 20 0" becomes the points (10, 0) and
        // (20, 0).
        var numbers = ring.Split(' ').Select(double.Parse).ToArray();
        var cut = Coasts.Cut([.. numbers.Chunk(2).Select(pair => new Coasts.Point(pair[0], pair[1]))]).ToList();

        // Both sides are sorted, so the order in which Cut returns the parts doesn't matter.
        Assert.Equal(parts.Split(' ').Order(), cut.Select(part => $"{part.Min(point => point.Longitude)}..{part.Max(point => point.Longitude)}").Order());
        // Only the ring around the south pole contains this text. Its parts must go down to
        // latitude -90, or the pole itself would lie outside the land.
        if (ring.Contains("-70 90")) Assert.All(cut, part => Assert.Contains(part, point => point.Latitude == -90));
    }

    [Theory]
    [InlineData(67, 179, true)]
    [InlineData(67, -178, true)]
    [InlineData(66, -1, false)]
    [InlineData(62, 180, false)]
    [InlineData(-16.6, 179.2, true)]
    [InlineData(-84, 100, true)]
    [InlineData(42, 51, false)]
    [InlineData(48.8, 2.3, true)]
    public void Land_and_sea_are_in_the_right_places_in_the_packaged_world(float latitude, float longitude, bool isLand)
    {
        const float World = 20_000;
        var place = Client.Mercator.Place(latitude, longitude) * World;
        // The place is at the centre of the rectangle, 5 units from its edges.
        var (land, shore) = Client.Coasts.Packaged.In(SKRect.Create(place.X - 5, place.Y - 5, 10, 10), World);
        using (land)
        using (shore) Assert.Equal(isLand, land.Contains(place.X, place.Y));
    }

    [Fact]
    public void No_coast_is_drawn_where_the_180th_meridian_cuts_through_land()
    {
        const float World = 20_000;
        var chukotka = Client.Mercator.Place(67, 180) * World;
        var (land, shore) = Client.Coasts.Packaged.In(SKRect.Create(chukotka.X - 20, chukotka.Y - 20, 40, 40), World);
        using (land)
        using (shore)
        {
            // Land on both sides shows that the rectangle isn't open sea, where an empty shore
            // would prove nothing.
            Assert.True(land.Contains(chukotka.X - 3, chukotka.Y) && land.Contains(chukotka.X + 3, chukotka.Y));
            Assert.True(shore.IsEmpty);
        }
    }
}
