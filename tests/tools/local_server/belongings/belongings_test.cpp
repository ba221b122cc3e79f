#include <map>
#include <set>

#include "config/records/play_with.h"
#include "net/messages/battle.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

using Bags = ServerTest;

TEST_F(Bags, AreOpenedOnceEach) {
    constexpr int32_t bag = 100101, tea = 100001, stone = 100003;
    players.Change(anna, [](Player& player) {
        player.items.item_package.clear();
        Players::Give(player, {},
                      {{{.id = stone, .count = 1}, {.id = bag, .count = 2}, {.id = tea, .count = 1}}});
    });
    const auto open = [&](int32_t item) {
        std::set<int32_t> told;
        for (const S2C_MessageVO& message :
             AskAll(C2S_MESSAGE_TYPE::ITEM_OPEN, C2S_IntHolder{.int_value = item}))
            told.insert(message.type);
        return told.contains(S2C_MESSAGE_TYPE::RESOURCES_CHANGE) &&
               told.contains(S2C_MESSAGE_TYPE::ITEM_OPEN);
    };
    EXPECT_TRUE(open(bag));
    EXPECT_TRUE(open(bag));
    EXPECT_FALSE(open(bag)) << "none is left";
    EXPECT_FALSE(open(stone)) << "no bag";

    const auto stamina = [&] { return Ask<S2C_StoryInfos>(C2S_MESSAGE_TYPE::STORY_INFO).used_stamina; };
    const int32_t before = stamina();
    EXPECT_TRUE(open(tea));
    EXPECT_EQ(stamina(), before + 20) << "it's no thing that he carries about";
}

TEST_F(Bags, BringNoOrnamentThatThePlayerHasForEver) {
    constexpr int32_t box = 100008, boxes = 60;
    players.Change(anna, [](Player& player) {
        player.ornaments.ornaments.clear();
        Players::Give(player, {}, {{{.id = box, .count = boxes}}});
    });
    for (int i = 0; i < boxes; ++i) AskAll(C2S_MESSAGE_TYPE::ITEM_OPEN, C2S_IntHolder{.int_value = box});
    std::map<int32_t, int> drawn;
    const Player player = *players.Find(anna);
    for (const S2C_AccompanyOrnament& one : player.ornaments.ornaments) ++drawn[one.id];
    const auto& table = service.tables.Get<PlayWithConfigVO>().play_with_ornament;
    for (const auto& [id, times] : drawn) {
        if (table.Find(id)->card_effectivetime <= 0) EXPECT_EQ(times, 1) << id;
    }
    EXPECT_GT(drawn.size(), 3u);
}

}  // namespace
}  // namespace game
