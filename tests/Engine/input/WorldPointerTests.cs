/*
 * Builds a stage with a camera, a draggable house in the world layer and an empty sheet whose
 * layer has a higher order. The tests send presses and moves in screen points through the stage's
 * pointer, and Movable turns these into world points with the same camera. xUnit makes a new
 * instance for each test case, so window size, zoom and house position start afresh.
 */
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Tests presses and drags on objects in a world that a camera shows. A sheet of controls is in front of that world.</summary>
public class WorldPointerTests
{
    private readonly Stage stage = new();
    private readonly Camera camera;
    private readonly SceneObject house;
    private readonly SceneObject sheet;

    private sealed class Movable(Camera camera) : Behaviour, IPointerDown, IPointerDrag
    {
        private Vector3 grip;

        public int Presses { get; private set; }

        public void OnPointerDown(PointerEvent pointer)
        {
            Presses++;
            // Keeps the offset from the object's origin to the pressed point, so that the object
            // doesn't jump to the pointer when the drag begins.
            grip = Below(pointer) - Object.Position;
        }

        public void OnDrag(PointerEvent pointer) => Object.Position = Below(pointer) - grip;

        private Vector3 Below(PointerEvent pointer) => camera.ScreenToWorld(new Vector3(pointer.Position, 0));
    }

    public WorldPointerTests()
    {
        camera = new SceneObject(stage, "camera") { LocalPosition = new(30, 10, 0) }.Add<Camera>();
        var world = new SceneObject(stage, "world");
        world.Add(new Layer { Camera = camera });
        house = new SceneObject(stage, "house", world) { Size = new(80, 80), LocalPosition = new(120, -40, 0) };
        house.Add<Hands.Surface>();
        house.Add(new Movable(camera));
        sheet = new SceneObject(stage, "sheet");
        sheet.Add(new Layer { Order = 1 });
    }

    [Theory]
    [InlineData(960, 640, 1f)]
    [InlineData(2560, 1080, 1f)]
    [InlineData(800, 1200, 0.5f)]
    public void A_dragged_house_follows_the_pointer_in_windows_of_any_size(int width, int height, float zoom)
    {
        stage.View.Resize(width, height);
        camera.Zoom = zoom;
        // The point is 20 off the centre of the 80 by 80 house, which is still inside it but gives
        // a grip other than zero.
        var at = camera.WorldToScreen(house.Position + new Vector3(20, 20, 0));
        var point = new Vector2(at.X, at.Y);
        stage.Pointer.Press(point);
        stage.Pointer.Move(point + new Vector2(50, -30));
        stage.Pointer.Release(point + new Vector2(50, -30));
        Assert.Equal(1, house.Get<Movable>().Presses);
        // Screen distances are divided by the zoom: at 0.5, a move by (50, -30) shifts the house
        // by (100, -60), from (120, -40) to (220, -100).
        Assert.True(Vector3.Distance(new Vector3(120 + 50 / zoom, -40 - 30 / zoom, 0), house.Position) < 0.01f, house.Position.ToString());
    }

    [Fact]
    public void A_control_can_be_placed_over_an_object_in_the_world()
    {
        stage.View.Resize(1920, 1080);
        camera.Zoom = 0.5f;
        var label = new SceneObject(stage, "label", sheet) { Size = new(60, 20) };
        label.Add<Hands.Surface>();
        // The sheet's layer has no camera, so the converted point can be used as a position there.
        label.Position = camera.WorldToScreen(house.Position);
        Assert.Equal(house.ScreenPoint(), label.ScreenPoint());
        stage.Pointer.Press(house.ScreenPoint());
        Assert.Equal(0, house.Get<Movable>().Presses);
    }
}
