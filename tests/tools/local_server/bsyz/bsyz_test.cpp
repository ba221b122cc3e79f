#include <gmock/gmock.h>

#include "net/messages/chat.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/rooms/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::ElementsAre;
using testing::IsEmpty;

struct BsyzRoomTest : Together {
    int32_t Open(const C2S_WinOrDieCreateRoom& wanted = {.level = 1}) {
        return anna.Ask(ask::BSYZ_CREATE_ROOM, answer::BSYZ_CREATE_ROOM, wanted).room_id;
    }
    std::vector<int32_t> Listed(int32_t level, int32_t page = 0) {
        std::vector<int32_t> rooms;
        for (const auto& room :
             ben.Ask(ask::BSYZ_ROOM_LIST, answer::BSYZ_ROOM_LIST, {.level = level, .page = page}).room_infos)
            rooms.push_back(room.room_id);
        return rooms;
    }
};

TEST_F(BsyzRoomTest, RoomsAreFoundByLevelAndByNumber) {
    const int32_t room = Open({.room_name = "守城", .level = 2});
    EXPECT_THAT(Listed(2), ElementsAre(room));
    EXPECT_THAT(Listed(1), IsEmpty());
    EXPECT_THAT(Listed(2, 1), IsEmpty());
    EXPECT_THAT(Listed(2, -1), ElementsAre(room)) << "the first page";
    const auto found = ben.Ask(ask::BSYZ_FIND_ROOM, answer::BSYZ_FIND_ROOM, {.room_id = room}).room_infos;
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].room_name, "守城");
    EXPECT_EQ(found[0].members.at(0).name, "anna");
    EXPECT_THAT(ben.Ask(ask::BSYZ_FIND_ROOM, answer::BSYZ_FIND_ROOM, {.room_id = room + 1}).room_infos,
                IsEmpty());

    ben.Ask(ask::BSYZ_QUICK_JOIN_ROOM, {.int_value = 1});
    EXPECT_EQ(ben.Told(answer::BSYZ_QUICK_JOIN_ROOM_ERROR).error_code,
              static_cast<int32_t>(refused::NobodyWaits));
    ben.Ask(ask::BSYZ_QUICK_JOIN_ROOM, {.int_value = 2});
    EXPECT_EQ(ben.Told(answer::BSYZ_ROOM_INFO).room_id, room);
    EXPECT_EQ(anna.Ask(ask::BSYZ_CREATE_ROOM, answer::BSYZ_CREATE_ROOM_ERROR, {.level = 99}).error_code,
              static_cast<int32_t>(refused::NoSuchLevel));
}

// Pages are of twenty.
TEST_F(BsyzRoomTest, ManyRoomsComeInPages) {
    constexpr int rooms = 23;
    std::vector<std::unique_ptr<Guest>> leaders;
    for (int number = 0; number < rooms; ++number) {
        leaders.push_back(std::make_unique<Guest>(service, players, "leader" + std::to_string(number)));
        leaders.back()->Ask(ask::BSYZ_CREATE_ROOM, {.level = 1});
    }
    const auto first = ben.Ask(ask::BSYZ_ROOM_LIST, answer::BSYZ_ROOM_LIST, {.level = 1});
    EXPECT_EQ(first.room_infos.size(), 20u);
    EXPECT_FALSE(first.ended);
    const auto last = ben.Ask(ask::BSYZ_ROOM_LIST, answer::BSYZ_ROOM_LIST, {.level = 1, .page = 1});
    EXPECT_EQ(last.room_infos.size(), 3u);
    EXPECT_EQ(last.current_page, 1);
    EXPECT_TRUE(last.ended);
}

