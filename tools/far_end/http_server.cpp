#include "tools/far_end/http_server.h"

#include <algorithm>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <condition_variable>
#include <list>
#include <mutex>
#include <sys/socket.h>
#include <thread>

namespace far_end {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using boost::system::error_code;

namespace {

std::string Decoded(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size()) {
            decoded +=
                static_cast<char>(std::strtol(std::string(text.substr(i + 1, 2)).c_str(), nullptr, 16));
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

HttpServer::Request Describe(const http::request<http::string_body>& message) {
    HttpServer::Request request;
    request.method = message.method_string();
    const std::string target = message.target();
    const size_t question = target.find('?');
    request.path = Decoded(std::string_view(target).substr(0, question));
    if (question != std::string::npos) request.query = target.substr(question + 1);
    for (const auto& field : message) {
        std::string name = field.name_string();
        for (char& letter : name) letter = static_cast<char>(std::tolower(letter));
        request.headers[name] = field.value();
    }
    request.body = message.body();
    return request;
}

std::string Head(const HttpServer::Reply& reply) {
    const http::status status = http::int_to_status(static_cast<unsigned>(reply.status));
    std::string head = "HTTP/1.1 " + std::to_string(reply.status) + ' ';
    head += http::obsolete_reason(status);
    head += "\r\n";
    for (const auto& [name, value] : reply.headers) head += name + ": " + value + "\r\n";
    head += reply.tell_length ? "Content-Length: " + std::to_string(reply.body.size()) + "\r\n"
                              : std::string("Transfer-Encoding: chunked\r\n");
    return head + "\r\n";
}

std::string Chunk(std::string_view data) {
    char size[20];
    std::snprintf(size, sizeof size, "%zx\r\n", data.size());
    return size + std::string(data) + "\r\n";
}

}  // namespace

// One thread listens, one lets go of the slow, and each connection has its own.
struct HttpServer::State {
    using Clock = std::chrono::steady_clock;
    static constexpr Clock::time_point for_ever = Clock::time_point::max();

    // One path.
    struct Service {
        Handler answer;
        std::mutex turn;
    };

    explicit State(int port, const Habits& habits = {})
        : habits(habits),
          acceptor(context, {asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}) {}

    const Habits habits;
    asio::io_context context;
    tcp::acceptor acceptor;
    const int port = acceptor.local_endpoint().port();
    std::optional<asio::ssl::context> tls;

    mutable std::mutex mutex;
    std::condition_variable ends;
    bool ending = false;
    bool down = false;
    int mended = 0;
    std::vector<std::pair<std::string, std::function<void(Reply&)>>> spoilt;
    std::map<std::string, std::shared_ptr<Service>, std::less<>> services;
    std::vector<Request> requests;
    std::map<int, Clock::time_point> sockets;  // and until when each client has to go on
    std::list<std::thread> threads;
    std::vector<std::thread::id> done;  // of these threads: they end by themselves
    std::thread listener, watcher;

    void Start() {
        listener = std::thread([this] { Listen(); });
        if (habits.patience.count() > 0) watcher = std::thread([this] { Watch(); });
    }

    ~State() {
        {
            const std::lock_guard lock(mutex);
            ending = true;
            // Wakes the threads that wait in a call of theirs.
            shutdown(acceptor.native_handle(), SHUT_RDWR);
            for (const auto& [socket, until] : sockets) shutdown(socket, SHUT_RDWR);
        }
        ends.notify_all();
        if (listener.joinable()) listener.join();
        if (watcher.joinable()) watcher.join();
        for (std::thread& thread : threads) thread.join();
    }

    void Listen() {
        while (true) {
            constexpr std::chrono::milliseconds pause(10);  // until there is room for another one
            error_code failed;
            tcp::socket socket = acceptor.accept(failed);
            std::unique_lock lock(mutex);
            if (failed) ends.wait_for(lock, pause, [this] { return ending; });
            if (ending) return;
            constexpr size_t most_at_once = 500;  // each has a thread
            if (failed || sockets.size() >= most_at_once) continue;
            for (const std::thread::id id : std::exchange(done, {})) {
                const auto thread = std::ranges::find(threads, id, &std::thread::get_id);
                thread->join();
                threads.erase(thread);
            }
            sockets[socket.native_handle()] = Patience();
            threads.emplace_back([this, socket = std::move(socket)]() mutable { Connect(socket); });
        }
    }

    void Watch() {
        std::unique_lock lock(mutex);
        while (!ending) {
            const Clock::time_point now = Clock::now();
            Clock::time_point next = now + habits.patience;
            for (const auto& [socket, until] : sockets) {
                if (until <= now) {
                    shutdown(socket, SHUT_RDWR);
                } else {
                    next = std::min(next, until);
                }
            }
            ends.wait_until(lock, next);
        }
    }
    Clock::time_point Patience() const {
        return habits.patience.count() > 0 ? Clock::now() + habits.patience : for_ever;
    }
    template <class Stream>
    void Expect(Stream& stream, Clock::time_point until) {
        const std::lock_guard lock(mutex);
        sockets[stream.lowest_layer().native_handle()] = until;
    }

