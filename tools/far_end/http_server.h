#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "tools/far_end/certificate.h"

namespace far_end {

// A real HTTP/1.1 server on the loopback address, at a port that the system chooses unless one is given. It
// answers from a table of paths, 404 elsewhere, and remembers what it was asked. All calls from any thread.
class HttpServer {
  public:
    struct Request {
        std::string method;
        std::string path;                            // decoded
        std::string query;                           // without "?"
        std::map<std::string, std::string> headers;  // names in lower case
        std::string body;
        std::string address;  // from where it comes, without a port
    };

    struct Reply {
        int status = 200;  // 0 closes the connection without an answer
        std::string body{};
        std::vector<std::pair<std::string, std::string>> headers{};
        std::chrono::milliseconds delay{0};  // before the first byte
        std::optional<size_t> cut_after{};   // closes the connection after so many bytes of the body
        size_t piece = 0;                    // dribbles the body in pieces of this size...
        std::chrono::milliseconds pause{0};  // ...with a pause before each
        bool tell_length = true;  // otherwise the body goes out in chunks and its end is a surprise
    };
    // Each is called once at a time, so that it may count: [tries = 0](auto&) mutable { ... }
    using Handler = std::function<Reply(const Request&)>;

    struct Habits {
        uint64_t longest = uint64_t{1} << 30;  // bytes of a request's body: whoever sends more is cut off
        bool remembers = true;                 // what it is asked, for tests
        // Whoever takes longer for a request, to begin the next one, or to take some of an answer, is cut
        // off. 0: nobody.
        std::chrono::milliseconds patience{0};
    };

    explicit HttpServer(int port = 0) : HttpServer(port, Habits()) {}
    HttpServer(int port, const Habits& habits);
    // Speaks https with this certificate, which should be for 127.0.0.1.
    explicit HttpServer(const Certificate& certificate);
    // Closes all connections, in the middle of a reply too.
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    int Port() const;
    // Url("/a") is "http://127.0.0.1:PORT/a".
    std::string Url(std::string_view path) const;

    // What a path answers from now on.
    void Serve(std::string path, Reply reply);
    void ServeWith(std::string path, Handler handler);
    // Changes what all paths answer whose name holds this text, until Mend().
    void Spoil(std::string part, std::function<void(Reply&)> spoil);
    // Also ends the waits of replies that are on their way.
    void Mend();
    // While down it closes every connection that it gets or has as soon as it is asked something.
    void SetDown(bool down);

    std::vector<Request> Requests() const;
    int RequestsFor(std::string_view path) const;

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace far_end
