#include "battle/modes/endless/endless_skip_waves.h"

#include <algorithm>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/endless/endless_waves.h"
#include "battle/modes/wave_events.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"

namespace game {

void EndlessSkipWaveManager::Init(int32_t battle_level) {
    Clear();
    battle_level_ = battle_level;
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        if (session_id != 0) voters_.push_back(session_id);
    }
    skip_waves_ = FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::skip_wave);
}

void EndlessSkipWaveManager::FrameUpdate() {
    if (TimeUtils::GetCurrentTimeIndex() == chose_skip_wave_time_) Decide();
    const auto wave = std::find(skip_waves_.begin(), skip_waves_.end(), current_wave_.Get());
    if (wave == skip_waves_.end()) return;
    skip_waves_.erase(wave);
    OpenVote();
}

const SkipWaveInfo* EndlessSkipWaveManager::GetSkipWaveInfo() const {
    return BattleConfigManager::Instance().GetSkipWaveInfo(
        engine::Concat(battle_level_.Get(), '_', current_wave_.Get()));
}

void EndlessSkipWaveManager::OpenVote() {
    choices_.Set({});
    current_skip_wave_list_.Set(FieldOf(GetSkipWaveInfo(), &SkipWaveInfo::skip_wave_list));
    skip_wave_ = undecided;
    chose_skip_wave_time_ = TimeUtils::GetCurrentTimeIndex() + time_to_choose;
    ShowLive(EVENT_DEFINE::SKIP_WAVE_CHOOSE_POP, GetCurrentSkipWaveList());
}

Refusal EndlessSkipWaveManager::ChooseSkipWave(int32_t session_id, int32_t skip_wave_id) {
    if (!Has(voters_, session_id)) return Refusal::no_such_player;
    if (!Has(*current_skip_wave_list_.Get(), skip_wave_id)) return Refusal::not_on_offer;
    choices_.Change([&](auto& choices) { choices[session_id] = skip_wave_id; });
    ShowLive(EVENT_DEFINE::GOD_BLESS_CHOOSE_ITEM(skip_wave_id), session_id);
    if (choices_.Get()->size() == voters_.size()) Decide();
    return Refusal::none;
}

// The leader's vote weighs more. 0 when nobody has chosen.
int32_t EndlessSkipWaveManager::CountVotes() const {
    constexpr int32_t of_leader = 15, of_others = 10;
    std::map<int32_t, int32_t> votes;
    const auto choices = choices_.Get();
    for (const auto& [session_id, choice] : *choices) {
        const bool is_leader = session_id == BattleUserDBManager::Instance().userDB.leader_session_id;
        votes[choice] += is_leader ? of_leader : of_others;
    }
    int32_t most = 0;
    for (const auto& [choice, count] : votes) most = std::max(most, count);
    std::vector<int32_t> best;
    for (const auto& [choice, count] : votes) {
        if (count == most) best.push_back(choice);
    }
    return best.empty() ? 0 : *DrawOne(best);
}

void EndlessSkipWaveManager::Decide() {
    if (skip_wave_ != undecided || chose_skip_wave_time_ == -1) return;
    chose_skip_wave_time_ = -1;
    const int32_t skipped = CountVotes();
    skip_wave_ = skipped;
    const std::vector<int32_t> offer = GetCurrentSkipWaveList();
    const SkipWaveInfo* info = GetSkipWaveInfo();
    const auto place = static_cast<int32_t>(std::find(offer.begin(), offer.end(), skipped) - offer.begin());
    current_skip_wave_list_.Set({});
    EndlessMakeEnemyManager::Instance().SkipToWave(
        current_wave_ + skipped, ItemAt(FieldOf(info, &SkipWaveInfo::enemy_id), place), skipped != 0);
    ShowLive(EVENT_DEFINE::GOD_BLESS_CHOSED_POP(BattleUserDBManager::Instance().current_session_id.Get()),
             skipped);
}

void EndlessSkipWaveManager::Clear() {
    battle_level_ = 0;
    voters_.clear();
    skip_waves_.clear();
    current_wave_ = 0;
    current_skip_wave_list_.Set({});
    choices_.Set({});
    skip_wave_ = undecided;
    chose_skip_wave_time_ = -1;
}

void EndlessSkipWaveManager::AddTo(StateDigest& digest) const {
    digest.AddList(skip_waves_);
    digest.AddAll(current_wave_.Get(), skip_wave_, chose_skip_wave_time_);
    if (chose_skip_wave_time_ == -1) return;
    const auto choices = choices_.Get();
    for (const auto& [session_id, choice] : *choices) digest.AddAll(session_id, choice);
}

}  // namespace game

INSTANCE(game::EndlessSkipWaveManager)
