/*
 * Draws small scenes into an offscreen picture of 128 x 128 pixels and checks single pixels of
 * what comes out. WorldTest holds a runtime, a display and an orthographic camera. Its Frame plugs
 * the given draws into one step of the runtime, runs that step and captures the picture, which
 * PixelAt then reads by world coordinates. Draws last for one frame, so each call to Frame has to
 * queue what it wants to see. The last test, for Camera, does without the fixture and checks the
 * arithmetic between world places and pixels.
 */
#include <numbers>

#include "engine/core/log.h"
#include "engine/math/half.h"
#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/mesh_renderer.h"
#include "engine/render/world/world_drawer.h"
#include "engine/render/world/world_picture.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "tests/engine/render/picture_of.h"

namespace engine {
namespace {

// A camera that sees 10 x 10 lengths around the origin, along z.
class WorldTest : public testing::Test {
  protected:
    // Members are built before this body runs, so the runtime and the display already exist when
    // the first scene object is made.
    WorldTest() {
        SceneObject& eye = SceneObject::Make("eye");
        eye.SetPosition({0, 0, -20});
        camera_ = &eye.Add<Camera>();
        camera_->orthographic = true;
        camera_->background = black;
    }

    // One frame with these draws in it.
    Image Frame(const std::function<void(DrawQueue&)>& draw = [](DrawQueue&) {}) {
        // Holds draw by reference, which is enough because the step is unplugged before Frame
        // returns. Left plugged in, it would draw into later frames too and run after draw is
        // gone.
        const Callback<void()> step = [&] { draw(display_.World()); };
        runtime_.Plug(Phase::LateSteps, step);
        runtime_.Frame();
        runtime_.Unplug(Phase::LateSteps, step);
        return TestHost().Capture();
    }
    static Matrix At(float x, float y, float z = 0) { return Matrix::Placement({x, y, z}, {}, {1, 1, 1}); }
    // The colour without the light.
    static bool IsMostly(const Pixel& pixel, const Color& color) {
        // Light darkens a surface, so a channel that should be full needs only more than 90, and
        // one that should be empty less than 60. Values in between fail either way.
        const auto close = [](float wanted, uint8_t got) { return wanted > 0.5f ? got > 90 : got < 60; };
        return close(color.r, pixel.r) && close(color.g, pixel.g) && close(color.b, pixel.b);
    }
    // Maps -5 to 5 onto 0 to 128, so 0 is pixel 64 and 3 is pixel 102. Places must stay below 5,
    // as 5 itself would be pixel 128, one past the last.
    static Pixel PixelAt(const Image& image, float x, float y) {
        return image.At(static_cast<int>((x + 5) / 10 * picture_size),
                        static_cast<int>((y + 5) / 10 * picture_size));
    }

