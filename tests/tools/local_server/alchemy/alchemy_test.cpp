#include "net/messages/endless.h"
#include "net/messages/rooms_records.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

using Alchemy = ServerTest;

TEST_F(Alchemy, IsLearnedInEndlessBattles) {
    using namespace C2S_MESSAGE_TYPE;
    const auto known = [&] { return Ask<S2C_EGVEAlchemyInfo>(GET_ALCHEMY_INFO); };
    EXPECT_EQ(known().alchemy_level, 1);
    EXPECT_TRUE(known().alchemy_map.Keys().empty());

    C2S_SendEndlessGVEBattleResult result;
    result.alchemy_obtain_infos[anna].map = {{9004, 30}, {9001, 5}, {12345, 100}};
    AskAll(ENDLESS_GVE_BATTLE_RESULT, result);
    EXPECT_EQ(known().alchemy_exp, 0) << "he fights none";

    AskAll(ENDLESS_GVE_CREATE_ROOM, C2S_CreatorRoom{.level = 1});
    AskAll(ENDLESS_START_BATTLE, C2S_StartBattle());
    AskAll(ENDLESS_READY_FINISH, C2S_EmptyVO());
    AskAll(ENDLESS_GVE_BATTLE_RESULT, result);
    AskAll(ENDLESS_GVE_BATTLE_RESULT, result);
    const S2C_EGVEAlchemyInfo now = known();
    EXPECT_EQ(now.alchemy_exp, 4 * 30 + 5) << "once, and not for what nobody knows";
    EXPECT_EQ(now.alchemy_level, 2);
    EXPECT_EQ(now.alchemy_map, (tolvi::OrderedMap<int32_t, int32_t>{{9004, 30}, {9001, 5}}));
}

}  // namespace
}  // namespace game
