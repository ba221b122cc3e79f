/*
 * Fills the fields for boss battles and keeps a few results for each session_id on the device. The
 * heroes of a story battle go through SaveQueue as JSON; boss damage, daily counts and cities go
 * to Preferences. Daily values carry their date in front, and a reader that meets another date
 * starts from zero, so nothing has to be cleared at midnight.
 */
#include "app/stores/progress/battle_ready_manager.h"

#include <algorithm>

#include "app/stores/server.h"
#include "app/text/game_clock.h"
#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"

namespace game {

namespace {

std::string StoryKey(int32_t session_id) {
    return engine::Concat("STORY_BATTLE_HEROS_KEY", session_id);
}

}  // namespace

RECORD(TrainHeroBattleVO, hero_config_id, hero_star, ditai_index, equips);
RECORD(SaveHeroBattleVO, heros, battle_level);

void BattleReadyManager::SetStoryBossData(int32_t curr_level, int32_t seed) {
    battle_level = curr_level;
    random_seed = seed;
}

void BattleReadyManager::SetWorldBossData(int32_t curr_level, const engine::BigInt& damage, int32_t seed) {
    SetStoryBossData(curr_level, seed);
    pve_current_day_max_damage = damage;
}

void BattleReadyManager::SaveStoryBattleHeros(const SaveHeroBattleVO& heroes, int32_t session_id) const {
    tolvi::SaveQueue::Instance().SaveEncryptionDB(StoryKey(session_id),
                                                  tolvi::JsonManager::JsonVoToString(heroes));
}

std::vector<TrainHeroBattleVO> BattleReadyManager::GetStoryBattleHeros(int32_t level,
                                                                       int32_t session_id) const {
    auto saved = tolvi::JsonManager::ReadVO<SaveHeroBattleVO>(
        "the heroes of a story battle",
        tolvi::SaveQueue::Instance().ReadEncryptionDB(StoryKey(session_id)).value_or(""));
    // Heroes saved at level 5 come back for levels 5 and 6, but not for 4. Without a save that can
    // be read the list is empty too.
    if (!saved || saved->battle_level > level) return {};
    return std::move(saved->heros);
}

namespace {

std::string BossKey(int32_t session_id) {
    return engine::Concat(session_id, "pve_max_damage");
}
std::string KeyOfToday(BattleReadyManager::Daily what, int32_t session_id) {
    return engine::Concat(session_id,
                          what == BattleReadyManager::Daily::BossFights ? "pve_challenges" : "stone_wins");
}
// In front of the number, so that it counts on its day alone.
std::string DayOfNow() {
    // tm_year counts from 1900 and tm_mon from 0, so 124, 2 and 1 become "2024-3-1 ". The space at
    // the end matters: without it the 1st would also match a text saved on the 15th.
    const std::tm date = GameClock::GetDateTime(Server::Now() / 1000);
    return engine::Concat(date.tm_year + 1900, '-', date.tm_mon + 1, '-', date.tm_mday, ' ');
}

}  // namespace

void BattleReadyManager::SaveBossDamage(const engine::BigInt& damage, int32_t session_id) {
    // Nothing is compared here: a smaller damage replaces a larger one, so the caller has to pass
    // the best.
    pve_current_day_max_damage = damage;
    engine::Preferences::Shared().SetText(BossKey(session_id), DayOfNow() + damage.ToText());
}

const engine::BigInt& BattleReadyManager::LoadBossDamage(int32_t session_id) {
    const std::string saved = engine::Preferences::Shared().GetText(BossKey(session_id)), today = DayOfNow();
    // Cleared first, so that a missing text or one of another day gives zero. The caller gets a
    // reference to this field, which changes with the next load or save.
    pve_current_day_max_damage = 0;
    if (saved.starts_with(today))
        engine::BigInt::Parse(std::string_view(saved).substr(today.size()), pve_current_day_max_damage);
    return pve_current_day_max_damage;
}

void BattleReadyManager::Count(Daily what, int32_t session_id) {
    // Today gives 0 for a text of another day, so "2024-3-5 4" becomes "2024-3-6 1" with the first
    // count on the 6th.
    engine::Preferences::Shared().SetText(KeyOfToday(what, session_id),
                                          engine::Concat(DayOfNow(), Today(what, session_id) + 1));
}

int32_t BattleReadyManager::Today(Daily what, int32_t session_id) {
    const std::string saved = engine::Preferences::Shared().GetText(KeyOfToday(what, session_id)),
                      today = DayOfNow();
    int32_t count = 0;
    if (saved.starts_with(today)) engine::ParseNumber(std::string_view(saved).substr(today.size()), count);
    return count;
}

namespace {

std::string CitiesKey(int32_t session_id) {
    return engine::Concat(session_id, "cities_won");
}

}  // namespace

void BattleReadyManager::WinCities(int32_t level, int32_t session_id) {
    // Winning level 3 after level 5 leaves 5 in place.
    engine::Preferences::Shared().SetInt(CitiesKey(session_id), std::max(level, CitiesWon(session_id)));
}

int32_t BattleReadyManager::CitiesWon(int32_t session_id) {
    return engine::Preferences::Shared().GetInt(CitiesKey(session_id));
}

}  // namespace game