    // Declared before display_, which is built with it and must be destroyed first.
    Runtime runtime_;
    Display display_{TestHost(), runtime_};
    Camera* camera_ = nullptr;
    // Held by pointer so that a test can destroy the mesh while a renderer still refers to it.
    std::unique_ptr<Mesh> box_ = MeshBuilder().Box({{}, {1, 1, 1}}).Build();
    Material material_;
};

TEST_F(WorldTest, NearThingsCoverFarOnes) {
    PropertySet properties;
    const PropertyId color = PropertyIdOf("_Color");
    // The eye is at z -20, so red at -3 is nearer than green at 3. Green is queued last and
    // overlaps red at x 0.5, so only depth can keep red in front there.
    const Image image = Frame([&](DrawQueue& queue) {
        properties.Set(color, red);
        queue.Draw(*box_, material_, At(0, 0, -3), properties);
        properties.Set(color, green);
        queue.Draw(*box_, material_, At(1, 0, 3), properties);
    });
    EXPECT_TRUE(IsMostly(PixelAt(image, 0.5f, 0), red));
    EXPECT_TRUE(IsMostly(PixelAt(image, 1.5f, 0), green))
        << "each draw keeps the values that it was queued with";
    EXPECT_THAT(PixelAt(image, 3, 0), Near(black));
    EXPECT_THAT(PixelAt(Frame(), 0.5f, 0), Near(black)) << "a draw holds for one frame";
}

TEST_F(WorldTest, EverythingIsDrawnOnceHoweverManyThereAre) {
    WorldDrawer drawer;
    DrawQueue queue;
    const auto other = MeshBuilder().Ball({}, 1).Build();
    // Gives 8000 boxes and 4000 balls, mixed. Drawn in the order of the queue they would take
    // thousands of calls; gathered by mesh they need only a few.
    for (int i = 0; i < 12000; ++i) queue.Draw(i % 3 ? *box_ : *other, material_, At(0, 0));
    // The drawer is called directly here, without the runtime's frame, so the test itself begins
    // one with a depth buffer.
    TestHost().BeginFrame(DepthBuffer::With);
    const std::vector<Camera*> cameras = Camera::All();
    drawer.Draw(queue, cameras, picture_size, picture_size, 0);
    EXPECT_EQ(drawer.Instances(), 12000);
    EXPECT_LE(drawer.DrawCalls(), 4);
}

TEST_F(WorldTest, CamerasDrawInTheirOrderAndSeeWhatIsMeantForThem) {
    SceneObject& second = SceneObject::Make("second eye");
    second.SetPosition({0, 0, -20});
    Camera& front = second.Add<Camera>();
    front.orthographic = true;
    // The higher order makes this camera draw after camera_.
    front.order = 5;
    PropertySet greens;
    greens.Set(PropertyIdOf("_Color"), green);
    PropertySet reds;
    reds.Set(PropertyIdOf("_Color"), red);
    const auto draw = [&](DrawQueue& queue) {
        // Green lies behind red, so it can win only because the later camera draws over what the
        // first one left, whatever the depth there. Each draw names the camera that it is meant
        // for.
        queue.Draw(*box_, material_, At(0, 0, 5), greens, front);
        queue.Draw(*box_, material_, At(0, 0, -5), reds, *camera_);
    };
    EXPECT_TRUE(IsMostly(PixelAt(Frame(draw), 0, 0), green));
    // The greens are still queued, but their camera no longer draws.
    second.SetActive(false);
    EXPECT_TRUE(IsMostly(PixelAt(Frame(draw), 0, 0), red));
    EXPECT_EQ(Camera::Main(), camera_);
}

TEST_F(WorldTest, ALessSharpWorldLooksAlikeButForItsEdges) {
    const auto draw = [&](DrawQueue& queue) {
        // One box goes through DrawStill and the other through Draw, so the sharpness has to hold
        // for both ways.
        queue.DrawStill(*box_, material_, {{DrawQueue::InstanceOf(material_, At(-2, 0))}});
        queue.Draw(*box_, material_, At(2, 0));
    };
    const Image sharp = Frame(draw);
    display_.SetWorldSharpness(0.25f);
    const Image smaller = Frame(draw);
    // The middle of each box and the gap between them lie far from any edge and must match
    // exactly. The pictures as a whole must differ, or the setting would have had no effect.
    for (const float x : {-2.0f, 0.0f, 2.0f}) EXPECT_EQ(PixelAt(smaller, x, 0), PixelAt(sharp, x, 0));
    EXPECT_NE(smaller.pixels, sharp.pixels);
    display_.SetWorldSharpness(1);
    EXPECT_EQ(Frame(draw).pixels, sharp.pixels);
}

TEST_F(WorldTest, OverlaysLieAboveTheWorld) {
    PaintList list;
    // Covers the left half of the screen. The samples at -0.5 and 0.5 fall on pixels 57 and 70,
    // either side of its edge at 64, and the box in the world lies under both.
    list.Box({0, 0, 64, 128}, blue);
    display_.AddOverlay(0, [&](Painter& painter) { painter.Draw(list); });
    const auto draw = [&](DrawQueue& queue) { queue.Draw(*box_, material_, At(0, 0)); };
    Image image = Frame(draw);
    EXPECT_THAT(PixelAt(image, -0.5f, 0), Near(blue));
    EXPECT_TRUE(IsMostly(PixelAt(image, 0.5f, 0), white));
    // Without a camera nothing is left of it.
    camera_->SetEnabled(false);
    image = Frame(draw);
    EXPECT_THAT(PixelAt(image, -0.5f, 0), Near(blue));
    EXPECT_THAT(PixelAt(image, 0.5f, 0), Near(black));
}

TEST_F(WorldTest, APictureShowsAWorldOfItsOwn) {
    WorldPicture picture(40, 20);
    picture.eye.place = {0, 0, -20};
    picture.eye.orthographic = true;
    picture.eye.orthographic_size = 2;
    picture.eye.background = blue;
    PaintList list;
    // Shown in its own size from 0, 0 on, so pixel (20, 10) is the middle of the picture and (2,
    // 2) is near its corner.
    list.Picture(picture.Shown(), {0, 0, 40, 20});
    display_.AddOverlay(0, [&](Painter& painter) { painter.Draw(list); });
    const DrawQueue::Instance whole = DrawQueue::InstanceOf(material_, At(0, 0));
    const Image image = Frame([&](DrawQueue& queue) {
        // This box goes to the screen's world and the next to the picture's own. Neither may turn
        // up in the other, which is why the middle of the screen is checked for black.
        queue.Draw(*box_, material_, At(4, 4));
        picture.world.DrawStill(*box_, material_, {&whole, 1});
        display_.DrawPicture(picture);
    });
    EXPECT_TRUE(IsMostly(image.At(20, 10), white));
    EXPECT_THAT(image.At(2, 2), Near(blue));
    EXPECT_TRUE(IsMostly(PixelAt(image, 4, 4), white)) << "the screen has its own";
    EXPECT_THAT(PixelAt(image, 0, 0), Near(black));
    // Once drawn it stays.
    EXPECT_TRUE(IsMostly(Frame().At(20, 10), white));
    // Drawing the picture has used up what was queued in its world; the frame after it shows the
    // finished picture without drawing it again.
    EXPECT_TRUE(picture.world.Groups().empty());
}

TEST_F(WorldTest, ANarrowPictureShowsAsMuchFromSideToSide) {
    Eye eye{.picture = {1600, 900}, .field_of_view = 34, .narrowest = 16.0f / 9};
    const Vec3 gate = {2.9f, 0, 10};
    const float usual = eye.ToPixel(gate).x / eye.picture.x;
    // 1024 / 768 is 1.33, narrower than the 1.78 set as narrowest. The view has to widen for the
    // gate to keep its share of the width; otherwise it would move towards the side.
    eye.picture = {1024, 768};
    EXPECT_NEAR(eye.ToPixel(gate).x / eye.picture.x, usual, 1e-4f);
    // WorldToPicture gives -1 to 1 across the picture, so adding 1 and halving makes it the same
    // share of the width.
    EXPECT_NEAR((eye.WorldToPicture().Point(gate).x + 1) / 2, usual, 1e-4f);
}

TEST_F(WorldTest, RenderersShowTheirObjects) {
    SceneObject& object = SceneObject::Make("box");
    object.SetPosition({2, 0, 0});
    MeshRenderer& renderer = object.Add<MeshRenderer>(*box_, material_);
    // Copied while the renderer still uses material_. OwnMaterial comes afterwards and parts only
    // the first object from it, so the green set later reaches the copy alone.
    SceneObject& copy = SceneObject::Copy(object);
    copy.SetPosition({-2, 0, 0});
    renderer.OwnMaterial().Set(PropertyIdOf("_Color"), red);
    Image image = Frame();
    EXPECT_TRUE(IsMostly(PixelAt(image, 2, 0), red));
    EXPECT_TRUE(IsMostly(PixelAt(image, -2, 0), white)) << "the other keeps the shared material";
    object.SetActive(false);
    material_.Set(PropertyIdOf("_Color"), green);
    image = Frame();
    EXPECT_THAT(PixelAt(image, 2, 0), Near(black));
    EXPECT_TRUE(IsMostly(PixelAt(image, -2, 0), green));
    // The copy is still active and its renderer still refers to this mesh.
    box_.reset();
    EXPECT_THAT(PixelAt(Frame(), -2, 0), Near(black)) << "a destroyed mesh draws nothing";
}

// Where a surface faces is said by its corners, or seen by the shader.
TEST_F(WorldTest, SurfacesThatShareTheirCornersLookTheSame) {
    const auto build = [](MeshBuilder::Corners corners) {
        return MeshBuilder(corners)
            .Paint(red)
            .Box({{-2, 0, 0}, {1, 1.5f, 1}})
            .Paint(white)
            .Box({{2, -1, 0}, {0.5f, 1, 2}})
            .Build();
    };
    const auto own = build(MeshBuilder::Corners::Own);
    const auto shared = build(MeshBuilder::Corners::Shared);
    // Three faces meet at each corner of a box. With corners of their own the six faces need 24,
    // shared ones only 8.
    EXPECT_EQ(shared->Vertices().size() * 3, own->Vertices().size());
    Material faceted("Faceted");
    // Turned about all three axes so that faces at different angles to the light are seen at once.
    const Matrix turned = Matrix::Placement({}, Quaternion::FromEuler({30, 40, 10}), {1, 1, 1});
    const Image expected = Frame([&](DrawQueue& queue) { queue.Draw(*own, material_, turned); });
    const Image image = Frame([&](DrawQueue& queue) { queue.Draw(*shared, faceted, turned); });
    int different = 0;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            const Pixel a = image.At(x, y);
            const Pixel b = expected.At(x, y);
            // The three channels together may differ by up to 6, which leaves room for rounding.
            // Beyond that a pixel counts, and none may.
            different += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
        }
    }
    EXPECT_EQ(different, 0);

