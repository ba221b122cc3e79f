#include "base/storage/json_manager.h"

#include <gtest/gtest.h>
#include <limits>

#include "base/serialization/own_records.h"
#include "engine/core/error.h"

namespace tolvi {
namespace {

struct Hero {
    int32_t id = 0;
    std::string name;

    static const RecordType Type;
    bool operator==(const Hero&) const = default;
};
RECORD(Hero, id, name);

struct Everything {
    bool flag = false;
    int64_t time = 0;
    float part = 0;
    engine::Fixed speed;
    engine::BigInt damage;
    Hero leader;
    Row<Hero> guest;
    std::optional<std::string> token;
    std::vector<std::vector<int32_t>> waves;
    OrderedSet<std::string> tags;
    OrderedMap<int32_t, Hero> heroes;

    static const RecordType Type;
    bool operator==(const Everything&) const = default;
};
RECORD(Everything, flag, time, part, speed, damage, leader, guest, token, waves, tags, heroes);

engine::BigInt Big(std::string_view digits) {
    engine::BigInt number;
    EXPECT_TRUE(engine::BigInt::Parse(digits, number));
    return number;
}

TEST(JsonManager, WritesFieldsInOrderAndReadsThemBack) {
    Everything value;
    value.flag = true;
    value.time = std::numeric_limits<int64_t>::min();
    value.part = 0.1F;
    value.speed = engine::Fixed::FromRaw(-5);
    value.damage = Big("-123456789012345678901234567890");
    value.leader = {7, "\"名\"\n"};
    value.waves = {{1, 2}, {}, {3}};
    value.tags = {"b", "a"};
    value.heroes = {{20, {1, "x"}}, {10, {2, ""}}};
    const std::string text = JsonManager::JsonVoToString(value);
    EXPECT_EQ(
        text,
        R"({"flag":true,"time":-9223372036854775808,"part":0.1,"speed":"-5",)"
        R"("damage":"-123456789012345678901234567890","leader":{"id":7,"name":"\"名\"\n"},"guest":null,"token":null,)"
        R"("waves":[[1,2],[],[3]],"tags":["b","a"],)"
        R"("heroes":{"20":{"id":1,"name":"x"},"10":{"id":2,"name":""}}})");
    EXPECT_EQ(JsonManager::StringToVO<Everything>(text), value);
    value.guest.Create().id = 3;
    value.token = "";
    EXPECT_EQ(JsonManager::StringToVO<Everything>(JsonManager::JsonVoToString(value)), value);

    // Never broken JSON, whatever the values.
    EXPECT_EQ(JsonManager::JsonVoToString(std::string("a\xFF")), "\"a\uFFFD\"");
    EXPECT_EQ(JsonManager::JsonVoToString(std::numeric_limits<float>::infinity()), "null");
}

TEST(JsonManager, TakesWhatItKnows) {
    const auto hero = JsonManager::StringToVO<Hero>(R"({"level":[{"a":1}],"name":"x","NAME":"y"})");
    EXPECT_EQ(hero, (Hero{0, "x"}));
    EXPECT_FALSE(JsonManager::StringToVO<Hero>(""));
    EXPECT_FALSE(JsonManager::StringToVO<Hero>(" null "));
    EXPECT_EQ(JsonManager::StringToVO<int32_t>("12"), 12);
    EXPECT_EQ(JsonManager::StringToVO<std::vector<std::string>>(R"(["a",null])"),
              (std::vector<std::string>{"a", ""}));
    for (const std::string_view digits : {"12345678901234567890123", "-7", "18446744073709551615"}) {
        const std::string plain(digits);
        EXPECT_EQ(JsonManager::StringToVO<engine::BigInt>(plain), Big(digits));
        EXPECT_EQ(JsonManager::StringToVO<engine::BigInt>('"' + plain + '"'), Big(digits));
    }
    EXPECT_EQ(JsonManager::StringToVO<engine::Fixed>("\" +5 \""), engine::Fixed::FromRaw(5));
}

TEST(JsonManagerUntrusted, RefusesWhatDoesNotFit) {
    const std::string deep(1'000'000, '[');
    const std::string_view texts[] = {"{",
                                      "{} x",
                                      "[1]",
                                      "7",
                                      R"({"id":"x"})",
                                      R"({"id":2147483648})",
                                      R"({"id":1.5})",
                                      R"({"id":{}})",
                                      R"({"name":[]})",
                                      "{\"name\":\"\xFF\"}",
                                      deep};
    for (const std::string_view text : texts) {
        EXPECT_THROW(JsonManager::StringToVO<Hero>(text), engine::Error) << text.substr(0, 40);
    }
    // What is wrong, but never the value: it may be a password.
    try {
        JsonManager::StringToVO<Everything>(R"({"leader":{"id":"secret"}})");
        FAIL();
    } catch (const engine::Error& problem) {
        EXPECT_STREQ(problem.what(), "Everything.leader: Hero.id: the JSON has no number");
    }
    EXPECT_THROW(JsonManager::StringToVO<engine::Fixed>("5"), engine::Error);
    EXPECT_THROW(JsonManager::StringToVO<engine::BigInt>("1e5"), engine::Error);
    const std::string map = R"({"1":{},"1":{}})";
    EXPECT_THROW((JsonManager::StringToVO<OrderedMap<int32_t, Hero>>(map)), engine::Error);
}

}  // namespace
}  // namespace tolvi
