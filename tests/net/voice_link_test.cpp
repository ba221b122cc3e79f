#include "net/voice_link.h"

#include <gmock/gmock.h>
#include <map>

#include "tools/far_end/lossy_link.h"
#include "tools/far_end/voice_switch.h"

namespace tolvi {
namespace {

using engine::Bytes, engine::ByteView;
using far_end::LossyLink, far_end::VoiceSwitch;
using testing::IsEmpty, testing::UnorderedElementsAre;

constexpr int32_t anna_id = 1, ben_id = 2, eve_id = 3;
constexpr int32_t room = 7, other_room = 8;

// A player, with a network of his own before the relay.
struct Talker {
    Talker(std::string address, uint32_t seed, const LossyLink::Faults& faults)
        : address(std::move(address)), up(seed, faults), down(seed + 1, faults) {}

    void Enter(const std::optional<VoiceSwitch::Pass>& pass) {
        ASSERT_TRUE(pass);
        link = std::make_unique<VoiceLink>(
            pass->ticket, pass->key,
            VoiceLink::Events{.members = [this](const auto& now) { members = now; },
                              .heard =
                                  [this](int32_t player, ByteView said) {
                                      ++heard[player];
                                      latest.assign(said.begin(), said.end());
                                  }});
    }

    std::string address;
    LossyLink up, down;
    std::unique_ptr<VoiceLink> link;
    bool is_talking = false, is_asleep = false;
    std::vector<int32_t> members;
    std::map<int32_t, int> heard;  // by player
    Bytes latest, sent;
};

// Anna and Ben sit in one room, Eve in another one. Time passes only here.
class VoiceLinkTest : public testing::Test {
  protected:
    explicit VoiceLinkTest(const LossyLink::Faults& faults = {.delay = 20})
        : anna("a", 1, faults), ben("b", 3, faults), eve("e", 5, faults) {
        relay.Allow(anna_id, room);
        relay.Allow(ben_id, room);
        relay.Allow(eve_id, other_room);
        anna.Enter(relay.Admit(anna_id, room));
        ben.Enter(relay.Admit(ben_id, room));
        eve.Enter(relay.Admit(eve_id, other_room));
    }

    void Pass(int64_t time) {
        for (const int64_t end = now + time; now < end; now += 10) {
            if (now % 1000 == 0) relay.Tick(now);
            for (Talker* one : {&anna, &ben, &eve}) {
                if (one->is_asleep) continue;
                while (const auto datagram = one->down.Receive(now)) one->link->Take(*datagram, now);
                if (const Bytes due = one->link->Tick(now); !due.empty()) one->up.Send(due, now);
                if (one->is_talking && now % 20 == 0) {
                    one->sent = one->link->Say(Bytes(80, 'x'));
                    one->up.Send(one->sent, now);
                }
                while (const auto datagram = one->up.Receive(now)) relay.Take(one->address, *datagram, now);
            }
        }
    }

