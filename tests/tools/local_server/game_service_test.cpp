#include "tools/local_server/game_service.h"

#include "engine/core/error.h"
#include "net/messages/account.h"
#include "net/messages/developer.h"
#include "net/messages/friends.h"
#include "net/messages/items.h"
#include "net/messages/mail.h"
#include "net/messages/story.h"
#include "tests/support/temporary_folder.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/recharge/refusals.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/story/refusals.h"

namespace game {
namespace {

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
        EXPECT_EQ(
            ReplyOf(service.Answer(RequestOf(GAME_LOGIN, C2S_GameLoginVO{.user_id = 10001})).at(0)).type,
            1000004);
        EXPECT_EQ(
            ReplyOf(service.Answer(RequestOf(LOGIN, C2S_ChannelLoginVO{.token = "10001-12"})).at(0)).type,
            1000000);

        const S2C_MessageVO finish =
            ReplyOf(service.Answer(RequestOf(LOGIN, C2S_ChannelLoginVO{.token = pass})).at(0));
        EXPECT_EQ(finish.GetData<S2C_LoginFinish>().user_id, 10001);
        EXPECT_TRUE(finish.GetData<S2C_LoginFinish>().logged_servers.empty());
        const S2C_MessageVO in =
            ReplyOf(service.Answer(RequestOf(GAME_LOGIN, C2S_GameLoginVO{.user_id = 10001})).at(0));
        EXPECT_EQ(in.GetData<S2C_GameLogin>().session_id, 10001);
        const auto call_her = [&](const std::string& name) {
            return ReplyOf(
                service.Answer(RequestOf(SET_USER_INFO, C2S_SetUserInfomation{.name = name})).at(0));
        };
        constexpr const char* taken = "孤城不夜";
        EXPECT_EQ(call_her(std::string(9'000'000, 'a')).type, S2C_MESSAGE_TYPE::SET_USER_INFO_ERROR);
        EXPECT_EQ(call_her(taken).type, S2C_MESSAGE_TYPE::SET_USER_INFO_ERROR);
        EXPECT_EQ(call_her(" 安娜 ").GetData<S2C_UserInfo>().name, "安娜");
        EXPECT_EQ(call_her("贝拉").GetData<S2C_UserInfo>().name, "安娜") << "another one has its price";
        service.Answer(RequestOf(UPDATE_TUTORIAL, C2S_UpdateTutorial{.tutorial_steps = {1, 0, 4}}));
        // What needs no more than default values, what no family answers, and what is no request at all.
        const S2C_MessageVO friends =
            ReplyOf(service.Answer(RequestOf(GET_FRIEND_LIST, C2S_EmptyVO())).at(0));
        EXPECT_TRUE(friends.data.Is<S2C_FriendList>());
        EXPECT_TRUE(service.Answer(RequestOf(RECORD_TUTORIAL_STEP, C2S_TutorialSteps())).empty());
        EXPECT_TRUE(service.Answer({.content = {1, 2, 3}}).empty());
        // A stranger gets no answer.
        EXPECT_TRUE(service.Answer(RequestOf(GET_FRIEND_LIST, C2S_EmptyVO(), {}, 2)).empty());
    }
    Players players(file);
    EXPECT_EQ(players.Owner(pass), 10001);
    EXPECT_EQ(players.Find(10001)->character.name, "安娜");
    EXPECT_EQ(players.Find(10001)->character.tutorial_steps, (std::vector{1, 0, 4}));
}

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
        service.Answer(RequestOf(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE,
                                 C2S_UpdateMail{.mail_id = "\"七\"", .state = 2}, pass));
        return ReplyOf(
                   service.Answer(RequestOf(C2S_MESSAGE_TYPE::GET_USER_DATA, C2S_GetUserInfo(), pass)).back())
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
        players.Change(*players.Owner(pass), [](Player& player) { player.character.name = "anna"; });
    }
    const std::vector<S2C_MailVO> mails = greeting(pass);
    ASSERT_EQ(mails.size(), 2);
    EXPECT_EQ(mails[0].mail_id, "\"七\"");

    features.push_back(&mail);
    Players players("");
    EXPECT_THROW(GameService(players, {}, features), engine::Error);
}

