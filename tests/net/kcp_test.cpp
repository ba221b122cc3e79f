/*
 * Checks the KCP control block by feeding it hand-made datagrams and reading back what it sends,
 * with the time passed in as a number. Datagram and Parse translate between Segment and the wire,
 * and Block collects the output of one update, so a test goes from input or send to update and
 * then looks at the segments or at mergeRecv. The wait that update returns tells when the next one
 * is due. The last tests join the block to a PeerKcp through two LossyLinks and drive both from
 * one loop.
 */
#include "net/kcp.h"

#include <climits>
#include <gtest/gtest.h>

#include "tools/far_end/lossy_link.h"
#include "tools/far_end/peer_kcp.h"

namespace tolvi {
namespace {

using engine::Bytes;
using engine::ByteView;
using far_end::LossyLink;
using far_end::PeerKcp;

enum Command : uint8_t { Data = 81, Acknowledge = 82, AskWindow = 83, TellWindow = 84 };

// As the game's connections run it.
constexpr KcpSettings game = {.conv = 915854,
                              .interval = 10,
                              .nodelay = true,
                              .fastresend = 2,
                              .nocwnd = true,
                              .sndWnd = 300,
                              .rcvWnd = 300};

// The defaults describe a plain segment of the right conversation with an open window, so a test
// names just the fields it is about. Designated initializers must follow the order of the fields
// here.
struct Segment {
    uint32_t conv = game.conv;
    uint8_t cmd = Data;
    uint8_t frg = 0;
    uint16_t wnd = 300;
    uint32_t ts = 0;
    uint32_t sn = 0;
    uint32_t una = 0;
    std::string data = {};
    uint32_t len = UINT32_MAX;  // of the data unless it lies
};

// Writes numbers lowest byte first: the window 300 becomes 0x2c 0x01. A header takes 24 bytes. The
// data goes out whole even when `len` says otherwise, so a test can announce more than it
// delivers.
Bytes Datagram(std::initializer_list<Segment> segments) {
    Bytes bytes;
    const auto put = [&](uint32_t value, int size) {
        for (; size > 0; --size, value >>= 8) bytes.push_back(static_cast<uint8_t>(value));
    };
    for (const Segment& segment : segments) {
        put(segment.conv, 4);
        put(segment.cmd, 1);
        put(segment.frg, 1);
        put(segment.wnd, 2);
        put(segment.ts, 4);
        put(segment.sn, 4);
        put(segment.una, 4);
        put(segment.len == UINT32_MAX ? static_cast<uint32_t>(segment.data.size()) : segment.len, 4);
        bytes.insert(bytes.end(), segment.data.begin(), segment.data.end());
    }
    return bytes;
}

// The inverse of Datagram. It does not check that a header or `len` fits the bytes left, so it
// must be given whole segments.
std::vector<Segment> Parse(ByteView bytes) {
    std::vector<Segment> segments;
    const auto take = [&](size_t size) {
        uint32_t value = 0;
        for (size_t i = 0; i < size; ++i) value |= uint32_t{bytes[i]} << (8 * i);
        bytes = bytes.subspan(size);
        return value;
    };
    while (!bytes.empty()) {
        Segment segment;
        segment.conv = take(4);
        segment.cmd = static_cast<uint8_t>(take(1));
        segment.frg = static_cast<uint8_t>(take(1));
        segment.wnd = static_cast<uint16_t>(take(2));
        segment.ts = take(4);
        segment.sn = take(4);
        segment.una = take(4);
        segment.len = take(4);
        segment.data = engine::AsText(bytes.first(segment.len));
        bytes = bytes.subspan(segment.len);
        segments.push_back(segment);
    }
    return segments;
}

// A control block whose datagrams stay here.
struct Block {
    // The callback holds `this`, so a Block must stay where it was built, neither copied nor
    // moved. It writes to `datagrams`, which is constructed after `kcp`, so nothing may be sent
    // while Kcp is being constructed.
    explicit Block(const KcpSettings& settings = game)
        : kcp(settings,
              [this](ByteView datagram) { datagrams.emplace_back(datagram.begin(), datagram.end()); }) {}