    // No surface is seen from behind, so each must face outwards.
    const auto round = MeshBuilder(MeshBuilder::Corners::Shared)
                           .Cylinder({-2, -1, 0}, 2, 1.2f, 0.4f)
                           .Ball({2, 0, 0}, 1)
                           .Build();
    // Turning about x leaves both bodies at their x, so the same two pixels see them from the
    // front, from one end and from behind.
    for (const float degrees : {0.0f, 90.0f, 180.0f}) {
        const Matrix placement = Matrix::Placement({}, Quaternion::AngleAxis(degrees, {1, 0, 0}), {1, 1, 1});
        const Image seen = Frame([&](DrawQueue& queue) { queue.Draw(*round, faceted, placement); });
        EXPECT_TRUE(IsMostly(PixelAt(seen, -2, 0), white)) << degrees;
        EXPECT_TRUE(IsMostly(PixelAt(seen, 2, 0), white)) << degrees;
    }
}

// Two bones, two frames: in the second one the right bone has moved up by 3.
TEST_F(WorldTest, BonesMoveSkinnedMeshes) {
    const auto mesh =
        MeshBuilder().OnBone(0).Box({{-2, 0, 0}, {1, 1, 1}}).OnBone(1).Box({{2, 0, 0}, {1, 1, 1}}).Build();
    constexpr int before = 6;  // another clip stands first
    // Each pixel of the table holds four numbers and each bone takes three pixels, the rows of its
    // matrix. A frame of two bones is thus 6 pixels, and the 6 before the clip stay zero.
    std::vector<uint16_t> table(4 * before, 0);
    for (int frame = 0; frame < 2; ++frame) {
        for (int bone = 0; bone < 2; ++bone) {
            const float up = frame == 1 && bone == 1 ? 3 : 0;
            // The last number of each row is the move along that axis, so up stands in the second
            // row, for y.
            for (const float value : {1.0f, 0.0f, 0.0f, 0.0f, 0.0f, 1.0f, 0.0f, up, 0.0f, 0.0f, 1.0f, 0.0f}) {
                table.push_back(ToHalf(value));
            }
        }
    }
    // Filled up to whole rows of the texture: 6 + 2 * 6 pixels make 18, and 5 x 4 has room for 20.
    table.resize(4 * 5 * 4);
    const auto texture =
        Texture::FromNumbers(5, 4, {reinterpret_cast<const uint8_t*>(table.data()), table.size() * 2});
    ASSERT_TRUE(texture);
    Material skin("Skinned");
    skin.Set(PropertyIdOf("_GPUSkinning_TextureMatrix"), texture.get());
    skin.Set(PropertyIdOf("_GPUSkinning_TextureSize_NumPixelsPerFrame"), Vec4{5, 4, 6, 0});
    const auto picture = [&](float frame, float is_black) {
        return Frame([&, frame, is_black](DrawQueue& queue) {
            PropertySet properties;
            // The shader gets the frame and where its clip begins. Frame 1 starts at pixel 6 + 1 *
            // 6 = 12, and its second bone at 15, which is the first pixel of the last row.
            properties.Set(PropertyIdOf("_GPUSkinning_FrameIndex_PixelSegmentation"),
                           Vec4{frame, before, 0, 0});
            properties.Set(PropertyIdOf("_IsBlack"), is_black);
            queue.Draw(*mesh, skin, At(0, 0), properties);
        });
    };
    const Image still = picture(0, 0);
    EXPECT_TRUE(IsMostly(PixelAt(still, -2, 0), white));
    EXPECT_TRUE(IsMostly(PixelAt(still, 2, 0), white));
    const Image moved = picture(1, 0);
    EXPECT_TRUE(IsMostly(PixelAt(moved, -2, 0), white));
    // The right box has left this place and is found 3 higher, while the left one stays.
    EXPECT_THAT(PixelAt(moved, 2, 0), Near(black));
    EXPECT_TRUE(IsMostly(PixelAt(moved, 2, 3), white));
    EXPECT_THAT(PixelAt(picture(0, 1), -2, 0), Near(black));
}

