#include "battle/modes/pvp_waves.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/limited_bosses.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/modes/soul_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/battle_notice.h"
#include "config/constants/sound_define.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

using engine::BigInt;
using engine::FixedVec3;

namespace {

constexpr int32_t announcement = 300;  // frames ahead

int32_t Now() {
    return TimeUtils::GetCurrentTimeIndex();
}
uint8_t GroupOf(bool is_blue) {
    return is_blue ? EnemyConfigComponent::BLUE_GROUP : EnemyConfigComponent::RED_GROUP;
}

// At the start of the door's way.
EnemySpawn ThroughDoor(const MakeEnemyDoorData& door, const EnemyVO& enemy, int32_t turn, int32_t session_id,
                       bool is_blue) {
    EnemySpawn spawn;
    spawn.ComeThrough(door, enemy, turn);
    spawn.start_pos = {door.start_pos_x, door.start_pos_y, door.start_pos_z};
    spawn.forward = {door.forward_x, door.forward_y, door.forward_z};
    spawn.owner_session_id = session_id;
    spawn.group = GroupOf(is_blue);
    return spawn;
}

}  // namespace

void DuelWaves::Start(const BattleStart& start, int32_t highest_level) {
    start_ = start;
    PairPlayers();
    challenges_.Start([this](const EnemyRelease& release) { MakePlayerBossEnemy(release); }, false,
                      highest_level);
    EVENT_DEFINE::PVP_MAKE_SP_ENEMY_GROUP.Listen(engine::Bind<&DuelWaves::MakeSPEnemyGroup>(this));
    EVENT_DEFINE::PVP_MAKE_SHADOW_CLONE_ENEMY.Listen(engine::Bind<&DuelWaves::AddShadowEnemy>(this));
    EVENT_DEFINE::PVP_MAKE_CHARGING_BOSS.Listen(engine::Bind<&DuelWaves::AddChargingBoss>(this));
}

void DuelWaves::InitSouleBoss() {
    std::set<int32_t> kinds;
    for (const SoulBossVO& boss :
         PVPLevelCampaignConfigManager::Instance().GetPVPLevelCampaignConfigVO().soul_boss_data) {
        kinds.insert(boss.boss_type);
    }
    SoulStateBehaviorData::Instance().RandomBossArray(static_cast<int32_t>(kinds.size()));
}

// Times of the file are those of the battle, but nobody comes while the players vote.
void PVPMakeEnemyManager::Init(const BattleStart& start) {
    Clear();
    Start(start);
    InitSouleBoss();
    const PvpRandomEventsManager& event = PvpRandomEventsManager::Instance();
    const int32_t first_frame = std::max(event.GetGodBlessEndTime(), event.GetCardPoolEndTime());
    SetSoulStageBehaviorFrame(first_frame);
    for (const WaveSVO& row : BattleConfigManager::Instance().GetBattleSpawnsConfigVO())
        AddRow(row, first_frame);
    BattleConfigManager::Instance().RemoveBattleSpawnsConfigVO();
}

// The first of one side fights the first of the other, and so on, as long as both have one.
void DuelWaves::PairPlayers() {
    std::vector<int32_t> blue, red;
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    for (size_t seat = 0; seat < sites.size(); ++seat) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(sites[seat]);
        if (!player) continue;
        (player->is_blue_team ? blue : red).push_back(sites[seat]);
        seats_[sites[seat]] = static_cast<int32_t>(seat);
        ++player_count_;
    }
    for (size_t pair = 0; pair < std::min(blue.size(), red.size()); ++pair) {
        opponents_[blue[pair]] = red[pair];
        opponents_[red[pair]] = blue[pair];
    }
}

// Rows come in the order of their waves.
void DuelWaves::AddRow(const WaveSVO& row, int32_t first_frame) {
    if (const auto& known = *wave_starts.Get(); static_cast<int32_t>(known.size()) < row.wave) {
        std::vector<int32_t> starts = known;
        starts.resize(static_cast<size_t>(row.wave), first_frame + row.spawn_enemy_time);
        wave_starts.Set(std::move(starts));
    }
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        if (!player) continue;
        makers_.push_back({session_id, player->is_blue_team, row, first_frame + row.spawn_enemy_time});
    }
}

