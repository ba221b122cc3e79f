#include <gmock/gmock.h>

#include "config/constants/frame_sync_action_type.h"
#include "net/messages/account.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/together.h"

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

constexpr int32_t fireworks = 1400012, firework = 100701;  // an emoji that is used up, and the thing

struct UsedUpEmojiTest : Together {
    void Give(int32_t count) {
        players.Change(anna.id, [count](Player& player) {
            player.items.item_package = {{.id = "firework", .pid = firework, .num = count}};
        });
    }
    int32_t Left() const {
        const FoundPlayer self = players.Find(anna.id);
        const std::vector<S2C_Item>& items = self->items.item_package;
        return items.empty() ? 0 : items[0].num;
    }
    // How many the other one has seen.
    size_t Seen() {
        Pass(std::chrono::seconds(1));
        size_t seen = 0;
        for (const D2D_SyncFrameAction& frame : ben.Frames()) {
            for (const D2D_PlayerActionsVO& action : frame.actions)
                seen += action.session_id == anna.id && action.cmds.args.at(1) == fireworks;
        }
        return seen;
    }
    void Send(int32_t item) {
        anna.Command({static_cast<int32_t>(FrameSyncActionType::pet_emoji), fireworks, item});
    }
};

TEST_F(UsedUpEmojiTest, EachOneThatOthersSeeCostsOne) {
    Give(2);
    Send(firework);
    EXPECT_EQ(Left(), 2) << "he is in no battle";
    Meet();
    Begin();
    Send(firework);
    EXPECT_EQ(Left(), 1);
    EXPECT_EQ(anna.Told(answer::PACKAGE_BASE_SYNC).item_package.at(0).num, 1);
    Send(-1);
    EXPECT_EQ(Left(), 0) << "whatever his client says of the price";
    Send(firework);
    EXPECT_EQ(Left(), 0);
    EXPECT_EQ(Seen(), 2u);
}

TEST_F(UsedUpEmojiTest, ItKeepsItsPlaceAfterTheLastOne) {
    const auto owned = anna.Ask(ask::PACKAGE_EXPRESSION_SYNC, answer::PACKAGE_EXPRESSION_SYNC);
    EXPECT_THAT(owned.expression_list, testing::Not(testing::Contains(fireworks)));
    const std::vector<int32_t> chosen = {fireworks, owned.expression_list[0]};
    anna.Ask(ask::SET_EXPRESSION_INFO, {.config_type = 1, .expression_list = chosen});
    EXPECT_EQ(anna.Told(answer::GET_EXPRESSION_INFO).gve_expression_config_info.manual_expression_list,
              chosen)
        << "with it another choice would be refused";
}

}  // namespace
}  // namespace game
