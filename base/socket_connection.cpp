/*
 * Keeps one connection for each pair of server and port, and carries messages over it, each behind
 * a head of 5 bytes. StartConnect makes a SocketInstance, whose background thread connects and
 * then receives; what arrives is posted to the main thread for the receive action. Sending happens
 * on the caller's thread. An instance that has ended is never revived: the next StartConnect
 * replaces it. Nothing here locks `sockets_`, so the methods of SocketConnection belong on one
 * thread.
 */
#include "base/socket_connection.h"

#include <atomic>
#include <mutex>
#include <netdb.h>
#include <optional>
#include <sys/socket.h>
#include <unistd.h>

#include "base/debug_logger.h"
#include "base/thread_worker.h"
#include "base/utils.h"
#include "engine/core/main_thread.h"

namespace tolvi {

namespace {

// A byte that tells the packing, then the size of what follows, least significant byte first.
constexpr size_t TOLVI_SOCEK_HEAD_SIZE = 5;
// 67,108,864 bytes. Checked before memory is taken for a body, so that a wrong head can't ask for
// up to 4 GB.
constexpr uint32_t most_bytes = 64 << 20;

}  // namespace

// One attempt to connect, and the connection that comes of it. Its thread connects and receives.
class SocketInstance : public std::enable_shared_from_this<SocketInstance> {
  public:
    SocketInstance(std::string server, int32_t port, SocketConnection::ReceiveAction receive_action)
        : server_(std::move(server)),
          port_(std::to_string(port)),
          receive_action_(std::move(receive_action)) {}
    // The thread and each posted message hold the instance too, so the descriptor is closed only
    // after the last of them is done, and its number can't be reused under a running recv().
    ~SocketInstance() {
        if (socket_ >= 0) close(socket_);
    }

    // Apart from the constructor because shared_from_this() needs a shared_ptr that already owns
    // the object.
    void Start() {
        const std::string name = engine::Concat("ConnectSocketRun ", server_, " : ", port_);
        ThreadPoolUtils::AddThread([self = shared_from_this()](ThreadWorker& worker) { self->Run(worker); },
                                   name, ThreadPoolUtils::Ground::Background);
    }

    bool Ended() const { return ended_; }
    bool Connected() const { return connected_ && !ended_; }

    void Send(engine::ByteView body, SocketConnection::SocketDataType packing) {
        // A body of 300 bytes is 0x12C, so the size goes out as 2C 01 00 00.
        engine::Bytes message = {static_cast<uint8_t>(packing)};
        for (int shift = 0; shift < 32; shift += 8)
            message.push_back(static_cast<uint8_t>(body.size() >> shift));
        message.insert(message.end(), body.begin(), body.end());
        for (size_t sent = 0; sent < message.size();) {
            // May take just a part, hence the loop. MSG_NOSIGNAL turns a closed peer into an
            // error, where SIGPIPE would end the process.
            const ssize_t count = send(socket_, message.data() + sent, message.size() - sent, MSG_NOSIGNAL);
            if (count < 0) {
                DebugLogger::Log(std::generic_category().message(errno));
                // Half a message would garble all that follow.
                Close();
                return;
            }
            sent += static_cast<size_t>(count);
        }
    }

    // Wakes the thread, which ends then.
    void Close() {
        // Sets `ended_` before it reads `connected_`, while Run does the reverse. So if this comes
        // during Connect, either the shutdown happens here or Run sees the end and receives
        // nothing. The exchange lets just the first call through.
        if (ended_.exchange(true)) return;
        DebugLogger::Log("connection close...........");
        if (connected_) shutdown(socket_, SHUT_RDWR);
    }

  private:
    // Connects if need be and takes one message. While the connection goes on it returns without
    // asking the worker to stop.
    void Run(ThreadWorker& worker) {
        if (!connected_) Connect();
        if (Connected() && Receive()) return;
        if (connected_) Close();
        // Close has set this already if there was a connection; after a failed attempt it is set
        // here, which lets StartConnect try again.
        ended_ = true;
        worker.RequestStop();
    }

