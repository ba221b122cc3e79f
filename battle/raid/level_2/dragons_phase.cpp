#include <algorithm>
#include <utility>

#include "base/fake_random.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/raid_players.h"
#include "battle/raid/level_2/dragons.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_waves.h"
#include "battle/robots/robot_players.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

namespace {

constexpr int32_t nobody = -1;

// The place of a colour among those who offer theirs.
constexpr size_t PlaceOf(RaidPlayerColor color) {
    return color == RaidPlayerColor::BLACK ? 0 : 1;
}

}  // namespace

// ---- in all rooms

void RaidSyncL2P3VO::Construct(const RaidRoom& room) {
    RaidSyncBasicVO::Construct(room);
    EVENT_DEFINE::RAID_UPDATE_NEED_CHANGE_DRAGON_COLOR_PLAYERS.Listen(
        engine::Bind<&RaidSyncL2P3VO::UpdateNeedChangeDragonColorPlayers>(this));
    SwitchState(0);
}

void RaidSyncL2P3VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateL2P31>(STATE_RAID_P_3_1);
    Register<RaidSyncStateL2P32>(STATE_RAID_L_2_P_3_2);
    Register<RaidSyncStateL2P33>(STATE_RAID_L_2_P_3_3);
}

void RaidSyncL2P3VO::Clear() {
    RaidSyncBasicVO::Clear();
    EVENT_DEFINE::RAID_UPDATE_NEED_CHANGE_DRAGON_COLOR_PLAYERS.Ignore(
        engine::Bind<&RaidSyncL2P3VO::UpdateNeedChangeDragonColorPlayers>(this));
    clones.Clear();
    target_dragon_colors_.clear();
    players_dragon_colors_.clear();
    need_change_dragon_color_players_.Set({nobody, nobody});
}

void RaidSyncL2P3VO::AddTo(StateDigest& digest) const {
    RaidSyncBasicVO::AddTo(digest);
    clones.AddTo(digest);
    digest.AddList(target_dragon_colors_);
    for (const auto& [session_id, color] : players_dragon_colors_) digest.AddAll(session_id, color);
    digest.AddList(*need_change_dragon_color_players_.Get());
}

void RaidSyncL2P3VO::SwitchState(int32_t changes) {
    const std::vector<int32_t>& steps = phaseBattleVO().phase_state;
    if (static_cast<size_t>(phase_3_index()) >= steps.size())
        return RaidGameDataInBattleManager::Instance().Gameover(true);
    switch (steps[static_cast<size_t>(phase_3_index())]) {
        case 6:
            return SetState(STATE_RAID_P_3_1);
        case 7:
            return SetState(STATE_RAID_L_2_P_3_2, {changes});
        case 8:
            return SetState(STATE_RAID_L_2_P_3_3, {changes});
        default:
            break;
    }
}

void RaidSyncL2P3VO::ChangeNextPhase(int32_t changes) {
    SetPhase3Index(phase_3_index() + 1);
    SwitchState(changes);
}

// Colours.

void RaidSyncL2P3VO::PrepareColors(int32_t changes) {
    for (int32_t i = 0; i < players.Count(); ++i) target_dragon_colors_.push_back((i + changes) % 2 + 1);
}

void RaidSyncL2P3VO::GiveColor(int32_t room, int32_t smid) {
    const P3EnemyVO* clone = clones.Find(room, smid);
    if (!clone || target_dragon_colors_.empty()) return;
    const int32_t owner = clone->session_id, color = target_dragon_colors_.front();
    if (!players_dragon_colors_.try_emplace(owner, color).second) return;
    target_dragon_colors_.pop_front();
    RaidGameDataInBattleManager::Instance().SetPlayerColor(owner, static_cast<RaidPlayerColor>(color));
    game::Show(EVENT_DEFINE::RAID_GET_PLAYER_COLOR, owner, color);
    game::Show(EVENT_DEFINE::RAID_UPDATE_KILL_ENEMY, room, smid);
}

// Any offer but -1 is one of the player's own colour.
void RaidSyncL2P3VO::UpdateNeedChangeDragonColorPlayers(int32_t session_id, int32_t offer) {
    const auto color = players_dragon_colors_.find(session_id);
    if (color == players_dragon_colors_.end()) {
        return engine::LogWarning("Session ", session_id, " not found in players_dragon_colors");
    }
    std::vector<int32_t> offering = GetNeedChangeDragonColorPlayers();
    int32_t& place = offering[PlaceOf(static_cast<RaidPlayerColor>(color->second))];
    const bool takes_back = offer == nobody;
    if (place != (takes_back ? session_id : nobody)) return;
    place = takes_back ? nobody : session_id;
    need_change_dragon_color_players_.Set(offering);
    game::Show(EVENT_DEFINE::RAID_CHANGE_PLAYER_COLOR);
    if (!Has(offering, nobody)) ChangeColors(offering[0], offering[1]);
}

// Others may offer theirs again.
void RaidSyncL2P3VO::QuitGame(int32_t session_id) {
    RaidSyncBasicVO::QuitGame(session_id);
    if (Has(GetNeedChangeDragonColorPlayers(), session_id))
        UpdateNeedChangeDragonColorPlayers(session_id, nobody);
}

