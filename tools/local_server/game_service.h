#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "tools/far_end/game_server.h"
#include "tools/local_server/pace.h"
#include "tools/local_server/players.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/say.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/server_tables.h"
#include "tools/local_server/uploads.h"

namespace game {

struct ChatVO;

// Answers the requests of the game connection with the rows of all families (server_feature.h). All functions
// are called on the server's thread, so families need no locks.
class GameService {
  public:
    using Clock = std::chrono::steady_clock;
    // Sends a message that answers no request.
    using Push = std::function<void(int connection, const Said& message)>;

    // Throws if two features answer the same request.
    explicit GameService(Players& players, Push push = {},
                         std::span<const ServerFeature* const> features = ServerFeatures());

    int32_t age = 30;  // of everybody: minors may not always play
    int32_t seed = 7;  // of the next battle
    // Seeds differ, so that each battle has other cards. A ranked duel also draws its event from the seed; 7
    // gives none.
    int32_t NextSeed();
    bool for_developers = false;  // who can have any goods
    ServerTables tables;
    // Reads a file of the packed content, as "map/m1.bytes". For battles that the server fights itself. Can
    // be called on any thread.
    std::function<engine::Bytes(std::string_view path)> content;
    RoomService rooms;
    std::string chat_url;  // "host:port" of the chat server; empty: there is none
    // Sends a text to the chat channel that everybody hears.
    std::function<void(const std::string& text, const ChatVO& sender)> blow_horn = [](const std::string&,
                                                                                      const ChatVO&) {};
    // Sends a text to the chat of a guild.
    std::function<void(int32_t guild, const std::string& text, const ChatVO& sender)> say_in_guild =
        [](int32_t, const std::string&, const ChatVO&) {};
    Uploads uploads;
    // Called in the middle of what takes long, so that battles get their frames.
    std::function<void()> send_frames = [] {};

    // Returns no messages for a request that can't be read.
    Messages Answer(const far_end::GameServer::Message& message);
    // Does what is due by now. Called often, as battles take their time from it. What can be done soon is
    // done for so long, and goes on the next time.
    void Tick(Clock::time_point now, Clock::duration longest = Clock::duration::max());
    // How long nothing is due.
    std::chrono::milliseconds Pause() const;
    // Does something between the next frames of battles, after what was put there before. What concerns many
    // players should be a piece for each, so that no battle waits for all of them.
    void DoSoon(std::function<void()> piece) { soon_.push_back(std::move(piece)); }
    Clock::time_point Now() const { return now_; }
    // Connects a client in this process. Messages that answer no request go to `hear`. The player counts as
    // online until Part.
    int Connect(std::function<void(const Said& message)> hear);
    // Called when a connection has ended.
    void Part(int connection);
    // The player who has signed in there, or whose pass is in the first request; 0: nobody yet.
    int32_t OwnerOf(int connection, std::span<const uint8_t> next) const;

    // Saves all changes that are made meanwhile together: all, or none if it throws. Then battles wait for
    // the disk only once. Messages that are told go out when it's saved.
    void SaveTogether(const std::function<void()>& changes);
    // Does this once all changes so far are saved, and never if they can't be. For what is remembered in
    // memory.
    void WhenSaved(std::function<void()> deed);
    // Does something when `period`, such as the week, is another one than the last time. If it throws, there
    // is another try after a minute.
    void DoOnceIn(int64_t period, std::string_view deed, const std::function<void()>& work);

    // Sends a message to all connections of a player, if he has any. If he is the one whose request is being
    // answered, it comes after the answer.
    void Tell(int32_t player, const Said& message);
    // The time since the player's last request. Clients send one every other second.
    Clock::duration SilenceOf(int32_t player) const;
    // Whether he was heard in the last five seconds, so that a short reconnect doesn't matter.
    bool IsHeard(int32_t player) const;
    // How long he has been on the start screen without being in the game on any device.
    Clock::duration TimeAtDoor(int32_t player) const;
    // Players who are heard, and not only from the start screen.
    std::vector<int32_t> Online() const;
    bool IsOnline(int32_t player) const;
    // As if this player had sent a request. Used to do something for him while another one's request is
    // answered.
    Asked For(int32_t player);
    // Tells a player what he would hear if he sent this request, which has no content.
    void AnswerUnasked(int32_t player, int32_t request);

