/*
 * Tests the store of players: what they are given, how they rise through levels, and how all of it
 * lasts in a file. Changes go through Change, which hands the stored player to a function, while
 * Find gives the state to check. BeginWith sets what new players start with and brings those
 * already stored up to date. Tests of the file open it a second time, often while the first store
 * is still open, to prove that the data is really there. Others run several stores on one file in
 * threads, take over the older JSON format or make sure that a file which can't be read is left as
 * it was.
 */
#include "tools/local_server/players.h"

#include <filesystem>
#include <future>
#include <limits>
#include <sqlite3.h>

#include "engine/core/error.h"
#include "engine/io/files.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/friends.h"
#include "net/messages/items.h"
#include "net/messages/mail.h"
#include "tests/support/temporary_folder.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

TEST(Players, KeepWhatTheyAreGiven) {
    const test::TemporaryFolder folder;
    // Reduces messages to their types, so that one comparison covers both which are sent and their
    // order.
    const auto types = [](const Messages& messages) {
        std::vector<int32_t> types;
        for (const Said& message : messages) types.push_back(ReplyOf(message).type);
        return types;
    };
    // Outlives the block below, whose end closes the first store; what is checked afterwards comes
    // from the file alone.
    int32_t id = 0;
    {
        Players players(folder / "players.json");
        players.BeginWith(SampleStart());
        id = *players.Register("anna", "secret");
        // More than 32 bits can hold, so a count cut short anywhere on the way to the file would
        // show.
        const S2C_UserResourcesVO gold{.type = 1, .count = 5'000'000'000};
        const S2C_ItemReward items[] = {{100001, 3}, {600100, 1}, {600101, 1}, {100133, 50}};
        using namespace S2C_MESSAGE_TYPE;
        const auto give = [&](std::span<const S2C_UserResourcesVO> resources,
                              std::span<const S2C_ItemReward> items) {
            Messages messages;
            players.Change(id, [&](Player& player) { messages = Players::Give(player, resources, items); });
            return messages;
        };
        EXPECT_EQ(types(give({&gold, 1}, items)),
                  (std::vector<int32_t>{UPDATE_USER_DATA, PACKAGE_BASE_SYNC, PACKAGE_GVE_HERO_SYNC,
                                        RESOURCES_CHANGE}));
        // The same items once more: the 3 of 100001 become 6, and the hero, who is there already,
        // turns into a card.
        give({}, items);
        const S2C_UserResourcesVO unknown{.type = 1'000'000, .count = 1};
        // The gold in front of the unknown resource must not stay. With the 1,000 from the start
        // the total is 5,000,001,000 further down; had the failed gift been kept in part, it would
        // be 5,000,000,000 higher.
        EXPECT_THROW(give(std::vector{gold, unknown}, {}), engine::Error);
    }
    const Player player = *Players(folder / "players.json").Find(id);
    EXPECT_EQ(player.character.resources[1], 5'000'001'000);
    EXPECT_EQ(player.items.item_package.back().pid, 100001);
    EXPECT_EQ(player.items.item_package.back().num, 6);
    EXPECT_EQ(player.heroes.exp_pool, 600);
    const S2C_GveHeroInfo& hero = *player.heroes.gve_card_package.Find(600100);
    EXPECT_EQ(hero.count, -1);
    EXPECT_EQ(hero.hero_card_num, 1);  // the second time
    // A hero brings a skin with his own id, so 600100 is in the list next to the skin 600101 that
    // was given.
    const std::vector<int32_t>& skins = player.heroes.hero_have_skin_ids;
    EXPECT_EQ(std::vector(skins.end() - 2, skins.end()), (std::vector{600100, 600101}));
}

// Both an item and a hero's cards are filled to the limit of 32 bits and then get 3 more. The sums
// have to stop at the limit; wrapping around would leave the player with a negative number.
TEST(Players, NeverHaveLessBecauseTheyGetMore) {
    constexpr int32_t most = std::numeric_limits<int32_t>::max();
    Players players("");
    const int32_t id = *players.Register("anna", "");
    const S2C_ItemReward items[] = {{100001, most}, {600100, most}, {100001, 3}, {600100, 3}};
    players.Change(id, [&](Player& player) { Players::Give(player, {}, items); });
    const Player player = *players.Find(id);
    EXPECT_EQ(player.items.item_package.back().num, most);
    EXPECT_EQ(player.heroes.gve_card_package.Find(600100)->hero_card_num, most);
}

TEST(Players, KeepASkinForAHeroWhoIsStillToCome) {
    constexpr int32_t hero = 600100, skin = 600101;
    Players players("");
    const int32_t id = *players.Register("anna", "");
    const auto give = [&](int32_t item) {
        players.Change(id, [&](Player& player) {
            // Takes the hero away before the skin is given, so that the skin certainly comes
            // first. When the hero himself is given, 0 is passed and he isn't touched.
            player.heroes.gve_card_package.Remove(item == skin ? hero : 0);
            Players::Give(player, {}, std::vector<S2C_ItemReward>{{.id = item, .count = 1}});
        });
        return players.Find(id)->heroes;
    };
    const S2C_GveHeroesPackage before = give(skin);
    EXPECT_FALSE(before.gve_card_package.Has(hero));
    // The skin is kept once in the player's list although there is no hero to wear it.
    EXPECT_EQ(std::ranges::count(before.hero_have_skin_ids, skin), 1);
    const S2C_GveHeroInfo own = give(hero).gve_card_package.At(hero);
    // The hero arrives in his own skin, and the one that waited for him is his to choose but isn't
    // put on.
    EXPECT_EQ(own.wear_skin_id, hero);
    EXPECT_TRUE(own.have_skin_map.Has(skin));
}

// Each entry holds the experience needed to leave a level and the reward for reaching it. The last
// one needs none, as there is no level after it.
TEST(Players, RiseThroughLevelsWithWhatTheseBring) {
    Players players("");
    players.BeginWith(SampleStart(),
                      {{.experience = 100},
                       {.experience = 200, .resources = {{.type = 1, .count = 5}}},
                       {.resources = {{.type = 1, .count = 2}}, .items = {{.id = 100001, .count = 2}}}});
    const int32_t id = *players.Register("anna", "");
    const auto give = [&](int64_t experience) {
        Messages messages;
        const S2C_UserResourcesVO resource{.type = 19, .count = experience};
        players.Change(id, [&](Player& player) { messages = Players::Give(player, {&resource, 1}, {}); });
        return ReplyOf(messages.back());
    };
    // One short of the 100 for the second level, so only the resources change.
    EXPECT_EQ(give(99).type, S2C_MESSAGE_TYPE::RESOURCES_CHANGE);
    // 99 and 211 make 310: 100 lead to level 2, 200 more to level 3, and 10 are left over.
    const S2C_MessageVO reached = give(211);
    ASSERT_EQ(reached.type, S2C_MESSAGE_TYPE::PUSH_USER_UP_LEVEL);
    const auto& info = reached.GetData<S2C_UserLevelInfo>();
    EXPECT_EQ(info.level, 3);
    EXPECT_EQ(info.exp, 10);
    ASSERT_EQ(info.up_level_reward_resource.size(), 1) << "those of both levels in one entry";
    // 5 for the second level and 2 for the third. Together with the 1,000 from the start they give
    // the 1,007 below.
    EXPECT_EQ(info.up_level_reward_resource.front().count, 7);
    EXPECT_EQ(info.up_level_reward_items.size(), 1);
    EXPECT_EQ(players.Find(id)->character.resources[1], 1007);
}

// One by one, all at once, or before there was any of this: it comes to the same.
TEST(Players, HaveRunesThatGrowWithThem) {
    constexpr int32_t experience = 19, needed = 100;
    const std::vector<PlayerLevel> levels(60, {.experience = needed});
    Players players("");
    players.BeginWith(SampleStart(), levels);
    // Gives exactly the experience for so many levels in one go and returns the runes the player
    // was told of, or nothing when no message had them.
    const auto rise = [&](int32_t id, int32_t times) {
        Messages messages;
        const S2C_UserResourcesVO resource{.type = experience, .count = needed * times};
        players.Change(id, [&](Player& player) { messages = Players::Give(player, {&resource, 1}, {}); });
        std::optional<S2C_RunePackage> told;
        for (const Said& message : messages) {
            const S2C_MessageVO reply = ReplyOf(message);
            if (reply.type == S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC) told = reply.GetData<S2C_RunePackage>();
        }
        return told;
    };
    const auto runes_of = [&](int32_t id) {
        std::vector<int32_t> runes;  // their levels, from the first one on
        for (const S2C_RuneInfo& rune : players.Find(id)->runes.rune_map.Values())
            runes.push_back(rune.level);
        return runes;
    };
    const int32_t anna = *players.Register("anna", "");
    int32_t next = 0;
    const auto somebody = [&] { return *players.Register(std::to_string(++next), ""); };
    // Levels at which something changes, with the runes expected there. At 10 the third rune
    // rises; at 20 the second rises and a fourth joins at level 1; at 30 the fourth rises, at 40
    // the first, at 50 the third and at 60 the second. Levels 9 and 19 show that nothing happens
    // just before.
    const struct {
        int32_t level;
        std::vector<int32_t> runes;
    } cases[] = {{9, {1, 1, 1}},     {10, {1, 1, 2}},    {19, {1, 1, 2}},    {20, {1, 2, 2, 1}},
                 {30, {1, 2, 2, 2}}, {40, {2, 2, 2, 2}}, {50, {2, 2, 3, 2}}, {60, {2, 3, 3, 2}}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.level);
        // Anna goes on from the level of the case before, one level at a time. She has to be told
        // of her runes exactly when they differ from those before, neither silently changed nor
        // bothered for nothing.
        while (players.Find(anna)->character.level < one.level) {
            const S2C_RunePackage before = players.Find(anna)->runes;
            const std::optional<S2C_RunePackage> told = rise(anna, 1);
            const S2C_RunePackage after = players.Find(anna)->runes;
            EXPECT_EQ(told, after == before ? std::nullopt : std::optional(after));
        }
        EXPECT_EQ(runes_of(anna), one.runes);
        // Three newcomers for each case: one rises in a single step, two get their level by hand
        // and so miss the runes that belong to it.
        const int32_t quick = somebody(), older = somebody(), oldest = somebody();
        // From level 1 it takes one rise less than the level. Up to 9 the runes stay as they
        // began, so there is no message.
        EXPECT_EQ(rise(quick, one.level - 1).has_value(), one.level >= 10);
        EXPECT_EQ(runes_of(quick), one.runes);
        for (const int32_t id : {older, oldest}) {
            players.Change(id, [&](Player& player) {
                player.character.level = one.level;
                // One keeps the runes of a beginner, the other has none at all, like a record from
                // before there were runes.
                if (id == oldest) player.runes = {};
            });
        }
        // Beginning again catches up with those already stored, by their level; without this call
        // both would stay behind.
        players.BeginWith(SampleStart(), levels);
        EXPECT_EQ(runes_of(older), one.runes);
        EXPECT_EQ(runes_of(oldest), one.runes);
    }
}

// Those of earlier runs get the heroes, without whom they couldn't fight, and keep their own as they are.
TEST(Players, BeginWithTheHeroesOfTheFirstBattle) {
    Players players("");
    const int32_t old = *players.Register("anna", "");
    // Replaces whatever he got at registration by two heroes at levels that new ones don't have,
    // so that an overwritten hero would show.
    players.Change(old, [](Player& player) {
        player.heroes.gve_card_package = {{600200, {.level = 3}}, {603600, {.level = 7}}};
    });
    players.BeginWith(SampleStart());
    const S2C_GveHeroesPackage kept = players.Find(old)->heroes;
    const S2C_GveHeroesPackage fresh = players.Find(*players.Register("ben", ""))->heroes;
    EXPECT_EQ(fresh.gve_card_package.Count(), 9);
    // The start brings 9 heroes. One of his two is among them and the other isn't, which makes 10
    // and no hero twice.
    EXPECT_EQ(kept.gve_card_package.Count(), 10);
    EXPECT_EQ(kept.gve_card_package.Find(603600)->level, 7);
    for (const auto& [id, hero] : fresh.gve_card_package) {
        EXPECT_EQ(hero.wear_skin_id, id);
        EXPECT_TRUE(kept.gve_card_package.Has(id)) << id;
    }
}

// What is kept for each player under this name, while the next one is shared by all of them. Both
// names also occur as keys in the older file below, and have to match it for the old data to be
// found.
constexpr Kept<S2C_MailList> mailbox{"mail"};
constexpr Common<S2C_FriendList> club{"club"};

// Players were numbered from 1 once, and devices still have passes of that time.
constexpr std::string_view older = R"({"secret":"0123","players":[
        {"id":1,"account":"anna","character":{"session_id":1,"name":"安娜"}},
        {"id":2,"account":"ben","character":{"session_id":2,"name":"本"},
         "kept":{"mail":"{\"mails\":[{\"mail_id\":\"七\"}]}"}}],
        "common":{"club":"{\"all_page\":7}"}})";

