#include "video/local_video_server.h"

#include <algorithm>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <cctype>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/core/crash.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/http.h"

namespace game {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using boost::system::error_code;
using engine::Concat;

namespace {

constexpr int first_port = 18800, last_port = 18900;

struct VideoEntry {
    SharedBytes data;
    int64_t offset = 0, size = 0;
};

std::string LowerCase(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

class Videos {
  public:
    void Set(const std::string& name, VideoEntry entry) {
        const std::lock_guard lock(mutex_);
        all_[LowerCase(name)] = std::move(entry);
    }
    void Remove(const std::string& name, const SharedBytes* data) {
        const std::lock_guard lock(mutex_);
        const auto found = all_.find(LowerCase(name));
        if (found != all_.end() && (!data || found->second.data == *data)) all_.erase(found);
    }
    // Also without its folders and its ending.
    std::optional<VideoEntry> Find(std::string path) const {
        path = LowerCase(std::move(path));
        const std::string stem = WithEnding(std::string_view(path).substr(path.rfind('/') + 1), "");
        const std::lock_guard lock(mutex_);
        auto found = all_.find(path);
        if (found == all_.end()) found = all_.find(stem);
        return found == all_.end() ? std::nullopt : std::optional(found->second);
    }

  private:
    mutable std::mutex mutex_;
    std::map<std::string, VideoEntry, std::less<>> all_;
};

int Digit(char letter) {
    const auto digit = std::string_view("0123456789abcdef").find(LowerCase({letter}));
    return digit == std::string_view::npos ? -1 : static_cast<int>(digit);
}

// The path of a target, without its query and the first slash.
std::string PathOf(std::string_view target) {
    target = target.substr(0, target.find('?'));
    target.remove_prefix(std::min(target.find_first_not_of('/'), target.size()));
    std::string path;
    for (size_t i = 0; i < target.size(); ++i) {
        const bool is_code = target[i] == '%' && i + 2 < target.size() && Digit(target[i + 1]) >= 0 &&
                             Digit(target[i + 2]) >= 0;
        path += is_code ? static_cast<char>(Digit(target[i + 1]) * 16 + Digit(target[i + 2])) : target[i];
        if (is_code) i += 2;
    }
    return path;
}

struct Range {
    int64_t first = 0, last = 0;
    bool is_part = false;
};

// Nothing when it has parts that are no numbers.
std::optional<Range> RangeOf(std::string_view header, int64_t size) {
    Range range{0, size - 1};
    constexpr std::string_view unit = "bytes=";
    if (!header.starts_with(unit)) return range;
    range.is_part = true;
    header.remove_prefix(unit.size());
    if (std::count(header.begin(), header.end(), '-') != 1) return range;
    const size_t dash = header.find('-');
    const std::string_view from = header.substr(0, dash), to = header.substr(dash + 1);
    if (!from.empty() && !engine::ParseNumber(from, range.first)) return std::nullopt;
    if (!to.empty() && !engine::ParseNumber(to, range.last)) return std::nullopt;
    range.first = std::clamp<int64_t>(range.first, 0, std::max<int64_t>(size - 1, 0));
    range.last = std::clamp(range.last, range.first, std::max(size - 1, range.first));
    return range;
}

// A connection of a player, who asks one thing after the other.
class Connection : public std::enable_shared_from_this<Connection> {
  public:
    Connection(tcp::socket socket, const Videos& videos) : socket_(std::move(socket)), videos_(videos) {}

    void Read() {
        request_ = {};
        http::async_read(socket_, buffer_, request_,
                         [self = shared_from_this()](const error_code& failed, size_t) {
                             if (!failed) self->Answer();
                         });
    }

  private:
    void Answer() {
        const std::optional<VideoEntry> found = videos_.Find(PathOf(std::string_view(request_.target())));
        if (!found) return Tell(404, "");
        const std::optional<Range> range =
            RangeOf(std::string_view(request_[http::field::range]), found->size);
        if (!range) {
            engine::LogWarning("[LocalVideoServer] Request error: a range that is no number");
            return;  // and with it the connection
        }
        if (range->is_part && found->size == 0)
            return Tell(416, Concat("Content-Range: bytes */", found->size, "\r\n"));
        video_ = *found;
        next_ = video_.offset + range->first;
        end_ = video_.offset + range->last + 1;
        std::string headers = "Content-Type: video/mp4\r\nAccept-Ranges: bytes\r\nConnection: keep-alive\r\n";
        if (range->is_part)
            headers +=
                Concat("Content-Range: bytes ", range->first, "-", range->last, "/", video_.size, "\r\n");
        Tell(range->is_part ? 206 : 200, headers);
    }

    void Tell(int status, const std::string& headers) {
        head_ = Concat("HTTP/1.1 ", status, " ",
                       std::string_view(http::obsolete_reason(http::int_to_status(status))), "\r\n", headers,
                       "Content-Length: ", end_ - next_, "\r\n\r\n");
        Write(asio::buffer(head_));
    }

    // Straight from where the film lies.
    void Write(const asio::const_buffer& piece) {
        asio::async_write(socket_, piece, [self = shared_from_this()](const error_code& failed, size_t) {
            if (!failed) self->GoOn();
        });
    }
    void GoOn() {
        constexpr int64_t most = 65'536;
        if (next_ == end_) {
            video_ = {};
            next_ = end_ = 0;
            return Read();
        }
        const int64_t size = std::min(most, end_ - next_);
        const asio::const_buffer piece(&(*video_.data)[static_cast<size_t>(next_)],
                                       static_cast<size_t>(size));
        next_ += size;
        Write(piece);
    }

    tcp::socket socket_;
    const Videos& videos_;
    boost::beast::flat_buffer buffer_{65'536};
    http::request<http::empty_body> request_;
    std::string head_;
    VideoEntry video_;  // lives on while it's sent, whoever removes it
    int64_t next_ = 0, end_ = 0;
};

}  // namespace

// One thread serves all connections, in turns.
struct LocalVideoServer::Server {
    Videos videos;
    asio::io_context context;
    tcp::acceptor acceptor{context};
    int port = 0;
    std::thread thread;

    void Start() {
        for (int wanted = first_port; wanted <= last_port && port == 0; ++wanted) {
            error_code failed;
            const tcp::endpoint place(asio::ip::address_v4::loopback(), static_cast<uint16_t>(wanted));
            acceptor.open(place.protocol(), failed);
            acceptor.set_option(tcp::acceptor::reuse_address(true), failed);
            acceptor.bind(place, failed);
            if (!failed) acceptor.listen(asio::socket_base::max_listen_connections, failed);
            if (!failed) {
                port = wanted;
                break;
            }
            if (wanted == first_port || wanted == last_port)
                engine::LogWarning("[LocalVideoServer] Port ", wanted, " failed: ", failed.message());
            acceptor.close();
        }
        if (port == 0) {
            engine::LogError("[LocalVideoServer] Failed to start - no available port in ", first_port, "-",
                             last_port);
            return;
        }
        engine::LogInfo("[LocalVideoServer] Started on port ", port);
        Accept();
        thread = std::thread([this] {
            engine::BeginThread("video server");
            context.run();
        });
    }

    void Accept() {
        acceptor.async_accept([this](const error_code& failed, tcp::socket socket) {
            if (failed == asio::error::operation_aborted) return;
            if (!failed) {
                error_code ignored;
                socket.set_option(tcp::no_delay(true), ignored);
                std::make_shared<Connection>(std::move(socket), videos)->Read();
            }
            Accept();
        });
    }

    ~Server() {
        if (!thread.joinable()) return;
        context.stop();
        thread.join();
        engine::LogInfo("[LocalVideoServer] Stopped (port ", port, " released)");
    }
};

LocalVideoServer::LocalVideoServer() = default;
LocalVideoServer::~LocalVideoServer() = default;

void LocalVideoServer::OnCreate() {
    SingletonComponent::OnCreate();
    exists_ = true;
    Object().SetName("[AvpkPlayer] LocalVideoServer");
    server_ = std::make_unique<Server>();
    server_->Start();
}

void LocalVideoServer::OnDestroy() {
    StopServer();
    exists_ = false;
    SingletonComponent::OnDestroy();
}

void LocalVideoServer::StopServer() {
    server_ = nullptr;
}

int LocalVideoServer::Port() const {
    return server_ ? server_->port : 0;
}

void LocalVideoServer::RegisterVideo(const std::string& name, SharedBytes data, int64_t offset,
                                     int64_t size) {
    if (server_) server_->videos.Set(name, {std::move(data), offset, size});
}
void LocalVideoServer::UnregisterVideo(const std::string& name) {
    if (server_) server_->videos.Remove(name, nullptr);
}
void LocalVideoServer::UnregisterVideo(const std::string& name, const SharedBytes& data) {
    if (server_) server_->videos.Remove(name, &data);
}

std::string LocalVideoServer::GetVideoUrl(const std::string& name) const {
    return Concat("http://127.0.0.1:", Port(), "/", engine::UrlEncode(name), ".mp4");
}

}  // namespace game