TEST_F(WorldTest, MarkersAreCirclesAndSectors) {
    const auto square = MeshBuilder().Square().Build();
    Material marker("Marker");
    marker.Set(PropertyIdOf("_Color"), red);
    marker.Set(PropertyIdOf("_FlowColor"), red);
    // The square then reaches from -4 to 4, and the circle in it has a radius of 4. The point
    // (3.5, 3.5) is 4.95 from the middle: inside the square, outside the circle.
    const Matrix large = Matrix::Placement({}, {}, {8, 8, 8});
    const auto draw = [&](DrawQueue& queue) { queue.Draw(*square, marker, large); };
    Image image = Frame(draw);
    EXPECT_GT(PixelAt(image, 3.9f, 0).r, 100) << "the rim";
    EXPECT_GT(PixelAt(image, 2, 0).r, 30);
    EXPECT_THAT(PixelAt(image, 3.5f, 3.5f), Near(black)) << "the corner of the square";
    // The sector opens towards negative x. The point (-1, 3) lies about 72 degrees off that
    // direction and so falls outside.
    marker.Set(PropertyIdOf("_Angle"), 60.0f);
    image = Frame(draw);
    EXPECT_GT(PixelAt(image, -3, 0).r, 30);
    EXPECT_THAT(PixelAt(image, 3, 0), Near(black));
    EXPECT_THAT(PixelAt(image, -1, 3), Near(black));
}