void RaidSyncL2P3VO::ChangeColors(int32_t black, int32_t white) {
    const auto paint = [&](int32_t session_id, RaidPlayerColor color) {
        players_dragon_colors_[session_id] = static_cast<int32_t>(color);
        RaidGameDataInBattleManager::Instance().SetPlayerColor(session_id, color);
    };
    paint(white, RaidPlayerColor::BLACK);
    paint(black, RaidPlayerColor::WHITE);
    need_change_dragon_color_players_.Set({nobody, nobody});
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    if (own == black || own == white) {
        game::Show(EVENT_DEFINE::RAID_CHANGE_PLAYER_COLOR_EFFECT, black, white);
    } else {
        game::Show(EVENT_DEFINE::RAID_UPDATE_PLAYER_COLOR);
    }
}

// The first step.

void RaidSyncStateL2P31::OnEnter() {
    change_state_time_index_ = -1;
    Hear(EVENT_DEFINE::RAID_SET_CHANGE_STATE_TIME_INDEX,
         engine::Bind<&RaidSyncStateL2P31::SetChangeStateTimeIndex>(this));
}

// Each room has its own: the latest one counts.
void RaidSyncStateL2P31::SetChangeStateTimeIndex(int32_t frame) {
    change_state_time_index_ = std::max(change_state_time_index_, frame);
}

void RaidSyncStateL2P31::Update() {
    if (change_state_time_index_ == -1 || TimeUtils::GetCurrentTimeIndex() < change_state_time_index_) return;
    raid_in_game_vo.ChangeNextPhase(std::exchange(change_state_time_index_, -1));
}

// ---- in a room

void RaidLevel2Phase3VO::Construct(const RaidRoom& room) {
    RaidBasicVO::Construct(room);
    PlaceCrystals(Crystals::OwnersAndOwn);
}

void RaidLevel2Phase3VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidStateL2P3Idle>(STATE_RAID_L_2_P_3_IDLE);
    Register<RaidStateL2P3BossClone>(STATE_RAID_BOSS_CLONE);
    Register<RaidStateL2P32Boss>(STATE_RAID_L_2_P_3_2_BOSS);
    Register<RaidStateL2P33Boss>(STATE_RAID_L_2_P_3_3_BOSS);
}

void RaidStateL2P3Idle::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (!RaidMakeEnemyManager::Instance().TakeStateChange(now)) return;
    constexpr int32_t soonest = 30, behind_latest = 60;  // frames
    SendRaidSync(SyncMeaasgeType::RAID_SET_CHANGE_STATE_TIME_INDEX,
                 {now + tolvi::FakeRandom::Range(soonest, behind_latest)});
    raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
}

// ---- the phase

namespace {

constexpr RaidRoute RaidL2P3SyncManager[] = {
    {SyncMeaasgeType::Clone_Boss_Dead, room_tells<EVENT_DEFINE::CLONE_BOSS_DEAD>},
    {SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP, room_tells<EVENT_DEFINE::RAID_ADD_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Phase_3_Boss_Dead, room_tells<EVENT_DEFINE::RAID_PHASE_3_2_BOSS_DEAD>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Buff, tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_BUFF>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
     room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Update_Phase_3_Boss_HP, room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP>},
    {SyncMeaasgeType::RAID_SET_CHANGE_STATE_TIME_INDEX,
     tells<EVENT_DEFINE::RAID_SET_CHANGE_STATE_TIME_INDEX>},
    {SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR,
     player_tells<EVENT_DEFINE::RAID_UPDATE_NEED_CHANGE_DRAGON_COLOR_PLAYERS>}};

// Robots change colours with whoever offers his. Of several who want to, one is left over, and takes it back.
void AnswerColourOffer(RaidRobots& robots) {
    constexpr auto offer = SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR;
    const auto raid = RaidSyncMeaasgeManager::Instance().Now();
    const std::vector<int32_t> offering = raid->GetNeedChangeDragonColorPlayers();
    if (offering.size() < 2 || (offering[0] == nobody) == (offering[1] == nobody)) return;
    const size_t wanted = offering[0] == nobody ? 0 : 1;
    const int32_t waiting = offering[1 - wanted];
    if (Has(robots.session_ids, waiting)) return robots.Tell(waiting, offer, {nobody});
    if (RaidRobotLevel(waiting) > 0) return;
    for (const int32_t robot : robots.session_ids) {
        const auto* player = dynamic_cast<const RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(robot));
        const RaidPlayerColor color = player ? player->player_color.Get() : RaidPlayerColor::NONE;
        if (color == RaidPlayerColor::NONE || PlaceOf(color) != wanted) continue;
        return robots.Tell(robot, offer, {static_cast<int32_t>(color)});
    }
}

constexpr RaidPhase dragons_rows[] = {{.level = 2,
                                       .phase = 2,
                                       .routes = RaidL2P3SyncManager,
                                       .battle = make_raid_vo<RaidLevel2Phase3VO>,
                                       .sync = make_raid_sync_vo<RaidSyncL2P3VO>,
                                       .answer = AnswerColourOffer}};

}  // namespace

namespace raid_phases {
extern const RaidPhaseRows dragons = dragons_rows;
}

}  // namespace game
