#include <algorithm>
#include <cstring>
#include <deque>
#include <functional>
#include <gtest/gtest.h>
#include <iterator>
#include <list>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "base/async_action_manager.h"
#include "base/game_event_manager.h"
#include "base/serialization/byte_buf.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/messages/battle.h"
#include "tests/battle/test_battle.h"
#include "tools/far_end/lossy_link.h"
#include "tools/local_server/rooms/battle_relay.h"

// Battles of several clients with one relay, over a network that is as bad as it can be: all of them must
// come to the same. On a clock of their own.
namespace game {
namespace {

using far_end::LossyLink;

constexpr int32_t room = 1, frame_time = 33;

// What one side of a link says to the other, whole or not at all.
class Link {
  public:
    Link(uint32_t seed, const LossyLink::Faults& faults) : link_(seed, faults) {}

    enum class State { Bad, Cut, Perfect } state = State::Bad;

    void Send(std::function<void()> arrive, int64_t now) {
        if (state == State::Perfect) return arrive();
        if (state == State::Cut) return;
        const auto number = static_cast<uint32_t>(calls_.size());
        calls_.push_back(std::move(arrive));
        uint8_t datagram[sizeof number];
        std::memcpy(datagram, &number, sizeof number);
        link_.Send(datagram, now);
    }
    void Deliver(int64_t now) {
        while (const auto datagram = link_.Receive(now)) {
            uint32_t number = 0;
            std::memcpy(&number, datagram->data(), sizeof number);
            if (state != State::Cut) calls_[number]();
        }
    }

  private:
    LossyLink link_;
    std::deque<std::function<void()>> calls_;
};

class BattlesOverLinks : public testing::TestWithParam<uint32_t> {
  protected:
    static constexpr int32_t players = 3;

    struct Client {
        int32_t player;
        Link up, down;
        std::unique_ptr<TestBattle> battle;
        size_t told = 0;  // of what his battle has sent
    };

    // From the present frame on.
    void Come(int32_t player) {
        constexpr LossyLink::Faults network{.lost = 0.2, .doubled = 0.1, .delay = 40, .jitter = 90};
        relay.Join(room, player);
        std::string script;
        const S2C_FrameSupplement played = relay.PlayedSince(player, 0);
        for (const D2D_SyncFrameAction& frame : played.frames) {
            for (const D2D_PlayerActionsVO& action : frame.actions) {
                script += engine::Concat(frame.frame_index, ' ', action.session_id);
                for (const int32_t number : action.cmds.args) script += engine::Concat(' ', number);
                script += '\n';
            }
        }
        const auto seed = GetParam() * 10 + static_cast<uint32_t>(player);
        clients.push_back(
            {player, Link(seed, network), Link(seed + 5, network),
             std::make_unique<TestBattle>(TestBattle::Options{.mode = GameMode::gve,
                                                              .players = players,
                                                              .missed_frames = played.current_frame,
                                                              .missed_script = script,
                                                              .client = player})});
    }

