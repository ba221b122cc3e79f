#include "ui/battle/raid/level_1/cannon_vote_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/level_1/cannon_volley.h"
#include "battle/raid/raid_data.h"
#include "ui/battle/hud/own_player.h"

namespace game {

namespace {

engine::Shared<const RaidLevel1Phase2VO> Room() {
    return RaidGameDataInBattleManager::Instance().GetVo<RaidLevel1Phase2VO>();
}
bool Answer(bool agrees) {
    return SendCommand(command::agree_raid_make_cannon_ready_enemy, agrees);
}

}  // namespace

int32_t CannonVoteUI::EndFrame() const {
    const auto room = Room();
    const int32_t end = room ? room->GetCurrentCannonReadyFailTimeIndex() : -1;
    return end == -1 && TimeUtils::GetCurrentTimeIndex() < refused_until_ ? refused_until_ : end;
}

int32_t CannonVoteUI::NextFrame() const {
    const auto room = Room();
    return room ? room->GetNextCannonReadyIndex() : -1;
}

bool CannonVoteUI::Ask() const {
    return SendCommand(command::raid_make_cannon_ready_enemy);
}

void CannonVoteUI::TakeVote(int32_t session_id, bool is_for) {
    constexpr int32_t is_seen = 15;  // frames
    if (!is_for) {
        refused_by_ = session_id;
        refused_until_ = TimeUtils::GetCurrentTimeIndex() + is_seen;
    }
    ChallengeVote::TakeVote(session_id, is_for);
}

RaidVote CannonVoteUI::Vote() const {
    const auto room = Room();
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    RaidVote vote{.title = TextOf(GetRules().title),
                  .note = TextOf(GetRules().note),
                  .icon = GetRules().icon,
                  .voters = players ? players->GetInGamePlayerCount() : 0,
                  .end = EndFrame(),
                  .length = GetRules().vote,
                  .answers_once = true};
    const bool is_refused = TimeUtils::GetCurrentTimeIndex() < refused_until_;
    vote.sides[0] = {.name = TextOf("RAID_CHALLENGE_WAIT"),
                     .choose = [] { return Answer(false); },
                     .is_silence = !is_refused};
    vote.sides[1] = {.name = TextOf(GetRules().name), .choose = [] { return Answer(true); }};
    if (room) vote.sides[1].players = room->GetCurrentCannonReadyList();
    if (is_refused) {
        vote.sides[0].players = {refused_by_};
    } else if (players) {
        for (const int32_t player : players->player_session_ids.GetReadOnlyArray()) {
            if (std::ranges::count(vote.sides[1].players, player) == 0)
                vote.sides[0].players.push_back(player);
        }
    }
    return vote;
}

}  // namespace game