    // What an update at this time sends.
    std::vector<Segment> Update(int64_t now) {
        datagrams.clear();
        wait = kcp.update(now);
        std::vector<Segment> segments;
        for (const Bytes& datagram : datagrams) {
            for (const Segment& segment : Parse(datagram)) segments.push_back(segment);
        }
        return segments;
    }
    Kcp::Sending Send(std::string_view text) { return kcp.send(engine::AsBytes(text)); }

    Kcp kcp;
    std::vector<Bytes> datagrams;
    int32_t wait = 0;
};

TEST(Kcp, WritesTheHeaderThatPeersRead) {
    Block block;
    ASSERT_EQ(block.Send("hi"), Kcp::Sending::Queued);
    block.Update(0x01020304);
    const Bytes expected = {0x8e, 0xf9, 0x0d, 0x00, 81, 0, 0x2c, 0x01, 4, 3, 2, 1,   0,
                            0,    0,    0,    0,    0,  0, 0,    2,    0, 0, 0, 'h', 'i'};
    ASSERT_EQ(block.datagrams.size(), 1u);
    EXPECT_EQ(block.datagrams[0], expected);
}

TEST(Kcp, CutsMessagesIntoFragments) {
    const size_t mss = 1176;
    Block block;
    EXPECT_EQ(block.Send(""), Kcp::Sending::Empty);
    // One byte past 255 full fragments would need a 256th. The refused message must leave nothing
    // queued, which the empty update shows; exactly 255 are accepted below.
    EXPECT_EQ(block.Send(std::string(255 * mss + 1, 'x')), Kcp::Sending::TooLong);
    EXPECT_TRUE(block.Update(0).empty());
    block.Send(std::string(mss, 'x'));
    block.Send(std::string(mss + 1, 'x'));
    const std::vector<Segment> sent = block.Update(0);
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0].frg, 0);
    // `frg` counts the fragments still to come, so the message of 1177 bytes goes out as 1 and
    // then 0.
    EXPECT_EQ(sent[1].frg, 1);
    EXPECT_EQ(sent[2].frg, 0);
    for (const Bytes& datagram : block.datagrams) EXPECT_LE(datagram.size(), 1200u);
    EXPECT_EQ(block.Send(std::string(255 * mss, 'x')), Kcp::Sending::Queued);
}

TEST(Kcp, RepeatsWhatIsNotAcknowledgedLessAndLessOften) {
    const struct {
        bool nodelay;
        // The gaps grow by 100 with nodelay (200, 300, 400, 500, 600) and by 200 without it (200,
        // 400, 600, 800).
        std::vector<int64_t> times;
    } cases[] = {{true, {0, 200, 500, 900, 1400, 2000}}, {false, {0, 200, 600, 1200, 2000}}};
    for (const auto& [nodelay, expected] : cases) {
        KcpSettings settings = game;
        settings.nodelay = nodelay;
        Block block(settings);
        block.Send("hello");
        std::vector<int64_t> times;
        // Nothing else happens: the block itself says when it must run again.
        for (int64_t now = 0; now <= 2000; now += block.wait) {
            if (!block.Update(now).empty()) times.push_back(now);
            ASSERT_GT(block.wait, 0);
        }
        EXPECT_EQ(times, expected);
        block.kcp.input(Datagram({{.cmd = Acknowledge, .una = 1}}), 2000);
        block.Update(2000);
        EXPECT_EQ(block.wait, INT_MAX) << "nothing left to wait for";
    }
}

TEST(Kcp, RepeatsAtOnceWhatLaterOnesOvertook) {
    Block block;
    for (const char* text : {"lost", "b", "c", "d"}) block.Send(text);
    ASSERT_EQ(block.Update(0).size(), 4u);
    // The four messages have the numbers 0 to 3. Acknowledging 1 overtakes 0 once, below the
    // `fastresend` of 2; acknowledging 2 makes it twice, and "lost" is repeated long before its
    // time-out at 200.
    block.kcp.input(Datagram({{.cmd = Acknowledge, .sn = 1}}), 40);
    block.Send("new");
    std::vector<Segment> sent = block.Update(40);
    ASSERT_EQ(sent.size(), 1u) << "one overtaking may be a mix-up while new data leaves";
    EXPECT_EQ(sent[0].data, "new");
    block.kcp.input(Datagram({{.cmd = Acknowledge, .sn = 2}}), 41);
    block.Send("newer");
    sent = block.Update(41);
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0].data, "lost");

    // Number 5 is "newer". It overtakes the three still unacknowledged, 0, 3 and 4, and all of
    // them are repeated.
    block.kcp.input(Datagram({{.cmd = Acknowledge, .ts = 41, .sn = 5}}), 81);
    sent = block.Update(81);
    ASSERT_EQ(sent.size(), 3u) << "with nothing new to send one overtaking is enough";
    EXPECT_EQ(sent[0].data, "lost");
}

