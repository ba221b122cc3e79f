#include "tools/far_end/game_server.h"

#include <algorithm>
#include <arpa/inet.h>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <deque>
#include <fcntl.h>
#include <fstream>
#include <list>
#include <map>
#include <mutex>
#include <netinet/tcp.h>
#include <openssl/evp.h>
#include <openssl/ssl.h>
#include <optional>
#include <poll.h>
#include <signal.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

#include "tools/far_end/certificate.h"
#include "tools/far_end/peer_kcp.h"

namespace far_end {

using Bytes = GameServer::Bytes;

namespace {

int64_t Now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

uint64_t BigEndian(std::span<const uint8_t> bytes) {
    uint64_t value = 0;
    for (const uint8_t byte : bytes) value = value << 8 | byte;
    return value;
}

void Append(Bytes& bytes, std::span<const uint8_t> more) {
    bytes.insert(bytes.end(), more.begin(), more.end());
}

void AppendBigEndian(Bytes& bytes, uint64_t value, int size) {
    while (size-- > 0) bytes.push_back(static_cast<uint8_t>(value >> (8 * size)));
}

GameServer::Message TakeTrailerOff(std::span<const uint8_t> bytes) {
    if (bytes.size() < 24) return {{bytes.begin(), bytes.end()}};
    const auto digest = bytes.last(16);
    const auto digested = bytes.first(bytes.size() - 16);
    uint8_t expected[16];
    EVP_Digest(digested.data(), digested.size(), expected, nullptr, EVP_md5(), nullptr);
    const auto content = digested.first(digested.size() - 8);
    return {{content.begin(), content.end()},
            static_cast<int64_t>(BigEndian(digested.last(8))),
            std::equal(digest.begin(), digest.end(), expected)};
}

// The certificates that clients of this process trust: made at the first start of a server.
const std::vector<Certificate>& TrustedCertificates() {
    static const std::vector<Certificate> certificates = [] {
        std::vector<Certificate> made = {MakeCertificate("localhost"), MakeCertificate("elsewhere.test")};
        const int memory = memfd_create("trusted.pem", MFD_CLOEXEC);  // a file that nobody has to remove
        const std::string path = "/proc/self/fd/" + std::to_string(memory);
        std::ofstream file(path);
        for (const Certificate& certificate : made) file << certificate.certificate;
        setenv("SSL_CERT_FILE", path.c_str(), 1);
        return made;
    }();
    return certificates;
}

SSL_CTX* MakeTls(const GameServer::Habits& habits) {
    const std::vector<Certificate>& trusted = TrustedCertificates();
    const Certificate certificate =
        habits.stranger ? MakeCertificate(habits.host) : trusted[habits.host == "localhost" ? 0 : 1];
    SSL_CTX* const tls = SSL_CTX_new(TLS_server_method());
    BIO* const text =
        BIO_new_mem_buf(certificate.certificate.data(), static_cast<int>(certificate.certificate.size()));
    BIO* const key = BIO_new_mem_buf(certificate.key.data(), static_cast<int>(certificate.key.size()));
    X509* const x509 = PEM_read_bio_X509(text, nullptr, nullptr, nullptr);
    EVP_PKEY* const private_key = PEM_read_bio_PrivateKey(key, nullptr, nullptr, nullptr);
    if (SSL_CTX_use_certificate(tls, x509) != 1 || SSL_CTX_use_PrivateKey(tls, private_key) != 1)
        throw std::runtime_error("the server's certificate is of no use");
    X509_free(x509);
    EVP_PKEY_free(private_key);
    BIO_free(text);
    BIO_free(key);
    return tls;
}

// Bytes that come at the end and go at the front.
class Pipe {
  public:
    size_t Size() const { return bytes_.size() - gone_; }
    std::span<const uint8_t> Rest() const { return std::span(bytes_).subspan(gone_); }
    void Add(std::span<const uint8_t> more) { Append(bytes_, more); }
    void AddBigEndian(uint64_t value, int size) { AppendBigEndian(bytes_, value, size); }
    // Only moves the rest when at least half is gone, so that dropping many small pieces stays fast.
    void Drop(size_t count) {
        gone_ += count;
        if (gone_ < bytes_.size() - gone_) return;
        bytes_.erase(bytes_.begin(), bytes_.begin() + static_cast<ptrdiff_t>(gone_));
        gone_ = 0;
    }
    Bytes Take(size_t count) {
        const std::span<const uint8_t> taken = Rest().first(count);
        Bytes bytes(taken.begin(), taken.end());
        Drop(count);
        return bytes;
    }

