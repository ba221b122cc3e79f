#include "tests/battle/raid/raid_party.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

#include "battle/commands/quitting_commands.h"
#include "battle/local_server/raid_ready.h"
#include "battle/local_server/raid_room_fight.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "config/constants/battle_define.h"
#include "config/managers/lookup.h"
#include "engine/core/world.h"
#include "tests/battle/raid/test_raid.h"

namespace game {

namespace {

constexpr int32_t seats = 4;  // of a room

int32_t PersonOn(int32_t room, int32_t seat) {
    return room * seats + seat + 1;
}

// The records of all rooms, with people in place of some robots.
std::vector<S2C_RaidReadyFinish> Ready(const RaidParty& party, int32_t rooms, int32_t seed) {
    PreparedBattle battle{
        .session_id = PersonOn(0, 0),
        .random_seed = seed,
        .season_heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
        .raid = {.phase = party.phase, .level = party.level, .difficulty = 1}};
    for (const int32_t hero : battle.season_heroes) battle.hero_infos[hero].id = hero;
    std::vector<S2C_RaidReadyFinish> ready;
    for (int32_t room = 0; room < rooms; ++room) ready.push_back(RaidReadyOf(battle, room));
    const S2C_RaidReadyFinishPlayer person = ready[0].players[0];
    for (int32_t room = 0; room < rooms; ++room) {
        for (int32_t seat = 0; seat < party.people; ++seat) {
            const int32_t robot = ready[static_cast<size_t>(room)].sites[static_cast<size_t>(seat)];
            for (S2C_RaidReadyFinish& one : ready) {
                std::ranges::replace(one.sites, robot, PersonOn(room, seat));
                for (S2C_RaidReadyFinishPlayer& player : one.players) {
                    if (player.session_id != robot) continue;
                    player = person;
                    player.session_id = PersonOn(room, seat);
                }
                for (S2C_SimpleUserInfo& player : one.other_room_players)
                    if (player.session_id == robot) player.session_id = PersonOn(room, seat);
            }
        }
    }
    return ready;
}

struct Person {
    int32_t id, room;
    ScriptedPlayer player;
    bool is_there = true;
};

// What the people of a room do: they fight, and answer together as robots do.
RaidActions::Actions ActIn(const RaidRoomFight& fight, int32_t room, std::vector<Person>& all,
                           const RaidPhase& phase, int32_t frame) {
    RaidActions::Actions actions;
    const engine::WorldScope scope(fight.World());
    std::vector<int32_t> people, away;
    for (Person& person : all) {
        if (person.room != room) continue;
        people.push_back(person.id);
        if (!person.is_there) away.push_back(person.id);
        if (!person.is_there || frame % 15 != 0) continue;
        D2D_CommondVO command = person.player.Next(frame / static_cast<double>(BATTLE_DEFINE::FRAME_RATE));
        if (!command.args.empty()) actions.push_back({.session_id = person.id, .cmds = std::move(command)});
    }
    if (!phase.answer || frame % BATTLE_DEFINE::FRAME_RATE != 0) return actions;
    RaidRobots together(room, frame, people);
    phase.answer(together);
    for (D2D_PlayerActionsVO& action : together.TakeActions()) {
        if (!Has(away, action.session_id)) actions.push_back(std::move(action));
    }
    return actions;
}

}  // namespace

bool RaidParty::Wins(int32_t seed) const {
    constexpr int32_t longest = 10 * 60 * BATTLE_DEFINE::FRAME_RATE, second = BATTLE_DEFINE::FRAME_RATE;
    const TestRaid::Options options{.level = level, .phase = phase};
    const int32_t rooms = TestRaid::RoomOf(options, 0).raid.RoomCount();
    const RaidPhase& rules = FindRaidPhase(level, phase);
    const std::vector<S2C_RaidReadyFinish> ready = Ready(*this, rooms, seed);
    std::vector<std::unique_ptr<RaidRoomFight>> fights;
    std::vector<Person> all;
    for (int32_t room = 0; room < rooms; ++room) {
        const TestBattle::Options files = TestRaid::RoomOf(options, room);
        fights.push_back(std::make_unique<RaidRoomFight>(
            ready[static_cast<size_t>(room)],
            RaidFiles{std::make_shared<const BattleSpawnsConfigVO>(files.spawns), files.map}));
        fights.back()->Play();
        for (int32_t seat = 0; seat < people; ++seat) {
            std::vector<int32_t> pads = {1, 0, 3, 2, 5, 4};  // of the first seat
            for (int32_t& pad : pads) pad += static_cast<int32_t>(std::ssize(pads)) * seat;
            const int32_t id = PersonOn(room, seat);
            all.push_back({id, room, ScriptedPlayer(style, seed + id, std::move(pads), id)});
        }
    }

    Person& last = all.back();
    RaidAbsence absence;
    std::vector<RaidActions::Actions> own(fights.size());
    RaidActions::Actions for_all;
    const auto leave = [&](const Person& person) {
        own[static_cast<size_t>(person.room)].push_back(
            {.session_id = person.id, .cmds = command::quit_game()});
    };
    for (int32_t frame = 1; frame < longest; ++frame) {
        const auto comes = [frame](int32_t seconds) { return seconds > 0 && frame == seconds * second; };
        if (comes(lost_at)) {
            last.is_there = false;
            absence.lost = {last.id};
        }
        if (lost_at > 0 && frame == (lost_at + keeps_place) * second) {
            leave(last);
            absence.lost.clear();
        }
        if (comes(asleep_at)) last.is_there = false;
        if (asleep_at > 0 && RaidSleepers::IsAsleep(asleep_at * second, frame)) absence.asleep = {last.id};
        if (comes(deserted_at)) {
            for (Person& person : all) {
                if (person.room != last.room) continue;
                person.is_there = false;
                person.id == last.id ? absence.lost.push_back(person.id) : leave(person);
            }
        }
        std::vector<RaidActions::Actions> now(fights.size());
        for (size_t room = 0; room < fights.size(); ++room) {
            now[room] = std::exchange(own[room], {});
            now[room].insert(now[room].end(), for_all.begin(), for_all.end());
        }
        for_all.clear();
        for (size_t room = 0; room < fights.size(); ++room) {
            fights[room]->Take({.frame_index = frame, .actions = std::move(now[room])});
            fights[room]->Play();
            if (frame % second == 0) fights[room]->Answer(rules, frame, absence);
        }
        for (size_t room = 0; room < fights.size(); ++room) {
            RaidActions told = fights[room]->TakeTold();
            told.Add(ActIn(*fights[room], static_cast<int32_t>(room), all, rules, frame));
            std::ranges::move(told.own, std::back_inserter(own[room]));
            std::ranges::move(told.for_all, std::back_inserter(for_all));
        }
        if (const auto& result = fights[0]->Result()) return result->is_win;
    }
    ADD_FAILURE() << "it doesn't end";
    return false;
}

}  // namespace game
