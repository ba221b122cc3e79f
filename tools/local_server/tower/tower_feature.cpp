#include <algorithm>
#include <functional>
#include <utility>

#include "config/records/battle_levels.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/items.h"
#include "net/messages/message_catalogue.h"
#include "net/messages/refusal_of.h"
#include "net/messages/tower.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/tower/tower_play.h"
#include "tools/local_server/tower/tower_ranks.h"
#include "tools/local_server/tower/tower_rooms.h"
#include "tools/local_server/tower/training_floor.h"

namespace game {

Said Refuse(int32_t request, TowerRefusal why) {
    const int32_t error = RefusalOf(request);
    const bool is_known = MessageCatalogue::replies.Find(error) != nullptr;
    return SayById(is_known ? error : S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE.id,
                   S2C_Lobby_Error{.error_code = static_cast<int32_t>(why)});
}

namespace {

template <auto request, auto reply, auto act>
constexpr ServerAnswer Plays() {
    return {request.id, Who::Players, [](const Asked& asked) {
                return PlayIn<reply, act>(asked, TowerRecord::alone, RecordOf(asked, request));
            }};
}

Messages TellHome(const Asked& asked) {
    constexpr int32_t in_team = 2;
    S2C_TowerChallengeInfo home;
    InClimb(asked, TowerRecord::alone, [&](TowerRecord& record, Player& player) {
        home = std::get<0>(TowerHome(record, player, asked.service.tables).Tell());
    });
    home.team_infos = ListTeams(asked);
    home.difficulty_to_used_times[in_team] = BegunToday(asked);
    return {Say(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, home)};
}

// A request about the player's own climb. Later requests that don't name a climb are then about this one,
// too.
template <auto request, auto reply, auto act>
constexpr ServerAnswer PlaysAlone() {
    return {request.id, Who::Players, [](const Asked& asked) {
                Play(asked, TowerRecord::alone);
                return PlayIn<reply, act>(asked, TowerRecord::alone, RecordOf(asked, request));
            }};
}

// ---- battles: of the climb that he goes on with, where it has one just now, else a training

Messages TellFloor(const Asked& asked) {
    std::optional<S2C_TowerEnterBattleNode> node;
    InClimb(asked, PlayedPlace(asked), [&](TowerRecord& record, Player& player) {
        const Climb climb(record, player, asked.service.tables);
        if (climb.HasBattle() && !climb.HasBattleOfTwo()) node = climb.EnterBattle();
    });
    if (!node) return TellTrainingFloor(asked);
    return {Say(S2C_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO, *node)};
}

Messages BeginFloor(const Asked& asked) {
    std::string uid;
    const std::optional<TowerBattle> together = TowerBattleOf(asked);
    if (together) BeginTowerBattle(asked);
    const int32_t place = together ? together->place : PlayedPlace(asked);
    InClimb(asked, place, [&](TowerRecord& record, Player& player) {
        Climb climb(record, player, asked.service.tables);
        const bool is_his = !together || place != TowerRecord::alone;
        if (is_his && climb.HasBattle()) uid = climb.BeginBattle();
    });
    if (uid.empty()) return BeginTrainingFloor(asked);
    NoteStart(asked, uid);
    return {Say(S2C_MESSAGE_TYPE::TOWER_START_CHALLENGE, {.value = uid})};
}

// Gives experience after each victory instead of at the end, so that a failed climb has brought something,
// too.
Messages GiveExperience(Player& player, int32_t difficulty) {
    constexpr int32_t hero_experience = 100133, for_each_difficulty = 60;
    constexpr int32_t as_window = 2;
    const S2C_ItemReward gained{.id = hero_experience,
                                .count = for_each_difficulty * std::max(difficulty, 1)};
    player.heroes.exp_pool += gained.count;
    return {Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, player.heroes),
            Say(S2C_MESSAGE_TYPE::RESOURCES_CHANGE, {.type = as_window, .item_rewards = {gained}})};
}

// Gives the rewards of a battle. After a defeat the result of the climb is sent first, as the client shows it
// as soon as it reads that the battle is lost.
Messages SettleFloor(const Asked& asked, C2S_TowerBattleResult result) {
    Messages messages;
    const std::optional<TowerBattle> together = TowerBattleOf(asked);
    LoneBattle battle{.mode = GameMode::tower};
    const int32_t place = PlaceOf(asked, result.battle_uid);
    bool has_ended = false;
    InClimb(asked, place, [&](TowerRecord& record, Player& player) {
        Climb climb(record, player, asked.service.tables);
        if (!climb.Knows(result.battle_uid)) return;
        // The player loses as much health as the shared base.
        if (together && result.hp > 0)
            result.hp = std::max(record.climb.hp - std::max(together->hp - result.hp, 0), 1);
        const bool is_new = !record.is_fought;
        if (is_new && climb.HasBattle()) {
            const S2C_TowerEnterBattleNode node = climb.EnterBattle();
            battle.level = node.battle_id;
            battle.heroes = HeroesOf(node.battle_array);
        }
        const S2C_TowerBattleRewards& rewards = climb.SettleBattle(result);
        has_ended = is_new && !record.is_climbing;
        battle.is_won = rewards.is_win;
        if (rewards.is_win && is_new) messages = GiveExperience(player, record.climb.difficulty);
        messages.push_back(Say(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT_2, rewards));
        if (rewards.is_win && !rewards.passed) return;
        messages.insert(rewards.is_win ? messages.end() : messages.begin(),
                        Say(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT, record.end));
    });
    if (has_ended && place != TowerRecord::alone) TellMate(asked, place);
    if (messages.empty()) {
        messages = SettleTrainingFloor(asked, result);
    } else {
        MeetEnemies<TowerBattleConfigVO>(asked, battle.level);
        if (battle.level > 0) LogBattle(asked, result.battle_uid, std::move(battle));
    }
    if (together) {
        FinishTowerBattle(asked, result.is_win);
        messages.push_back(Say(S2C_MESSAGE_TYPE::BATTLE_FINISH_REPLY));
    }
    return messages;
}

Messages TellRewards(const Asked& asked) {
    return PlayIn<S2C_MESSAGE_TYPE::TOWER_BATTLE_RESULT, &Climb::TellRewards>(asked, PlayedPlace(asked),
                                                                              C2S_EmptyVO());
}

// ---- ranks

Messages TellRanks(const Asked& asked, const C2S_IntHolder& board) {
    return {Say(S2C_MESSAGE_TYPE::TOWER_RANK_LIST, TowerRanksFor(asked, board.int_value))};
}

// Needs no answer: the client finishes the battle at full speed and reports the result.
Messages LetItEnd(const Asked&) {
    return {};
}

namespace ask = C2S_MESSAGE_TYPE;
namespace say = S2C_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<ask::TOWER_CHALLENGE_INFO, TellHome>(),
    PlaysAlone<ask::TOWER_CREATE_SINGLE_ROOM, say::TOWER_CREATE_SINGLE_ROOM, &Climb::Begin>(),
    PlaysAlone<ask::TOWER_CONTINUE_ARCHIVE, say::TOWER_CONTINUE_ARCHIVE, &Climb::Continue>(),
    Plays<ask::TOWER_DELEVE_ARCHIVE, say::TOWER_DELEVE_ARCHIVE, &Climb::GiveUp>(),
    Plays<ask::TOWER_RECEIVE_SCORE_REWARDS, say::TOWER_RECEIVE_SCORE_REWARDS, &TowerHome::TakeScoreReward>(),
    Plays<ask::TOWER_BUY_GOODS, say::TOWER_BUY_GOODS, &TowerHome::Exchange>(),