  private:
    Bytes bytes_;
    size_t gone_ = 0;
};

// A TCP connection, with or without TLS. Nothing here waits.
class Stream {
  public:
    Stream(int socket, SSL_CTX* tls) : socket_(socket) {
        if (!tls) return;
        tls_ = SSL_new(tls);
        SSL_set_fd(tls_, socket);
        SSL_set_accept_state(tls_);
        SSL_set_mode(tls_, SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    }
    ~Stream() {
        SSL_free(tls_);
        close(socket_);
    }
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;

    int Socket() const { return socket_; }

    // Read and Write answer false when the connection has ended. What would be more than so many bytes waits
    // outside, and so does what is more than one piece: others want to be heard, too.
    bool Read(size_t most) {
        uint8_t buffer[65536];
        for (size_t taken = 0; taken < sizeof buffer && in.Size() < most;) {
            const ssize_t count =
                tls_ ? SSL_read(tls_, buffer, sizeof buffer) : recv(socket_, buffer, sizeof buffer, 0);
            if (count <= 0) return MayGoOn(count);
            in.Add({buffer, static_cast<size_t>(count)});
            taken += static_cast<size_t>(count);
        }
        return true;
    }
    bool Write(size_t piece) {
        while (out.Size() > 0) {
            const std::span<const uint8_t> next =
                out.Rest().first(std::min(out.Size(), piece ? piece : out.Size()));
            const ssize_t count = tls_ ? SSL_write(tls_, next.data(), static_cast<int>(next.size()))
                                       : send(socket_, next.data(), next.size(), 0);
            if (count <= 0) return MayGoOn(count);
            out.Drop(static_cast<size_t>(count));
            if (piece) break;
        }
        return true;
    }

    Pipe in, out;

  private:
    bool MayGoOn(ssize_t count) const {
        if (!tls_) return count < 0 && errno == EAGAIN;
        const int reason = SSL_get_error(tls_, static_cast<int>(count));
        return reason == SSL_ERROR_WANT_READ || reason == SSL_ERROR_WANT_WRITE;
    }

    int socket_;
    SSL* tls_ = nullptr;
};

// Bytes that wait for somebody who doesn't take them: from so many on he is answered nothing more. What
// others tell him meanwhile may be as much as Habits::most_unread.
constexpr size_t many_unread = 1 << 20;
// Requests that are taken out of a stream before they are answered. The rest needs less memory as it came.
constexpr size_t many_asked = 16;

class Client {
  public:
    virtual ~Client() = default;
    virtual int Socket() const { return -1; }
    // Takes the messages that have come, and sends what waits for him. `ended` when there will be no more.
    virtual void Pass(bool read, size_t piece) = 0;
    virtual void Send(std::span<const uint8_t> message) = 0;
    // Sends what he takes at once of what waits for him.
    virtual void Flush(size_t piece) = 0;
    virtual void SendRaw(std::span<const uint8_t> bytes) = 0;
    // Bytes that he hasn't taken yet.
    virtual size_t Unread() const = 0;
    // Whether he needs a pass each millisecond, though nothing comes from him.
    virtual bool IsWaiting() const { return false; }

    bool CanBeAnswered() const { return !asked.empty() && due <= Now() && (ended || Unread() < many_unread); }

    int number = 0;
    bool ended = false;
    bool is_new = true;  // nothing was answered yet
    std::optional<int> first_owner;
    std::string farewell;
    std::deque<Bytes> asked;  // and not answered yet: until then nothing more is read
    int64_t heard = Now();    // the latest message
    int64_t due = 0;          // when the next one may be answered, by the server's pace
};

class StreamClient : public Client {
  public:
    StreamClient(int socket, SSL_CTX* tls, const GameServer::Habits& habits)
        : stream_(socket, tls), longest_(habits.longest), most_unread_(habits.most_unread) {}

    int Socket() const override { return stream_.Socket(); }
    void Pass(bool read, size_t piece) override {
        constexpr size_t around = 1000;  // what frames a message
        Parse();
        if (read && !ended && asked.empty() && !stream_.Read(longest_ + around)) ended = true;
        Parse();
        Flush(piece);
    }
    void Flush(size_t piece) override {
        if (!stream_.Write(piece) || Unread() > most_unread_) ended = true;
    }
    void SendRaw(std::span<const uint8_t> bytes) override { stream_.out.Add(bytes); }
    size_t Unread() const override { return stream_.out.Size(); }

