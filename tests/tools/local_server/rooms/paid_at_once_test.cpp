#include <functional>
#include <gmock/gmock.h>

#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/win_or_die.h"
#include "tests/tools/local_server/together.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Between the end of a battle and the question for its result lie seconds, in which a client may end.
TEST_F(Together, HaveWhatTheyHaveWonWhenTheirClientsEndAtOnce) {
    using Step = std::function<void()>;
    const struct {
        const char* mode;
        Step win, ask_for_result;
    } cases[] = {
        {"co-op",
         [&] {
             anna.Ask(ask::CREATOR_ROOM, {.level = four_seats});
             anna.Ask(ask::START_BATTLE);
             anna.Ask(ask::READY_FINISH);
             anna.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 9});
         },
         [&] { anna.Ask(ask::GET_BATTLE_RESULT); }},
        {"boss of the week",
         [&] {
             anna.Ask(ask::MGVE_CREATE_ROOM, {.level = 2});
             anna.Ask(ask::MGVE_START_BATTLE);
             anna.Ask(ask::MGVE_READY_FINISH);
             anna.AskById(ask::MGVE_BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 9});
         },
         [&] { anna.Ask(ask::MGVE_GET_BATTLE_RESULT); }},
        {"abyss",
         [&] {
             anna.Ask(ask::ENDLESS_GVE_CREATE_ROOM, {.level = 1});
             anna.Ask(ask::ENDLESS_START_BATTLE);
             anna.Ask(ask::ENDLESS_READY_FINISH);
             anna.AskById(ask::ENDLESS_GVE_BATTLE_RESULT, C2S_SendEndlessGVEBattleResult{.wave_index = 30});
         },
         [&] { anna.Ask(ask::ENDLESS_GVE_BATTLE_REPORT); }},
        {"siege",
         [&] {
             anna.Ask(ask::BSYZ_CREATE_ROOM, {.level = 1});
             anna.Ask(ask::WIN_OR_DIE_START_BATTLE);
             anna.Ask(ask::WIN_OR_DIE_READY_FINISH_DATA);
             anna.Ask(ask::WIN_OR_DIE_BATTLE_RESULT, {.is_win = true, .wave_index = 10});
         },
         [&] { anna.Ask(ask::WIN_OR_DIE_BATTLE_REPORT); }},
        {"duel",
         [&] {
             MeetToDuel();
             anna.Ask(ask::PVP_START_BATTLE);
             for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
             for (Guest* guest : {&ben, &anna})
                 guest->Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = true});
         },
         [&] { anna.Ask(ask::PVP_GET_BATTLE_RESULT); }},
    };
    const auto silver = [&] { return players.Find(anna.id)->character.resources[0]; };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.mode);
        const int64_t before = silver();
        one.win();
        anna.Reconnect();
        anna.ComeIn();
        const int64_t paid = silver();
        EXPECT_GT(paid, before);
        one.ask_for_result();
        anna.Ask(ask::IS_NEED_RECONNECT_BATTLE);
        EXPECT_THAT(anna.Listen(), testing::Contains(answer::DO_NOT_NEED_RECONNCET_BATTLE.id));
        EXPECT_EQ(silver(), paid) << "once";
    }
}

}  // namespace
}  // namespace game
