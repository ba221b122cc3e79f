#include "ui/battle/notices/round_tips.h"

#include <utility>

#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/angels/angels_events.h"
#include "config/constants/battle_define.h"
#include "config/constants/battle_notice.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/notices/common_ani_tips_ui.h"

namespace game {

using engine::Bind;

namespace {

constexpr engine::Color neutral = engine::Hex(0xfff8e3), theirs = engine::Hex(0xdaf5ff);
constexpr int32_t ahead = 120, just_before = 30;  // frames before the fight

void TellOfRound(std::string_view text, float seconds, engine::Color color = neutral) {
    if (const BattleHud* hud = BattleHud::Current())
        hud->commonAniTipsUI->ShowText(text, "swords-power", color, seconds);
}

// Until the players fight; 0 or less when they do.
int32_t FramesLeft() {
    return AngleAndDemonGameDataInBattleManager::Instance().change_state_time_index() -
           TimeUtils::GetCurrentTimeIndex();
}

// Heroes of the farther bank stand where banners usually are, and here one stays for as long as they are
// bought.
void PutBannersAboveCards() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    engine::Area& banners = *engine::Area::Of(hud->commonAniTipsUI->Object());
    constexpr engine::Vec2 lower_edge = {0.5f, 0};
    // Below the pads, and beside the hint on how to place a hero.
    banners.SetLayout({.anchor_min = lower_edge,
                       .anchor_max = lower_edge,
                       .pivot = lower_edge,
                       .position = {190, 150},
                       .size = banners.Size()});
}

void TellToPrepare() {
    const int32_t frames = FramesLeft() - ahead;
    if (frames > 0) TellOfRound("SYSTEM_TIPS_1242", static_cast<float>(frames) / BATTLE_DEFINE::FRAME_RATE);
}

}  // namespace

void RoundTips::OnShow() {
    Component::OnShow();
    Listen(EVENT_DEFINE::ANGLE_AND_DEMON_START_READY, Bind<&RoundTips::BeginReady>(this));
    Listen(EVENT_DEFINE::ANGLE_AND_DEMON_START_BATTLE, Bind<&RoundTips::BeginBattle>(this));
    Listen(EVENT_DEFINE::PVP_PHASE_TIPS, Bind<&RoundTips::TellWhoStrikes>(this));
    // Waits for the next frame, as the hud isn't complete yet.
    CallLater(0, [] {
        PutBannersAboveCards();
        if (!AngleAndDemonGameDataInBattleManager::Instance().IsReadyState()) ShowShop(false);
    });
}

void RoundTips::OnHide() {
    EndListening();
    Component::OnHide();
}

void RoundTips::OnStep() {
    const int32_t left = FramesLeft();
    const BattleHud* hud = BattleHud::Current();
    if (left <= 0 || left > ahead || !hud) return;
    if (!std::exchange(is_announced_, true)) hud->commonAniTipsUI->ShowAnimation(BattleNotice::enemies_soon);
    if (left <= just_before && !std::exchange(is_fight_announced_, true)) TellOfRound("SYSTEM_TIPS_1236", 2);
}

void RoundTips::BeginReady() {
    is_announced_ = is_fight_announced_ = false;
    if (std::exchange(has_looked_, false))
        EVENT_DEFINE::CHOOSE_SHOW_ICON.Raise(BattleUserDBManager::Instance().current_session_id);
    ShowShop(true);
    CallLater(1, Bind<&TellToPrepare>());
}

// Closes all panels: a player who still reads one would miss the first enemies.
void RoundTips::BeginBattle() {
    if (BattleHud* hud = BattleHud::Current()) {
        hud->CloseOpenUI();
        hud->CloseLeftPanel();
    }
    ShowShop(false);
}

// Only the button that draws heroes stays, as it tells when there are new ones.
void RoundTips::ShowShop(bool is_shown) {
    const BattleHud* hud = BattleHud::Current();
    if (engine::SceneObject* cards = hud ? hud->BattleSceneFind("shop_new_ui") : nullptr)
        cards->SetActive(is_shown);
}

void RoundTips::TellWhoStrikes(bool is_own_side) {
    has_looked_ = true;
    TellOfRound(is_own_side ? "SYSTEM_TIPS_1233" : "SYSTEM_TIPS_1234", 1, is_own_side ? neutral : theirs);
}

}  // namespace game