    // State of a family that lasts until the server ends, such as open invitations. There is one object of
    // each type, made at the first call.
    template <class Memory>
    Memory& Remember() {
        std::shared_ptr<void>& memory = memories_[typeid(Memory)];
        if (!memory) memory = std::make_shared<Memory>();
        return *static_cast<Memory*>(memory.get());
    }

    // Limits how often a player may do this, as Pace does. Player 0 is the server itself.
    bool Allows(std::string_view deed, int32_t player, int most, Clock::duration pause);

    // Signs a player in on this connection. He isn't online yet, as a client forgets what it's told on the
    // start screen. If he is in the game on another device, he plays on there: this one may have signed in by
    // itself, and be forgotten.
    void SignIn(int connection, int32_t player);
    // He comes into the game there. His other connections in it are told that he plays on another device, and
    // end.
    void LetIn(int connection);
    // He presses start there. With this token his client comes back when it has lost its connection. It can't
    // any more once he has come into the game on another device.
    std::string StartOn(int connection);
    // Whether the player has no newer connection. What an old one still brings was sent before that, and his
    // client may have said it again by now.
    bool IsLatest(int connection) const;
    // Collects the messages of all families for a player who has just come into the game, or is back on
    // another connection.
    Messages Welcome(const Asked& asked) const { return Collect(&ServerFeature::after_login, asked); }
    Messages WelcomeBack(const Asked& asked) const { return Collect(&ServerFeature::after_return, asked); }

  private:
    static constexpr int32_t sent_away = -1;  // in place of a player: he plays on another device

    // From a sign-in, or a later start, until the client ends: over all its connections.
    struct Session {
        static constexpr char mark = '/';  // in a token, between the two

        static Session Of(std::string_view token);

        std::string pass;  // a new password ends it
        int64_t number = 0;
    };
    struct Account {
        int32_t player = 0;
        Session session;
        Clock::time_point since;  // when he has signed in, or come back
        bool is_at_door = false;  // he is on the start screen there
    };

    Messages AnswerOne(const far_end::GameServer::Message& message);
    int64_t NextSession();
    // Signs in whose token this is, if it's anybody's. False: he plays on another device by now.
    bool ComeBack(int connection, std::string_view token);
    // Notes that he is there, unless that is the start screen of a device on which he doesn't play.
    void HearOf(const Account& account);
    Messages Collect(Messages (*ServerFeature::*what)(const Asked&), const Asked& asked) const;
    void LookAfter(int32_t player);

    Players& players_;
    const Push push_;
    const std::span<const ServerFeature* const> features_;
    std::map<int32_t, const ServerAnswer*> answers_;  // by request
    std::map<int, Account> accounts_;                 // signed in, by connection
    std::map<int32_t, int64_t> sessions_;             // in which players have last come into the game
    int64_t last_session_ = 0;
    // By connection. Numbers count down from -1 and are never used again.
    std::map<int, std::function<void(const Said&)>> inner_;
    int last_inner_ = 0;
    std::map<int32_t, Clock::time_point> heard_;    // when players have last said something
    std::map<int32_t, Clock::time_point> at_door_;  // since when signed in, but in the game on no device
    std::map<std::type_index, std::shared_ptr<void>> memories_;
    std::map<std::string, Paces<int32_t>, std::less<>> paces_;  // by deed
    std::deque<std::function<void()>> soon_;
    std::optional<std::vector<std::function<void()>>> when_saved_;  // while changes are saved together
    struct Done {
        int64_t period = 0;
        Clock::time_point next_try;
    };
    std::map<std::string, Done, std::less<>> done_;  // by deed
    Clock::time_point next_look_;                    // after all who are online
    Clock::time_point now_ = Clock::now();
    int asking_ = 0;       // the connection that is being answered
    Messages told_asker_;  // meanwhile
};

}  // namespace game
