#include "net/messages/friends.h"

#include <gmock/gmock.h>
#include <limits>

#include "net/messages/account.h"
#include "net/messages/chat.h"
#include "net/messages/presence.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/login/refusals.h"
#include "tools/local_server/social/refusals.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t glad = 90002, shy = 90003;  // sample players

struct FriendsTogether : Together {
    static std::vector<int32_t> Ids(const S2C_FriendList& list) {
        std::vector<int32_t> ids;
        for (const S2C_FriendVO& one : list.friend_list) ids.push_back(one.pannel.session_id);
        return ids;
    }
    std::vector<int32_t> FriendsOf(Guest& guest) {
        return Ids(guest.Ask(ask::GET_FRIEND_LIST, answer::GET_FRIEND_LIST));
    }
    std::vector<int32_t> AskingOf(Guest& guest, int32_t page = 1) {
        return Ids(guest.Ask(ask::GET_APPLY_FRIEND_LIST, answer::GET_APPLY_FRIEND_LIST, {.int_value = page}));
    }
    void BecomeFriends() {
        anna.Ask(ask::ADD_FRIEND, {.session_id = ben.id});
        ben.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = anna.id, .is_agree = true});
        ASSERT_THAT(FriendsOf(ben), ElementsAre(anna.id));
    }
    template <class Record>
    Refused WhyNot(Guest& guest, Request<Record> request, Reply<S2C_Lobby_Error> refusal,
                   const std::type_identity_t<Record>& data) {
        return static_cast<Refused>(guest.Ask(request, refusal, data).error_code);
    }
    S2C_SimplePannel PageOf(Guest& viewer, int32_t player) {
        return viewer.Ask(ask::USER_SIMPLE_PANNEL, answer::USER_SIMPLE_PANNEL, {.session_id = player});
    }
};

TEST_F(FriendsTogether, AskAcceptAndPart) {
    anna.Ask(ask::ADD_FRIEND, {.session_id = ben.id});
    anna.Ask(ask::ADD_FRIEND, {.session_id = ben.id});
    EXPECT_THAT(AskingOf(ben), ElementsAre(anna.id)) << "once";
    ben.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = anna.id, .is_agree = false});
    EXPECT_THAT(AskingOf(ben), IsEmpty());
    EXPECT_THAT(FriendsOf(anna), IsEmpty());

    anna.Ask(ask::ADD_FRIEND, {.session_id = ben.id});
    ben.Ask(ask::ADD_FRIEND, {.session_id = anna.id});  // wants the same
    EXPECT_THAT(Ids(anna.Told(answer::GET_FRIEND_LIST)), ElementsAre(ben.id)) << "she hears it at once";
    EXPECT_THAT(FriendsOf(ben), ElementsAre(anna.id));

    ben.Ask(ask::DELETE_FRIEND, {.session_id = anna.id});
    EXPECT_THAT(Ids(anna.Told(answer::GET_FRIEND_LIST)), IsEmpty());
    EXPECT_THAT(FriendsOf(ben), IsEmpty());
}

TEST_F(FriendsTogether, SeeWhoComesAndGoesAndFights) {
    BecomeFriends();
    const auto seen = [&] {
        Pass(std::chrono::seconds(8));
        return static_cast<Presence>(anna.Told(answer::GET_FRIEND_LIST).friend_list.at(0).state);
    };
    EXPECT_EQ(seen(), Presence::Online);
    ben.Ask(ask::OWN_BATTLE, {.bool_value = true});
    EXPECT_EQ(seen(), Presence::Fighting);
    ben.Part();
    EXPECT_EQ(seen(), Presence::Offline);
    ben.Reconnect();
    ben.Ask(ask::OWN_BATTLE, {.bool_value = false});
    EXPECT_EQ(seen(), Presence::Online);
    anna.Listen();
    seen();
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::GET_FRIEND_LIST.id))) << "that is no news";
}