  protected:
    virtual void Parse() = 0;

    Stream stream_;
    const size_t longest_, most_unread_;
};

// A length of 4 bytes before each message.
class TcpClient : public StreamClient {
  public:
    TcpClient(int socket, const GameServer::Habits& habits) : StreamClient(socket, nullptr, habits) {}

    void Send(std::span<const uint8_t> message) override {
        stream_.out.AddBigEndian(message.size(), 4);
        stream_.out.Add(message);
    }

  private:
    void Parse() override {
        while (asked.size() < many_asked && stream_.in.Size() >= 4) {
            const size_t length = BigEndian(stream_.in.Rest().first(4));
            if (length > longest_) {
                ended = true;
                return;
            }
            if (stream_.in.Size() < 4 + length) return;
            stream_.in.Drop(4);
            asked.push_back(stream_.in.Take(length));
        }
    }
};

class WebSocketClient : public StreamClient {
  public:
    using StreamClient::StreamClient;

    void Send(std::span<const uint8_t> message) override {
        SendRaw(GameServer::WebSocketFrame(2, true, message));
    }

  private:
    void Parse() override {
        if (!upgraded_ && !Upgrade()) return;
        while (asked.size() < many_asked && stream_.in.Size() >= 2) {
            const std::span<const uint8_t> in = stream_.in.Rest();
            size_t length = in[1] & 127;
            size_t header = length == 127 ? 10 : length == 126 ? 4 : 2;
            if (in.size() < header + 4) return;
            if (header > 2) length = BigEndian(in.subspan(2, header - 2));
            const bool masked = in[1] & 128;
            if (!masked) ended = true;  // clients have to
            if (length > longest_) {
                ended = true;
                return;
            }
            if (in.size() < header + 4 + length) return;
            const Bytes frame = stream_.in.Take(header + 4 + length);
            Bytes content(frame.begin() + static_cast<ptrdiff_t>(header) + 4, frame.end());
            for (size_t i = 0; i < content.size(); ++i) content[i] ^= frame[header + i % 4];
            const int kind = frame[0] & 15;
            if (kind == 8) {
                farewell.assign(content.begin(), content.end());
                SendRaw(GameServer::WebSocketFrame(8, true, content));
            } else if (frame[0] == (128 | 2)) {
                asked.push_back(std::move(content));
            } else if (kind != 10) {
                ended = true;  // one whole binary frame for each message is the agreement
            }
        }
    }

    bool Upgrade() {
        const std::string_view in(reinterpret_cast<const char*>(stream_.in.Rest().data()), stream_.in.Size());
        const size_t end = in.find("\r\n\r\n");
        if (end == std::string_view::npos) return false;
        const std::string_view name = "Sec-WebSocket-Key: ";
        const size_t key = in.find(name);
        if (!in.starts_with("GET / HTTP/1.1\r\n") || key == std::string_view::npos ||
            in.find("Sec-WebSocket-Extensions") != std::string_view::npos ||
            in.find("Sec-WebSocket-Protocol") != std::string_view::npos) {
            ended = true;
            return false;
        }
        const std::string proof =
            std::string(in.substr(key + name.size(), 24)) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        uint8_t digest[20];
        EVP_Digest(proof.data(), proof.size(), digest, nullptr, EVP_sha1(), nullptr);
        char accept[29];
        EVP_EncodeBlock(reinterpret_cast<uint8_t*>(accept), digest, sizeof digest);
        const std::string reply = std::string(
                                      "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: "
                                      "Upgrade\r\nSec-WebSocket-Accept: ") +
                                  accept + "\r\n\r\n";
        SendRaw({reinterpret_cast<const uint8_t*>(reply.data()), reply.size()});
        stream_.in.Drop(end + 4);
        return upgraded_ = true;
    }

    bool upgraded_ = false;
};

// Whoever writes from one address, behind a network as bad as its habits say.
class KcpClient : public Client {
  public:
    KcpClient(int socket, const sockaddr_in& address, const GameServer::Habits& habits)
        : socket_(socket),
          address_(address),
          longest_(habits.longest),
          most_unread_(habits.most_unread),
          up_(1, habits.network),
          down_(2, habits.network),
          kcp_([this](const Bytes& datagram) { down_.Send(datagram, Now()); }) {}