void PVPMakeEnemyManager::SetSoulStageBehaviorFrame(int32_t first_frame) const {
    constexpr int32_t after_last = 270;  // frames
    const BattleConfigManager& config = BattleConfigManager::Instance();
    SoulStateBehaviorData& bosses = SoulStateBehaviorData::Instance();
    std::map<int32_t, std::vector<WaveSVO>> waves;
    for (const WaveSVO& row : config.GetBattleSpawnsConfigVO()) waves[row.wave].push_back(row);
    int32_t state = 1;
    for (const auto& [wave, rows] : waves) {
        bool is_first = true;
        for (size_t place = 0; place < rows.size(); ++place) {
            const WaveSVO& row = rows[place];
            const int32_t frame = first_frame + row.spawn_enemy_time;
            const EnemyVO* enemy = config.FindEnemy(row.enemy_id);
            if (enemy && enemy->type == EnemyType::PVP_CHARGE_BOSS_BASE) {
                int32_t time = 0;
                for (size_t i = place; i < rows.size(); ++i) time = std::max(time, rows[i].ui_bar_interval);
                bosses.summon_action_frames.insert(frame);
                if (is_first) {
                    const SoulStateBehaviorData::Summon summon{time, wave};
                    is_first = !bosses.summon_states.try_emplace(frame, summon).second;
                }
            }
            if (place + 1 == rows.size() || rows[place + 1].soul_state_id == state) continue;
            state = rows[place + 1].soul_state_id;
            bosses.to_battle_pos_frames.insert(frame + row.interval * row.count + after_last);
        }
    }
    if (!waves.empty()) {
        Show(EVENT_DEFINE::PVP_STATE_SET_TIME, first_frame + waves.begin()->second.front().spawn_enemy_time);
        Show(EVENT_DEFINE::ENEMY_ICON_CHANGE, 1);
    }
}

void DuelWaves::FrameUpdate() {
    const int32_t now = Now();
    makers_.remove_if([](const PVPEnemyMaker& maker) { return maker.wave_enemy_index >= maker.row.count; });
    for (PVPEnemyMaker& maker : makers_) {
        if (maker.is_will_make_enemy && maker.make_enemy_frame - now <= announcement) Announce(maker);
        if (maker.make_enemy_frame == now) Release(maker);
    }
    challenges_.FrameUpdate();
    while (!shadow_enemy_list_.empty() && shadow_enemy_list_.front().start_make_index <= now) {
        MakeShadowEnemy(shadow_enemy_list_.front());
        shadow_enemy_list_.pop_front();
    }
    while (!charging_boss_list_.empty() && charging_boss_list_.front().start_make_index <= now) {
        MakeChargingBoss(charging_boss_list_.front());
        charging_boss_list_.pop_front();
    }
}

void DuelWaves::Announce(PVPEnemyMaker& maker) const {
    maker.is_will_make_enemy = false;
    BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(start_.game_mode);
    if (!rules) return;
    const MakeEnemyDoorData* door = GetDoorData(BattleUserDBManager::Instance().current_session_id, 0);
    if (maker.row.wave == 1 && door && !rules->IsFirstWaveKnown()) {
        Show(EVENT_DEFINE::ENMEY_PATH_EFFECT, door->level_name, door->oncePath_name);
    }
    rules->SetWaveData(maker.row.wave, maker.make_enemy_frame);
}

void DuelWaves::Release(PVPEnemyMaker& maker) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const EnemyVO* enemy = config.GetEnemyDataByID(maker.row.enemy_id);
    if (enemy && enemy->type == EnemyType::RANDOM_BOSS) {
        const std::string* drawn = DrawOne(config.GetRandomEnemys(enemy->id));
        enemy = drawn ? config.GetEnemyDataByID(*drawn) : nullptr;
    }
    const MakeEnemyDoorData* door = GetDoorData(maker.session_id, maker.row.door_index);
    if (enemy && door) {
        EnemySpawn spawn =
            ThroughDoor(*door, *enemy, maker.wave_enemy_index, maker.session_id, maker.is_blue);
        spawn.door_index = maker.row.door_index;
        spawn.soul_boss_index = maker.row.soul_state_id - 1;
        spawn.player_count = player_count_;
        if (enemy->type == EnemyType::PVP_CHARGE_BOSS_BASE) {
            spawn.start_pos = GetSoulBossBirth(maker.session_id);
            spawn.animation_index = static_cast<int32_t>(SoliderData::Animation::SOLIDER_IN_SCENE);
        }
        const int32_t smid = MakeEnemyOfWave(maker.row, spawn);
        if (enemy->type == EnemyType::PVP_CHARGE_BOSS_BASE) {
            Show(EVENT_DEFINE::ADD_PET_SOUL_MONSTER_MODEL, maker.session_id, smid, maker.is_blue,
                 spawn.forward, enemy->size);
        }
    }
    ++maker.wave_enemy_index;
    maker.make_enemy_frame += maker.row.interval;
}