TEST_F(FriendsTogether, ABlockEndsFriendshipOnBothSides) {
    BecomeFriends();
    EXPECT_THAT(Ids(anna.Ask(ask::BAN_USER_FRIEND, answer::BAN_USER_FRIEND, {.session_id = ben.id})),
                ElementsAre(ben.id));
    EXPECT_THAT(Ids(ben.Told(answer::GET_FRIEND_LIST)), IsEmpty());
    EXPECT_THAT(FriendsOf(anna), IsEmpty());
    EXPECT_EQ(WhyNot(ben, ask::ADD_FRIEND, answer::ADD_FRIENDS_FINISH_ERROR, {.session_id = anna.id}),
              refused::BlockedByHim);
    EXPECT_EQ(WhyNot(ben, ask::FOLLOW, answer::FOLLOW_ERROR, {.session_id = anna.id}), refused::BlockedByHim);
    EXPECT_TRUE(HasBlocked(players, anna.id, ben.id));
    EXPECT_FALSE(HasBlocked(players, ben.id, anna.id));
    EXPECT_THAT(
        Ids(anna.Ask(ask::CANCEL_BAN_USER_FRIEND, answer::CANCEL_BAN_USER_FRIEND, {.session_id = ben.id})),
        IsEmpty());
    BecomeFriends();
}

TEST_F(FriendsTogether, SamplePlayersAcceptOrStaySilent) {
    for (const int32_t sample : {glad, shy}) anna.Ask(ask::ADD_FRIEND, {.session_id = sample});
    EXPECT_THAT(FriendsOf(anna), ElementsAre(glad));
    anna.Ask(ask::BAN_USER_FRIEND, {.session_id = glad});
    EXPECT_THAT(FriendsOf(anna), IsEmpty());
}

TEST_F(FriendsTogether, SomeAskWhoeverStays) {
    EXPECT_THAT(AskingOf(anna), IsEmpty());
    players.Change(anna.id, [](Player& player) { player.character.level = 3; });
    const std::vector<int32_t> asking = AskingOf(anna);
    ASSERT_EQ(asking.size(), 2u);
    anna.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = asking[0], .is_agree = true});
    anna.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = asking[1], .is_agree = false});
    EXPECT_THAT(AskingOf(anna), IsEmpty());
    EXPECT_THAT(FriendsOf(anna), ElementsAre(asking[0]));
}

TEST_F(FriendsTogether, ANewPlayerIsAnnouncedToWhoHasInvitedHim) {
    players.Change(anna.id, [](Player& player) { player.character.is_init_finish = false; });
    for (const char* code : {"123456", "Ben"}) {
        EXPECT_EQ(WhyNot(anna, ask::SET_USER_INFO, answer::SET_USER_INFO_ERROR,
                         {.name = "安娜", .invite_code = code}),
                  refused::NoSuchInvitation);
    }
    anna.Ask(ask::SET_USER_INFO, {.name = "安娜", .invite_code = " " + std::to_string(ben.id)});
    EXPECT_EQ(ben.Told(answer::BE_APPLYED_FRIEND).name, "安娜");
    EXPECT_THAT(AskingOf(ben), ElementsAre(anna.id));
}

// Who has just answered, and isn't heard yet, would see the same question again.
TEST_F(FriendsTogether, EachIsAnnouncedOnce) {
    const auto times = [&] {
        Pass(std::chrono::seconds(5));
        return std::ranges::count(anna.Listen(), answer::BE_APPLYED_FRIEND.id);
    };
    ben.Ask(ask::ADD_FRIEND, {.session_id = anna.id});
    EXPECT_EQ(times(), 1);
    players.Change(anna.id, [](Player& player) { player.character.level = 3; });
    EXPECT_EQ(times(), 2) << "the sample players, when she has grown";
    EXPECT_EQ(times(), 0);
}

// What was told as his connection broke is lost, but what he has closed isn't to come up with each cut.
TEST_F(FriendsTogether, WhoComesBackHearsWhatHeMayHaveMissed) {
    const auto hears_again = [&] {
        anna.Listen();
        anna.Ask(ask::LOAD_CACHE_MESSAGES);
        return std::ranges::count(anna.Listen(), answer::BE_APPLYED_FRIEND.id) > 0;
    };
    ben.Ask(ask::ADD_FRIEND, {.session_id = anna.id});
    EXPECT_TRUE(hears_again());
    Pass(std::chrono::minutes(2));
    EXPECT_FALSE(hears_again());

    anna.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = ben.id, .is_agree = false});
    anna.Part();
    Pass(std::chrono::seconds(10));
    ben.Ask(ask::ADD_FRIEND, {.session_id = anna.id});
    Pass(std::chrono::minutes(2));
    anna.Reconnect();
    EXPECT_TRUE(hears_again()) << "she wasn't there";

    BecomeFriends();
    anna.Part();
    ben.Ask(ask::DELETE_FRIEND, {.session_id = anna.id});
    anna.Reconnect();
    anna.Ask(ask::LOAD_CACHE_MESSAGES);
    EXPECT_THAT(Ids(anna.Told(answer::GET_FRIEND_LIST)), IsEmpty());
}

