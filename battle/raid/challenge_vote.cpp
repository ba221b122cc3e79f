/*
 * Runs a timed vote among the players of the raid and lets robots take part. Start begins a vote
 * with its caller's agreement, Agree collects answers, and Update decides once the time is up, not
 * earlier, even if everybody has agreed. Two frames carry the state: fail_time_index_ is -1
 * without a vote, and next_index_ holds back new ones. After a decision Open clears both lists and
 * sets the next frame.
 */
#include "battle/raid/challenge_vote.h"

#include <algorithm>

#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/lookup.h"

namespace game {

void ChallengeBallot::Open(int32_t frame) {
    agreed_.Set({});
    refused_.Set({});
    fail_time_index_ = -1;
    next_index_ = frame;
}

void ChallengeBallot::Start(int32_t session_id) {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // A vote that is begun again loses its answers and gets its full length anew.
    const bool is_free = fail_time_index_ == -1 || rules_.can_begin_again;
    if (!is_free || now < next_index_ || !raid_.players.Contains(session_id)) return;
    agreed_.Set({session_id});
    refused_.Set({});
    fail_time_index_ = now + raid_.IntArg(rules_.length_arg);
    Show(EVENT_DEFINE::RAID_START_CANNON_VITE, session_id);
}

void ChallengeBallot::Agree(int32_t session_id, bool is_agree) {
    if (!raid_.players.Contains(session_id)) return;
    Players& side = is_agree ? agreed_ : refused_;
    // An answer given twice counts once. The sides are separate lists, and Update looks at agreed_
    // alone.
    if (!Has(*side.Get(), session_id)) {
        side.Change([&](std::vector<int32_t>& players) { players.push_back(session_id); });
    }
    Show(EVENT_DEFINE::RAID_UPDATE_CANNON_VITE, session_id, is_agree);
}

bool ChallengeBallot::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (fail_time_index_ == -1 || now < fail_time_index_) return false;
    const auto agreed = static_cast<int32_t>(agreed_.Get()->size());
    // Strictly more than half: of 4 players 3 are needed, and of 5 also 3, as 5 / 2 is 2. It is
    // counted before Open, which empties the list.
    const bool has_passed = agreed > raid_.players.Count() / 2;
    Open(has_passed ? never : now + raid_.IntArg(rules_.pause_arg));
    if (!has_passed) Show(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, 1);
    return has_passed;
}

void ChallengeBallot::AddTo(StateDigest& digest) const {
    digest.AddAll(fail_time_index_.Get(), next_index_.Get());
    digest.AddList(*agreed_.Get());
}

namespace {

// Whoever only watches isn't carried to victory.
bool HasIdlePeople(const RaidRobots& robots) {
    return std::ranges::any_of(robots.People(), [](int32_t session_id) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        // Having no heroes in battle is what counts as watching; a session without a player object
        // doesn't hold the robots back.
        return player && player->heroInBattleSMID.Count() == 0;
    });
}

}  // namespace

void AnswerChallenge(RaidRobots& robots, int32_t length_arg, int32_t callers) {
    constexpr int32_t patience = 120;  // frames
    constexpr auto call = SyncMeaasgeType::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting;
    constexpr auto agree = SyncMeaasgeType::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy;
    const auto raid = RaidSyncMeaasgeManager::Instance().Now();
    if (raid->GetCurrentMakeCannonReadyFailTimeIndex() != -1) {
        const std::vector<int32_t> agreed = raid->GetCurrentCannonReadySuccessList();
        const auto room = RaidGameDataInBattleManager::Instance().GetVo();
        const int32_t length = room ? room->IntArg(length_arg) : 0;
        for (const int32_t robot : robots.session_ids) {
            if (!Has(agreed, robot)) robots.Tell(robot, agree, {1}, length);
        }
        return;
    }
    const int32_t next = raid->GetNextCannonReadyIndex();
    // People get 120 frames to call for it themselves: with next at 1000 a robot may call from
    // frame 1120. Taking patience from the frame, not adding it to next, avoids an overflow should
    // next be as large as ChallengeBallot::never.
    const bool can_call = next != -1 && robots.frame - patience >= next;
    if (can_call && robots.room_index == callers && !robots.session_ids.empty() && !HasIdlePeople(robots))
        robots.Tell(robots.session_ids[0], call);
}

}  // namespace game
