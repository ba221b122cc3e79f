/*
 * Reading a shop table reaches beyond the manager: each error_message_id in it becomes a reply
 * that the message decoder reads as S2C_Lobby_Error. The first case follows this through a good
 * table, a refused one, a replacement and an empty one. The others check lookups by level and
 * type, where a missing row gives 0, -1 or an empty list.
 */
#include <gtest/gtest.h>

#include "config/managers/items/shop_config_manager.h"
#include "engine/core/log.h"
#include "net/messages/s2c_message_type_class.h"
#include "net/messages/shared_records.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

void AddPurchase(ShopConfigVO& table, int32_t type, int32_t message_id, int32_t error_message_id) {
    MoneyMessageVO& row = table.money_message.Add(type);
    row.type = type;
    row.message_id = message_id;
    row.error_message_id = error_message_id;
}

// The byte says that the record is there.
Payload ReadReply(int32_t type) {
    // Lengths are counted in bits: those of the record and one for the flag in front of it.
    tolvi::ByteBuf bytes(S2C_Lobby_Error().bit_length() + 1);
    bytes.Write(false);
    S2C_Lobby_Error().write(bytes);
    const engine::ByteView raw = bytes.GetRaw();
    // The reader only borrows the memory of bytes, so bytes has to live until the message has been
    // read.
    tolvi::ByteBuf reader(raw, tolvi::ByteBuf::Content::Borrowed);
    return S2C_MESSAGE_TYPE_CLASS::ReadMessageClass(type, reader);
}

TEST(ShopPurchases, TellTheDecoderWhichRepliesAreErrors) {
    // The case relies on these numbers having no message class of their own. A reply can then be
    // decoded only after a table has named it.
    constexpr int32_t request = 77000001, reply = 77000002, next_reply = 77000003;
    ShopConfigManager shop;
    EXPECT_FALSE(shop.HasMessageError(reply));
    EXPECT_FALSE(ReadReply(reply));

    ShopConfigVO table;
    AddPurchase(table, 1, request, reply);
    ASSERT_TRUE(shop.Read(FileOf(table)));
    EXPECT_TRUE(shop.HasMessageError(reply));
    EXPECT_FALSE(shop.HasMessageError(request));
    EXPECT_TRUE(ReadReply(reply).Is<S2C_Lobby_Error>());
    EXPECT_FALSE(ReadReply(request));

    // One reply for two purchases: the table is a broken one, and nothing changes.
    ShopConfigVO broken;
    AddPurchase(broken, 1, request, next_reply);
    AddPurchase(broken, 2, request, next_reply);
    const engine::LogCapture log;
    EXPECT_FALSE(shop.Read(FileOf(broken)));
    // A refused table leaves the earlier replies in force, and next_reply isn't let in by its
    // first row, which would be fine alone.
    EXPECT_TRUE(ReadReply(reply).Is<S2C_Lobby_Error>());
    EXPECT_FALSE(ReadReply(next_reply));

    // The same request may stand in two rows, as long as their replies differ.
    ShopConfigVO next;
    AddPurchase(next, 1, request, next_reply);
    AddPurchase(next, 2, request, reply);
    ASSERT_TRUE(shop.Read(FileOf(next)));
    // The list follows the purchases and isn't sorted by number: 77000003 comes before 77000002.
    EXPECT_EQ(shop.GetMoneyMessageErrorList(), (std::vector{next_reply, reply}));
    EXPECT_TRUE(ReadReply(next_reply).Is<S2C_Lobby_Error>());

    // The decoder is asked through a static function, so what a read registers is seen outside
    // this manager. An empty table is valid and takes the replies out again.
    ASSERT_TRUE(shop.Read(FileOf(ShopConfigVO())));
    EXPECT_FALSE(ReadReply(reply));
}

TEST(ShopPurchases, KnowLevelsAndTheirPrivileges) {
    ShopConfigVO table;
    for (const int32_t level : {1, 2, 3}) {
        MoneyRewardVO& noble = table.money_reward.Add();
        noble.level = level;
        // Type 5 stands twice in each row and the first entry counts: level 3 gives 30, not 1.
        // Type 6 has no value and answers 0.
        noble.privileges = {{5, level * 10}, {5, 1}, {6}};
        HeroPrivilegesVO& god = table.hero_privileges.Add();
        god.level = level;
        god.exp = 50 + 50 * level;
        if (level > 1) god.privileges = {{8, level}};
    }
    ShopConfigManager shop;
    ASSERT_TRUE(shop.Read(FileOf(table)));

    const engine::LogCapture log;
    struct Case {
        int32_t level;
        int32_t type;
        int32_t value;
    };
    // Levels 0, 4 and -1 have no row and answer 0, just as the unknown type 7 does.
    for (const Case& c :
         {Case{0, 5, 0}, {1, 5, 10}, {3, 5, 30}, {2, 6, 0}, {2, 7, 0}, {4, 5, 0}, {-1, 5, 0}}) {
        EXPECT_EQ(shop.GetNoblePrivilege(c.level, c.type), c.value) << c.level << " " << c.type;
    }
    EXPECT_EQ(shop.GetNoblePrivilegeMax(), 3);
    // The two numbers are the first and last level, both included. They may reach past the rows,
    // as 0 to 9 does, and a reversed range is empty.
    EXPECT_EQ(shop.GetMoneyRewardList(2, 3).front()->level, 2);
    EXPECT_EQ(shop.GetMoneyRewardList(0, 9).size(), 3u);
    EXPECT_TRUE(shop.GetMoneyRewardList(3, 2).empty());

    // The need is a running sum: the rows hold 100, 150 and 200, which makes 100, 250 and 450.
    // Level 4 has no row and needs 0.
    for (const auto& [level, need_exp] : {std::pair{1, 100}, {2, 250}, {3, 450}, {4, 0}}) {
        EXPECT_EQ(shop.GetHeroPrivilegesLevelNeedExp(level), need_exp);
    }
    EXPECT_EQ(shop.GetHeroPrivilege(3, 8), 3);
    EXPECT_EQ(shop.GetHeroPrivilege(1, 8), 0);
    // Level 2 is the lowest that holds type 8, since level 1 has no privileges. A type that no
    // level holds gives -1.
    EXPECT_EQ(shop.GetGodLevelByPrivilegeType(8), 2);
    EXPECT_EQ(shop.GetGodLevelByPrivilegeType(9), -1);
}

TEST(ShopPurchases, CountTheSlotsOfAVip) {
    ShopConfigVO table;
    // The rows hold 1.5, 9.5, 2.5 and 7.5. The answer below is 2, which is the 2.5 of type 4
    // without its fraction; types 3 and 5 don't count.
    for (const auto& [type, num] : {std::pair{4, 1}, {3, 9}, {4, 2}, {5, 7}}) {
        VipPrivilegeVO& row = table.vip_privilege.Add();
        row.index = 1;
        row.vip_type = type;
        row.num = {engine::Fixed(num) + engine::Fixed::Of("0.5")};
    }
    ShopConfigManager shop;
    EXPECT_EQ(shop.GetVipPrivilegeHeroShopNum(), 0);
    ASSERT_TRUE(shop.Read(FileOf(table)));
    EXPECT_EQ(shop.GetVipPrivilegeHeroShopNum(), 2);
    EXPECT_EQ(shop.GetVipPrivileges(1).size(), 4u);
    EXPECT_TRUE(shop.GetVipPrivileges(2).empty());
}

}  // namespace
}  // namespace game