TEST_F(FriendsTogether, NobodyHasMoreThanHeMay) {
    constexpr int32_t most = 100;
    players.Change(anna.id, ties, [](Ties& own, Player&) {
        for (int32_t id = 1; id <= most; ++id) own.friends.push_back(id);
    });
    EXPECT_EQ(WhyNot(anna, ask::ADD_FRIEND, answer::ADD_FRIENDS_FINISH_ERROR, {.session_id = glad}),
              refused::TooManyFriends);
    ben.Ask(ask::ADD_FRIEND, {.session_id = anna.id});
    EXPECT_EQ(WhyNot(anna, ask::ADD_FRIEND_CONFIRM, answer::ADD_FRIENDS_FINISH_ERROR,
                     {.session_id = ben.id, .is_agree = true}),
              refused::TooManyFriends);
    EXPECT_THAT(AskingOf(anna), ElementsAre(ben.id)) << "he still waits";
}

TEST_F(FriendsTogether, NobodyAsksWhoIsNotThere) {
    for (const int32_t nobody : {0, -5, 12345, std::numeric_limits<int32_t>::min(), anna.id}) {
        EXPECT_EQ(WhyNot(anna, ask::ADD_FRIEND, answer::ADD_FRIENDS_FINISH_ERROR, {.session_id = nobody}),
                  refused::NoSuchPlayer);
        EXPECT_EQ(WhyNot(anna, ask::BAN_USER_FRIEND, answer::BAN_USER_FRIEND_ERROR, {.session_id = nobody}),
                  refused::NoSuchPlayer);
        EXPECT_EQ(WhyNot(anna, ask::FOLLOW, answer::FOLLOW_ERROR, {.session_id = nobody}),
                  refused::NoSuchPlayer);
    }
    EXPECT_EQ(AskingOf(anna, std::numeric_limits<int32_t>::min()).size(), 0u);
}

TEST_F(FriendsTogether, FollowersAndVisitorsAreKnown) {
    anna.Ask(ask::FOLLOW, {.session_id = ben.id});
    EXPECT_THAT(ben.Told(answer::PUSH_NEW_FANS).fan_session_ids, ElementsAre(anna.id));
    EXPECT_TRUE(PageOf(anna, ben.id).followed);
    EXPECT_THAT(ben.Listen(), Not(Contains(answer::PUSH_NEW_VISITOR.id))) << "lists ask for that, too";
    anna.Ask(ask::USER_PANNEL, {.session_id = ben.id});
    EXPECT_THAT(ben.Told(answer::PUSH_NEW_VISITOR).visitor_session_ids, ElementsAre(anna.id));
    EXPECT_FALSE(PageOf(ben, anna.id).followed);

    constexpr int32_t followed = 1, fans = 2;
    const auto list = [&](int32_t type, bool mutual, int32_t order = 0) {
        const S2C_Relations relations = ben.Ask(ask::RELATIONSHIP, answer::RELATIONSHIP,
                                                {.type = type,
                                                 .order_type = order,
                                                 .need_mutual_follow = mutual,
                                                 .page = 1,
                                                 .target_session_id = ben.id});
        std::vector<int32_t> ids;
        for (const S2C_Relation& one : relations.relations) ids.push_back(one.session_id);
        return ids;
    };
    EXPECT_THAT(list(fans, false), ElementsAre(anna.id));
    EXPECT_THAT(list(fans, true), IsEmpty());
    for (const int32_t sample : {glad, anna.id}) ben.Ask(ask::FOLLOW, {.session_id = sample});
    EXPECT_THAT(list(followed, false), ElementsAre(anna.id, glad)) << "the latest first";
    constexpr int32_t by_contact = 6;
    ben.Ask(ask::CONTACT, {.session_id = glad});
    EXPECT_THAT(list(followed, false, by_contact), ElementsAre(glad, anna.id));
    anna.Ask(ask::CONTACT, {.session_id = ben.id});
    EXPECT_THAT(list(followed, false, by_contact), ElementsAre(anna.id, glad)) << "whoever has written";
    EXPECT_THAT(list(fans, true), ElementsAre(anna.id));
    anna.Ask(ask::UNFOLLOW, {.session_id = ben.id});
    EXPECT_THAT(list(fans, false), IsEmpty());

    const S2C_UserVisitorsInfo visitors =
        ben.Ask(ask::USER_VISITORS, answer::USER_VISITORS, {.session_id = ben.id});
    EXPECT_EQ(visitors.day_count, 1);
    EXPECT_EQ(visitors.visitors.at(0).name, "anna");

    // Who is away hears of them when he is back.
    ben.Part();
    Pass(std::chrono::seconds(8));
    anna.Ask(ask::FOLLOW, {.session_id = ben.id});
    anna.Ask(ask::HOME_GET_SHOW_INFO, {.int_value = ben.id});
    const auto heard = [&] {
        ben.Reconnect();
        ben.Listen();
        ben.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
        return ben.Listen();
    };
    EXPECT_THAT(heard(), IsSupersetOf({answer::PUSH_NEW_FANS.id, answer::PUSH_NEW_VISITOR.id}));
    EXPECT_THAT(heard(), Not(Contains(answer::PUSH_NEW_FANS.id))) << "once";
}