TEST_F(BsyzRoomTest, ItsLeaderSaysWhoComesIn) {
    const int32_t room = Open({.password = "7", .level = 1});
    ben.Ask(ask::BSYZ_JOIN_ROOM, {.room_id = room, .password = "8"});
    EXPECT_EQ(ben.Told(answer::BSYZ_JOIN_ROOM_ERROR).error_code,
              static_cast<int32_t>(refused::WrongPassword));
    ben.Ask(ask::BSYZ_JOIN_ROOM, {.room_id = room, .password = "7"});
    const S2C_WinOrDieRoomInfo info = ben.Told(answer::BSYZ_ROOM_INFO);
    EXPECT_TRUE(info.has_password);
    EXPECT_EQ(info.pwd, "") << "for the leader alone";
    EXPECT_THAT(info.sites, ElementsAre(anna.id, ben.id, 0, 0));
    EXPECT_TRUE(info.players.at(0).is_ready) << "a leader always is";
    EXPECT_EQ(anna.Told(answer::BSYZ_ROOM_INFO).pwd, "7");

    ben.Ask(ask::BSYZ_MODIFY_ROOM_INFO, {.name = "ben's"});
    EXPECT_EQ(ben.Told(answer::BSYZ_MODIFY_ROOM_INFO_ERROR).error_code,
              static_cast<int32_t>(refused::NoSuchRoom));
    anna.Ask(ask::BSYZ_MODIFY_ROOM_INFO, {.name = "守城", .password_modifyed = true});
    EXPECT_FALSE(ben.Told(answer::BSYZ_ROOM_INFO).has_password);
    EXPECT_EQ(ben.Told(answer::BSYZ_ROOM_INFO).room_name, "守城");

    ben.Listen();
    anna.Ask(ask::BSYZ_KICK_PLAYER, {.player_id = ben.id});
    EXPECT_THAT(ben.Listen(), testing::Contains(answer::BSYZ_PLAYER_BE_KICKED.id));
    EXPECT_EQ(service.rooms.Of(ben.id), nullptr);
}

// Each has the same battle, and both are in their room again with what the table promises.
TEST_F(BsyzRoomTest, TwoFightTogether) {
    const int32_t room = Open({.level = 2});
    ben.Ask(ask::BSYZ_JOIN_ROOM, {.room_id = room});
    anna.Ask(ask::WIN_OR_DIE_START_BATTLE);
    EXPECT_FALSE(service.rooms.Of(anna.id)->HasBattle()) << "ben isn't ready";
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    anna.Ask(ask::WIN_OR_DIE_START_BATTLE);
    for (Guest* guest : {&anna, &ben}) {
        guest->Reconnect();
        guest->Ask(ask::WIN_OR_DIE_READY_FINISH_DATA);
    }
    for (const Guest* guest : {&anna, &ben}) {
        const auto battle =
            guest->ToldPacked<S2C_WinOrDieReadyFinishData>(answer::WIN_OR_DIE_READY_FINISH_DATA);
        EXPECT_THAT(battle.sites, ElementsAre(anna.id, ben.id)) << "no robots";
        EXPECT_EQ(battle.battle_level, 2);
        for (const S2C_WinOrDieRoomPlayerState& player : battle.players) {
            constexpr int32_t frame = 5;
            EXPECT_TRUE(player.ornament_map.Has(frame)) << "they look as in the room";
            EXPECT_GT(player.pet.pet_id, 0) << "and bring their pets";
        }
    }
    anna.Ask(ask::CHANGE_VOICE_STATE_BATTLE, {.state = 2});
    const auto voices = ben.Told(answer::SYNC_VOICE_STATES_BATTLE).states;
    ASSERT_EQ(voices.size(), 2u);
    EXPECT_EQ(voices[0].state, 2) << "he hears who listens";
    const auto silver = [&] { return service.For(ben.id).Self().character.resources; };
    const auto before = silver();
    for (Guest* guest : {&anna, &ben}) {
        guest->Ask(ask::WIN_OR_DIE_BATTLE_RESULT, {.is_win = true, .wave_index = 10});
        const auto result = guest->Ask(ask::WIN_OR_DIE_BATTLE_REPORT, answer::WIN_OR_DIE_BATTLE_REPORT);
        EXPECT_TRUE(result.is_win);
        EXPECT_EQ(result.level, 2);
        EXPECT_FALSE(service.rooms.Of(guest->id)) << "the room was for one siege";
    }
    EXPECT_NE(silver(), before);
}

TEST_F(BsyzRoomTest, OneIsEnough) {
    Open();
    anna.Ask(ask::WIN_OR_DIE_START_BATTLE);
    anna.Ask(ask::WIN_OR_DIE_READY_FINISH_DATA);
    EXPECT_THAT(
        anna.ToldPacked<S2C_WinOrDieReadyFinishData>(answer::WIN_OR_DIE_READY_FINISH_DATA).players.size(),
        1u);
}

}  // namespace
}  // namespace game
