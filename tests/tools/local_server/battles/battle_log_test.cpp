#include "tools/local_server/battles/battle_log.h"

#include <gmock/gmock.h>

#include "net/messages/battle.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/together.h"

namespace game {
namespace {

using testing::ElementsAre;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct BattleLogTest : Together {
    S2C_BattleRecords Page(Guest& reader, int32_t player, int32_t page = 1) {
        return reader.Ask(ask::BATTLE_RECORDS, answer::BATTLE_RECORDS, {.session_id = player, .page = page});
    }
    std::vector<S2C_BattleRecordDetailPlayer> Fighters(Guest& reader, int32_t player,
                                                       const std::string& battle) {
        return reader
            .Ask(ask::BATTLE_RECORD_DETAIL, answer::BATTLE_RECORD_DETAIL,
                 {.session_id = player, .room_uuid = battle})
            .battle_record_list;
    }
};

TEST_F(BattleLogTest, ARoomsBattleTellsWhatEverybodyDid) {
    for (const Guest* guest : {&anna, &ben}) {
        players.Change(guest->id, [&](Player& player) {
            player.character.peerage_info.peerage_level = 3;
            player.character.peerage_hide = guest == &ben;
        });
    }
    Meet();
    Begin();
    C2S_SendGVEBattleResult result{.is_win = true, .wave_index = 13, .end_frame = 30 * 61};
    result.battle_records[anna.id].battle_record = {
        .total_gold = 700,
        .details = {{.hero_id = 600200, .star = 1, .damage = 5},
                    {.hero_id = 600100, .damage = 90, .equips = {{.equip_id = 3, .level = 1}}}}};
    result.battle_records[ben.id].battle_record = {.total_gold = 300};
    for (Guest* guest : {&anna, &ben}) {
        guest->AskById(ask::BATTLE_RESULT, result);
        guest->AskById(ask::BATTLE_RESULT, result);  // lost on the way, and sent again
    }

    const S2C_BattleRecords page = Page(ben, anna.id);
    EXPECT_EQ(page.target_session_id, anna.id);
    ASSERT_EQ(page.records.size(), 1u) << "it counts once";
    const S2C_BattleRecord& record = page.records[0];
    EXPECT_EQ(record.type, 1);
    EXPECT_EQ(record.level_id, four_seats);
    EXPECT_EQ(record.result, 0) << "won";
    EXPECT_EQ(record.wave_index, 12) << "behind the last boss somebody comes for points";
    EXPECT_EQ(record.use_time, 61'000);
    EXPECT_EQ(record.name, "anna");
    ASSERT_EQ(record.heros.size(), 2u);
    EXPECT_EQ(record.heros[0].hero_id, 600100) << "the best one first";

    const auto fighters = Fighters(ben, anna.id, record.room_id);
    ASSERT_EQ(fighters.size(), 4u) << "two of them robots";
    int32_t robots = 0;
    for (const S2C_BattleRecordDetailPlayer& fighter : fighters) {
        robots += fighter.target_session_id < 0;
        if (fighter.target_session_id == anna.id) {
            EXPECT_EQ(fighter.details[0].equips.size(), 1u);
            EXPECT_EQ(fighter.peerage_info.peerage_level, 3);
        } else if (fighter.target_session_id == ben.id) {
            EXPECT_EQ(fighter.total_gold, 300);
            EXPECT_EQ(fighter.peerage_info.peerage_level, 0) << "he hides it";
        }
    }
    EXPECT_EQ(robots, 2);
    ASSERT_EQ(Page(anna, ben.id).records.size(), 1u);
    EXPECT_EQ(Page(anna, ben.id).records[0].time, record.time) << "though he has told of it later";
}

// Their clients tell of its end one after the other.
TEST_F(BattleLogTest, TwoReadTheSameOfTheirBattle) {
    service.rooms.wants_time = true;
    for (const bool is_win : {true, false}) {
        Meet();
        Begin();
        service.rooms.relay.speed = 100;
        Pass(std::chrono::seconds(6));
        for (Guest* guest : {&anna, &ben}) {
            const int32_t end = service.rooms.relay.FrameOf(guest->id);
            guest->AskById(ask::BATTLE_RESULT,
                           C2S_SendGVEBattleResult{.is_win = is_win, .wave_index = 7, .end_frame = end});
            Pass(std::chrono::milliseconds(33));
        }
        const S2C_BattleRecord of_anna = Page(anna, anna.id).records.at(0);
        const S2C_BattleRecord of_ben = Page(ben, ben.id).records.at(0);
        EXPECT_EQ(of_anna.result, is_win ? 0 : 1);
        EXPECT_EQ(of_anna.wave_index, 7);
        EXPECT_GT(of_anna.use_time, 0);
        const auto facts = [](const S2C_BattleRecord& one) {
            return std::tuple(one.room_id, one.result, one.wave_index, one.use_time, one.time);
        };
        EXPECT_EQ(facts(of_anna), facts(of_ben));
    }
}

TEST_F(BattleLogTest, ABattleAloneTellsHowLongItTookAndOfItsHeroes) {
    // It's over when the server hears of it.
    anna.Ask(ask::SINGLE_PROLOGUE_START_CHALLENGE, {.level = 1});
    const std::string uid = anna.Told(answer::SINGLE_PROLOGUE_START_CHALLENGE).value;
    C2S_SendGVEBattleResult result{.is_win = false, .wave_index = 3, .end_frame = 95 * 30};
    result.battle_records[anna.id].battle_record = {.total_gold = 40,
                                                    .details = {{.hero_id = 600100, .damage = 7}}};
    anna.Ask(ask::SINGLE_PROLOGUE_CHALLENGE_RESULT, {.battle_uid = uid, .result = result});

    const S2C_BattleRecords page = Page(anna, anna.id);
    ASSERT_EQ(page.records.size(), 1u);
    EXPECT_EQ(page.records[0].type, static_cast<int32_t>(GameMode::single_prologue));
    EXPECT_EQ(page.records[0].result, 1);
    EXPECT_EQ(page.records[0].use_time, 95'000);
    EXPECT_EQ(page.records[0].heros.size(), 1u);
    EXPECT_EQ(Fighters(anna, anna.id, uid).at(0).total_gold, 40);

    const auto seen_rank = [&] { return Fighters(ben, anna.id, uid).at(0).peerage_info.peerage_level; };
    players.Change(anna.id, [](Player& player) { player.character.peerage_info.peerage_level = 3; });
    EXPECT_EQ(seen_rank(), 3);
    anna.Ask(ask::PEERAGE_HIDE_SETTING, {.bool_value = true});
    EXPECT_EQ(seen_rank(), 0) << "she hides it";
}

// Of a raid no client tells how long it took.
TEST_F(BattleLogTest, ARaidIsAsLongForEverybody) {
    Meet();
    Begin();
    const std::string uid = service.rooms.Of(anna.id)->battle_uid;
    Pass(std::chrono::seconds(10));
    for (Guest* guest : {&anna, &ben}) {
        LogBattle(service.For(guest->id), uid, {.mode = GameMode::raid});
        EXPECT_EQ(Page(*guest, guest->id).records.at(0).use_time, 10'000);
    }
}

TEST_F(BattleLogTest, SamplePlayersHaveFoughtPageByPage) {
    constexpr int32_t sample = 90001;
    std::set<std::string> known;
    int64_t last = std::numeric_limits<int64_t>::max();
    const int32_t pages = Page(anna, sample).all_page;
    for (int32_t page = 1; page <= pages; ++page) {
        for (const S2C_BattleRecord& record : Page(anna, sample, page).records) {
            EXPECT_TRUE(known.insert(record.room_id).second);
            EXPECT_LT(record.time, last) << "the latest come first";
            last = record.time;
            EXPECT_GE(record.heros.size(), 5u);
            EXPECT_FALSE(Fighters(anna, sample, record.room_id).empty());
        }
    }
    EXPECT_EQ(known.size(), 25u);
    EXPECT_TRUE(Page(anna, sample, pages + 1).records.empty());
    EXPECT_TRUE(Page(anna, 4711).records.empty()) << "nobody";
    EXPECT_TRUE(Fighters(anna, sample, "no such battle").empty());
}

}  // namespace
}  // namespace game