TEST_F(FriendsTogether, SamplePlayersHaveTheFansAndVisitorsThatTheyCount) {
    constexpr int32_t best = 90001, fans = 2;
    const auto list = [&] {
        return anna.Ask(ask::RELATIONSHIP, answer::RELATIONSHIP,
                        {.type = fans, .page = 1, .target_session_id = best});
    };
    const int32_t before = list().count;
    EXPECT_GT(before, 5);
    anna.Ask(ask::FOLLOW, {.session_id = best});
    EXPECT_EQ(list().count, before + 1);
    EXPECT_EQ(anna.Ask(ask::USER_PANNEL, answer::USER_PANNEL, {.session_id = best}).fans_count, before + 1);
    const S2C_UserVisitorsInfo visitors =
        anna.Ask(ask::USER_VISITORS, answer::USER_VISITORS, {.session_id = best});
    EXPECT_GT(visitors.total_count, 3);
    EXPECT_EQ(visitors.visitors.at(0).session_id, anna.id) << "she looks at him just now";
}

TEST_F(FriendsTogether, OnlyTheFirstLikeOfAPlayerIsFree) {
    constexpr size_t silver = 0;
    players.Change(anna.id, [](Player& player) { player.character.resources = {700}; });
    for (const int32_t liked : {ben.id, glad}) {
        const int32_t before = PageOf(anna, liked).like_count;
        EXPECT_EQ(anna.Ask(ask::USER_LIKE, answer::USER_LIKE, {.session_id = liked}).num, before + 1);
        EXPECT_EQ(PageOf(ben, ben.id).like_count, 1);
    }
    EXPECT_EQ(PageOf(ben, anna.id).like_count, 1) << "the sample player returns it";
    EXPECT_EQ(anna.Told(answer::UPDATE_USER_DATA).resources[silver], 700);
    EXPECT_EQ(anna.Ask(ask::USER_LIKE, answer::USER_LIKE, {.session_id = ben.id}).num, 2);
    EXPECT_EQ(anna.Told(answer::UPDATE_USER_DATA).resources[silver], 200);
    EXPECT_EQ(WhyNot(anna, ask::USER_LIKE, answer::USER_LIKE_ERROR, {.session_id = ben.id}),
              refused::TooDear);
    EXPECT_EQ(ben.Told(answer::UPDATE_USER_DATA).like_count, 2) << "he is told";
}

TEST_F(FriendsTogether, OthersReadWhatOneWrites) {
    EXPECT_EQ(PageOf(ben, anna.id).introduction, "empty");
    anna.Ask(ask::USER_UPDATE_INTRODUCTION, {.introduction = "茶还是热的。"});
    EXPECT_EQ(PageOf(ben, anna.id).introduction, "茶还是热的。");
    EXPECT_EQ(WhyNot(anna, ask::USER_UPDATE_INTRODUCTION, answer::USER_UPDATE_INTRODUCTION_ERROR,
                     {.introduction = std::string(5000, 'a')}),
              refused::TextTooLong);
}

}  // namespace
}  // namespace game
