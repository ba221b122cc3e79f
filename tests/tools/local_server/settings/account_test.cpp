#include "net/messages/account.h"

#include <gmock/gmock.h>

#include "config/records/items.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/phone_codes.h"
#include "tools/local_server/settings/gift_codes.h"
#include "tools/local_server/settings/refusals.h"
#include "tools/local_server/social/social.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr size_t silver = 0, jade = 1, brick = 21;
constexpr int32_t card = 100'480;  // for another name

struct AccountTogether : Together {
    Refused LastRefusal(Reply<S2C_Lobby_Error> reply) {
        return static_cast<Refused>(anna.Told(reply).error_code);
    }
    int64_t Has(size_t resource) { return players.Find(anna.id)->character.resources[resource]; }
    int32_t Cards() {
        const Player self = *players.Find(anna.id);
        for (const S2C_Item& item : self.items.item_package)
            if (item.pid == card) return item.num;
        return 0;
    }
};

TEST_F(AccountTogether, ANameIsPaidOnceAndBelongsToOne) {
    const auto refused = [&](const std::string& name) {
        anna.Ask(ask::UPDATE_USER_NAME, {.name = name});
        return LastRefusal(answer::UPDATE_USER_NAME_ERROR);
    };
    players.Change(anna.id, [](Player& player) {
        player.character.resources[brick] = 130;
        player.character.resources[jade] = 75;
        player.items.item_package.push_back({.id = "card", .pid = card, .num = 1});
    });
    EXPECT_EQ(refused("  "), refused::BadName);
    EXPECT_EQ(refused("一二三四五六七八九十一二三四五"), refused::BadName);
    EXPECT_EQ(refused("ben "), refused::NameIsTaken);
    EXPECT_EQ(refused(players.Find(90001)->character.name), refused::NameIsTaken);
    const struct {
        const char* name;
        int32_t cards;
        int64_t bricks, jade;
    } names[] = {{"雾中灯", 0, 130, 75},  // with the card
                 {"雾中灯", 0, 130, 75},  // the answer was lost
                 {"灯下", 0, 30, 75},
                 {"远山", 0, 0, 5}};  // the rest is paid in jade
    for (const auto& [name, cards, bricks, rest] : names) {
        anna.Ask(ask::UPDATE_USER_NAME, {.name = name});
        EXPECT_EQ(anna.Told(answer::UPDATE_USER_DATA).name, name);
        EXPECT_EQ(Cards(), cards) << name;
        EXPECT_EQ(Has(brick), bricks) << name;
        EXPECT_EQ(Has(jade), rest) << name;
    }
    EXPECT_EQ(refused("又一个"), refused::TooDear);
}

TEST_F(AccountTogether, WhoHidesSeemsToBeAway) {
    players.Change(anna.id, [](Player& player) { player.character.peerage_info.peerage_level = 3; });
    const auto seen = [&] {
        const auto page = ben.Ask(ask::USER_PANNEL, answer::USER_PANNEL, {.session_id = anna.id});
        return std::pair(PresenceOf(service, anna.id), page.simple_pannel.peerage_info.peerage_level);
    };
    EXPECT_EQ(seen(), std::pair(Presence::Online, 3));
    anna.Ask(ask::INVISIBLE_SETTING, {.invisible = true});
    anna.Ask(ask::PEERAGE_HIDE_SETTING, {.bool_value = true});
    EXPECT_EQ(seen(), std::pair(Presence::Offline, 0));
    EXPECT_TRUE(anna.Told(answer::UPDATE_USER_DATA).invisible);
    anna.Ask(ask::INVISIBLE_SETTING, {.invisible = false});
    EXPECT_EQ(seen(), std::pair(Presence::Online, 0));
}