TEST_F(WorldTest, SpritesLinesAndTexts) {
    const Image image = Frame([&](DrawQueue& queue) {
        queue.DrawSprite({-3, 3, 0}, {2, 2}, {.color = red});
        // One length wide, so it ends 0.5 from its middle and the sample at 0.7 is black. It also
        // runs in depth from -2 to 2.
        queue.DrawLine({-4, 0, -2}, {4, 0, 2}, 1, {.color = green});
        queue.DrawText(TextBlock("田", {.size = 40, .color = blue}), At(3, -3), 0.08f);
        // Behind something solid.
        queue.Draw(*box_, material_, At(3, 3, 0));
        queue.DrawSprite({3, 3, 4}, {4, 4}, {.color = red, .glow = 1});
        // The farther one is queued last, but lies behind.
        queue.DrawSprite({-3, -3, 0}, {2, 2}, {.color = green});
        queue.DrawSprite({-3, -3, 4}, {2, 2}, {.color = red});
    });
    EXPECT_THAT(PixelAt(image, -3, 3), Near(red));
    // The sprite reaches 1 to each side, but this point is 1.27 from its middle.
    EXPECT_THAT(PixelAt(image, -3.9f, 3.9f), Near(black)) << "a spot is round";
    for (const float x : {-3.8f, 0.0f, 3.8f}) EXPECT_GT(PixelAt(image, x, 0).g, 200) << x;
    EXPECT_THAT(PixelAt(image, 0, 0.7f), Near(black));
    EXPECT_TRUE(IsMostly(PixelAt(image, 3, 3), white));
    // Red over green would lower the green here, so the two must be drawn by depth and not in the
    // order queued.
    EXPECT_GT(PixelAt(image, -3, -3).g, 240);
    int inked = 0;
    for (int y = 0; y < 50; ++y) {
        // At 0.08 a length, the 40 pixels of the character are 3.2 lengths, or about 41 pixels of
        // the screen, around (102, 25). This window takes them in.
        for (int x = 78; x < 128; ++x) inked += image.At(x, y).b > 100 && image.At(x, y).r < 10;
    }
    EXPECT_GT(inked, 100);
}