    // Of the relay.
    void Pass(int32_t frames) {
        for (int64_t end = now + frames * frame_time; now < end;) {
            now += frame_time;
            relay.Tick(start + std::chrono::milliseconds(now));
            for (Client& client : clients) Step(client);
        }
    }
    void Step(Client& client) {
        client.down.Deliver(now);
        client.battle->Do([&] {
            BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
            if (frames.state() == SyncFrameState::NORMAL && random() % 2 == 0)
                frames.SendPlayerAction({.args = Wish(client.player)});
            do {
                frames.ProgressFrame(now);
                frames.MainThreadSync();
                tolvi::AsyncActionManager::Instance().MainThreadUpdate();
                tolvi::GameEventManager::Instance().MainThreadUpdate();
            } while (frames.state() == SyncFrameState::CHASE_FRAME);
        });
        const std::vector<TestNet::Sent>& sent = client.battle->Net().sent;
        for (; client.told < sent.size(); ++client.told)
            client.up.Send([this, &client, one = sent[client.told]] { Take(client, one); }, now);
        client.up.Deliver(now);
    }
    // As the game server does.
    void Take(Client& client, const TestNet::Sent& sent) {
        if (sent.type == C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION) {
            const auto& action = sent.data.Get<C2S_SyncAction>();
            relay.Take(client.player, action.action.cmds);
            relay.TakeChecks(client.player, action.verifys);
        } else if (sent.type == C2S_MESSAGE_TYPE::FRAME_VERIFY) {
            relay.TakeChecks(client.player, sent.data.Get<C2S_FrameVerifys>());
        } else if (sent.type == C2S_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT) {
            const int32_t since = sent.data.Get<C2S_FrameSupplement>().start_frame;
            client.down.Send(
                [&client, missing = relay.PlayedSince(client.player, since)] {
                    client.battle->Do([&] { client.battle->Net().SendSupplement(missing); });
                },
                now);
        }
    }
    // Buys heroes, and puts them on the field.
    std::vector<int32_t> Wish(int32_t player) {
        enum Code : int32_t { refresh = 0, buy = 1, place = 4, more_people = 8 };
        if (random() % 4 == 0) return {more_people};
        const PlayerInGameVO* self = PlayerInGameManager::GetPlayer(player);
        const auto bench = self->hero_backpack.GetReadOnlyArray();
        for (int32_t seat = 0; seat < bench.Count(); ++seat) {
            if (bench[seat] != PlayerInGameVO::empty_place)
                return {place, seat, static_cast<int32_t>(random() % 2)};
        }
        for (const HeroShopVO& offer : self->hero_shop.GetReadOnlyArray()) {
            if (!offer.IsEmpty()) return {buy, offer.hero_skin_id};
        }
        return {refresh, 0, 0};
    }
    void Set(Link::State state, Client& client) { client.up.state = client.down.state = state; }
    // Once the network is well everybody soon has all frames.
    void ExpectSame() {
        constexpr int32_t soon = 100;  // frames
        for (Client& client : clients) Set(Link::State::Perfect, client);
        Pass(soon);
        const Client& first = clients.front();
        for (Client& client : clients) {
            EXPECT_EQ(client.battle->Frame(), first.battle->Frame()) << "player " << client.player;
            EXPECT_EQ(client.battle->Digest(), first.battle->Digest()) << "player " << client.player;
            Set(Link::State::Bad, client);
        }
        EXPECT_EQ(log.Count(engine::LogLevel::Error, "another battle"), 0);
    }

    const engine::LogCapture log;
    std::mt19937 random{GetParam()};
    const BattleRelay::Clock::time_point start = BattleRelay::Clock::now();
    int64_t now = 0;
    std::list<Client> clients;
    BattleRelay relay{[this](int32_t player, const Said& said) {
        const auto client = std::ranges::find(clients, player, &Client::player);
        if (client == clients.end()) return;
        tolvi::ByteBuf bytes(said, tolvi::ByteBuf::Content::Borrowed);
        int32_t type = 0;
        int64_t time = 0;
        bytes.Read(type);
        bytes.Read(time);
        const S2C_MessageVO message(type, time, bytes);
        client->down.Send(
            [&battle = *client->battle, frame = message.GetData<D2D_SyncFrameAction>()] {
                battle.Do([&] { BattleSyncFrameManager::Instance().AddBattleFrame(frame); });
            },
            now);
    }};
};

TEST_P(BattlesOverLinks, EndTheSameForAll) {
    relay.Tick(start);
    Come(1);
    Come(2);
    Pass(400);
    Set(Link::State::Cut, clients.back());
    Pass(200);
    Set(Link::State::Bad, clients.back());
    Pass(100);
    ExpectSame();

    const auto heroes = [] {
        int32_t count = 0;
        for (const int32_t player : {1, 2})
            count += PlayerInGameManager::GetPlayer(player)->heroInBattleSMID.Count();
        return count;
    };
    EXPECT_GT(clients.front().battle->Do(heroes), 0) << "commands have arrived";

    Come(3);
    Pass(300);
    ExpectSame();

    // Who quits takes his heroes along, for everybody else.
    relay.Leave(2, true);
    clients.erase(std::next(clients.begin()));
    Pass(100);
    ExpectSame();
    EXPECT_EQ(
        clients.front().battle->Do([] { return PlayerInGameManager::Instance()->GetInGamePlayerCount(); }),
        2);
}
INSTANTIATE_TEST_SUITE_P(Seeds, BattlesOverLinks, testing::Range(1u, 6u));

}  // namespace
}  // namespace game
