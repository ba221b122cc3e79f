#include <gmock/gmock.h>

#include "net/messages/account.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

using testing::ElementsAre;

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct EmojisServerTest : ServerTest {
    S2C_ExpressionPackage owned = Ask<S2C_ExpressionPackage>(ask::PACKAGE_EXPRESSION_SYNC);

    // Those at hand for co-op battles; nothing when it's refused.
    std::vector<int32_t> Choose(const C2S_ExpressionConfigInfo& wanted) {
        const S2C_MessageVO told = AskAll(ask::SET_EXPRESSION_INFO, wanted).back();
        if (told.type != answer::GET_EXPRESSION_INFO) return {};
        return told.GetData<S2C_UserExpressionInfo>().gve_expression_config_info.manual_expression_list;
    }
};

TEST_F(EmojisServerTest, PlayersHaveAtHandWhatTheyChoose) {
    const std::vector<int32_t>& all = owned.expression_list;
    ASSERT_GT(all.size(), 6u) << "there is a choice";
    EXPECT_EQ(Choose({.config_type = 1}), std::vector<int32_t>(all.begin(), all.begin() + 6));
    EXPECT_THAT(Choose({.config_type = 1, .expression_list = {all[6], 0, all[0], 0, 0, 0}}),
                ElementsAre(all[6], 0, all[0], 0, 0, 0));
    const C2S_ExpressionConfigInfo refused[] = {
        {.config_type = 1, .expression_list = {all[0], all[0]}},
        {.config_type = 1, .expression_list = {owned.pvp_expression_list[0]}},
        {.config_type = 3},
    };
    for (const auto& one : refused) EXPECT_TRUE(Choose(one).empty());
    EXPECT_THAT(Choose({.config_type = 2, .expression_list = {owned.pvp_expression_list[0]}}),
                ElementsAre(all[6], 0, all[0], 0, 0, 0))
        << "duels have their own";
    const auto kept = Ask<S2C_UserExpressionInfo>(ask::LOAD_CACHE_MESSAGES).pvp_expression_config_info;
    EXPECT_THAT(kept.manual_expression_list, ElementsAre(owned.pvp_expression_list[0]))
        << "his latest choice may have been lost with the connection";
}

}  // namespace
}  // namespace game