    void Connect(tcp::socket& socket) {
        error_code failed;
        socket.set_option(tcp::no_delay(true), failed);
        if (tls) {
            asio::ssl::stream<tcp::socket&> stream(socket, *tls);
            stream.handshake(asio::ssl::stream_base::server, failed);
            if (!failed) Talk(stream);
        } else {
            Talk(socket);
        }
        const std::lock_guard lock(mutex);
        sockets.erase(socket.native_handle());
        socket.close(failed);
        done.push_back(std::this_thread::get_id());
    }

    template <class Stream>
    void Talk(Stream& stream) {
        boost::beast::flat_buffer buffer;
        while (true) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(habits.longest);
            error_code failed;
            Expect(stream, Patience());
            http::read(stream, buffer, parser, failed);
            if (failed) return;
            Expect(stream, for_ever);  // he waits now
            Request request = Describe(parser.get());
            request.address = stream.lowest_layer().remote_endpoint(failed).address().to_string();
            Reply reply = Answer(request);
            Spoil(request.path, reply);
            if (reply.status == 0 || !Send(stream, reply, request.method == "HEAD")) return;
        }
    }

    Reply Answer(const Request& request) {
        std::shared_ptr<Service> service;
        {
            const std::lock_guard lock(mutex);
            if (down) return {.status = 0};
            if (habits.remembers) requests.push_back(request);
            const auto found = services.find(request.path);
            if (found == services.end()) return {.status = 404, .body = "nothing here"};
            service = found->second;
        }
        const std::lock_guard lock(service->turn);
        return service->answer(request);
    }

    void Spoil(const std::string& path, Reply& reply) {
        const std::lock_guard lock(mutex);
        for (const auto& [part, spoil] : spoilt) {
            if (path.find(part) != std::string::npos) spoil(reply);
        }
    }

    // False when the connection must end.
    template <class Stream>
    bool Send(Stream& stream, const Reply& reply, bool head_only) {
        if (!Wait(reply.delay)) return false;
        std::string out = Head(reply);
        if (head_only) return Write(stream, out);

        std::string_view rest = reply.body;
        if (reply.cut_after) rest = rest.substr(0, *reply.cut_after);
        const size_t piece = reply.piece ? reply.piece : std::max<size_t>(rest.size(), 1);
        while (!rest.empty()) {
            if (reply.pause.count() > 0) {
                if (!Write(stream, out) || !Wait(reply.pause)) return false;
                out.clear();
            }
            const std::string_view part = rest.substr(0, piece);
            out += reply.tell_length ? std::string(part) : Chunk(part);
            rest.remove_prefix(part.size());
        }
        if (!reply.tell_length && !reply.cut_after) out += Chunk("");
        return Write(stream, out) && !reply.cut_after;
    }

    template <class Stream>
    bool Write(Stream& stream, std::string_view data) {
        constexpr size_t most = 100'000;  // that have to be taken at once
        error_code failed;
        while (!data.empty() && !failed) {
            Expect(stream, Patience());
            data.remove_prefix(asio::write(stream, asio::buffer(data.substr(0, most)), failed));
        }
        Expect(stream, for_ever);
        return !failed;
    }

    // False when the server ends meanwhile, or is mended.
    bool Wait(std::chrono::milliseconds time) {
        std::unique_lock lock(mutex);
        return !ends.wait_for(lock, time, [&, before = mended] { return ending || mended != before; });
    }
};

HttpServer::HttpServer(int port, const Habits& habits) : state_(std::make_unique<State>(port, habits)) {
    state_->Start();
}

HttpServer::HttpServer(const Certificate& certificate) : state_(std::make_unique<State>(0)) {
    asio::ssl::context& tls = state_->tls.emplace(asio::ssl::context::tls_server);
    tls.use_certificate_chain(asio::buffer(certificate.certificate));
    tls.use_private_key(asio::buffer(certificate.key), asio::ssl::context::pem);
    state_->Start();
}

HttpServer::~HttpServer() = default;

int HttpServer::Port() const {
    return state_->port;
}

std::string HttpServer::Url(std::string_view path) const {
    return (state_->tls ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(state_->port) +
           std::string(path);
}

void HttpServer::Serve(std::string path, Reply reply) {
    ServeWith(std::move(path), [reply = std::move(reply)](const Request&) { return reply; });
}

void HttpServer::ServeWith(std::string path, Handler handler) {
    auto service = std::make_shared<State::Service>();
    service->answer = std::move(handler);
    const std::lock_guard lock(state_->mutex);
    state_->services[std::move(path)] = std::move(service);
}

void HttpServer::Spoil(std::string part, std::function<void(Reply&)> spoil) {
    const std::lock_guard lock(state_->mutex);
    state_->spoilt.emplace_back(std::move(part), std::move(spoil));
}

void HttpServer::Mend() {
    const std::lock_guard lock(state_->mutex);
    state_->spoilt.clear();
    ++state_->mended;
    state_->ends.notify_all();
}

void HttpServer::SetDown(bool down) {
    const std::lock_guard lock(state_->mutex);
    state_->down = down;
}

std::vector<HttpServer::Request> HttpServer::Requests() const {
    const std::lock_guard lock(state_->mutex);
    return state_->requests;
}

int HttpServer::RequestsFor(std::string_view path) const {
    const std::lock_guard lock(state_->mutex);
    return static_cast<int>(std::count_if(state_->requests.begin(), state_->requests.end(),
                                          [&](const Request& request) { return request.path == path; }));
}

}  // namespace far_end