// As the one with all glyphs, which is large.
TEST_F(WorldTest, SendsAPictureOnceForTheWorldAndWhatLiesOverIt) {
    const auto texture = std::make_unique<Texture>(Image(4, 4, {255, 255, 255, 255}));
    // Uploading again gives the address of the texture in the driver, and an equal address means
    // the same copy is still in use after the painter, and then the world, has drawn it.
    const auto sent = [&] { return &TextureUploader::Upload(*texture, DeadNames::Current()); };
    const GpuTexture* first = sent();
    PaintList list;
    list.Picture(texture.get(), {0, 0, 64, 64});
    PictureOf(list);
    EXPECT_EQ(sent(), first);
    PropertySet look;
    look.Set(PropertyIdOf("_MainTex"), texture.get());
    Frame([&](DrawQueue& queue) { queue.Draw(*box_, material_, At(0, 0), look); });
    EXPECT_EQ(sent(), first);
}

TEST_F(WorldTest, UnknownShadersAndPropertiesDoNoHarm) {
    // Has to exist before the material is made, as the error is logged then.
    const LogCapture log;
    EXPECT_FALSE(Material::HasShader("Custom/None"));
    Material odd("Custom/None");
    EXPECT_EQ(log.Count(LogLevel::Error, "Custom/None"), 1);
    odd.Set(PropertyIdOf("_Nobody knows it"), 3.0f);
    EXPECT_TRUE(odd.Has(PropertyIdOf("_Nobody knows it")));
    EXPECT_TRUE(
        IsMostly(PixelAt(Frame([&](DrawQueue& queue) { queue.Draw(*box_, odd, At(0, 0)); }), 0, 0), white));
    // 1000 x 1000 pixels without any bytes must be refused.
    EXPECT_FALSE(Texture::FromNumbers(1000, 1000, {}));
}

TEST(Camera, TurnsPlacesIntoPixelsAndBack) {
    Runtime runtime;
    Display display(TestHost(), runtime);
    SceneObject& eye = SceneObject::Make("eye");
    eye.SetPosition({1, 2, 3});
    eye.SetForward({0, 0, 1});
    Camera& camera = eye.Add<Camera>();
    camera.field_of_view = 90;
    // Straight ahead is the middle of the screen; at 90 degrees its edge is as far aside as ahead.
    const auto expect_near = [](Vec3 got, Vec3 wanted) {
        EXPECT_LT(Distance(got, wanted), 0.01f) << got.x << ", " << got.y << ", " << got.z;
    };
    expect_near(camera.ToScreen({1, 2, 13}), {64, 64, 10});
    expect_near(camera.ToScreen({11, 2, 13}), {128, 64, 10});
    // Pixel (128, 0) at 10 ahead is 10 to the right and 10 down of the eye at (1, 2, 3), which
    // gives (11, -8, 13). At -1 the same offset is scaled by -0.1, so the place lies behind the
    // eye and on the opposite side: (0, 3, 2).
    expect_near(camera.ToWorld({128, 0}, 10), {11, -8, 13});
    expect_near(camera.ToWorld({128, 0}, -1), {0, 3, 2});
    const Ray ray = camera.RayThrough({128, 64});
    expect_near(ray.direction, Vec3(1, 0, 1) / std::numbers::sqrt2_v<float>);

    // Along a slanted view no axis of the world matches one of the screen, so swapped or mirrored
    // axes would show.
    eye.SetForward({1, -1, 0});
    for (const bool orthographic : {false, true}) {
        camera.orthographic = orthographic;
        const Vec3 place = camera.ToWorld({30, 90}, 7);
        expect_near(camera.ToScreen(place), {30, 90, 7});
        const Vec3 drawn = camera.WorldToPicture().Point(place);
        // Turns -1 to 1 into pixels of a screen 128 wide. Depth is left out and compared as 0 on
        // both sides.
        expect_near({(drawn.x + 1) * 64, (drawn.y + 1) * 64}, {30, 90});
        int inside = 0;
        // Height is positive on the inner side of each plane, so a place in view counts six times.
        for (const Plane& plane : camera.Planes()) inside += plane.Height(place) > 0;
        EXPECT_EQ(inside, 6);
    }
}

}  // namespace
}  // namespace engine