    Plays<ask::TOWER_CHOOSE_START_BUFF, say::TOWER_CHOOSE_START_BUFF, &Climb::ChoosePerk>(),
    Plays<ask::TOWER_HERO_SUBSTITUTION, say::TOWER_HERO_SUBSTITUTION, &ClimbTeam::Substitute>(),
    Plays<ask::TOWER_STRATEGY_START, say::TOWER_STRATEGY_START, &Climb::Start>(),

    Plays<ask::TOWER_CHOOSE_PATH, say::TOWER_CHOOSE_PATH, &Climb::ChoosePath>(),
    Plays<ask::TOWER_OPTIONS_SELECT, say::TOWER_OPTIONS_SELECT, &Climb::SelectOption>(),
    Plays<ask::TOWER_GAMBLE, say::TOWER_GAMBLE, &Climb::Gamble>(),
    Plays<ask::TOWER_SHOP_BUY, say::TOWER_SHOP_BUY, &Climb::Buy>(),
    Plays<ask::TOWER_LEAVE, say::TOWER_LEAVE, &Climb::Leave>(),
    Plays<ask::TOWER_RECRUIT, say::TOWER_RECRUIT, &Climb::Recruit>(),
    Plays<ask::TOWER_RECRUIT_GIVE_UP, say::TOWER_RECRUIT_GIVE_UP, &Climb::GiveUpRecruit>(),