TEST(ServerFeature, FailsForItselfAlone) {
    static constexpr ServerAnswer answers[] = {
        On<C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, [](const Asked&) -> Messages { throw std::bad_alloc(); }>(),
        On<C2S_MESSAGE_TYPE::PING, [](const Asked&) -> Messages { return {Say(S2C_MESSAGE_TYPE::PONG)}; }>()};
    static constexpr ServerFeature broken{.answers = answers};
    const ServerFeature* const features[] = {&broken};
    Players players("");
    GameService service(players, {}, features);
    const std::string pass = players.PassFor(*players.Register("anna", ""));
    EXPECT_TRUE(
        service.Answer(RequestOf(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, C2S_UpdateMail(), pass)).empty());
    EXPECT_EQ(service.Answer(RequestOf(C2S_MESSAGE_TYPE::PING, C2S_EmptyVO(), pass)).size(), 1u);
}

// Somebody else may have seen the old pass, and be signed in with it.
TEST(GameService, GoesOnLaterWithWhatTakesLong) {
    Players players("");
    GameService service(players);
    std::vector<int> done;
    for (int piece = 0; piece < 4; ++piece) service.DoSoon([&done, piece] { done.push_back(piece); });
    service.Tick(service.Now(), GameService::Clock::duration::zero());
    EXPECT_EQ(done, std::vector{0});
    EXPECT_EQ(service.Pause().count(), 0);
    service.Tick(service.Now());
    EXPECT_EQ(done, (std::vector{0, 1, 2, 3}));
    EXPECT_GT(service.Pause().count(), 0);
}

TEST_F(ServerTest, OnlyDevelopersHaveAnyGoods) {
    constexpr int32_t silver = 0;
    const auto has = [this] { return Anna().character.resources[silver]; };
    const int64_t before = has();
    for (const bool for_developers : {false, true}) {
        service.for_developers = for_developers;
        AskAll(C2S_MESSAGE_TYPE::CC_ADD_ITEMS, C2S_ItemReward{.id = silver, .count = 5});
        EXPECT_EQ(has(), before + (for_developers ? 5 : 0));
    }
}

TEST_F(ServerTest, NewPasswordEndsOpenConnections) {
    const std::string known = players.PassFor(anna);
    const auto ask = [&](const std::string& pass, int connection) {
        const Messages all =
            service.Answer(RequestOf(C2S_MESSAGE_TYPE::GET_FRIEND_LIST, C2S_EmptyVO(), pass, connection));
        return all.empty() ? 0 : ReplyOf(all.front()).type;
    };
    EXPECT_EQ(ask(known, 1), S2C_MESSAGE_TYPE::GET_FRIEND_LIST.id);
    service.SignIn(4, anna);
    const std::string token = service.StartOn(4);
    players.SetPassword(anna, "secret");
    EXPECT_EQ(ask(known, 1), S2C_MESSAGE_TYPE::KICK_ERROR.id);
    EXPECT_EQ(ask(known, 1), 0);
    EXPECT_EQ(ask(known, 2), 0);
    EXPECT_EQ(ask(token, 5), S2C_MESSAGE_TYPE::KICK_ERROR.id) << "it had no connection then";
    EXPECT_EQ(ask(players.PassFor(anna), 3), S2C_MESSAGE_TYPE::GET_FRIEND_LIST.id);
}

TEST_F(ServerTest, WhoSetsANewPasswordOnTheStartScreenSignsInWithIt) {
    const auto sign_in = [&] {
        const C2S_ChannelLoginVO login{.token = players.PassFor(anna)};
        return ReplyOf(service.Answer(RequestOf(C2S_MESSAGE_TYPE::LOGIN, login, "", 1)).at(0)).type;
    };
    EXPECT_EQ(sign_in(), S2C_MESSAGE_TYPE::LOGIN_FINISH.id);
    players.SetPassword(anna, "secret");
    EXPECT_EQ(sign_in(), S2C_MESSAGE_TYPE::LOGIN_FINISH.id);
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
    EXPECT_EQ(why(STORY_PASS_LEVEL, C2S_StoryPassLevel{.level = 1}), refused::NotPassedYet);
    EXPECT_EQ(why(ITEM_OPEN, C2S_IntHolder{.int_value = 1}), refused::NoSuchItem);
    have_money(0);
    EXPECT_EQ(why(BUY_STORY_STAMINA, C2S_BuyItmes()), refused::TooDear);
    have_money(1'000'000);
    for (int times = 0; times < 3; ++times) AskAll(BUY_STORY_STAMINA, C2S_BuyItmes());
    EXPECT_EQ(why(BUY_STORY_STAMINA, C2S_BuyItmes()), refused::EnoughToday);
}

}  // namespace
}  // namespace game
