#include "tools/local_server/local_server.h"

#include <future>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <set>

#include "base/serialization/byte_buf.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/records/heroes.h"
#include "config/records/player.h"
#include "engine/core/error.h"
#include "engine/io/files.h"
#include "engine/io/http.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/friends.h"
#include "net/messages/mail.h"
#include "net/messages/rooms.h"
#include "net/messages/story.h"
#include "tests/support/table_file.h"
#include "tests/support/temporary_folder.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/refusals.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using far_end::GameServer;

// What a client sends, as the server gets it.
GameServer::Message Request(int32_t type, const Payload& data, std::string token = {}, int connection = 1) {
    const C2S_Message_VO request{.token = std::move(token), .type = type, .data = data};
    tolvi::ByteBuf buffer(request.bit_length());
    request.write(buffer);
    const engine::ByteView bytes = buffer.GetRaw();
    return {.content = {bytes.begin(), bytes.end()}, .connection = connection};
}

S2C_MessageVO Reply(const GameServer::Bytes& bytes) {
    tolvi::ByteBuf buffer(bytes, tolvi::ByteBuf::Content::Borrowed);
    int32_t type = 0;
    int64_t time = 0;
    buffer.Read(type);
    buffer.Read(time);
    return S2C_MessageVO(type, time, buffer);
}

TEST(GameService, LetsInWhoHasAnAccountAndKeepsTheCharacter) {
    const test::TemporaryFolder folder;
    const std::string file = folder / "players.json";
    std::string pass;
    {
        Players players(file);
        GameService service(players);
        pass = players.PassFor(*players.Register("anna", "secret"));
        EXPECT_FALSE(players.Register("anna", "other"));
        EXPECT_FALSE(players.SignIn("anna", "other"));
        EXPECT_EQ(players.SignIn("anna", "secret"), 10001);

        using namespace C2S_MESSAGE_TYPE;
        // Nobody gets in without a sign-in, or with a pass that was made up.
        EXPECT_EQ(Reply(service.Answer(Request(GAME_LOGIN, C2S_GameLoginVO{.user_id = 10001})).at(0)).type,
                  1000004);
        EXPECT_EQ(Reply(service.Answer(Request(LOGIN, C2S_ChannelLoginVO{.token = "10001-12"})).at(0)).type,
                  1000000);

        const S2C_MessageVO finish =
            Reply(service.Answer(Request(LOGIN, C2S_ChannelLoginVO{.token = pass})).at(0));
        EXPECT_EQ(finish.GetData<S2C_LoginFinish>().user_id, 10001);
        EXPECT_TRUE(finish.GetData<S2C_LoginFinish>().logged_servers.empty());
        const S2C_MessageVO in =
            Reply(service.Answer(Request(GAME_LOGIN, C2S_GameLoginVO{.user_id = 10001})).at(0));
        EXPECT_EQ(in.GetData<S2C_GameLogin>().session_id, 10001);
        service.Answer(Request(SET_USER_INFO, C2S_SetUserInfomation{.name = "安娜"}));
        service.Answer(Request(UPDATE_TUTORIAL, C2S_UpdateTutorial{.tutorial_steps = {1, 0, 4}}));
        // What needs no more than default values, what no family answers, and what is no request at all.
        const S2C_MessageVO friends = Reply(service.Answer(Request(GET_FRIEND_LIST, C2S_EmptyVO())).at(0));
        EXPECT_TRUE(friends.data.Is<S2C_FriendList>());
        EXPECT_TRUE(service.Answer(Request(RECORD_TUTORIAL_STEP, C2S_TutorialSteps())).empty());
        EXPECT_TRUE(service.Answer({.content = {1, 2, 3}}).empty());
        // A stranger gets no answer.
        EXPECT_TRUE(service.Answer(Request(GET_FRIEND_LIST, C2S_EmptyVO(), {}, 2)).empty());
    }
    Players players(file);
    EXPECT_EQ(players.Owner(pass), 10001);
    EXPECT_EQ(players.Find(10001)->character.name, "安娜");
    EXPECT_EQ(players.Find(10001)->character.tutorial_steps, (std::vector{1, 0, 4}));
}