    int64_t now = 0;
    Talker anna, ben, eve;
    std::map<std::string, std::vector<Bytes>> elsewhere;  // what went to addresses of nobody
    VoiceSwitch relay{[this](const std::string& to, std::span<const uint8_t> datagram) {
        for (Talker* one : {&anna, &ben, &eve})
            if (one->address == to) return one->down.Send(datagram, now);
        elsewhere[to].emplace_back(datagram.begin(), datagram.end());
    }};
};

struct BadVoiceNetwork : VoiceLinkTest {
    BadVoiceNetwork() : VoiceLinkTest({.lost = 0.05, .doubled = 0.02, .delay = 20, .jitter = 50}) {}
};

TEST_F(BadVoiceNetwork, CarriesWhatIsSaidInARoomToAllThereAndNobodyElse) {
    Pass(1000);
    anna.is_talking = true;
    Pass(10'000);
    EXPECT_GT(ben.heard[anna_id], 435) << "of 500, twice 5 % are lost";
    EXPECT_LE(ben.heard[anna_id], 500) << "copies don't count";
    EXPECT_EQ(ben.latest, Bytes(80, 'x'));
    EXPECT_THAT(ben.members, UnorderedElementsAre(anna_id, ben_id));
    EXPECT_THAT(anna.heard, IsEmpty());
    EXPECT_THAT(eve.heard, IsEmpty());
    EXPECT_THAT(eve.members, UnorderedElementsAre(eve_id));
    EXPECT_FALSE(ben.link->IsLost(now));
}

TEST_F(VoiceLinkTest, EndsAtOnceForWhoeverIsPutOut) {
    anna.is_talking = true;
    Pass(1000);
    EXPECT_FALSE(relay.Admit(ben_id, other_room));
    relay.Allow(ben_id, 0);
    const int under_way = static_cast<int>(ben.down.UnderWay()), before = ben.heard[anna_id];
    Pass(1000);
    EXPECT_LE(ben.heard[anna_id], before + under_way);
    EXPECT_TRUE(ben.link->IsLost(now));
    EXPECT_THAT(anna.members, UnorderedElementsAre(anna_id));
    EXPECT_FALSE(relay.Admit(ben_id, room));

    relay.Allow(ben_id, room);
    ben.Enter(relay.Admit(ben_id, room));
    Pass(1000);
    EXPECT_GT(ben.heard[anna_id], before + 40) << "another pass brings him back";
    EXPECT_FALSE(ben.link->IsLost(now));
}

TEST_F(VoiceLinkTest, FindsWhoHasSleptAndWhoHasMoved) {
    anna.is_talking = true;
    Pass(1000);
    anna.is_asleep = true;
    Pass(7000);
    EXPECT_THAT(ben.members, UnorderedElementsAre(ben_id));
    anna.is_asleep = false;
    Pass(1000);
    EXPECT_THAT(ben.members, UnorderedElementsAre(anna_id, ben_id));

    anna.address = "another";
    ben.address = "yet another";
    int before = ben.heard[anna_id];
    Pass(2000);
    EXPECT_GT(ben.heard[anna_id], before + 40);
    EXPECT_FALSE(anna.link->IsLost(now));

    relay.Take(anna.address, anna.link->SayGoodbye(), now);
    before = ben.heard[anna_id];
    Pass(100);
    EXPECT_THAT(ben.members, UnorderedElementsAre(ben_id));
    Pass(4000);
    EXPECT_LE(ben.heard[anna_id], before + 2);
    EXPECT_TRUE(anna.link->IsLost(now));
}

TEST_F(VoiceLinkTest, LetsNobodyDrownOthers) {
    Pass(1000);
    ben.is_talking = true;
    for (int i = 0; i < 100; ++i) {  // in each 10 ms
        for (int flood = 0; flood < 100; ++flood) anna.up.Send(anna.link->Say(Bytes(80)), now);
        Pass(10);
    }
    Pass(100);
    EXPECT_LE(ben.heard[anna_id], 121) << "sixty at once, and sixty in a second";
    EXPECT_GE(anna.heard[ben_id], 49);
}

using VoiceLinkUntrusted = VoiceLinkTest;

TEST_F(VoiceLinkUntrusted, DatagramsOfOthersDoNothing) {
    anna.is_talking = true;
    Pass(1000);
    anna.is_talking = false;
    Pass(100);
    const int before = ben.heard[anna_id];
    const Bytes fresh = anna.link->Say(Bytes(80));
    std::vector<Bytes> bad = {anna.sent, {}, Bytes(25), Bytes(1500, 1), anna.link->Say(Bytes(600))};
    for (size_t i = 0; i < fresh.size(); ++i) {
        bad.push_back(fresh);
        bad.back()[i] ^= 1;
        bad.emplace_back(fresh.begin(), fresh.begin() + static_cast<ptrdiff_t>(i));
    }
    for (const Bytes& datagram : bad) {
        relay.Take("x", datagram, now);
        relay.Take(anna.address, datagram, now);
        ben.link->Take(datagram, now);
    }
    Pass(100);
    EXPECT_EQ(ben.heard[anna_id], before);
    EXPECT_THAT(elsewhere, IsEmpty());
    relay.Take(anna.address, fresh, now);
    Pass(100);
    EXPECT_EQ(ben.heard[anna_id], before + 1) << "the one that is hers still counts";

    // What the relay says is checked by its listeners in the same way.
    relay.Take(anna.address, anna.link->Say(Bytes(80)), now);
    const Bytes told = *ben.down.Receive(now + 20);
    for (size_t i = 0; i < told.size(); ++i) {
        Bytes broken = told;
        broken[i] ^= 1;
        ben.link->Take(broken, now);
        ben.link->Take(ByteView(told).first(i), now);
    }
    EXPECT_EQ(ben.heard[anna_id], before + 1);
    for (int copy = 0; copy < 2; ++copy) ben.link->Take(told, now);
    EXPECT_EQ(ben.heard[anna_id], before + 2);
}

// Somebody in the room pretends to be at the address of a stranger, who would be sent all that is said.
TEST_F(VoiceLinkUntrusted, NobodyIsFloodedInPlaceOfSomebodyElse) {
    anna.is_talking = true;
    Pass(1000);
    size_t asked = 0, answered = 0;
    for (int i = 0; i < 40; ++i) {
        const Bytes datagram = i % 2 ? ben.link->Say({}) : ben.link->Tick(now + 5000 * i);
        asked += datagram.size();
        relay.Take("stranger", datagram, now);
        Pass(20);
    }
    for (const Bytes& datagram : elsewhere["stranger"]) answered += datagram.size();
    EXPECT_GT(answered, 0u);
    EXPECT_LE(answered, asked * 2);
    EXPECT_GT(ben.heard[anna_id], 70) << "who is where he was goes on hearing";
}

// Somebody has left his address to a stranger, and is silent when he is asked for a proof of the next one.
TEST_F(VoiceLinkUntrusted, WhoeverHasAnOldAddressIsSentNothing) {
    anna.is_talking = true;
    Pass(1000);
    ben.is_asleep = true;
    ben.address = "another";
    for (int i = 0; i < 7; ++i) {
        relay.Take(ben.address, ben.link->Say({}), now);
        Pass(1000);
    }
    const size_t before = elsewhere["b"].size();
    relay.Take(ben.address, ben.link->Say({}), now);
    Pass(1000);
    EXPECT_EQ(elsewhere["b"].size(), before);
}

}  // namespace
}  // namespace tolvi
