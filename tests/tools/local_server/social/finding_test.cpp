#include <gmock/gmock.h>

#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/social/refusals.h"
#include "tools/local_server/social/ties.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

const C2S_LocationHolder here = {.lng = "120.1", .lat = "30.2"};
const C2S_LocationHolder next_door = {.lng = "120.1", .lat = "30.2009"};  // 100 m to the north
const C2S_LocationHolder nowhere = {.lng = "east", .lat = "900"};

template <class Record>
std::vector<int32_t> Ids(const std::vector<Record>& players) {
    std::vector<int32_t> ids;
    for (const Record& player : players) ids.push_back(player.session_id);
    return ids;
}

using FindingTogether = Together;

TEST_F(FindingTogether, ByNameOrNumber) {
    const auto find = [&](const std::string& name) {
        const S2C_FriendList list =
            anna.Ask(ask::SEARCH_BY_USER_NAME, answer::SEARCH_BY_USER_NAME, {.page = 1, .name = name});
        std::vector<int32_t> ids;
        for (const S2C_FriendVO& player : list.friend_list) ids.push_back(player.pannel.session_id);
        return ids;
    };
    EXPECT_THAT(find("BE"), ElementsAre(ben.id));
    EXPECT_THAT(find(std::to_string(ben.id)), ElementsAre(ben.id));
    EXPECT_THAT(find("小满"), ElementsAre(90003));
    const std::string nameless = std::to_string(players.Register("carl", "").value());
    for (const std::string& nobody : {std::string(), std::string("anna"), std::string("%"), nameless})
        EXPECT_TRUE(find(nobody).empty()) << nobody;
}

TEST_F(FindingTogether, RecommendsOthersEachTimeButNoFriends) {
    anna.Ask(ask::ADD_FRIEND, {.session_id = 90002});
    ben.Ask(ask::FOLLOW, {.session_id = anna.id});
    const auto recommended = [&] {
        return anna.Ask(ask::RECOMMOND_FRIENTS, answer::RECOMMOND_FRIENTS).players;
    };
    const std::vector<S2C_RecommondFriend> first = recommended(), second = recommended();
    EXPECT_THAT(Ids(first), Not(Contains(90002)));
    EXPECT_THAT(Ids(second), Not(Contains(first[0].session_id)));
    constexpr int32_t is_fan = 4;
    EXPECT_EQ(std::ranges::find(first, ben.id, &S2C_RecommondFriend::session_id)->type, is_fan);
}

TEST_F(FindingTogether, NeighboursAreThoseWhoHaveSaidWhereTheyAre) {
    const auto near = [](Guest& guest, const C2S_LocationHolder& place) {
        return guest.Ask(ask::PEOPLE_NEARBY, answer::PEOPLE_NEARBY, {.location = place, .page = 1}).players;
    };
    EXPECT_THAT(Ids(near(anna, here)), Not(Contains(ben.id)));
    const std::vector<S2C_Nearby> seen = near(ben, next_door);
    const auto found = std::ranges::find(seen, anna.id, &S2C_Nearby::session_id);
    ASSERT_NE(found, seen.end());
    EXPECT_NEAR(found->distance, 100, 2);
    EXPECT_TRUE(std::ranges::is_sorted(seen, {}, &S2C_Nearby::distance));
    EXPECT_TRUE(near(ben, nowhere).empty());
}

TEST_F(FindingTogether, TheRadarTellsWhoComesAndGoes) {
    const auto on_radar = [](Guest& guest) { return Ids(guest.Told(answer::RADAR_FIND_FRIEND).radars); };
    anna.Ask(ask::RADAR_FIND_FRIEND, here);
    EXPECT_THAT(on_radar(anna), Not(Contains(ben.id)));
    ben.Ask(ask::RADAR_FIND_FRIEND, next_door);
    EXPECT_THAT(on_radar(anna), Contains(ben.id));
    EXPECT_THAT(on_radar(ben), Contains(anna.id));
    ben.Ask(ask::RADAR_CANCEL);
    EXPECT_EQ(anna.Told(answer::RADAR_CANCEL).session_id, ben.id);
    anna.Ask(ask::RADAR_FIND_FRIEND, here);
    EXPECT_THAT(on_radar(anna), Not(Contains(ben.id)));
}

TEST_F(FindingTogether, WhoShakesTogetherMeets) {
    anna.Ask(ask::SHAKE_FIND_FRIEND, here);
    const int32_t sample = anna.Told(answer::SHAKE_FIND_FRIEND).session_id;
    anna.Ask(ask::SHAKE_FIND_FRIEND, here);
    EXPECT_NE(anna.Told(answer::SHAKE_FIND_FRIEND).session_id, sample);
    ben.Ask(ask::SHAKE_FIND_FRIEND, next_door);
    EXPECT_EQ(ben.Told(answer::SHAKE_FIND_FRIEND).session_id, anna.id);
    EXPECT_EQ(anna.Told(answer::SHAKE_FIND_FRIEND).session_id, ben.id);
    anna.Ask(ask::SHAKE_FIND_FRIEND, nowhere);
    EXPECT_EQ(anna.Told(answer::SHAKE_FIND_FRIEND_ERROR).error_code,
              static_cast<int32_t>(refused::NobodyNear));
}

TEST_F(FindingTogether, WhoIsFollowedIsAnnounced) {
    anna.Ask(ask::ONLINE_REMIND, {.session_id = ben.id});
    EXPECT_TRUE(players.Find(anna.id, ties).announced.empty()) << "she doesn't follow him";
    anna.Ask(ask::FOLLOW, {.session_id = ben.id});
    anna.Ask(ask::ONLINE_REMIND, {.session_id = ben.id});
    service.Welcome(service.For(ben.id));
    EXPECT_EQ(anna.Told(answer::PUSH_ONLINE_REMIND).name, "ben");
    anna.Listen();
    players.Change(ben.id, [](Player& player) { player.character.invisible = true; });
    service.Welcome(service.For(ben.id));
    EXPECT_THAT(anna.Listen(), testing::Not(testing::Contains(answer::PUSH_ONLINE_REMIND.id)));
    anna.Ask(ask::UNFOLLOW, {.session_id = ben.id});
    EXPECT_TRUE(players.Find(anna.id, ties).announced.empty());
}

TEST_F(FindingTogether, OthersSeeThePlaceThatOneShows) {
    const auto place = [&] {
        return ben.Ask(ask::USER_SIMPLE_PANNEL, answer::USER_SIMPLE_PANNEL, {.session_id = anna.id}).address;
    };
    EXPECT_EQ(place(), "empty");
    const std::vector<S2C_AroundAddress> places =
        anna.Ask(ask::GET_AROUND_ADDRESSES, answer::GET_AROUND_ADDRESSES, {.location = here, .page = 1})
            .addresses;
    ASSERT_EQ(places.size(), 10u);
    anna.Ask(ask::SET_ADDRESS, {.str = places[0].address});
    EXPECT_EQ(place(), places[0].address);
    anna.Ask(ask::SET_ADDRESS, {.str = std::string(5000, 'a')});
    EXPECT_EQ(anna.Told(answer::SET_ADDRESS_ERROR).error_code, static_cast<int32_t>(refused::TextTooLong));
}

}  // namespace
}  // namespace game
