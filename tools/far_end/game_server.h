#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "tools/far_end/lossy_link.h"

namespace far_end {

// The server's end of all three transports, on a port of its own of this machine. It shares no code with the
// client: framing, trailer, WebSocket and KCP are done again here, so that no mistake of both sides hides.
// All calls from any thread.
class GameServer {
  public:
    using Bytes = std::vector<uint8_t>;
    enum class Speaks { Tcp, WebSocket, Kcp };

    struct Habits {
        bool silent = false;             // takes connections and never says a word
        bool stranger = false;           // shows a certificate of nobody that the client trusts
        std::string host = "localhost";  // that the certificate is for
        LossyLink::Faults network{};     // for KCP, each way
        int port = 0;                    // 0: the system chooses
        size_t longest = 64 << 20;       // bytes of a message: whoever sends a longer one is cut off
        size_t most_unread = 64 << 20;   // bytes: whoever leaves more of what he is told is cut off
        // Whoever sends no whole message for so long is cut off. 0: nobody.
        std::chrono::milliseconds patience{0};
        // A client may send a message in each such time, and a thousand at once. What is more waits. 0:
        // nothing.
        std::chrono::milliseconds pace{0};
        size_t remembered = 10'000;  // messages, for tests
    };

    // A message without its trailer.
    struct Message {
        Bytes content;
        int64_t stamp = 0;
        bool intact = false;  // the digest is right
        int connection = 0;   // who sent it: connections are counted from 1
    };

    explicit GameServer(Speaks speaks) : GameServer(speaks, Habits()) {}
    GameServer(Speaks speaks, const Habits& habits);
    ~GameServer();
    GameServer(const GameServer&) = delete;
    GameServer& operator=(const GameServer&) = delete;

    int Port() const;

    std::vector<Message> Messages() const;  // the latest ones that it remembers
    int Connections() const;                // so far
    std::string Farewell() const;           // what the latest WebSocket client said last: code and reason

    // Called for every message on the server's thread; the answers go back to who sent it. Whoever asks much
    // at once waits while others are answered, and whoever doesn't read his answers gets no more of them.
    void AnswerWith(std::function<std::vector<Bytes>(const Message&)> answer);
    // Tells whose a connection is; for a new one its first request may know. All that somebody has are
    // answered no more than one. Without it each is on its own.
    void ShareTurns(std::function<int(int connection, const Bytes& next)> owner);
    // Called there for what the server does by itself. It tells how long nothing will be due; requests and
    // calls from other threads end that pause.
    void WorkWith(std::function<std::chrono::milliseconds()> work);
    // Called there for every connection that has ended. One of KCP has no end: it counts as ended after five
    // silent seconds.
    void PartWith(std::function<void(int connection)> part);
    // Does something between two messages: whoever isn't on the server's thread may use what its answers use.
    void Do(const std::function<void()>& work);
    // To every client; this waits for the first one.
    void Send(std::span<const uint8_t> message);
    // To one client, unless it has gone. What answers may call it, too.
    void Send(int connection, std::span<const uint8_t> message);
    // The same without any framing: bytes of the stream, or one datagram.
    void SendRaw(std::span<const uint8_t> bytes);
    // Writes streams in pieces of so many bytes.
    void Dribble(size_t piece);
    // While it doesn't, what clients send piles up.
    void SetReading(bool reading);
    void Disconnect();

    // For SendRaw. Kinds: 0 continues the message before, 1 text, 2 binary, 8 close, 9 ping.
    static Bytes WebSocketFrame(int kind, bool last, std::span<const uint8_t> content);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace far_end
