#include "net/connection.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>
#include <openssl/ssl.h>
#include <thread>

#include "engine/core/crash.h"
#include "engine/core/deferred_free.h"
#include "engine/core/guard.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"

namespace tolvi {

namespace asio = boost::asio;

namespace {

// What may wait until the server reads on. Requests are small: this is the end of any hope.
constexpr int64_t most_queued_bytes = 8 << 20;
constexpr std::chrono::seconds patience_at_the_end{2};

std::string Describe(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const boost::system::system_error& error) {
        return error.code().message();
    } catch (const std::exception& error) {
        return error.what();
    }
}

class Runner {
  public:
    Runner() {
        // OpenSSL cleans up at exit. Starting it first makes that come after the thread has ended.
        OPENSSL_init_ssl(0, nullptr);
        thread_ = std::thread([this] {
            engine::BeginThread("network");
            while (!engine::Guard("network thread", [this] { context_.run(); })) {
            }
        });
    }
    ~Runner() {
        context_.stop();
        thread_.join();
    }

    asio::io_context& Context() { return context_; }

  private:
    // Never destroyed: that would wait for name lookups, which can take half a minute.
    asio::io_context& context_ = *new asio::io_context(1);
    asio::executor_work_guard<asio::io_context::executor_type> work_{context_.get_executor()};
    std::thread thread_;
};

}  // namespace

asio::io_context& NetworkThread() {
    static Runner runner;
    return runner.Context();
}

Connection::Connection(NetWorkHooks hooks)
    : hooks_(std::move(hooks)), resolver_(NetworkThread()), deadline_(NetworkThread()) {}

void Connection::Connect(const std::string& host, int32_t port, std::function<void(bool)> done) {
    asio::post(NetworkThread(), [self = shared_from_this(), host, port, done = std::move(done)]() mutable {
        self->done_ = std::move(done);
        State fresh = State::New;
        if (!self->state_.compare_exchange_strong(fresh, State::Connecting)) return self->Report(false);
        self->BreakAfter(self->hooks_.patience, "no connection in time");
        self->Spawn(self->Run(std::move(host), std::to_string(port)));
    });
}

Connection::Awaitable<> Connection::Run(std::string host, std::string port) {
    const Addresses server = co_await resolver_.async_resolve(host, port, asio::use_awaitable);
    if (state_ != State::Connecting) co_return;  // a lookup cannot be interrupted
    co_await Open(server);
    State connecting = State::Connecting;
    if (!state_.compare_exchange_strong(connecting, State::Running)) co_return Close();
    deadline_.expires_at(asio::steady_timer::time_point::max());
    Report(true);
    co_await Receive();
}

void Connection::Send(ByteBuf content) {
    if (!IsRunning()) return;
    {
        const std::lock_guard lock(sending_);
        sent_.push_back({std::move(content), hooks_.now()});
    }
    asio::post(NetworkThread(), [self = shared_from_this()] { self->TakeSent(); });
}

// Not one with each post: what the network's thread posts itself may be overtaken by the posts of others.
void Connection::TakeSent() {
    std::vector<Sent> sent = [&] {
        const std::lock_guard lock(sending_);
        return std::exchange(sent_, {});
    }();
    for (Sent& message : sent) Queue(std::move(message.content), message.now);
}

void Connection::Queue(ByteBuf message, int64_t now) {
    if (!engine::Guard(hooks_.name, [&] { trailer_.Append(message, now); })) return;
    queued_bytes_ += message.ReadableBytes();
    if (queued_bytes_ > most_queued_bytes) return Break("the server does not read");
    queue_.push_back(std::move(message));
    if (!std::exchange(writing_, true)) Spawn(WriteQueue());
}

Connection::Awaitable<> Connection::WriteQueue() {
    while (!queue_.empty()) {
        co_await Write(queue_.front());
        queued_bytes_ -= queue_.front().ReadableBytes();
        queue_.pop_front();
    }
    // Not as soon as it is stopped: what was sent before that may still be on its way here.
    if (!finishing_) {
        writing_ = false;
        co_return;
    }
    co_await SayGoodbye();
    Close();
}

void Connection::Stop() {
    {
        const std::lock_guard lock(telling_);
        const State before = state_.exchange(State::Stopped);
        if (before == State::New || before == State::Stopped) return;
    }
    asio::post(NetworkThread(), [self = shared_from_this()] { self->Finish(); });
}

void Connection::Finish() {
    const bool connecting = done_ != nullptr;
    if (connecting) return End();
    TakeSent();
    finishing_ = true;
    BreakAfter(patience_at_the_end, "no goodbye in time");
    if (!std::exchange(writing_, true)) Spawn(WriteQueue());
}

void Connection::HandleReceive(ByteBuf message) {
    {
        const std::lock_guard lock(telling_);
        if (IsRunning()) engine::Guard(hooks_.name, [&] { hooks_.received(std::move(message)); });
    }
    engine::DeferredFree::Rest();
}

void Connection::Break(std::string_view problem) {
    {
        const std::lock_guard lock(telling_);
        if (state_.exchange(State::Stopped) != State::Stopped) {
            engine::Guard(hooks_.name, [&] { hooks_.failed(engine::Concat(hooks_.name, ": ", problem)); });
        }
    }
    End();
}

void Connection::BreakAfter(std::chrono::milliseconds time, std::string_view problem) {
    deadline_.expires_after(time);
    deadline_.async_wait([self = shared_from_this(), problem](const boost::system::error_code& error) {
        // The deadline may have been put off when this call was already on its way.
        if (!error && self->deadline_.expiry() <= std::chrono::steady_clock::now()) self->Break(problem);
    });
}

void Connection::End() {
    Report(false);
    resolver_.cancel();
    Close();
}

void Connection::Report(bool connected) {
    if (!done_) return;
    engine::MainThread::Post([self = shared_from_this(), done = std::exchange(done_, nullptr), connected] {
        done(connected && self->IsRunning());
    });
}

// Whatever takes time runs as such a task, which keeps the connection alive.
void Connection::Spawn(Awaitable<> task) {
    asio::co_spawn(NetworkThread(), std::move(task),
                   [self = shared_from_this()](const std::exception_ptr& failure) {
                       if (failure) self->Break(Describe(failure));
                   });
}

std::shared_ptr<NetWorkInstance> MakeNetWork(NetWorkType type, NetWorkHooks hooks) {
    std::shared_ptr<Connection> connection;
    if (type == NetWorkType::Kcp) connection = MakeKcpClient(std::move(hooks));
    if (type == NetWorkType::WebSocket) connection = MakeWebSocketClient(std::move(hooks));
    if (type == NetWorkType::Tcp) connection = MakeTCPInstance(std::move(hooks));
    if (!connection) return nullptr;
    // A connection lives as long as its own tasks, which have to end with the last reference from outside.
    return {connection.get(), [connection](NetWorkInstance*) { connection->Stop(); }};
}

}  // namespace tolvi