// Follows the second player out of the older file: his number 2 becomes 10002, his mail and
// character move along, and a pass with the old number still leads to him.
TEST(Players, OfOlderFilesComeBackUnderNewNumbers) {
    const test::TemporaryFolder folder;
    engine::WriteTextFile(folder / "players.json", older);
    Players players(folder / "players.json");
    EXPECT_EQ(players.Find(10002, mailbox).mails.at(0).mail_id, "七");
    EXPECT_EQ(players.Find(club).all_page, 7);
    const std::optional<int32_t> ben = players.Owner("2-fe899b9e522556882a17281e11b6793e");
    ASSERT_EQ(ben, 10002);
    // The number is also written inside the character, where it has to change too.
    EXPECT_EQ(players.Find(*ben)->character.session_id, 10002);
    EXPECT_EQ(players.Find(*ben)->character.name, "本");
    EXPECT_EQ(players.Owner(players.PassFor(*ben)), ben);
    // The part after the number belongs to that number. Put behind another one, or behind a
    // negative number, it fits nobody.
    EXPECT_FALSE(players.Owner("1-fe899b9e522556882a17281e11b6793e"));
    EXPECT_FALSE(players.Owner("-2-fe899b9e522556882a17281e11b6793e"));

    // Whoever has seen one of his passes is out with the next password.
    const std::string known = players.PassFor(*ben);
    players.SetPassword(*ben, "secret");
    EXPECT_FALSE(players.Owner("2-fe899b9e522556882a17281e11b6793e"));
    EXPECT_FALSE(players.Owner(known));
    const std::string pass = players.PassFor(*ben);
    // A second store on the same file accepts the new pass, so the password was written before
    // SetPassword returned.
    EXPECT_EQ(Players(folder / "players.json").Owner(pass), ben);
    // An outdated pass can't delete the player, so this has to come before the real deletion to
    // mean anything.
    EXPECT_FALSE(players.Delete(known));
    EXPECT_TRUE(players.Delete(pass));
    EXPECT_TRUE(players.Delete(pass)) << "a repeated request";
    EXPECT_TRUE(Players(folder / "players.json").Find(*ben, mailbox).mails.empty());
    // The older file is only read. Even a deletion after the takeover leaves it as it was.
    EXPECT_EQ(engine::ReadTextFile(folder / "players.json"), older);
}