    void Connect() {
        DebugLogger::Log("connecting................");
        addrinfo wanted{};
        wanted.ai_socktype = SOCK_STREAM;
        addrinfo* found = nullptr;
        getaddrinfo(server_.c_str(), port_.c_str(), &wanted, &found);
        for (const addrinfo* address = found; address && !connected_; address = address->ai_next) {
            // Tries the addresses in turn, and each failed one gives up its socket here. That of
            // the last one stays for the destructor.
            if (socket_ >= 0) close(socket_);
            socket_ = socket(address->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
            // A peer that takes nothing must not stop the sender for ever.
            constexpr timeval patience{5, 0};
            setsockopt(socket_, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
            // Set after `socket_`, so a thread that sees `connected_` as true sees the right
            // descriptor as well.
            connected_ = connect(socket_, address->ai_addr, address->ai_addrlen) == 0;
        }
        if (found) freeaddrinfo(found);
        DebugLogger::Log(connected_ ? "connect success................" : "connect refused.............");
    }

    // Whether the connection goes on.
    bool Receive() {
        engine::Bytes head(TOLVI_SOCEK_HEAD_SIZE);
        if (!Fill(head)) return false;
        // The last byte is cast first, since shifting it by 24 as an int could reach the sign bit.
        const uint32_t size = head[1] | head[2] << 8 | head[3] << 16 | static_cast<uint32_t>(head[4]) << 24;
        if (size > most_bytes) return false;
        std::optional<engine::Bytes> body(std::in_place, size);
        if (!Fill(*body)) return false;
        if (head[0] == static_cast<uint8_t>(SocketConnection::SocketDataType::GZIP)) {
            body = Utils::GZipToByteArray(*body, most_bytes);
        }
        // If unpacking gives no value, this message alone is dropped. Its bytes have all been
        // read, so the next head follows in place.
        if (body) {
            engine::MainThread::Post(
                [self = shared_from_this(), body = std::move(*body)] { self->receive_action_(body); });
        }
        return true;
    }

    bool Fill(engine::Bytes& bytes) {
        size_t filled = 0;
        // The stream knows no messages, and recv() may bring less than was asked for. 0 means that
        // the peer has closed, or that Close has shut the socket down.
        while (filled < bytes.size()) {
            const ssize_t count = recv(socket_, bytes.data() + filled, bytes.size() - filled, 0);
            if (count <= 0) return false;
            filled += static_cast<size_t>(count);
        }
        return true;
    }

    const std::string server_;
    const std::string port_;
    const SocketConnection::ReceiveAction receive_action_;
    int socket_ = -1;  // the thread's own until it is connected; then it stays
    std::atomic<bool> connected_{false};
    std::atomic<bool> ended_{false};
};

std::string SocketConnection::StartConnect(const std::string& server_ip, int32_t server_port,
                                           ReceiveAction receive_action) {
    const std::string id = engine::Concat(server_ip, ':', server_port);
    std::shared_ptr<SocketInstance>& socket = sockets_[id];
    // While an earlier attempt or connection is alive it is kept, along with its own receive
    // action, and the new one is dropped.
    if (!socket || socket->Ended()) {
        socket = std::make_shared<SocketInstance>(server_ip, server_port, std::move(receive_action));
        socket->Start();
    }
    return id;
}

bool SocketConnection::IsSocketConnect(const std::string& id) const {
    const auto socket = sockets_.find(id);
    return socket != sockets_.end() && socket->second->Connected();
}

void SocketConnection::Send(const std::string& id, engine::ByteView data, SocketDataType packing) {
    // Data for an unknown or unconnected id is dropped without notice. The check also makes sure
    // that sockets_[id] below finds an entry instead of adding a null one.
    if (!IsSocketConnect(id)) return;
    if (packing == SocketDataType::GZIP) {
        sockets_[id]->Send(Utils::ByteArrayToGZip(data), packing);
    } else {
        sockets_[id]->Send(data, packing);
    }
}

void SocketConnection::CloseConnect(const std::string& id) {
    // Takes the entry out first, so the id is free for a new connection at once, even while the
    // old thread is still ending.
    const auto socket = sockets_.extract(id);
    if (socket) socket.mapped()->Close();
}

void SocketConnection::CloseAll() {
    // Clearing the map alone would stop nothing, because each thread holds its own instance.
    for (const auto& [id, socket] : sockets_) socket->Close();
    sockets_.clear();
}

}  // namespace tolvi

INSTANCE(tolvi::SocketConnection)