TEST_F(AccountTogether, ATelephoneBelongsToWhoHasItsCode) {
    const std::string phone = "13800000001";
    const auto bind = [&](Guest& who, const std::string& code) {
        who.Ask(ask::DO_BIND, {.phone = phone, .code = code});
    };
    Pace::Clock::time_point time{};
    service.Remember<PhoneCodes>().clock = [&] { return time; };
    const auto send = [&](Guest& who) {
        who.Ask(ask::SEND_BINDING_SMS, {.phone = phone});
        return service.Remember<PhoneCodes>().For(phone);
    };
    anna.Ask(ask::RECEIVE_BIND_REWARDS);
    EXPECT_EQ(LastRefusal(answer::RECEIVE_BIND_REWARDS_ERROR), refused::NoPhoneYet);
    const std::string code = send(anna);
    bind(anna, "1");
    EXPECT_EQ(LastRefusal(answer::GLOBAL_ERROR_MESSAGE), refused::WrongPhoneCode);
    bind(anna, code);
    EXPECT_TRUE(anna.Told(answer::BIND_PHONE_INFO).has_bind);
    EXPECT_EQ(players.ByPhone(phone), anna.id) << "he signs in by it";

    const int64_t before = Has(jade);
    for (int times = 0; times < 2; ++times) {
        anna.Ask(ask::RECEIVE_BIND_REWARDS);
        EXPECT_TRUE(anna.Told(answer::BIND_PHONE_INFO).has_received);
        EXPECT_EQ(Has(jade), before + 100);
        EXPECT_EQ(Cards(), 1);
    }
    const std::string next = send(ben);
    EXPECT_NE(next, "") << "Anna's codes are her own";
    send(ben);
    EXPECT_EQ(static_cast<Refused>(ben.Told(answer::GLOBAL_ERROR_MESSAGE).error_code), refused::CodeTooSoon);
    bind(ben, next);
    EXPECT_EQ(static_cast<Refused>(ben.Told(answer::GLOBAL_ERROR_MESSAGE).error_code), refused::PhoneIsTaken);
    EXPECT_EQ(players.ByPhone(phone), anna.id);
}

TEST_F(AccountTogether, ACodeCountsOnceForEachPlayer) {
    service.Remember<GiftCodes>().codes = {{.code = "MIST", .resources = {{.type = 0, .count = 500}}}};
    const int64_t before = Has(silver);
    anna.Ask(ask::CDK_EXCHANGE, {.cdk_code = "MISTY"});
    EXPECT_EQ(LastRefusal(answer::CDK_EXCHANGE_ERROR), refused::NoSuchCode);
    anna.Ask(ask::CDK_EXCHANGE, {.cdk_code = " mist "});
    EXPECT_EQ(Has(silver), before + 500);
    anna.Ask(ask::CDK_EXCHANGE, {.cdk_code = "MIST"});  // on another device
    EXPECT_EQ(LastRefusal(answer::CDK_EXCHANGE_ERROR), refused::CodeIsUsed);
    EXPECT_EQ(Has(silver), before + 500);
    ben.Ask(ask::CDK_EXCHANGE, {.cdk_code = "MIST"});
    EXPECT_EQ(ben.Told(answer::UPDATE_USER_DATA).resources[silver], before + 500);
}

// No client could show others.
TEST_F(AccountTogether, TheCodesOfTheContentBringThingsThatExist) {
    const GiftCodes gifts = GiftCodes::Read(ContentFolder());
    const auto& items = service.tables.Get<ItemConfigVO>().item;
    EXPECT_FALSE(gifts.codes.empty());
    for (const GiftCode& gift : gifts.codes)
        for (const S2C_ItemReward& item : gift.items) EXPECT_TRUE(items.Has(item.id)) << gift.code;
    EXPECT_FALSE(SampleContent().files.contains("brenkvale/res/gift_codes.bytes"));
}

TEST_F(AccountTogether, NothingStaysOfWhoDeletesHisAccount) {
    const std::string pass = players.PassFor(anna.id);
    players.BindPhone(anna.id, "13800000001");
    EXPECT_TRUE(players.Delete(pass));
    EXPECT_TRUE(players.Delete(pass)) << "she has missed the answer";
    EXPECT_FALSE(players.Delete(std::to_string(ben.id) + "-1"));
    EXPECT_FALSE(players.Owner(pass));
    EXPECT_FALSE(players.SignIn("anna", ""));
    EXPECT_NE(players.ByPhone("13800000001"), anna.id);
    EXPECT_THAT(players.Ids(), testing::Not(testing::Contains(anna.id)));
    anna.Ask(ask::UPDATE_USER_NAME, {.name = "still here"});
    EXPECT_EQ(players.Find(anna.id)->character.name, "已注销") << "others who know him see that";
    EXPECT_TRUE(players.Register("anna", "new")) << "her name is free again";
}

}  // namespace
}  // namespace game