    On<ask::TOWER_GET_BATTLE_INFO, TellFloor>(),
    On<ask::TOWER_START_CHALLENGE, BeginFloor>(),
    OnEnd<ask::TOWER_CHALLENGE_RESULT, SettleFloor>(),
    On<ask::TOWER_BATTLE_RESULT, TellRewards>(),
    Plays<ask::TOWER_BATTLE_CHOOSE_REWARD, say::TOWER_BATTLE_CHOOSE_REWARD, &Climb::ChooseReward>(),

    Plays<ask::TOWER_EQUIP_WEAR, say::TOWER_EQUIP_WEAR, &ClimbTeam::Wear>(),
    Plays<ask::TOWER_EQUIP_UNWEAR, say::TOWER_EQUIP_UNWEAR, &ClimbTeam::TakeOff>(),
    Plays<ask::TOWER_TRANSFORM_EQUIP, say::TOWER_TRANSFORM_EQUIP, &ClimbTeam::MovePiece>(),
    Plays<ask::TOWER_EQUIP_SYNTHESIS, say::TOWER_EQUIP_SYNTHESIS, &ClimbTeam::Synthesise>(),

    Plays<ask::TOWER_BATTLE_ARRAY_SETTING, say::TOWER_BATTLE_ARRAY_SETTING, &ClimbTeam::SetLineUp>(),

    On<ask::TOWER_RANK_LIST, TellRanks>(),
    On<ask::TOWER_SKIP_BATTLE, LetItEnd>(),
};

}  // namespace

S2C_TowerRankListInfo TowerRanksFor(const Asked& asked, int32_t board) {
    std::vector<S2C_TowerRankPlayerInfo> rows;
    const int32_t difficulty = board > all_tower_points ? board - all_tower_points : 0;
    int32_t place = 0;
    for (const Person& person : People()) {
        auto row = Shown<S2C_TowerRankPlayerInfo>(PageOf(asked, person.player.id));
        row.difficulty = difficulty > 0 ? difficulty : 3 - place / 8;
        row.is_win = place < 12;
        row.chapter = row.is_win ? 2 : 1;
        row.score = (board == all_tower_points ? 9000 : 900) - int64_t{place} * 31;
        row.result_time = SampleTime(place);
        rows.push_back(std::move(row));
        ++place;
    }
    for (const int32_t player : asked.players.Ids()) {
        const TowerRecord own = asked.players.Find(player, own_climb);
        S2C_TowerRankPlayerInfo best;
        for (const S2C_TowerRankPlayerInfo& climb : own.best) {
            if (difficulty != 0 && climb.difficulty != difficulty) continue;
            if (climb.score > best.score) best = climb;
        }
        if (board == all_tower_points) best.score = own.home.score;
        if (best.score == 0) continue;
        auto row = Shown<S2C_TowerRankPlayerInfo>(PageOf(asked, player));
        row.difficulty = best.difficulty;
        row.is_win = best.is_win;
        row.chapter = best.chapter;
        row.score = best.score;
        row.result_time = best.result_time;
        rows.push_back(std::move(row));
    }
    std::ranges::stable_sort(rows, std::greater(), &S2C_TowerRankPlayerInfo::score);
    S2C_TowerRankListInfo list{.self_ranking = RankOf(rows, asked.player)};
    if (list.self_ranking > 0) list.self_rank_info = rows[static_cast<size_t>(list.self_ranking) - 1];
    list.player_rank_info_list = std::move(rows);
    return list;
}

namespace server_features {
extern const ServerFeature tower{.answers = answers};
}

}  // namespace game
