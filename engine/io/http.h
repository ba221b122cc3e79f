#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/bytes.h"

namespace engine {

struct HttpReply {
    enum class Outcome { Finished, Failed, Aborted, ConnectTimeout, Timeout };

    Outcome outcome = Outcome::Failed;
    int status = 0;
    std::string problem;                         // when it did not finish
    std::map<std::string, std::string> headers;  // names in lower case
    Bytes body;                                  // empty when it did not finish or went into a file

    // The server answered, and with a success.
    bool Ok() const { return outcome == Outcome::Finished && status >= 200 && status < 300; }
};

struct HttpRequest {
    enum class Method { Get, Post, Head };
    // Where the callbacks run: on the main thread in a later frame, or on the client's own thread, which has
    // other requests to serve. Either way in the world that sent the request.
    enum class ReplyOn { MainThread, NetworkThread };

    Method method = Method::Get;
    std::string url{};  // http or https only, redirects included
    std::vector<std::pair<std::string, std::string>> headers{};
    // A form: URL-encoded, or multipart as soon as one value is longer than 256 characters.
    std::vector<std::pair<std::string, std::string>> form{};
    Bytes body{};           // when there is no form
    std::string save_as{};  // a success goes straight into this file, which appears whole or not at all
    double connect_timeout = 15;
    double timeout = 900;   // for everything
    int stall_timeout = 0;  // whole seconds in which nothing comes; 0: it may take what it takes
    int64_t most_bytes = int64_t{1} << 31;  // of the reply; without save_as never more than 64 MiB
    int most_redirects = 10;
    ReplyOn reply_on = ReplyOn::MainThread;
    // Bytes of the body so far, and of all, which is 0 while unknown. The latest state, not every step.
    std::function<void(int64_t received, int64_t total)> progress{};
    std::function<void(HttpReply)> done{};  // exactly once, never inside Send
};

// Requests over HTTP/1.1 and HTTP/2 with connections that are kept and shared. TLS verifies chain and host,
// against the system's certificates or those that SSL_CERT_FILE names.
class HttpClient {
    struct State;

  public:
    // Stops a request that still runs; `done` answers Aborted. Letting go of the handle does not stop it.
    class Handle {
      public:
        // From any thread. `done` does not answer Finished afterwards where both are on one thread.
        void Abort();

      private:
        friend class HttpClient;
        std::weak_ptr<State> client_;
        std::shared_ptr<std::atomic<bool>> aborted_;
    };

    HttpClient();
    // Aborts what runs, and returns when every `done` was called or posted.
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;
    HttpClient& operator=(const HttpClient&) = delete;

    // The process's own; ends with it.
    static HttpClient& Shared();

    // From any thread. Whatever is wrong with the request is told by its reply.
    Handle Send(HttpRequest request);

  private:
    std::shared_ptr<State> state_;
};

// The absolute form of an http or https address; empty when it is none.
std::string NormalizeUrl(const std::string& url);
std::string UrlEncode(std::string_view text);

}  // namespace engine