NewPlayer SampleStart() {
    return NewPlayer(SampleContent().Resource("new_player.bytes"));
}

// A server with the sample tables, whom Anna asks.
class ServerTest : public testing::Test {
  protected:
    ServerTest() {
        players.BeginWith(SampleStart());
        anna = *players.Register("anna", "secret");
        service.tables = ServerTables(SampleContent());
    }

    Player Anna() const { return *players.Find(anna); }
    std::vector<S2C_MessageVO> AskAll(int32_t type, const Payload& data) {
        std::vector<S2C_MessageVO> replies;
        for (const Said& message : service.Answer(Request(type, data, players.PassFor(anna))))
            replies.push_back(Reply(message));
        return replies;
    }
    // What the last of the messages says.
    template <class Told>
    Told Ask(int32_t type, const Payload& data = C2S_EmptyVO()) {
        return AskAll(type, data).back().GetData<Told>();
    }

    Players players{""};
    GameService service{players, [](int, const Said&) {}};
    int32_t anna = 0;
};

// A family as one of the server's: it answers a request, greets, and keeps a record of its own.
constexpr Kept<S2C_MailList> mailbox{"mail"};

Messages Update(const Asked& asked, const C2S_UpdateMail& wanted) {
    asked.players.Change(asked.player, mailbox, [&](S2C_MailList& list, Player&) {
        list.mails.push_back({.mail_id = wanted.mail_id, .state = wanted.state});
    });
    return {Say(S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE, {.mail_id = wanted.mail_id})};
}
Messages Greet(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::MAIL_GET_ALL, asked.players.Find(asked.player, mailbox))};
}
constexpr ServerAnswer mail_answers[] = {On<C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, Update>()};
constexpr ServerFeature mail{.answers = mail_answers, .after_login = Greet};

TEST(ServerFeature, AnswersAndGreetsWithWhatItKeeps) {
    const test::TemporaryFolder folder;
    std::vector features(ServerFeatures().begin(), ServerFeatures().end());
    std::erase_if(features, [](const ServerFeature* feature) {
        return std::any_of(feature->answers.begin(), feature->answers.end(),
                           [](const ServerAnswer& row) { return row.request == mail_answers[0].request; });
    });
    features.push_back(&mail);
    const auto greeting = [&](const std::string& pass) {
        Players players(folder / "players.json");
        GameService service(players, {}, features);
        service.Answer(Request(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE,
                               C2S_UpdateMail{.mail_id = "\"七\"", .state = 2}, pass));
        return Reply(service.Answer(Request(C2S_MESSAGE_TYPE::GET_USER_DATA, C2S_GetUserInfo(), pass)).back())
            .GetData<S2C_MailList>()
            .mails;
    };
    std::string pass;
    {
        Players players(folder / "players.json");
        pass = players.PassFor(*players.Register("anna", "secret"));
    }
    EXPECT_EQ(greeting(pass).size(), 1);
    {
        // A build that doesn't know the family leaves what it keeps.
        Players players(folder / "players.json");
        players.SetPassword(*players.Owner(pass), "other");
    }
    const std::vector<S2C_MailVO> mails = greeting(pass);
    ASSERT_EQ(mails.size(), 2);
    EXPECT_EQ(mails[0].mail_id, "\"七\"");

    features.push_back(&mail);
    Players players("");
    EXPECT_THROW(GameService(players, {}, features), engine::Error);
}