    bool Is(const sockaddr_in& address) const {
        return address.sin_port == address_.sin_port && address.sin_addr.s_addr == address_.sin_addr.s_addr;
    }
    // What nobody has time for is lost: he sends it again.
    void Arrive(std::span<const uint8_t> datagram) {
        constexpr size_t most_waiting = 1000;
        arrived_ = Now();
        if (up_.UnderWay() < most_waiting) up_.Send(datagram, arrived_);
    }

    void Pass(bool read, size_t) override {
        constexpr int64_t longest_silence = 5000;
        if (read && Now() - arrived_ > longest_silence) ended = true;
        while (const auto datagram = asked.empty() ? up_.Receive(Now()) : std::nullopt) {
            for (Bytes& message : kcp_.Take(*datagram)) asked.push_back(std::move(message));
            if (kcp_.Unfinished() > longest_ || kcp_.Unread() > most_unread_) ended = true;
        }
        kcp_.Tick(Now());
        Flush(0);
    }
    void Flush(size_t) override {
        while (const auto datagram = down_.Receive(Now())) SendRaw(*datagram);
    }
    void Send(std::span<const uint8_t> message) override { kcp_.Send(message, Now()); }
    void SendRaw(std::span<const uint8_t> bytes) override {
        sendto(socket_, bytes.data(), bytes.size(), 0, reinterpret_cast<const sockaddr*>(&address_),
               sizeof address_);
    }
    size_t Unread() const override { return kcp_.Unread(); }
    bool IsWaiting() const override {
        return up_.UnderWay() > 0 || down_.UnderWay() > 0 || kcp_.Unread() > 0;
    }

