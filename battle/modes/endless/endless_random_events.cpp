#include "battle/modes/endless/endless_random_events.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/show.h"
#include "battle/modes/endless/endless_waves.h"
#include "battle/players/player_events.h"
#include "config/constants/battle_notice.h"
#include "config/managers/battles/battle_config_managers.h"

namespace game {

namespace {

constexpr int32_t everybody = 0;

}  // namespace

void EndlessRandomEventsManager::Init(int32_t battle_level) {
    constexpr int32_t more_events = 3;  // type of the map's triggers
    Clear();
    const EndlessBattleConfigManager& config = EndlessBattleConfigManager::Instance();
    for (const int32_t id : config.GetRandomEventVOs(battle_level)) Add(id);
    for (const EndlessMapTriggerVO& of_map : config.GetMapTriggers(battle_level)) {
        if (of_map.type != more_events) continue;
        for (const int32_t id : of_map.triggers) Add(id);
    }
    EVENT_DEFINE::ENDLESS_ENEMY_DEAD.Listen(engine::Bind<&EndlessRandomEventsManager::OnEnemyDead>(this));
    EVENT_DEFINE::ENDLESS_HERO_STAR_UP.Listen(engine::Bind<&EndlessRandomEventsManager::OnHeroStarUp>(this));
}

void EndlessRandomEventsManager::Add(int32_t random_event_id) {
    const EndlessRandomEventVO* event =
        EndlessBattleConfigManager::Instance().GetRandomEventVO(random_event_id);
    if (event) events_.push_back({event});
}

bool EndlessRandomEventsManager::Reacts(const RandomEvent& event, Kind kind) const {
    return event.config->type == kind && (kind == BY_WAVE || current_wave_ >= event.config->start_wave);
}

void EndlessRandomEventsManager::SetWave(int32_t current_wave) {
    current_wave_ = current_wave;
    for (RandomEvent& event : events_) {
        if (Reacts(event, BY_WAVE) && Has(event.config->args, current_wave)) Fire(event, everybody);
    }
}

void EndlessRandomEventsManager::OnEnemyDead(int32_t session_id, int32_t enemy_type) {
    for (RandomEvent& event : events_) {
        if (Reacts(event, BY_WAVE_BOSS_DEAD) && Has(event.config->args, enemy_type)) {
            Fire(event, session_id);
        }
        if (!Reacts(event, BY_KILL_COUNT)) continue;
        const int32_t every = ItemAt(event.config->args, 0);
        if (++event.kills[session_id] % std::max(every, 1) == 0 && every > 0) Fire(event, session_id);
    }
}

void EndlessRandomEventsManager::OnHeroStarUp(int32_t session_id) {
    for (RandomEvent& event : events_) {
        if (Reacts(event, BY_HERO_STAR_UP)) Fire(event, session_id);
    }
}

void EndlessRandomEventsManager::Fire(RandomEvent& event, int32_t session_id) const {
    constexpr int32_t first = 60, interval = 10;  // frames
    if (!tolvi::FakeRandom::IsInRandom0_100(event.config->probability)) return;
    const std::vector<std::vector<std::string>>& rows = event.config->endless_enemy_list;
    const std::string* enemy_id = DrawOne(ItemAt(rows, event.level));
    event.level = std::min(event.level + 1, std::max(static_cast<int32_t>(rows.size()) - 1, 0));
    if (!enemy_id) return;
    EndlessMakeEnemyManager& waves = EndlessMakeEnemyManager::Instance();
    if (session_id != everybody) return waves.MakeWaveEnemy(session_id, *enemy_id, 1);
    waves.MakeSkipWaveEnemy(*enemy_id, 1, first, interval);
    ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
             BattleNotice::enemy_with_gold);
}

void EndlessRandomEventsManager::Clear() {
    EVENT_DEFINE::ENDLESS_ENEMY_DEAD.Ignore(engine::Bind<&EndlessRandomEventsManager::OnEnemyDead>(this));
    EVENT_DEFINE::ENDLESS_HERO_STAR_UP.Ignore(engine::Bind<&EndlessRandomEventsManager::OnHeroStarUp>(this));
    events_.clear();
    current_wave_ = 0;
}

void EndlessRandomEventsManager::AddTo(StateDigest& digest) const {
    digest.Add(current_wave_);
    for (const RandomEvent& event : events_) {
        digest.Add(event.level);
        for (const auto& [session_id, kills] : event.kills) digest.AddAll(session_id, kills);
    }
}

}  // namespace game

INSTANCE(game::EndlessRandomEventsManager)
