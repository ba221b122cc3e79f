#include "ui/battle/raid/raid_trial.h"

#include <iterator>

#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"

namespace game::RaidTrial {

namespace {

constexpr int32_t rooms = 3, places = 4;

}  // namespace

int32_t PlayerOf(int32_t room, int32_t place) {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    return room == 0 && place == 0 ? own : 1'000'000'000 + room * places + place;
}

void Begin(int32_t level, int32_t phase) {
    static constexpr const char* names[] = {"风行", "小满",   "阿灰", "北斗", "长庚", "不眠",
                                            "青禾", "老周末", "白露", "木槿", "七夜", "大将军"};
    static constexpr const char* faces[] = {"avatar/fairy", "avatar/barbarian", "avatar/archer",
                                            "avatar/deer",  "avatar/centaur",   "avatar/fox"};
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.current_game_mode = GameMode::raid;
    battle.level = level;
    battle.phase = phase;
    battle.difficulty = 1;
    battle.room_index = 0;
    battle.room_states.assign(rooms, 1);
    battle.raid_all_players.Clear();
    for (int32_t room = 0; room < rooms; ++room) {
        for (int32_t place = 0; place < places; ++place) {
            S2C_SimpleUserInfo& player = battle.raid_all_players[PlayerOf(room, place)];
            player.session_id = PlayerOf(room, place);
            player.name = names[room * places + place];
            player.image = {.image_type = 1, .imageurl = faces[(room * places + place) % std::size(faces)]};
        }
    }
}

RaidVote Vote() {
    constexpr int32_t seconds = 14;
    RaidVote vote{.title = "现在开启挑战吗",
                  .note = "过半同意就开启",
                  .voters = rooms * places,
                  .end = TimeUtils::GetCurrentTimeIndex() + seconds * 30,
                  .length = seconds * 30};
    const auto send = [] { return true; };
    vote.sides = {RaidVote::Side{.name = "再等等", .choose = send},
                  RaidVote::Side{.name = "开启挑战", .choose = send}};
    for (int32_t place = 1; place < places; ++place) vote.sides[0].players.push_back(PlayerOf(2, place));
    for (int32_t place = 0; place < places; ++place) vote.sides[1].players.push_back(PlayerOf(1, place));
    for (int32_t place = 1; place < 3; ++place) vote.sides[1].players.push_back(PlayerOf(0, place));
    return vote;
}

void Show(RaidBattlePhaseUI& screen, int32_t level, int32_t phase, void (*show)(RaidPhaseUI& phase)) {
    Begin(level, phase);
    if (!show) return;
    constexpr float is_there = 0.2f;
    screen.CallLater(is_there, [shown = engine::Ref(screen), show] {
        if (RaidPhaseUI* made = shown->Phase()) show(*made);
    });
}

}  // namespace game::RaidTrial