  private:
    int socket_;
    sockaddr_in address_;
    size_t longest_, most_unread_;
    int64_t arrived_ = Now();  // the latest datagram
    LossyLink up_, down_;
    PeerKcp kcp_;
};

}  // namespace

struct GameServer::State {
    State(Speaks speaks, const Habits& habits) : speaks(speaks), habits(habits) {
        TrustedCertificates();  // before anything else in this process looks for them
        socket = ::socket(AF_INET, (speaks == Speaks::Kcp ? SOCK_DGRAM : SOCK_STREAM) | SOCK_NONBLOCK, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(static_cast<uint16_t>(habits.port));
        const int yes = 1;  // also when an earlier server has just ended
        if (speaks != Speaks::Kcp) setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        socklen_t size = sizeof address;
        if (bind(socket, reinterpret_cast<sockaddr*>(&address), size) != 0)
            throw std::runtime_error("no port");
        getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        if (speaks != Speaks::Kcp) listen(socket, SOMAXCONN);
        if (speaks == Speaks::WebSocket) tls = MakeTls(habits);
        thread = std::thread([this] { Run(); });
    }

    ~State() {
        ending = true;
        eventfd_write(called, 1);
        thread.join();
        clients.clear();
        close(socket);
        close(called);
        SSL_CTX_free(tls);
    }

    void Run() {
        // Writing to a client that has gone is an answer, not a signal.
        sigset_t pipe;
        sigemptyset(&pipe);
        sigaddset(&pipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &pipe, nullptr);
        bool is_called = false;
        while (!ending) {
            std::vector<pollfd> sockets = {{socket, POLLIN, 0}, {called, POLLIN, 0}};
            int64_t pause = 1;  // ms
            while (waiting > 0) std::this_thread::yield();
            {
                const std::lock_guard lock(mutex);
                if (!habits.silent) Pass(is_called);
                if (work && !habits.silent) pause = std::max<int64_t>(work_due - Now(), 0);
                for (const auto& client : clients) {
                    if (reading && client->asked.empty()) {
                        const short events = client->Unread() > 0 ? POLLIN | POLLOUT : POLLIN;
                        sockets.push_back({client->Socket(), events, 0});
                    }
                    // The server's pace has times of its own.
                    if (client->CanBeAnswered()) pause = 0;
                    if (!client->asked.empty() || client->IsWaiting()) pause = std::min<int64_t>(pause, 1);
                }
            }
            poll(sockets.data(), sockets.size(), static_cast<int>(pause));
            is_called = sockets.front().revents != 0;
            if (eventfd_t calls = 0; sockets[1].revents != 0) eventfd_read(called, &calls);
        }
    }

    // Called: the socket has something that is new.
    void Pass(bool is_called) {
        if (work) {
            const int64_t begin = Now();
            work_due = begin + work().count();
        }
        if (is_called && speaks == Speaks::Kcp) TakeDatagrams();
        if (is_called && speaks != Speaks::Kcp) TakeConnections();
        for (auto client = clients.begin(); client != clients.end();) {
            (*client)->Pass(reading && (*client)->asked.empty(), piece);
            if (!(*client)->farewell.empty()) farewell = (*client)->farewell;
            if (!IsOver(**client)) {
                ++client;
                continue;
            }
            const int number = (*client)->number;
            client = clients.erase(client);
            if (part) part(number);
        }
        AnswerInTurn();
    }

    // What came before the end of a connection counts, too.
    bool IsOver(const Client& client) const {
        if (client.CanBeAnswered()) return false;
        const int64_t patience = habits.patience.count();
        return client.ended || (patience > 0 && reading && Now() - client.heard > patience);
    }

    // One request of each owner, then another one of each, as long as the pass lasts; the next one goes on
    // with the owner behind the last. Of his connections new ones come first: their first request may tell
    // that they are somebody else's. Then comes the one that has waited longest.
    void AnswerInTurn() {
        constexpr int64_t longest = 2;  // ms
        std::map<int, std::deque<decltype(clients)::iterator>> asking;
        for (auto client = clients.begin(); client != clients.end(); ++client) {
            if (!(*client)->CanBeAnswered()) continue;
            Client& one = **client;
            if (one.is_new && !one.first_owner) one.first_owner = owner(one.number, one.asked.front());
            asking[one.is_new ? *one.first_owner : owner(one.number, {})].push_back(client);
        }
        for (auto& [who, waiting] : asking)
            std::stable_partition(waiting.begin(), waiting.end(),
                                  [](const auto& client) { return (*client)->is_new; });
        for (const int64_t begin = Now(); !asking.empty() && Now() - begin < longest;) {
            auto next = asking.upper_bound(last_owner);
            if (next == asking.end()) next = asking.begin();
            last_owner = next->first;
            auto& waiting = next->second;
            const auto client = waiting.front();
            waiting.pop_front();
            Answer(**client);
            clients.splice(clients.end(), clients, client);
            if ((*client)->CanBeAnswered()) waiting.push_back(client);
            if (waiting.empty()) asking.erase(next);
        }
    }

    void Answer(Client& client) {
        messages.push_back(TakeTrailerOff(client.asked.front()));
        messages.back().connection = client.number;
        client.asked.pop_front();
        client.is_new = false;
        client.heard = Now();
        work_due = 0;  // the answer may begin something
        client.due = std::max(client.due, client.heard - 1000 * habits.pace.count()) + habits.pace.count();
        if (answer) {
            const std::vector<Bytes> replies = answer(messages.back());
            for (const Bytes& reply : replies) {
                if (!client.ended) client.Send(reply);  // else nobody would take it
            }
            if (!client.ended) client.Flush(piece);
        }
        if (messages.size() > habits.remembered) messages.pop_front();
    }

    // Lets others in between two passes, even when there is always somebody to answer. The pass that follows
    // is called for only now: an earlier one would know nothing of what they do.
    std::unique_lock<std::recursive_mutex> Lock() {
        ++waiting;
        std::unique_lock lock(mutex);
        --waiting;
        if (std::this_thread::get_id() != thread.get_id()) eventfd_write(called, 1);
        return lock;
    }

    // A client may think that it is connected before this side has noticed it.
    std::unique_lock<std::recursive_mutex> LockWithClients() {
        std::unique_lock lock(mutex);
        for (int i = 0; i < 5000 && connections == 0; ++i) {
            lock.unlock();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            lock.lock();
        }
        eventfd_write(called, 1);
        return lock;
    }

    void TakeConnections() {
        int accepted;
        while ((accepted = accept4(socket, nullptr, nullptr, SOCK_NONBLOCK)) >= 0) {
            ++connections;
            const int yes = 1;  // an answer doesn't wait until the one before is acknowledged
            setsockopt(accepted, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
            if (speaks == Speaks::Tcp) {
                clients.push_back(std::make_unique<TcpClient>(accepted, habits));
            } else {
                clients.push_back(std::make_unique<WebSocketClient>(accepted, tls, habits));
            }
            clients.back()->number = connections;
        }
    }

    void TakeDatagrams() {
        uint8_t datagram[2000];
        sockaddr_in from{};
        socklen_t size = sizeof from;
        ssize_t count;
        // Whoever sends without an end doesn't keep the others waiting.
        for (int left = 1000; reading && left > 0 &&
                              (count = recvfrom(socket, datagram, sizeof datagram, 0,
                                                reinterpret_cast<sockaddr*>(&from), &size)) >= 0;
             --left) {
            auto client = std::find_if(clients.begin(), clients.end(), [&](const auto& known) {
                return static_cast<KcpClient&>(*known).Is(from);
            });
            if (client == clients.end()) {
                ++connections;
                client = clients.insert(clients.end(), std::make_unique<KcpClient>(socket, from, habits));
                (*client)->number = connections;
            }
            static_cast<KcpClient&>(**client).Arrive({datagram, static_cast<size_t>(count)});
        }
    }

    const Speaks speaks;
    const Habits habits;
    int socket = -1;
    int port = 0;
    SSL_CTX* tls = nullptr;

    std::recursive_mutex mutex;    // answers may send more
    std::atomic<int> waiting = 0;  // for it
    std::list<std::unique_ptr<Client>> clients;
    std::deque<Message> messages;
    std::function<std::vector<Bytes>(const Message&)> answer;
    std::function<int(int, const Bytes&)> owner = [](int connection, const Bytes&) { return connection; };
    std::function<std::chrono::milliseconds()> work;
    int64_t work_due = 0;
    int last_owner = 0;                                         // who was answered
    const int called = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);  // by another thread
    std::function<void(int)> part;
    std::string farewell;
    int connections = 0;
    size_t piece = 0;
    bool reading = true;

    std::atomic<bool> ending = false;
    std::thread thread;
};

GameServer::GameServer(Speaks speaks, const Habits& habits)
    : state_(std::make_unique<State>(speaks, habits)) {}

GameServer::~GameServer() = default;

int GameServer::Port() const {
    return state_->port;
}

std::vector<GameServer::Message> GameServer::Messages() const {
    const std::lock_guard lock(state_->mutex);
    return {state_->messages.begin(), state_->messages.end()};
}

int GameServer::Connections() const {
    const std::lock_guard lock(state_->mutex);
    return state_->connections;
}

std::string GameServer::Farewell() const {
    const std::lock_guard lock(state_->mutex);
    return state_->farewell;
}

void GameServer::AnswerWith(std::function<std::vector<Bytes>(const Message&)> answer) {
    const std::lock_guard lock(state_->mutex);
    state_->answer = std::move(answer);
}

void GameServer::ShareTurns(std::function<int(int connection, const Bytes& next)> owner) {
    const std::lock_guard lock(state_->mutex);
    state_->owner = std::move(owner);
}

void GameServer::WorkWith(std::function<std::chrono::milliseconds()> work) {
    const std::lock_guard lock(state_->mutex);
    state_->work = std::move(work);
}

void GameServer::PartWith(std::function<void(int connection)> part) {
    const std::lock_guard lock(state_->mutex);
    state_->part = std::move(part);
}

void GameServer::Do(const std::function<void()>& work) {
    const auto lock = state_->Lock();
    work();
}

void GameServer::Send(std::span<const uint8_t> message) {
    const auto lock = state_->LockWithClients();
    for (const auto& client : state_->clients) client->Send(message);
}

void GameServer::Send(int connection, std::span<const uint8_t> message) {
    const auto lock = state_->Lock();
    for (const auto& client : state_->clients) {
        if (client->number != connection || client->ended) continue;
        client->Send(message);
        client->Flush(state_->piece);  // the server may have much to do before its next pass
    }
}

void GameServer::SendRaw(std::span<const uint8_t> bytes) {
    const auto lock = state_->LockWithClients();
    for (const auto& client : state_->clients) client->SendRaw(bytes);
}

void GameServer::Dribble(size_t piece) {
    const std::lock_guard lock(state_->mutex);
    state_->piece = piece;
}

void GameServer::SetReading(bool reading) {
    const std::lock_guard lock(state_->mutex);
    state_->reading = reading;
}

void GameServer::Disconnect() {
    const auto lock = state_->LockWithClients();
    for (const auto& client : std::exchange(state_->clients, {})) {
        if (state_->part) state_->part(client->number);
    }
}

Bytes GameServer::WebSocketFrame(int kind, bool last, std::span<const uint8_t> content) {
    Bytes frame = {static_cast<uint8_t>(kind | (last ? 128 : 0))};
    if (content.size() < 126) {
        frame.push_back(static_cast<uint8_t>(content.size()));
    } else {
        frame.push_back(content.size() < 65536 ? 126 : 127);
        AppendBigEndian(frame, content.size(), content.size() < 65536 ? 2 : 8);
    }
    Append(frame, content);
    return frame;
}

}  // namespace far_end
