// What stands behind the screens of the hall, and can be turned, pulled or worn.
#include "engine/animation/animation_controller.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "ui/heroes/skeleton_attachments.h"
#include "ui/main/activity_sync.h"
#include "ui/main/camera_drag_perspective.h"
#include "ui/main/gacha_preview_manager.h"

namespace game {
namespace {

using StagesTest = ScreenTest;

TEST_F(StagesTest, ADrawShowsWhatIsDrawnAndNothingElse) {
    using enum GachaSceneType;
    using Piece = Widget<SceneObject> GachaPreviewManager::*;
    using Stage = GachaPreviewManager;
    auto& stage = engine::MakeView<Stage>(SceneObject::Make("stage", root));
    const Piece pieces[] = {
        &Stage::gacha_new_model,      &Stage::gacha_model_idle_sg,        &Stage::gacha_model_idle_sh,
        &Stage::gacha_model_pet_idle, &Stage::gacha_all_model_idle,       &Stage::gacha_model_pet_effect_one,
        &Stage::gacha_all_model_bg,   &Stage::gacha_model_pet_effect_ten, &Stage::gacha_normal_model_bg};
    const struct {
        bool draws;
        GachaSceneType kind;
        bool ten;
        int32_t show_type;
        std::vector<Piece> seen;
        const char* animation;
    } cases[] = {
        {false, Hero, false, 6, {pieces[0], pieces[2], pieces[8]}, "ui_chou_ka_1_daiji_shuangjin"},
        {true, Hero, true, 6, {pieces[0], pieces[8]}, "ui_chou_ka_1"},
        {false, Pet, false, 0, {pieces[3], pieces[8]}, nullptr},
        {true, Pet, true, 0, {pieces[7], pieces[8]}, nullptr},
        {true, Element, false, 0, {pieces[5], pieces[8]}, nullptr},
        {false, AllHero, false, 0, {pieces[4], pieces[6]}, nullptr},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(static_cast<int>(&c - cases));
        stage.ShowGachaEffect(c.draws, c.kind, c.ten, c.show_type, true);
        for (const Piece piece : pieces) {
            const bool is_seen = std::find(c.seen.begin(), c.seen.end(), piece) != c.seen.end();
            EXPECT_EQ((stage.*piece).Active(), is_seen) << (stage.*piece)->Name();
        }
        if (c.animation) {
            EXPECT_TRUE(stage.gacha_new_model->Get<engine::AnimationController>()->IsPlaying(c.animation));
        }
    }
    EXPECT_FALSE(stage.GetFurnaceKaiJiangAni(7)) << "a colour that there isn't";
}

TEST_F(StagesTest, ACameraIsPulledAlongItsRail) {
    SceneObject& eye = SceneObject::Make("eye");
    eye.Add<engine::Camera>();
    auto& pull = eye.Add<CameraDragPerspective>();
    pull.ResetCameraPosition(60);
    pull.damping = 100;
    const auto drag = [&](engine::Vec2 from, engine::Vec2 to) {
        Hold(from);
        Hold(to);
        Hover(to);
        runtime.Frame();
        return eye.LocalPosition().x;
    };
    EXPECT_EQ(drag({600, 300}, {605, 300}), 60) << "a trembling finger";
    const float pulled = drag({600, 300}, {500, 300});
    EXPECT_GT(pulled, 60) << "to the left pulls the world along";
    EXPECT_EQ(drag({100, 300}, {1200, 300}), pull.minX);
    EXPECT_EQ(pull.GetCameraProgress(), 0);

    Put<engine::Button>(root, "button", {500, 200, 200, 200}, "在前面");
    runtime.Frame();
    EXPECT_EQ(drag({600, 300}, {100, 300}), pull.minX) << "it began on a button";
}

TEST_F(StagesTest, APageOfAnActivityShowsOnlyWhatItKnows) {
    auto& page = engine::MakeView<UIActivitySyncPannel>(SceneObject::Make("page", root));
    page.atalas = {{.name = "gold"}, {.name = "jade"}};
    auto& image = engine::MakeView<UIActivitySyncImage>(SceneObject::Make("image", page.Object()));
    image.pannel = &page;
    image.SetImageSprite("jade");
    image.SetImageSprite("unknown");
    EXPECT_EQ(image.image->CurrentSprite().name, "jade");

    auto& text = engine::MakeView<UIActivitySyncText>(SceneObject::Make("text", page.Object()));
    text.TextString("七天登录");
    EXPECT_EQ(text.current_text->Value(), "七天登录");
    text.auto_reduction_time = true;
    text.TextString("1000");  // long ago
    text.TextString("soon");
    runtime.Frame();
    EXPECT_EQ(text.current_text->Value(), GameUtils::GetTimeDownWithDay(0, GameUtils::Form::Full));
}

TEST_F(StagesTest, AWingGoesWhereItsBoneGoes) {
    auto& figure = SceneObject::Make("hero", root).Add<engine::Figure>();
    SceneObject& wing = SceneObject::Make("wing");
    wing.SetLocalPosition({5, 5, 5});
    SceneObject& holder = SkeletonAttachmentHelper::CreateBoneAttachment(figure, "role_chi_bang", &wing);
    figure.Bone("role_chi_bang").SetPosition({40, 80, 0});
    EXPECT_EQ(&holder, &figure.Bone("role_chi_bang"));
    EXPECT_EQ(wing.Position(), SkeletonAttachmentHelper::GetBoneWorldPosition(figure, "role_chi_bang"));
}

TEST_F(StagesTest, APictureStandsInASlotForAWhileOrForGood) {
    auto& figure = SceneObject::Make("hero", root).Add<engine::Figure>();
    SceneObject& slot = figure.Bone("weapon_slot");
    SceneObject& sword = SceneObject::Make("sword", slot);
    SceneObject& axe = SceneObject::Make("axe", slot);
    axe.SetActive(false);
    for (const bool for_good : {false, true}) {
        SceneObject& flag =
            SkeletonAttachmentHelper::AttachImageToSlot(figure, "weapon_slot", {"flag"}, for_good).Object();
        runtime.Frame();
        EXPECT_EQ(sword.Active(), !for_good);
        flag.Get<SkeletonSlotFollower>()->SetAttachment("axe");
        EXPECT_TRUE(axe.Active() && !sword.Active() && flag.Active());
        flag.DestroyNow();
        EXPECT_EQ(sword.Active(), !for_good);
        EXPECT_EQ(axe.Active(), for_good) << "nobody has put the sword back";
    }
}

}  // namespace
}  // namespace game