TEST(Players, KeepWhatTheyAreGiven) {
    const test::TemporaryFolder folder;
    const auto types = [](const Messages& messages) {
        std::vector<int32_t> types;
        for (const Said& message : messages) types.push_back(Reply(message).type);
        return types;
    };
    int32_t id = 0;
    {
        Players players(folder / "players.json");
        players.BeginWith(SampleStart());
        id = *players.Register("anna", "secret");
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
        give({}, items);
        const S2C_UserResourcesVO unknown{.type = 1'000'000, .count = 1};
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
    const std::vector<int32_t>& skins = player.heroes.hero_have_skin_ids;
    EXPECT_EQ(std::vector(skins.end() - 2, skins.end()), (std::vector{600100, 600101}));
}

TEST(Players, RiseThroughLevelsWithWhatTheseBring) {
    Players players("");
    players.BeginWith(SampleStart(), {{.experience = 100},
                                      {.experience = 200, .resources = {{.type = 1, .count = 5}}},
                                      {.items = {{.id = 100001, .count = 2}}}});
    const int32_t id = *players.Register("anna", "");
    const auto give = [&](int64_t experience) {
        Messages messages;
        const S2C_UserResourcesVO resource{.type = 19, .count = experience};
        players.Change(id, [&](Player& player) { messages = Players::Give(player, {&resource, 1}, {}); });
        return Reply(messages.back());
    };
    EXPECT_EQ(give(99).type, S2C_MESSAGE_TYPE::RESOURCES_CHANGE);
    const S2C_MessageVO reached = give(211);
    ASSERT_EQ(reached.type, S2C_MESSAGE_TYPE::PUSH_USER_UP_LEVEL);
    const auto& info = reached.GetData<S2C_UserLevelInfo>();
    EXPECT_EQ(info.level, 3);
    EXPECT_EQ(info.exp, 10);
    EXPECT_EQ(info.up_level_reward_resource.size(), 1);
    EXPECT_EQ(info.up_level_reward_items.size(), 1);
    EXPECT_EQ(players.Find(id)->character.resources[1], 1005);
}

// Those of earlier runs get the heroes, without whom they couldn't fight, and keep their own as they are.
TEST(Players, BeginWithTheHeroesOfTheFirstBattle) {
    Players players("");
    const int32_t old = *players.Register("anna", "");
    players.Change(old, [](Player& player) {
        player.heroes.gve_card_package = {{600200, {.level = 3}}, {603600, {.level = 7}}};
    });
    players.BeginWith(SampleStart());
    const S2C_GveHeroesPackage kept = players.Find(old)->heroes;
    const S2C_GveHeroesPackage fresh = players.Find(*players.Register("ben", ""))->heroes;
    EXPECT_EQ(fresh.gve_card_package.Count(), 9);
    EXPECT_EQ(kept.gve_card_package.Count(), 10);
    EXPECT_EQ(kept.gve_card_package.Find(603600)->level, 7);
    for (const auto& [id, hero] : fresh.gve_card_package) {
        EXPECT_EQ(hero.wear_skin_id, id);
        EXPECT_TRUE(kept.gve_card_package.Has(id)) << id;
    }
}

using Battles = ServerTest;

// Each battle pays once, however often its end is told.
TEST_F(Battles, OfThePrologueBringWhatTheCampaignSays) {
    using namespace C2S_MESSAGE_TYPE;
    const auto begin = [&](int32_t level) {
        const C2S_PrologueStartChallenge start{.chapter = 1, .level = level};
        return Ask<S2C_StrHolder>(SINGLE_PROLOGUE_START_CHALLENGE, start).value;
    };
    const auto win = [&](const std::string& battle) {
        const C2S_PrologueChallengeResult told{.battle_uid = battle, .result = {.is_win = true}};
        return Ask<S2C_GVEBattleResult>(SINGLE_PROLOGUE_CHALLENGE_RESULT, told);
    };
    const std::string first = begin(1);
    const S2C_GVEBattleResult result = win(first);
    EXPECT_EQ(result.exp, 100);
    EXPECT_EQ(result.users_reward.at(0).items, (std::vector<S2C_ItemReward>{{601700, 1}}));
    const int64_t silver = Anna().character.resources[0];
    EXPECT_EQ(win(first), result) << "told again";
    EXPECT_EQ(Anna().character.resources[0], silver);

    const S2C_GVEBattleResult later = win(begin(1));
    EXPECT_EQ(later.exp, 20);
    EXPECT_TRUE(later.users_reward.at(0).items.empty());
    EXPECT_EQ(win(begin(2)).users_reward.at(0).items, (std::vector<S2C_ItemReward>{{602300, 1}}));
    EXPECT_FALSE(win("made up").is_win);

    const C2S_PrologueStartChallenge huge{.chapter = 1, .level = 2147483647};
    EXPECT_TRUE(AskAll(SINGLE_PROLOGUE_START_CHALLENGE, huge).empty()) << "passed levels are kept as bits";
    EXPECT_EQ(Ask<S2C_Lobby_Error>(CREATOR_ROOM, C2S_CreatorRoom{.level = 2147483647}).error_code,
              static_cast<int32_t>(Refused::NoSuchLevel));
}

using Story = ServerTest;

TEST_F(Story, HasItsStaminaBackOnTheNextDay) {
    using namespace C2S_MESSAGE_TYPE;
    const auto stamina = [&] { return Ask<S2C_StoryInfos>(STORY_INFO).used_stamina; };
    const int32_t full = stamina();
    const C2S_StoryStartChallenge start{.chapter = 1, .level = 1};
    const std::string battle = Ask<S2C_StrHolder>(STORY_START_CHALLENGE, start).value;
    AskAll(STORY_CHALLENGE_RESULT, C2S_StoryChallengeResult{.battle_uid = battle, .is_win = true});
    EXPECT_LT(stamina(), full);
    players.Change(anna, [](Player& player) {
        nlohmann::json story = nlohmann::json::parse(player.kept["story"]);
        story["refilled"] = story["refilled"].get<int64_t>() - 1;
        player.kept["story"] = story.dump();
    });
    EXPECT_EQ(stamina(), full);
}

// What costs stamina pays only for those who have it, where they may be.
TEST_F(Story, IsFoughtWithStaminaOnOpenLevels) {
    using namespace C2S_MESSAGE_TYPE;
    const auto begin = [&](int32_t level) {
        return AskAll(STORY_START_CHALLENGE, C2S_StoryStartChallenge{.chapter = 1, .level = level}).back();
    };
    const auto win = [&](const S2C_MessageVO& begun) {
        const std::string battle = begun.GetData<S2C_StrHolder>().value;
        AskAll(STORY_CHALLENGE_RESULT, C2S_StoryChallengeResult{.battle_uid = battle, .is_win = true});
    };
    const auto why = [](const S2C_MessageVO& refusal) {
        return static_cast<Refused>(refusal.GetData<S2C_Lobby_Error>().error_code);
    };
    EXPECT_EQ(why(begin(2)), Refused::NoSuchLevel);
    const int64_t silver = Anna().character.resources[0];
    const S2C_MessageVO earlier = begin(1), later = begin(1);
    win(earlier);
    win(later);
    EXPECT_EQ(Anna().character.resources[0], silver + 200) << "there was stamina for one";
    EXPECT_EQ(begin(2).type, S2C_MESSAGE_TYPE::STORY_START_CHALLENGE);
    EXPECT_EQ(why(begin(77)), Refused::NoSuchLevel);
    int victories = 1;
    for (S2C_MessageVO begun = begin(1); begun.type == S2C_MESSAGE_TYPE::STORY_START_CHALLENGE;
         begun = begin(1)) {
        win(begun);
        ASSERT_LT(++victories, 100);
    }
    EXPECT_EQ(why(begin(1)), Refused::NoStamina);
    EXPECT_EQ(victories, 16);
}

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

using Alchemy = ServerTest;

TEST_F(Alchemy, IsLearnedInEndlessBattles) {
    using namespace C2S_MESSAGE_TYPE;
    const auto known = [&] { return Ask<S2C_EGVEAlchemyInfo>(GET_ALCHEMY_INFO); };
    EXPECT_EQ(known().alchemy_level, 1);
    EXPECT_TRUE(known().alchemy_map.Keys().empty());

    C2S_SendEndlessGVEBattleResult result;
    result.alchemy_obtain_infos[anna].map = {{9004, 30}, {9001, 5}, {12345, 100}};
    AskAll(ENDLESS_GVE_BATTLE_RESULT, result);
    EXPECT_EQ(known().alchemy_exp, 0) << "he fights none";

    AskAll(ENDLESS_GVE_CREATE_ROOM, C2S_CreatorRoom{.level = 1});
    AskAll(ENDLESS_START_BATTLE, C2S_StartBattle());
    AskAll(ENDLESS_READY_FINISH, C2S_EmptyVO());
    AskAll(ENDLESS_GVE_BATTLE_RESULT, result);
    AskAll(ENDLESS_GVE_BATTLE_RESULT, result);
    const S2C_EGVEAlchemyInfo now = known();
    EXPECT_EQ(now.alchemy_exp, 4 * 30 + 5) << "once, and not for what nobody knows";
    EXPECT_EQ(now.alchemy_level, 2);
    EXPECT_EQ(now.alchemy_map, (tolvi::OrderedMap<int32_t, int32_t>{{9004, 30}, {9001, 5}}));
}

using Nobles = ServerTest;

TEST_F(Nobles, HaveTheirWelfareOnceAWeek) {
    players.Change(anna, [](Player& player) { player.character.peerage_info.peerage_level = 2; });
    const auto come_back = [&] {
        return std::ranges::count(AskAll(C2S_MESSAGE_TYPE::GET_USER_DATA, C2S_GetUserInfo()),
                                  static_cast<int32_t>(S2C_MESSAGE_TYPE::RESOURCES_CHANGE),
                                  &S2C_MessageVO::type);
    };
    EXPECT_EQ(come_back(), 1);
    EXPECT_EQ(come_back(), 0);
}

TEST_F(Nobles, BuyStaminaMoreOftenADay) {
    const auto buy_all = [&](int32_t noble_level) {
        players.Change(anna, [&](Player& player) {
            player.character.peerage_info.peerage_level = noble_level;
            std::ranges::fill(player.character.resources, 1'000'000);
        });
        int times = 0;
        while (times < 100 && AskAll(C2S_MESSAGE_TYPE::BUY_STORY_STAMINA, C2S_BuyItmes()).back().type ==
                                  S2C_MESSAGE_TYPE::BUY_STORY_STAMINA)
            ++times;
        return times;
    };
    EXPECT_EQ(buy_all(0), 3);
    EXPECT_EQ(buy_all(2), 2) << "on top";
}

using Refusals = ServerTest;

TEST_F(Refusals, SayWhy) {
    const auto why = [&](int32_t type, const Payload& data) {
        return static_cast<Refused>(Ask<S2C_Lobby_Error>(type, data).error_code);
    };
    const auto have_money = [&](int64_t count) {
        players.Change(anna, [&](Player& player) { std::ranges::fill(player.character.resources, count); });
    };
    using namespace C2S_MESSAGE_TYPE;
    EXPECT_EQ(why(STORY_PASS_LEVEL, C2S_StoryPassLevel{.level = 1}), Refused::NotPassedYet);
    EXPECT_EQ(why(ITEM_OPEN, C2S_IntHolder{.int_value = 1}), Refused::NoSuchItem);
    have_money(0);
    EXPECT_EQ(why(BUY_STORY_STAMINA, C2S_BuyItmes()), Refused::TooDear);
    have_money(1'000'000);
    for (int times = 0; times < 3; ++times) AskAll(BUY_STORY_STAMINA, C2S_BuyItmes());
    EXPECT_EQ(why(BUY_STORY_STAMINA, C2S_BuyItmes()), Refused::EnoughToday);
}

using Cards = ServerTest;

TEST_F(Cards, ThatStayCountOnceInEachBattle) {
    using namespace C2S_MESSAGE_TYPE;
    players.Change(anna, orders, [](Orders& all, Player&) {
        all.bought["battle_resource_card"] = 1;
        all.cards = {1, 2};  // paid for since the last battle
    });
    constexpr auto buy_vip = static_cast<int32_t>(FrameSyncActionType::buy_vip);
    AskAll(CREATOR_ROOM, C2S_CreatorRoom{.level = 3});
    for (const std::vector<int32_t>& expected : {std::vector<int32_t>{buy_vip, 1, 2}, {buy_vip, 1}}) {
        AskAll(START_BATTLE, C2S_StartBattle());
        AskAll(READY_FINISH, C2S_EmptyVO());
        AskAll(READY_FINISH, C2S_EmptyVO());  // he has lost his connection
        service.Tick(service.Now() + std::chrono::milliseconds(33));
        std::vector<std::vector<int32_t>> played;
        for (const D2D_SyncFrameAction& frame : service.rooms.relay.PlayedSince(anna, 0).frames) {
            for (const auto& action : frame.actions) {
                if (action.cmds.args[0] == buy_vip) played.push_back(action.cmds.args);
            }
        }
        EXPECT_THAT(played, testing::ElementsAre(expected));
    }
}

TEST(People, HaveNamesFacesAndHeroesOfTheTables) {
    const auto heroes = TableOf<HeroConfigVO>(SampleContent().Resource("hero_config.bytes"));
    const auto player_config = TableOf<PlayerConfigVO>(SampleContent().Resource("player_config.bytes"));
    std::set<std::string> names, faces;
    for (const UserAvatarConfigVO& avatar : player_config.user_avatar) faces.insert(avatar.icon);
    const Players players("");
    for (int32_t id = 90001; id <= 90024; ++id) {
        const std::optional<Player> player = players.Find(id);
        ASSERT_TRUE(player) << id;
        EXPECT_TRUE(names.insert(player->character.name).second) << player->character.name;
        EXPECT_TRUE(faces.contains(player->character.image.imageurl)) << player->character.image.imageurl;
        EXPECT_EQ(player->heroes.gve_card_package.Count(), 6) << id;
        for (const auto& [hero, info] : player->heroes.gve_card_package) {
            EXPECT_TRUE(heroes.hero.Has(hero)) << hero;
            EXPECT_LE(info.level, player->character.level);
        }
    }
    EXPECT_FALSE(players.Find(90025));
    EXPECT_FALSE(players.Owner(players.PassFor(90001))) << "nobody signs in as one of them";
}

// Players were numbered from 1 once, and devices still have passes of that time.
TEST(Players, OfOlderFilesComeBackUnderNewNumbers) {
    const test::TemporaryFolder folder;
    engine::WriteTextFile(folder / "players.json", R"({"secret":"0123","players":[
        {"id":1,"account":"anna","character":{"session_id":1,"name":"安娜"}},
        {"id":2,"account":"ben","character":{"session_id":2,"name":"本"}}]})");
    Players players(folder / "players.json");
    const std::optional<int32_t> ben = players.Owner("2-fe899b9e522556882a17281e11b6793e");
    ASSERT_EQ(ben, 10002);
    EXPECT_EQ(players.Find(*ben)->character.session_id, 10002);
    EXPECT_EQ(players.Find(*ben)->character.name, "本");
    EXPECT_EQ(players.Owner(players.PassFor(*ben)), ben);
    EXPECT_FALSE(players.Owner("1-fe899b9e522556882a17281e11b6793e"));
    EXPECT_FALSE(players.Owner("-2-fe899b9e522556882a17281e11b6793e"));
}

