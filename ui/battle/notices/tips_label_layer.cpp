#include "ui/battle/notices/tips_label_layer.h"

#include <string>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "config/constants/shared_events.h"
#include "engine/animation/tween.h"
#include "engine/render/world/camera.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/canvases/battle_canvas_ui.h"

namespace game {

void TipsLabelLayer::ListFields(engine::FieldList& list) {
    MainTipUI::ListFields(list);
    list.Add(NAMED_FIELDS(population_icon));
}

namespace {

// Whether anybody could read a line: not while the battle catches up, or without effects.
bool IsWatched() {
    return !BattleSyncFrameManager::Instance().IsChaseFrame() &&
           BattleUserDBManager::Instance().IsShowEffect();
}

}  // namespace

void TipsLabelLayer::OnShow() {
    MainTipUI::OnShow();
    Listen(EVENT_DEFINE::TIPS, Bind<&TipsLabelLayer::ShowTip>(this));
    Listen(EVENT_DEFINE::PVP_TIPS, Bind<&TipsLabelLayer::ShowTipLabelByTime>(this));
    Listen(EVENT_DEFINE::PVP_HP_TIP, Bind<&TipsLabelLayer::PvpHpTip>(this));
    Listen(EVENT_DEFINE::HERO_POPULATION_TIP, Bind<&TipsLabelLayer::HeroPopulationTip>(this));
}

void TipsLabelLayer::ShowTip(std::string_view text) {
    constexpr float seconds = 0.9f;
    ShowTipLabelByTime(text, seconds);
}

void TipsLabelLayer::ShowTipLabelByTime(std::string_view text, float seconds) {
    if (!IsWatched()) return;
    // A window may be open that has refused something.
    if (const auto* canvas = BattleCanvasUI::Instance()) Object().SetParent(&canvas->Foremost());
    ShowTipLabel(std::string(text), seconds);
}

void TipsLabelLayer::PvpHpTip(std::string_view key, int32_t state) {
    constexpr float seconds = 2.5f;
    const std::string text = TextOf(key);
    ShowTipLabel(QualityColors::GetColorStr(state == 0 ? engine::look::good : engine::look::bad, text),
                 seconds);
}

void TipsLabelLayer::HeroPopulationTip(int32_t, engine::FixedVec3 hero) {
    constexpr float seconds = 0.6f;
    const BattleHud* hud = BattleHud::Current();
    const engine::Camera* camera = engine::Camera::Main();
    if (!population_icon || !hud || !hud->population || !camera || !IsWatched()) return;
    const engine::Vec3 head = BattleField::Instance().ToWorld(hero) + engine::Vec3(0, 1.5f, 0);
    SceneObject& icon = population_icon.Copy().Object();
    icon.SetPosition(camera->ToScreen(head).XY());
    const engine::Vec2 counter = engine::Area::Of(hud->population->Object())->ScreenRect().Center();
    engine::PlayTween(engine::MoveToWorld(icon, counter, seconds)
                          .Ease(engine::easing::InExpo)
                          .WhenDone(engine::Callback<void()>([gone = engine::Ref<SceneObject>(icon)] {
                              EVENT_DEFINE::POPULATION_CHANGE_TIPS.Queue();
                              if (gone) gone->Destroy();
                          })));
}

}  // namespace game
