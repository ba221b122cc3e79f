#include "ui/battle/hud/battle_hud.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/feature.h"
#include "battle/commands/command_report.h"
#include "battle/loop/mode_rows.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/render/display.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_music.h"

namespace game {

// Later ones lie in front.
FIELDS(BattleHud, economy, population, enemies, enemyIconUI, gveFinalBossHpUI, limitetTimeBossHpUI,
       shopRefreshButton, equipment_button, hykes_ui, equip_drop_button, hero_bp_ui, shop_new_ui, fetter_ui,
       equipment_big_bp_ui, equipSynthesisUI, pvpDropEquipment, select_hykes_button, select_hykes_ui,
       operationUI, gveHeroModelEquipUI, commonAniTipsUI, tipUI);

void BattleHud::Enter(GameMode mode) {
    Leave();
    const ModeRow* known = FindModeRow(mode);
    for (const Feature* feature : Features()) {
        for (const CanvasRow& row : feature->canvases) {
            if (!known || row.scene != known->name) continue;
            SceneObject& canvas = SceneObject::Make(row.view().name);
            canvas.Add<engine::Canvas>(row.order);
            engine::MakeView(canvas, row.view());
        }
    }
}

void BattleHud::Leave() {
    if (BattleHud* hud = Current()) hud->Object().Root().Destroy();
}

void BattleHud::OnCreate() {
    SingletonOnHierarchy::OnCreate();
    Object().Add<BattleMusic>();
}

void BattleHud::OnShow() {
    SingletonOnHierarchy::OnShow();
    Listen(EVENT_DEFINE::FINAL_BOSS_CREAT, Bind<&BattleHud::ShowFinalBossHp>(this));
    Listen(EVENT_DEFINE::LIMITET_TIME_BOSS_CREAT, Bind<&BattleHud::ShowLimitetTimeBossHp>(this));
    Listen(EVENT_DEFINE::COMMAND_REFUSED, Bind<&BattleHud::TellRefusal>());
}

// A touch on the field opens the hero who stands there.
void BattleHud::OnStep() {
    if (!engine::Display::Exists()) return;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    const bool is_on_field = !engine::Pointer::Current().OverInterface();
    if (input.pressed) pressed_at_ = is_on_field ? std::optional(input.pointer) : std::nullopt;
    if (!input.released || !pressed_at_) return;
    const engine::Vec2 from = *std::exchange(pressed_at_, std::nullopt);
    if (is_on_field && Distance(from, input.pointer) <= engine::Pointer::drag_threshold) {
        operationUI->Open(BattleBoard::HeroAt(input.pointer));
    }
}

void BattleHud::ShowFinalBossHp(engine::BigInt total_hp, int32_t count) {
    constexpr int32_t boss_comes = 4;
    gveFinalBossHpUI->Open(total_hp, count);
    commonAniTipsUI->ShowAnimation(boss_comes);
}

// The event tells of those of one player.
void BattleHud::ShowLimitetTimeBossHp(engine::BigInt hp, int32_t count, int32_t frames) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const int32_t times = players ? players->GetInGamePlayerCount() : 1;
    limitetTimeBossHpUI->Open(hp * times, count * times, frames);
}

void BattleHud::TellRefusal(FrameSyncActionType, Refusal refusal) {
    static constexpr struct {
        Refusal refusal;
        std::string_view text;
    } rows[] = {
        {Refusal::no_gold, "GVE_WARNING_07"},         {Refusal::bench_full, "GVE_WARNING_06"},
        {Refusal::population_full, "GVE_WARNING_11"}, {Refusal::pad_taken, "GVE_WARNING_09"},
        {Refusal::already_there, "GVE_WARNING_10"},   {Refusal::not_allowed_in_level, "SYSTEM_TIPS_828"},
        {Refusal::backpack_full, "EQUIPMENT_FULL"},
    };
    const auto row = std::find_if(std::begin(rows), std::end(rows),
                                  [&](const auto& known) { return known.refusal == refusal; });
    // Mostly because something else has happened between the touch and the battle's next frame.
    UIUtils::ShowTip(row == std::end(rows) ? "BATTLE_CHANGED" : row->text);
}

}  // namespace game
