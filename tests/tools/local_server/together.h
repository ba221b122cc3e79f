#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "net/messages/battle.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "tests/support/guest.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/refusals.h"

namespace game {

inline constexpr int32_t four_seats = 4;  // a level

struct WithTables : testing::Test {
    explicit WithTables(const std::string& file = {}) : players(file) {
        players.BeginWith(SampleStart());
        service.tables = ServerTables(SampleContent());
        service.content = [](std::string_view path) { return SampleContent().Resource(path); };
        service.rooms.wants_time = false;
    }

    Players players;
    GameService service{players};
};

// Two players who can meet, on a clock of their own.
struct Together : WithTables {
    using WithTables::WithTables;

    void Pass(std::chrono::milliseconds time) {
        constexpr std::chrono::milliseconds frame(33), none(0);
        for (; time > none; time -= frame) service.Tick(now += std::min(time, frame));
    }
    // While the clients of both are there, or only of these.
    void Wait(int seconds, std::vector<Guest*> there = {}) {
        if (there.empty()) there = {&anna, &ben};
        for (; seconds > 0; --seconds) {
            Pass(std::chrono::seconds(1));
            for (Guest* guest : there) guest->AskById(C2S_MESSAGE_TYPE::PING);
        }
    }
    // Anna has opened a room, and Ben is ready in it.
    int32_t Meet(const std::string& password = {}) {
        anna.Ask(C2S_MESSAGE_TYPE::CREATOR_ROOM, {.pass_word = password, .level = four_seats});
        const int32_t room = anna.Told(S2C_MESSAGE_TYPE::CREATOR_ROOM).room_id;
        ben.Ask(C2S_MESSAGE_TYPE::JOIN_ROOM, {.room_id = room, .pass_word = password});
        ben.Ask(C2S_MESSAGE_TYPE::PLAYER_READY, {.is_ready = true});
        return room;
    }
    // The same for a duel between the two.
    int32_t MeetToDuel() {
        anna.Ask(C2S_MESSAGE_TYPE::PVP_CREATOR_ROOM,
                 {.mode = static_cast<int32_t>(GameMode::pvp_1v1_friend)});
        const int32_t room = anna.Told(S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO).room_id;
        anna.Ask(C2S_MESSAGE_TYPE::PVP_INVITE_FRIEND_JOINROOM,
                 {.pvp_room_id = room, .friend_session_id = ben.id});
        ben.Ask(C2S_MESSAGE_TYPE::PVP_JOIN_ROOM, {.room_id = room});
        ben.Ask(C2S_MESSAGE_TYPE::PVP_PLAYER_READY, {.is_ready = true});
        return room;
    }
    // Somebody looks for opponents, and agrees to those whom he has found.
    static void Search(Guest& guest, GameMode mode = GameMode::pvp_1v1_rank) {
        guest.Ask(C2S_MESSAGE_TYPE::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(mode)});
        guest.Ask(C2S_MESSAGE_TYPE::PVP_START_MATCHING);
    }
    static void Confirm(Guest& guest) {
        guest.AskById(C2S_MESSAGE_TYPE::PVP_MATCHING_CONFIRM, C2S_MatchingConfirm{.confirm = true});
    }
    void Begin() {
        anna.Ask(C2S_MESSAGE_TYPE::START_BATTLE);
        for (Guest* guest : {&anna, &ben}) {
            guest->Reconnect();
            guest->Ask(C2S_MESSAGE_TYPE::READY_FINISH);
        }
    }
    static Refused WhyNot(const Guest& guest, Reply<S2C_Lobby_Error> error) {
        return static_cast<Refused>(guest.Told(error).error_code);
    }

    GameService::Clock::time_point now = service.Now();
    Guest anna{service, players, "anna"}, ben{service, players, "ben"};
};

}  // namespace game
