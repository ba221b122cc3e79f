#pragma once

// For the sources of the transports alone: it brings Asio along.
#include <atomic>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <deque>
#include <mutex>
#include <string_view>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "net/message_trailer.h"
#include "net/net_work_instance.h"

namespace tolvi {

// The one thread on which everything of every connection happens.
boost::asio::io_context& NetworkThread();

// What all transports share: the deadline of a connect and its result, the queue of messages to send, and the
// end. A transport adds how it opens, receives, writes and closes. All that is not public runs on the network
// thread.
class Connection : public NetWorkInstance, public std::enable_shared_from_this<Connection> {
  public:
    explicit Connection(NetWorkHooks hooks);

    void Connect(const std::string& host, int32_t port, std::function<void(bool connected)> done) final;
    bool IsRunning() const final { return state_ == State::Running; }
    void Send(ByteBuf content) final;
    void Stop() final;

  protected:
    template <class T = void>
    using Awaitable = boost::asio::awaitable<T>;
    // Also knows the name and the port that were asked for.
    using Addresses = boost::asio::ip::tcp::resolver::results_type;

    // Whatever one of these throws ends the connection.
    virtual Awaitable<> Open(const Addresses& server) = 0;
    virtual Awaitable<> Receive() = 0;  // delivers messages for ever
    virtual Awaitable<> Write(const ByteBuf& message) = 0;
    virtual Awaitable<> SayGoodbye() { co_return; }
    // Makes the others fail, whatever they wait for. May come more than once.
    virtual void Close() = 0;

    void HandleReceive(ByteBuf message);

  private:
    enum class State { New, Connecting, Running, Stopped };

    struct Sent {
        ByteBuf content;
        int64_t now;
    };

    Awaitable<> Run(std::string host, std::string port);
    void TakeSent();
    void Queue(ByteBuf message, int64_t now);
    Awaitable<> WriteQueue();
    void Finish();
    void Break(std::string_view problem);
    void BreakAfter(std::chrono::milliseconds time, std::string_view problem);
    void End();
    void Report(bool connected);
    void Spawn(Awaitable<> task);

    const NetWorkHooks hooks_;
    std::atomic<State> state_ = State::New;
    std::recursive_mutex telling_;  // held while the owner is told something

    std::mutex sending_;
    std::vector<Sent> sent_;  // by any thread, in this order; the network's thread takes them

    std::function<void(bool connected)> done_;  // until it is called
    boost::asio::ip::tcp::resolver resolver_;
    boost::asio::steady_timer deadline_;
    MessageTrailer trailer_;
    std::deque<ByteBuf> queue_;  // the first one is being written
    int64_t queued_bytes_ = 0;
    bool writing_ = false;
    bool finishing_ = false;  // goodbye, once the queue is empty
};

std::shared_ptr<Connection> MakeTCPInstance(NetWorkHooks hooks);
std::shared_ptr<Connection> MakeWebSocketClient(NetWorkHooks hooks);
std::shared_ptr<Connection> MakeKcpClient(NetWorkHooks hooks);

}  // namespace tolvi
