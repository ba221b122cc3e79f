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

TEST_F(Bags, BringNothingThatThePlayerHasAlready) {
    constexpr int32_t craft = 100005, frames = 100008, bags = 30;  // with four skins, and with ornaments
    constexpr int32_t skins[] = {602801, 603501, 603601, 604001};
    players.Change(anna, [&](Player& player) {
        player.items.item_package.clear();
        for (const int32_t skin : skins) Players::Give(player, {}, {{{.id = skin, .count = 1}}});
        Players::Give(player, {}, {{{.id = craft, .count = bags}, {.id = frames, .count = bags}}});
    });
    const auto things = [&] {
        const Player now = Anna();
        size_t count = now.accessories.accessorys.size();
        for (const S2C_Item& item : now.items.item_package) count += static_cast<size_t>(item.num);
        return count;
    };
    for (int32_t bag = 0; bag < bags; ++bag) {
        const size_t before = things();
        AskAll(C2S_MESSAGE_TYPE::ITEM_OPEN, C2S_IntHolder{.int_value = craft});
        EXPECT_GE(things(), before) << "the bag has gone, and something has come";
    }

    const auto ornaments = [&] {
        std::map<int32_t, int32_t> counts;
        for (const S2C_AccompanyOrnament& one : Anna().ornaments.ornaments) counts[one.id] += one.num;
        return counts;
    };
    const std::map<int32_t, int32_t> before = ornaments();
    for (int32_t bag = 0; bag < bags; ++bag)
        AskAll(C2S_MESSAGE_TYPE::ITEM_OPEN, C2S_IntHolder{.int_value = frames});
    const auto& table = service.tables.Get<PlayWithConfigVO>().play_with_ornament;
    for (const auto& [id, count] : ornaments()) {
        const auto had = before.find(id);
        if (table.Find(id)->card_effectivetime > 0) continue;  // lasts longer with each one
        EXPECT_EQ(count, had == before.end() ? 1 : had->second) << id;
    }
}

}  // namespace
}  // namespace game
