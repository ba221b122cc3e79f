#include "net/messages/gve.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

using SkinShop = ServerTest;

TEST_F(SkinShop, SellsEachSkinOnceToWhoCanPay) {
    constexpr int32_t robe = 604301, tower_robe = 602801, price = 280;
    const struct {
        const char* name;
        int32_t skin;
        int64_t jade;
        int32_t refusal;
    } cases[] = {{"too dear", robe, price - 1, 1901},
                 {"bought", robe, price, 0},
                 {"has it", robe, price, 2301},
                 {"only in boxes", tower_robe, price, 2300}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        players.Change(anna, [&](Player& player) { player.character.resources[1] = c.jade; });
        const S2C_MessageVO answer =
            AskAll(C2S_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY, C2S_GveShopBuy{.shop_id = c.skin, .num = 1}).back();
        if (c.refusal == 0) {
            EXPECT_EQ(answer.type, S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY);
        } else {
            EXPECT_EQ(answer.GetData<S2C_Lobby_Error>().error_code, c.refusal);
        }
        EXPECT_EQ(Anna().character.resources[1], c.refusal == 0 ? 0 : c.jade);
    }
    EXPECT_TRUE(Anna().heroes.gve_card_package.Find(604300)->have_skin_map.Has(robe));
}

}  // namespace
}  // namespace game