TEST(Players, AreNeverWrittenOverAnythingElse) {
    // Works on the file through SQLite directly, past the store, to bring about states that the
    // store itself wouldn't write.
    const auto run = [](const std::string& file, const char* text) {
        sqlite3* database = nullptr;
        sqlite3_open(file.c_str(), &database);
        EXPECT_EQ(sqlite3_exec(database, text, nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(database);
    };
    // Each case makes one kind of file that must be refused. The first four spoil the database;
    // the last one leaves it out and cuts the older JSON file off after 200 bytes.
    const struct {
        const char* what;
        std::function<void(const std::string& database, const std::string& older)> make;
    } cases[] = {
        {"damaged",
         [](const auto& file, const auto&) { engine::WriteTextFile(file, std::string(5000, 'x')); }},
        {"of others", [&](const auto& file, const auto&) { run(file, "CREATE TABLE recipes(name TEXT)"); }},
        {"newer",
         [&](const auto& file, const auto&) {
             // The store makes a proper file first and is closed at the end of the block, after
             // the statement below has changed nothing but the version.
             const Players players(file);
             run(file, "PRAGMA user_version = 2");
         }},
        {"broken record",
         [&](const auto& file, const auto&) {
             Players(file).Register("anna", "");
             run(file, "UPDATE records SET text = '{' WHERE name = 'character'");
         }},
        {"older and damaged",
         [](const auto&, const auto& file) { engine::WriteTextFile(file, older.substr(0, 200)); }}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        const test::TemporaryFolder folder;
        const std::string database = folder / "players.db", file = folder / "players.json";
        one.make(database, file);
        // Empty when there is no database yet, which is so only in the last case.
        const auto before = engine::ReadFile(database);
        EXPECT_THROW(Players{file}, engine::Error);
        if (before) {
            // The refusal must not have touched a single byte, as the file may belong to somebody
            // else or still be rescued.
            EXPECT_EQ(engine::ReadFile(database), before);
            continue;
        }
        // Once the older file is whole again, both of its players have to arrive. A database left
        // behind by the failed attempt, taken for a finished one, would hide them.
        engine::WriteTextFile(file, older);
        EXPECT_EQ(Players(file).Ids().size(), 2u) << "nothing was half done";
    }
}

// Two windows: each has a server of its own, and both have the player's accounts.
TEST(PlayersThreads, OfSeveralServersShareOneFile) {
    const test::TemporaryFolder folder;
    constexpr int rounds = 20;
    // One window: opens the shared file, registers a player and changes him 20 times while the
    // other does the same. Returns the pass, which has to be good in other stores too.
    const auto serve = [&](const std::string& name) {
        Players players(folder / "players.json");
        const int32_t id = *players.Register(name, "");
        for (int i = 0; i < rounds; ++i)
            players.Change(id, [](Player& player) { ++player.character.like_count; });
        return players.PassFor(id);
    };
    // Opened before the others write anything, so it must look at the file again to find their
    // players.
    Players early(folder / "players.json");
    std::future<std::string> anna = std::async(std::launch::async, serve, "anna");
    std::future<std::string> ben = std::async(std::launch::async, serve, "ben");
    for (const std::string& pass : {anna.get(), ben.get()}) {
        const std::optional<int32_t> id = early.Owner(pass);
        ASSERT_TRUE(id);
        // All 20 changes have to be there; if one store wrote back old data over the other's, some
        // would be lost.
        EXPECT_EQ(early.Find(*id)->character.like_count, rounds);
    }
    // An account name is taken for all stores, also when another one registered it.
    EXPECT_FALSE(early.Register("anna", ""));
}

// A file that is in use isn't tidied up by being closed.
TEST(PlayersThreads, DontLetTheLogGrowForEver) {
    const test::TemporaryFolder folder;
    constexpr size_t much = 5'000'000;
    // Stays open during the block below, so the store in there isn't the last one to close the
    // file.
    const Players others(folder / "players.json");
    {
        Players players(folder / "players.json");
        const int32_t id = *players.Register("anna", "");
        players.Change(id, [](Player& player) { player.character.name = std::string(much, 'a'); });
    }
    // The long name must have reached the database itself. If it were only in the log beside it,
    // this file would still be small.
    EXPECT_GT(std::filesystem::file_size(folder / "players.db"), much);
}

TEST(PlayersThreads, OfOlderFilesAreTakenOverOnce) {
    const test::TemporaryFolder folder;
    engine::WriteTextFile(folder / "players.json", older);
    // Declared after the folder and so destroyed before it: the futures of std::async wait for
    // their threads, which use the folder until they end.
    std::vector<std::future<std::string>> servers;
    for (const char* const name : {"cleo", "dan", "eve", "finn"}) {
        // The name is captured by value because the loop goes on while the thread is running.
        servers.push_back(std::async(std::launch::async, [&folder, name] {
            Players players(folder / "players.json");
            return players.PassFor(*players.Register(name, ""));
        }));
    }
    std::vector<std::string> passes;
    for (auto& server : servers) passes.push_back(server.get());
    const Players players(folder / "players.json");
    for (const std::string& pass : passes) EXPECT_TRUE(players.Owner(pass)) << pass;
    // The 2 players of the older file and the 4 new ones. A second takeover could bring the old
    // ones in twice or wipe out somebody just registered.
    EXPECT_EQ(players.Ids().size(), 6u);
}

// Find inside a Change of the same store throws instead of waiting for ever. The count is raised
// before that, so the final 1 instead of 2 shows that the failed change was dropped and that the
// store can still be used.
TEST(Players, AreNotAskedForWithinAChange) {
    Players players("");
    const int32_t anna = *players.Register("anna", "");
    const auto like = [&](bool asks) {
        players.Change(anna, [&](Player& player) {
            ++player.character.like_count;
            if (asks) players.Find(anna);
        });
    };
    EXPECT_THROW(like(true), engine::Error) << "it would wait for itself";
    like(false);
    EXPECT_EQ(players.Find(anna)->character.like_count, 1);
}

}  // namespace
}  // namespace game