void DuelWaves::ShowLimitedBoss(const WaveSVO& row, const EnemyVO& enemy) const {
    if (enemy.type != EnemyType::LIMITED_TIME_BOSS) return;
    const int32_t more = BattleConfigManager::Instance().GetLevelGlow(enemy.type, player_count_);
    ShowLimitedBosses((enemy.hp + enemy.hp * more / 100) * row.count, row.count, enemy.drop_args);
    ShowLive(EVENT_DEFINE::COMMON_ANI_ONCE_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
             BattleNotice::limited_boss, row.wave);
}

int32_t PVPMakeEnemyManager::MakeEnemyOfWave(const WaveSVO& row, EnemySpawn spawn) const {
    ShowLimitedBoss(row, *spawn.config);
    return InstantiateEcsManager::Instance().InstantiateRandomPVPEnemy(spawn);
}

// Bought by the player who fights it.
void DuelWaves::MakePlayerBossEnemy(const EnemyRelease& release) const {
    const MakeEnemyDoorData* door = GetDoorData(release.owner_session_id, 0);
    const PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(release.owner_session_id);
    if (!door || !owner) return;
    EnemySpawn spawn = ThroughDoor(*door, release.enemy, 0, release.owner_session_id, owner->is_blue_team);
    spawn.player_count = player_count_;
    InstantiateEcsManager::Instance().InstantiatePVPEnemy(spawn);
}

void DuelWaves::MakeShadowEnemy(const ShadowEnemyMaker& shadow) const {
    const int32_t opponent = GetEnemyPlayerSessionID(shadow.owner_smid);
    const MakeEnemyDoorData* door = GetPVPShadowDoorData(opponent);
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(shadow.enemy_config_id);
    if (!door || !enemy) return;
    EnemySpawn spawn = ThroughDoor(*door, *enemy, 0, opponent, shadow.is_blue);
    spawn.is_shadow_enemy = true;
    spawn.total_hp = shadow.total_hp;
    InstantiateEcsManager::Instance().InstantiatePVPEnemy(spawn);
}

DuelWaves::Receiver DuelWaves::ReceiverOfBoss(int32_t player_session_id) const {
    const int32_t opponent = GetEnemyPlayerSessionID(player_session_id);
    return {opponent, GetPVPShadowDoorData(opponent)};
}

void DuelWaves::MakeChargingBoss(const PVPChargingBossMaker& boss) const {
    const auto [opponent, door] = ReceiverOfBoss(boss.player_session_id);
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(boss.enemy_config_id);
    if (!door || !enemy) return;
    EnemySpawn spawn = ThroughDoor(*door, *enemy, 0, opponent, boss.is_blue);
    spawn.start_pos = boss.start_pos;
    spawn.total_hp = boss.total_hp;
    InstantiateEcsManager& units = InstantiateEcsManager::Instance();
    if (!boss.has_prefab) {
        spawn.smid = boss.owner_smid;
        spawn.atk_charge_max = boss.atk_charge_max;
        spawn.atk_charge_index = boss.atk_charge_index;
    }
    const int32_t smid =
        boss.has_prefab ? units.InstantiatePVPEnemy(spawn) : units.InstantiateChargingBOSS(spawn);
    Show(EVENT_DEFINE::PVP_CHARGIN_EFFECT_CHANGE(boss.player_session_id), smid);
}

void DuelWaves::MakeSPEnemyGroup(PvpSpecialEnemyEventVO bought) {
    challenges_.MakeSPEnemyGroup(
        {.session_id = bought.session_id, .type = bought.type, .level = bought.wave_index});
}

