#include "ui/battle/raid/level_3/raid_level_3_phase_2_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "battle/raid/raid_waves.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/phase_arg.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(RaidCompassUI, wheel, tip_text, change_bar, cd_text);
FIELDS(RaidLevel3Phase2UI, In(power_gob, power_text, power_bar), challengeVote, compassUI, enemy_hp_items,
       Hidden(attack_button), Hidden(stop_attack_button), getExpUI);

// ---- the compass

void RaidCompassUI::Open(int32_t step) {
    current_step_ = step;
    round_ = 0;
    pointer_tip_ = RaidRooms::Own() == 0 ? "RAID_COMPASS_BACK" : "RAID_COMPASS_ON";
    wheel->SetMultiples(RaidBattleConfigManager::Instance().GetCompassMultiple());
    Object().SetActive(true);
    Explain();
}

void RaidCompassUI::SetState(int32_t round) {
    round_ = round;
    Explain();
}

void RaidCompassUI::Explain() {
    const int32_t own = RaidRooms::Own();
    if (current_step_ == 2) {
        return tip_text->SetValue(TextOf(pointer_tip_, {Concat(PhaseArg(11) / BATTLE_DEFINE::FRAME_RATE),
                                                        RaidRooms::NameOf(own == 0 ? 1 : 0)}));
    }
    const bool is_own = own == round_ - 1;
    const std::string_view key = round_ == 1 ? is_own ? "RAID_COMPASS_SHRINKS" : "RAID_COMPASS_SHRINKS_THERE"
                                 : is_own    ? "RAID_COMPASS_TURNS"
                                             : "RAID_COMPASS_TURNS_THERE";
    tip_text->SetValue(TextOf(key, {RaidRooms::NameOf(std::max(round_ - 1, 0))}));
}

// Tells a room whether to turn the pointer on: each room turns it only one way, which may be the wrong one.
// In the first seconds, before anybody has hit a boss, it doesn't count where the pointer rests.
std::string_view RaidCompassUI::TipOfPointer(const CompassArc& arc, int32_t pointer, int32_t end) const {
    constexpr int32_t first_hits = 2 * BATTLE_DEFINE::FRAME_RATE;
    const bool is_first_room = RaidRooms::Own() == 0;
    const int32_t taken = TimeUtils::GetCurrentTimeIndex() + LengthOfRound() - end;
    const bool counts = pointer != CompassWheel::none && end != -1 && taken > PhaseArg(9) + first_hits;
    if (counts && arc.Holds(pointer)) return "RAID_COMPASS_HOLD";
    if (counts && (arc.From(pointer) < 0) != is_first_room) return "RAID_COMPASS_WAIT";
    return is_first_room ? "RAID_COMPASS_BACK" : "RAID_COMPASS_ON";
}

int32_t RaidCompassUI::LengthOfRound() const {
    return current_step_ == 2 ? PhaseArg(12) : PhaseArg(round_ == 1 ? 4 : 6);
}

// The winning arc, as it would be if the last clone fell now.
CompassArc RaidCompassUI::Arc(int32_t end) const {
    const auto raid = RaidSyncMeaasgeManager::Instance().Now();
    CompassArc arc{std::max(raid->GetLuckyWheelStart(), 0), std::max(raid->GetLuckyWheelLength(), 0)};
    if (current_step_ == 2 || end == -1) return arc;
    const int32_t taken = TimeUtils::GetCurrentTimeIndex() + LengthOfRound() - end;
    if (round_ == 1) arc.Shrink(taken, PhaseArg(5));
    if (round_ == 2) arc.Turn(taken, PhaseArg(7));
    return arc;
}

void RaidCompassUI::OnStep() {
    const auto raid = RaidSyncMeaasgeManager::Instance().Now();
    const int32_t end = raid->GetRemainedTimeIndex();
    const CompassArc arc = Arc(end);
    const int32_t pointer = current_step_ == 2 ? raid->GetCurrentPointerForward() : CompassWheel::none;
    wheel->Show(arc, pointer);
    const std::string_view tip = TipOfPointer(arc, pointer, end);
    if (current_step_ == 2 && std::exchange(pointer_tip_, tip) != tip) Explain();
    const Widget<FrameCountdown> countdown = FrameCountdown::On(cd_text);
    countdown->share = change_bar;
    countdown->Until(end, LengthOfRound());
}