TEST(Kcp, AcknowledgesWhatItKeepsAndNothingElse) {
    Block block;
    // With a receive window of 300 and 0 expected next, the numbers 0 to 299 fit. So 300 gets no
    // acknowledgement, while 299 is kept and acknowledged but can't be delivered until the gap
    // before it is filled.
    block.kcp.input(Datagram({{.ts = 5, .sn = 300}, {.ts = 6, .sn = 299, .data = "last"}}), 0);
    std::vector<Segment> sent = block.Update(0);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].cmd, Acknowledge);
    EXPECT_EQ(sent[0].sn, 299u);
    EXPECT_EQ(sent[0].ts, 6u);
    EXPECT_EQ(sent[0].una, 0u);
    EXPECT_FALSE(block.kcp.mergeRecv());

    // In order, `una` says it all; only the last acknowledgement goes out, for the peer's round trip.
    block.kcp.input(Datagram({{.ts = 7, .sn = 0, .data = "a"}, {.ts = 8, .sn = 1, .data = "b"}}), 0);
    block.kcp.input(Datagram({{.ts = 9, .sn = 0, .data = "a"}}), 0);
    sent = block.Update(0);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].ts, 9u);
    EXPECT_EQ(sent[0].una, 2u);
    EXPECT_EQ(block.kcp.mergeRecv(), Bytes{'a'});
    EXPECT_EQ(block.kcp.mergeRecv(), Bytes{'b'});
    EXPECT_FALSE(block.kcp.mergeRecv());
}

