#include "ui/battle/raid/raid_phase_ui.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_sync.h"
#include "config/constants/battle_define.h"
#include "config/managers/levels/raid_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/templates/view_template.h"
#include "engine/ui/area.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/raid/room_enemies.h"

namespace game {

using engine::Concat;

FIELDS(RaidBattlePhaseUI, phase_gob, phase_button, phase_text, Hidden(raidBattleEnemyIconUI),
       Hidden(In(begin_gob, begin_title, begin_text, begin_button)));

namespace {

const BattleUserDB& Raid() {
    return BattleUserDBManager::Instance().userDB;
}

const RaidScreenRow* FindScreen(int32_t level, int32_t phase) {
    for (const Feature* feature : Features()) {
        const auto row = std::ranges::find_if(feature->raid_screens, [&](const RaidScreenRow& known) {
            return known.level == level && known.phase == phase;
        });
        if (row != feature->raid_screens.end()) return &*row;
    }
    return nullptr;
}

// Whether lists beside the faces would hide more of the field than at the right edge: so it is for players
// whose pads lie at its right end.
bool IsFieldAtTheLeft() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return false;
    const float width = camera->Sight().picture.x;
    int more = 0;
    for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
        const float x = camera->ToScreen(pad.place).x / width;
        if (x > 0 && x < 0.3f) ++more;
        if (x > 0.7f && x < 1) --more;
    }
    return more > 0;
}

// What is pinned to the left edge.
std::vector<engine::Area*> AtTheLeft(const SceneObject& view) {
    std::vector<engine::Area*> all;
    for (const SceneObject* part : view.Children()) {
        if (part->Get<RoomEnemies>()) std::ranges::copy(AtTheLeft(*part), std::back_inserter(all));
        engine::Area* area = engine::Area::Of(*part);
        if (area && area->Layout().anchor_min.x == 0 && area->Layout().anchor_max.x == 0) all.push_back(area);
    }
    return all;
}

// Moves that to the right edge, where no names stand.
void StandAtTheRight(const SceneObject& view) {
    constexpr float border = 16;
    const auto left = [](const engine::AreaLayout& layout) {
        return layout.position.x - layout.pivot.x * layout.size.x;
    };
    const std::vector<engine::Area*> parts = AtTheLeft(view);
    float names = std::numeric_limits<float>::max();
    for (const engine::Area* part : parts) names = std::min(names, left(part->Layout()) - border);
    for (engine::Area* part : parts) {
        engine::AreaLayout layout = part->Layout();
        layout.anchor_min.x = layout.anchor_max.x = 1;
        layout.position.x = names - left(layout) + (layout.pivot.x - 1) * layout.size.x;
        part->SetLayout(layout);
    }
}

std::string TextOfPhase(std::string RaidPhases::*key) {
    const RaidPhases* phase =
        RaidConfigManager::Instance().GetRaidPhaseByPhaseId(Raid().phase, Raid().level, Raid().difficulty);
    return phase ? TextOf(phase->*key) : std::string();
}

}  // namespace

void RaidBattlePhaseUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(phase_button, Bind<&RaidBattlePhaseUI::Explain>(this));
    Listen(begin_button, [this] { begin_gob.SetActive(false); });
}

void RaidBattlePhaseUI::InitData() {
    const RaidScreenRow* row = FindScreen(Raid().level, Raid().phase);
    name_ = TextOf("RAID_PHASE", {Concat(Raid().phase + 1), TextOfPhase(&RaidPhases::phase_name)});
    phase_text->SetValue(name_);
    Explain();
    if (!row) return engine::LogError("Phase ", Raid().level, '.', Raid().phase, " has no screen");
    const engine::WidgetClass& view = row->view();
    phase_ = static_cast<RaidPhaseUI&>(engine::MakeView(SceneObject::Make(view.name, *phase_gob), view));
    phase_->InitData();
    if (const BattleHud* hud = BattleHud::Current()) {
        constexpr float lines = 76;  // of the phase and of what it asks for, which banners would cover
        hud->userEmojiShowUI->SpeakBehind(phase_->BesideNames());
        const auto lower = [](const SceneObject& bar, float by) {
            if (auto* area = engine::Area::Of(bar)) area->SetPosition(area->Position() - engine::Vec2{0, by});
        };
        lower(hud->commonAniTipsUI->Object(), lines);
        lower(hud->hykesChosedUI->Object(), 22);  // right below the banners
    }
    // A player who joins late has missed the events of this phase, so the battle raises them again.
    RunInBattle([] { RaidSyncMeaasgeManager::Instance().ShowState(); });
}

void RaidBattlePhaseUI::Explain() {
    constexpr double stays = 8;
    begin_title->SetValue(TextOfPhase(&RaidPhases::phase_name));
    begin_text->SetValue(TextOfPhase(&RaidPhases::phase_desc));
    begin_gob.SetActive(true);
    explains_until_ = engine::Runtime::Current().Clock().total + stays;
}

void RaidBattlePhaseUI::OnStep() {
    if (!phase_ && seconds_ == -1 && OwnPlayer::Vo()) {
        seconds_ = 0;
        InitData();
    }
    const BattleHud* hud = BattleHud::Current();
    if (hud && phase_) {
        hud->enemyIconUI.SetActive(phase_->ShowsWaves());
        raidBattleEnemyIconUI.SetActive(!phase_->ShowsWaves());
    }
    // The eye has to be there first.
    if (phase_ && phase_->MayStandAtTheRight() && !CameraMove::IsOpening() &&
        !std::exchange(is_placed_, true) && IsFieldAtTheLeft()) {
        StandAtTheRight(phase_->Object());
        if (hud) hud->userEmojiShowUI->SpeakBehind(0);
    }
    const bool is_covered = hud && hud->HasLeftPanel();
    if (is_covered || engine::Runtime::Current().Clock().total >= explains_until_) begin_gob.SetActive(false);
    // What is to be done stands in their place, as there is nothing to find yet.
    if (SceneObject* finds = hud ? hud->Object().Find("finds") : nullptr)
        finds->SetActive(!begin_gob.Active());
    ShowTime(phase_ ? phase_->EndFrame() : 0);
}

void RaidBattlePhaseUI::ShowTime(int32_t end) {
    constexpr int32_t endless = -2;
    const bool has_end = end > 0 && end < std::numeric_limits<int32_t>::max();
    const int32_t left =
        has_end ? std::max(end - TimeUtils::GetCurrentTimeIndex(), 0) / BATTLE_DEFINE::FRAME_RATE : endless;
    if (std::exchange(seconds_, left) == left) return;
    if (!has_end) return phase_text->SetValue(name_);
    phase_text->SetValue(
        Concat(name_, ' ', phase_->TellsHours() ? TimeTexts::GetTimeDownSec(left) : Concat(left, 's')));
}

}  // namespace game