// ---- the phase

void RaidLevel3Phase2UI::OnCreate() {
    RaidPhaseUI::OnCreate();
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    ListenForLife(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX,
                  Bind<&RaidLevel3Phase2UI::UpdatePhase3Index>(this));
    ListenForLife(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE, Bind<&RaidLevel3Phase2UI::ChangeStep>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P2_UPDATE_WHEEL_STATE, Bind<&RaidLevel3Phase2UI::UpdateWheel>(this));
    ListenForLife(EVENT_DEFINE::L3_UPDATE_ELITE_ENEMY_HP, Bind<&RaidLevel3Phase2UI::UpdateEnemyHp>(this));
    ListenForLife(EVENT_DEFINE::UPDATE_CURRENT_HP, Bind<&RaidLevel3Phase2UI::UpdateHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P2_UPDATE_DAMAGE_TYPE(own),
                  Bind<&RaidLevel3Phase2UI::UpdateDamageType>(this));
}

void RaidLevel3Phase2UI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(attack_button, [] { SendCommand(command::raid_set_effective_damage_type, true); });
    Listen(stop_attack_button, [] { SendCommand(command::raid_set_effective_damage_type, false); });
}

void RaidLevel3Phase2UI::InitData() {
    total_hp_ = FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
    UpdateHp(total_hp_);
    current_hp_ = -1;
    challengeVote->InitData({.wait = PhaseArg(1),
                             .short_wait = PhaseArg(2),
                             .vote = PhaseArg(3),
                             .name = "RAID_COMPASS_WAKE",
                             .note = "RAID_COMPASS_VOTE_NOTE",
                             .icon = "compass"});
    attack_button->SetIcon(RaidRooms::Own() == 0 ? "anticlockwise-rotation" : "clockwise-rotation");
    ChangeStep();
}

// With the last wave comes a host that nobody can hold.
int32_t RaidLevel3Phase2UI::EndFrame() const {
    const auto starts = RaidMakeEnemyManager::Instance().wave_starts.Get();
    return starts->empty() ? 0 : starts->back();
}

// Without a gain the time was over, and all of it begins anew.
void RaidLevel3Phase2UI::ChangeStep() {
    const bool is_over = std::exchange(shown_step_, current_step_) != 0 && current_step_ == 0;
    if (!std::exchange(has_gained_, false) && is_over) UIUtils::ShowTip("RAID_COMPASS_LATE");
    CloseEnemies();
    attack_button.SetActive(false);
    stop_attack_button.SetActive(false);
    if (current_step_ == 0) return compassUI->Close();
    compassUI->Open(current_step_);
}

void RaidLevel3Phase2UI::UpdateWheel(int32_t round) {
    if (current_step_ != 1) return;
    CloseEnemies();
    compassUI->SetState(round);
}

void RaidLevel3Phase2UI::CloseEnemies() {
    for (const auto& item : enemy_hp_items) item->Close();
}

void RaidLevel3Phase2UI::UpdateEnemyHp(int32_t room, const BigInt& hp, const BigInt& total_hp) {
    if (current_step_ != 1 || room < 0 || static_cast<size_t>(room) >= enemy_hp_items.size()) return;
    const Widget<RaidEnemyHpItem>& item = enemy_hp_items[static_cast<size_t>(room)];
    if (!item.Active()) {
        item->Init(total_hp);
        RaidRooms::ShowName(item->name_text, room);
    }
    item->SetHp(hp, total_hp);
}

void RaidLevel3Phase2UI::UpdateHp(int32_t missing) {
    const int32_t power = std::clamp(total_hp_ - missing, 0, std::max(total_hp_, 0));
    power_text->SetValue(Concat(power, '/', total_hp_));
    power_bar->SetValue(total_hp_ > 0 ? static_cast<float>(power) / static_cast<float>(total_hp_) : 0);
    // A gain is only announced when the power was known before, not when the player joins.
    const int32_t before = std::exchange(current_hp_, power);
    if (before == -1 || power <= before) return;
    has_gained_ = true;
    getExpUI->Open(TextOf("RAID_COMPASS_GAIN", {Concat(power - before)}), "compass");
}

void RaidLevel3Phase2UI::UpdateDamageType(bool is_effective) {
    attack_button.SetActive(!is_effective);
    stop_attack_button.SetActive(is_effective);
}

}  // namespace game