void DuelWaves::AddShadowEnemy(ShadowEnemyMaker enemy) {
    constexpr int32_t soul_sound = SOUND_DEFINE::function_duizhangheiying;
    if (const MakeEnemyDoorData* door = GetPVPShadowDoorData(GetEnemyPlayerSessionID(enemy.owner_smid))) {
        const FixedVec3 end{door->start_pos_x, door->start_pos_y, door->start_pos_z};
        ShowLive(EVENT_DEFINE::PVP_ENEMY_DEAD_SOUL,
                 PVP_ENEMY_DEAD_SOULVO{!enemy.is_blue, enemy.dead_pos, end});
        if (!IsTraining(start_.game_mode)) ShowLive(EVENT_DEFINE::EVENT_SOUND_PLAY_SFX, soul_sound);
    }
    shadow_enemy_list_.push_back(std::move(enemy));
}

void DuelWaves::AddChargingBoss(PVPChargingBossMaker boss) {
    charging_boss_list_.push_back(std::move(boss));
}

const DoorGroupData* DuelWaves::DoorsOf(int32_t session_id) const {
    const auto seat = seats_.find(session_id);
    return seat == seats_.end() ? nullptr : RowAt(start_.map->door_group, seat->second);
}

const MakeEnemyDoorData* DuelWaves::GetDoorData(int32_t session_id, int32_t door_index) const {
    const DoorGroupData* doors = DoorsOf(session_id);
    return doors ? RowAt(doors->doors, door_index) : nullptr;
}

const MakeEnemyDoorData* DuelWaves::ShadowDoorAt(int32_t seat) const {
    const DoorGroupData* doors = RowAt(start_.map->door_group, seat);
    return doors ? doors->shadow_door.Get() : nullptr;
}

const MakeEnemyDoorData* DuelWaves::GetPVPShadowDoorData(int32_t session_id) const {
    const auto seat = seats_.find(session_id);
    return seat == seats_.end() ? nullptr : ShadowDoorAt(seat->second);
}

int32_t DuelWaves::GetEnemyPlayerSessionID(int32_t session_id) const {
    const auto opponent = opponents_.find(session_id);
    return opponent == opponents_.end() ? 0 : opponent->second;
}

void DuelWaves::Clear() {
    EVENT_DEFINE::PVP_MAKE_SP_ENEMY_GROUP.Ignore(engine::Bind<&DuelWaves::MakeSPEnemyGroup>(this));
    EVENT_DEFINE::PVP_MAKE_SHADOW_CLONE_ENEMY.Ignore(engine::Bind<&DuelWaves::AddShadowEnemy>(this));
    EVENT_DEFINE::PVP_MAKE_CHARGING_BOSS.Ignore(engine::Bind<&DuelWaves::AddChargingBoss>(this));
    player_count_ = 0;
    seats_.clear();
    opponents_.clear();
    makers_.clear();
    wave_starts.Set({});
    challenges_.Clear();
    shadow_enemy_list_.clear();
    charging_boss_list_.clear();
    SoulStateBehaviorData::Instance().Clear();
}

void DuelWaves::AddTo(StateDigest& digest) const {
    for (const PVPEnemyMaker& maker : makers_) {
        digest.AddAll(maker.session_id, maker.is_blue, maker.row.enemy_id, maker.row.count,
                      maker.row.interval, maker.row.door_index, maker.make_enemy_frame,
                      maker.wave_enemy_index);
    }
    challenges_.AddTo(digest);
    for (const ShadowEnemyMaker& shadow : shadow_enemy_list_) {
        digest.AddAll(shadow.enemy_config_id, shadow.owner_smid, shadow.start_make_index, shadow.is_blue,
                      shadow.total_hp);
    }
    for (const PVPChargingBossMaker& boss : charging_boss_list_) {
        digest.AddAll(boss.enemy_config_id, boss.owner_smid, boss.player_session_id, boss.start_make_index,
                      boss.is_blue, boss.total_hp, boss.start_pos);
    }
    digest.Add(player_count_);
    SoulStateBehaviorData::Instance().AddTo(digest);
}

}  // namespace game

INSTANCE(game::PVPMakeEnemyManager)