// Two windows: each has a server of its own, and both have the player's accounts.
TEST(PlayersThreads, OfSeveralServersShareOneFile) {
    const test::TemporaryFolder folder;
    constexpr int rounds = 20;
    const auto serve = [&](const std::string& name) {
        Players players(folder / "players.json");
        const int32_t id = *players.Register(name, "");
        for (int i = 0; i < rounds; ++i)
            players.Change(id, [](Player& player) { ++player.character.like_count; });
        return players.PassFor(id);
    };
    Players early(folder / "players.json");
    std::future<std::string> anna = std::async(std::launch::async, serve, "anna");
    std::future<std::string> ben = std::async(std::launch::async, serve, "ben");
    for (const std::string& pass : {anna.get(), ben.get()}) {
        const std::optional<int32_t> id = early.Owner(pass);
        ASSERT_TRUE(id);
        EXPECT_EQ(early.Find(*id)->character.like_count, rounds);
    }
    EXPECT_FALSE(early.Register("anna", ""));
}

// Asks the user centre, as forms do.
struct UserCentreUntrusted : testing::Test {
    nlohmann::json Post(const std::string& path, std::string_view form) {
        std::promise<engine::HttpReply> reply;
        client.Send({.method = engine::HttpRequest::Method::Post,
                     .url = http.Url("/uc" + path),
                     .body = {form.begin(), form.end()},
                     .reply_on = engine::HttpRequest::ReplyOn::NetworkThread,
                     .done = [&](engine::HttpReply answer) { reply.set_value(std::move(answer)); }});
        const engine::Bytes body = reply.get_future().get().body;
        return nlohmann::json::parse(body, nullptr, false);
    }