TEST(Kcp, AsksAgainAndAgainWhetherAClosedWindowHasOpened) {
    Block block;
    block.Send("first");
    block.Update(0);
    block.kcp.input(Datagram({{.cmd = Acknowledge, .wnd = 0, .una = 1}}), 0);
    block.Send("waits");
    std::vector<int64_t> asked;
    for (int64_t now = 0; now < 60'000; now += block.wait) {
        for (const Segment& segment : block.Update(now)) {
            EXPECT_EQ(segment.cmd, AskWindow);
            asked.push_back(now);
        }
    }
    // Each wait is one and a half times the one before: 7000, 10500, 15750, 23625. The next
    // question would fall after the end of the loop.
    EXPECT_EQ(asked, (std::vector<int64_t>{7000, 17500, 33250, 56875}));

    // A window above 32,767 is no negative one.
    block.kcp.input(Datagram({{.cmd = TellWindow, .wnd = 40'000, .una = 1}}), 60'000);
    const std::vector<Segment> sent = block.Update(60'000);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].data, "waits");
}

TEST(Kcp, TellsThePeerThatAFullWindowHasOpened) {
    KcpSettings settings = game;
    settings.rcvWnd = 2;
    Block block(settings);
    block.kcp.input(Datagram({{.sn = 0, .data = "a"}, {.sn = 1, .data = "b"}}), 0);
    EXPECT_EQ(block.Update(0).back().wnd, 0);
    EXPECT_TRUE(block.kcp.mergeRecv());
    // Taking one message frees one of the two places, and the block announces this unasked;
    // otherwise a peer that saw window 0 would learn of it only by asking.
    const std::vector<Segment> sent = block.Update(1);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].cmd, TellWindow);
    EXPECT_EQ(sent[0].wnd, 1);

    block.kcp.input(Datagram({{.cmd = AskWindow}}), 2);
    EXPECT_EQ(block.Update(2).at(0).cmd, TellWindow);
}

TEST(Kcp, TheCongestionWindowStartsSmallAndGrowsWithWhatArrives) {
    KcpSettings settings = game;
    settings.nocwnd = false;
    Block block(settings);
    for (int i = 0; i < 20; ++i) block.Send("x");
    EXPECT_TRUE(block.Update(0).empty());
    uint32_t arrived = 0;
    std::vector<size_t> rounds;
    for (int64_t now = 10; now < 50; now += 10) {
        rounds.push_back(block.Update(now).size());
        arrived += static_cast<uint32_t>(rounds.back());
        block.kcp.input(
            Datagram(
                {{.cmd = Acknowledge, .ts = static_cast<uint32_t>(now), .sn = arrived - 1, .una = arrived}}),
            now);
    }
    EXPECT_EQ(rounds, (std::vector<size_t>{1, 2, 2, 3}));
    ASSERT_FALSE(block.Update(50).empty());
    EXPECT_EQ(block.Update(1000).size(), 3u) << "a time-out sends what is in flight again";
    // This acknowledges the numbers below 11, and 9 messages still wait, so it is the window and
    // not the queue that limits the next update to 2, as many as in the second round.
    block.kcp.input(Datagram({{.cmd = Acknowledge, .ts = 1000, .una = arrived + 3}}), 1000);
    EXPECT_EQ(block.Update(1001).size(), 2u) << "and starts over";
}

TEST(KcpUntrusted, RefusesFaultySegmentsAndKeepsThoseBefore) {
    const Segment good = {.sn = 0, .data = "good"};
    const struct {
        Segment faulty;
        Kcp::Input answer;
    } cases[] = {
        {{.conv = 1, .sn = 1}, Kcp::Input::ForeignConversation},
        {{.sn = 1, .data = "cut", .len = 4}, Kcp::Input::CutOff},
        {{.sn = 1, .data = "negative", .len = 0xffffffe0}, Kcp::Input::CutOff},
        {{.cmd = 80, .sn = 1}, Kcp::Input::UnknownCommand},
        {{.cmd = 85, .sn = 1}, Kcp::Input::UnknownCommand},
    };
    // The good segment comes first in the same datagram, so it must be kept although the faulty
    // one ends the reading. The length 0xffffffe0 would be -32 if read as signed, and must still
    // count as too long.
    for (const auto& [faulty, answer] : cases) {
        Block block;
        EXPECT_EQ(block.kcp.input(Datagram({good, faulty}), 0), answer);
        EXPECT_EQ(block.kcp.mergeRecv(), (Bytes{'g', 'o', 'o', 'd'}));
        EXPECT_FALSE(block.kcp.mergeRecv());
    }
    Block block;
    EXPECT_EQ(block.kcp.input(Bytes(23), 0), Kcp::Input::TooShort);

    // An acknowledgement of what was never sent must not discard what is in flight.
    block.Send("in flight");
    block.Update(0);
    block.kcp.input(Datagram({{.cmd = Acknowledge, .sn = 7, .una = 9}}), 0);
    // Only number 0 was sent, so neither `sn` 7 nor `una` 9 may count, and the message is repeated
    // at the usual first time-out of 200.
    EXPECT_EQ(block.Update(200).size(), 1u);
}

// Nothing is compared here: the test passes if no call crashes, throws or hangs. Most numbers stay
// below 2000, and about one in eight is drawn from the full 32 bits.
TEST(KcpUntrusted, RandomSegmentsDoNoHarm) {
    std::mt19937 random(7);
    Block block;
    for (int round = 0; round < 20'000; ++round) {
        if (round % 16 == 0) block.Send("something");
        Segment segment{.cmd = static_cast<uint8_t>(81 + random() % 4),
                        .frg = static_cast<uint8_t>(random() % 8 ? 0 : random()),
                        .wnd = static_cast<uint16_t>(random() % 400),
                        .ts = static_cast<uint32_t>(random() % 2 ? round : static_cast<int>(random())),
                        .sn = static_cast<uint32_t>(random() % 8 ? random() % 2000 : random()),
                        .una = static_cast<uint32_t>(random() % 8 ? random() % 2000 : random()),
                        .data = std::string(random() % 30, 'x')};
        Bytes datagram = Datagram({segment, segment});
        datagram.resize(random() % 8 ? datagram.size() : random() % datagram.size());
        block.kcp.input(datagram, round);
        while (block.kcp.mergeRecv()) {
        }
        if (random() % 4 == 0) block.Update(round);
    }
}

// The client's block and the peer's own KCP at the two ends of a bad network, on a clock that is passed in.
// The client's block runs only when a datagram arrives or when it asked to: no traffic, no other wake-up.
class KcpOverBadLink : public testing::Test {
  protected:
    // Each turn of the loop is one unit of time: the client takes datagrams, hands out messages
    // and updates if due, then the peer has its turn. Messages are taken before the update so that
    // the window it sends counts the freed places. After 300,000 units the assertion leaves Run,
    // and the test goes on to its own checks.
    void Run(const LossyLink::Faults& faults, int64_t start, const std::function<bool()>& done) {
        LossyLink up(1, faults), down(2, faults);
        Kcp client(game, [&](ByteView datagram) { up.Send(datagram, now_); });
        PeerKcp peer([&](const Bytes& datagram) { down.Send(datagram, now_); });
        peer.SetConversation(game.conv);
        int64_t wake = start;
        for (now_ = start; !done(); ++now_) {
            ASSERT_LT(now_ - start, 300'000) << "it takes too long";
            if (on_tick) on_tick(client, peer, now_ - start, wake);
            while (const auto datagram = down.Receive(now_)) {
                client.input(*datagram, now_);
                wake = now_;
            }
            while (auto message = client.mergeRecv()) at_client.push_back(std::move(*message));
            // With nothing left to wait for, update returns INT_MAX; the sum stays in range
            // because the times are 64 bits wide.
            if (now_ >= wake) wake = now_ + client.update(now_);
            while (const auto datagram = up.Receive(now_)) {
                for (Bytes& message : peer.Take(*datagram)) at_peer.push_back(std::move(message));
            }
            peer.Tick(now_);
        }
    }

    // It runs first in each turn and may be empty. After sending on the client it must set `wake`
    // to the present, or the client won't update until its earlier time.
    std::function<void(Kcp&, PeerKcp&, int64_t time, int64_t& wake)> on_tick;
    std::vector<Bytes> at_client, at_peer;
    int64_t now_ = 0;
};

TEST_F(KcpOverBadLink, EverythingArrivesOnceAndInOrder) {
    std::vector<Bytes> messages;
    for (int i = 0; i < 2000; ++i)
        messages.push_back(Bytes(static_cast<size_t>(i % 90 + 2), static_cast<uint8_t>(i)));
    // 250,000 bytes need 213 fragments of 1176, within the limit of 255. The message goes in at
    // index 1000, and as one message leaves each tick, it is sent just as the low 32 bits of the
    // clock return to zero.
    Bytes big(250'000);
    for (size_t i = 0; i < big.size(); ++i) big[i] = static_cast<uint8_t>(i * i >> 8);
    messages.insert(messages.begin() + 1000, big);

    on_tick = [&](Kcp& client, PeerKcp& peer, int64_t time, int64_t& wake) {
        if (time >= static_cast<int64_t>(messages.size())) return;
        client.send(messages[static_cast<size_t>(time)]);
        peer.Send(messages[static_cast<size_t>(time)], now_);
        wake = now_;
    };
    // The clock of the blocks wraps in the middle.
    Run({.lost = 0.2, .doubled = 0.1, .delay = 20, .jitter = 15}, (int64_t{1} << 32) - 1000,
        [&] { return at_client.size() >= messages.size() && at_peer.size() >= messages.size(); });
    EXPECT_TRUE(at_client == messages);
    EXPECT_TRUE(at_peer == messages);
}

TEST_F(KcpOverBadLink, OneLostMessageOnAnIdleConnectionIsRepeated) {
    on_tick = [](Kcp& client, PeerKcp&, int64_t time, int64_t& wake) {
        if (time != 0) return;
        client.send(Bytes{1});
        client.update(0);  // into the void
        wake = 0;
    };
    Run({.delay = 20}, 0, [&] { return !at_peer.empty(); });
    EXPECT_LE(now_, 300);
}

}  // namespace
}  // namespace tolvi