    Players players{""};
    far_end::HttpServer http;
    const UserCentre centre{http, players};
    engine::HttpClient client;
};

TEST_F(UserCentreUntrusted, RefusesFormsThatMakeNoSense) {
    constexpr int32_t sign_in_again = 6, bad_request = 7;
    const struct {
        std::string_view form;
        int32_t code;
    } cases[] = {{"", sign_in_again},
                 {"data=%zz", bad_request},
                 {"data=%7", bad_request},
                 {"data={}&sign=1", bad_request},
                 {"data=[]", bad_request}};
    for (const auto& [form, code] : cases) EXPECT_EQ(Post("/token/tokeninfo", form)["code"], code) << form;
}

TEST_F(UserCentreUntrusted, LetsNobodyInByTheCodeOfAnother) {
    constexpr int32_t good = 0, wrong_code = 5;
    const int32_t anna = *players.Register("anna", "secret");
    const auto sign_in = [&](const std::string& phone, const std::string& code) {
        return Post("/account/loginbyphone",
                    "data=" + nlohmann::json{{"phone", phone}, {"code", code}}.dump());
    };
    const auto send = [&](const std::string& phone) {
        Post("/account/sendsmslogin", "data=" + nlohmann::json{{"phone", phone}}.dump());
    };
    send("anna");
    EXPECT_NE(players.Owner(sign_in("anna", centre.CodeFor("anna"))["token"].get<std::string>()), anna);

    const std::string phone = "13800000001";
    send(phone);
    const std::string code = centre.CodeFor(phone);
    for (int tries = 0; tries < 5; ++tries) EXPECT_EQ(sign_in(phone, "1")["code"], wrong_code);
    EXPECT_EQ(sign_in(phone, code)["code"], wrong_code) << "it ends after five tries";
    send(phone);
    const auto first = sign_in(phone, centre.CodeFor(phone));
    EXPECT_EQ(first["code"], good);
    players.SetPassword(*players.Owner(first["token"].get<std::string>()), "secret");
    send(phone);
    EXPECT_EQ(sign_in(phone, centre.CodeFor(phone))["token"], first["token"]) << "also with a password";
}

}  // namespace
}  // namespace game
