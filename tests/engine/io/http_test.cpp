/*
 * Drives the HTTP client against small servers inside the same process, so replies can be cut,
 * delayed or withheld at will. A test registers paths on the server, sends requests and pumps the
 * main thread, because callbacks for that thread run nowhere else. Fetch wraps this for one
 * request at a time; tests about aborting, parallel requests or the network thread call Send
 * themselves. What the server recorded is compared with what was asked, and the outcome tells
 * failures, timeouts and aborts apart. Callbacks capture locals by reference, so a test waits for
 * them, or ends the client, before those locals go.
 */
#include "engine/io/http.h"

#include <condition_variable>
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/deferred_free.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

using namespace std::chrono_literals;
using Outcome = HttpReply::Outcome;
using test::HttpServer;
using testing::HasSubstr;

// The frame loop of these tests: pumps until something is true, or for a while at most.
template <class Condition>
bool PumpUntil(Condition condition, std::chrono::seconds limit = 20s) {
    // The condition is tested before the clock, so one that already holds succeeds without
    // pumping. The steady clock keeps the limit right when the system time is changed.
    const auto end = std::chrono::steady_clock::now() + limit;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        MainThread::Pump();
        std::this_thread::sleep_for(200us);
    }
    return true;
}

struct HttpThreads : testing::Test {
    // Makes the thread that runs the test the main thread, so that Pump may deliver callbacks on
    // it.
    HttpThreads() { MainThread::Claim(); }
    ~HttpThreads() override { MainThread::Clear(); }

    // Sends a request and waits for its reply.
    HttpReply Fetch(HttpRequest request) {
        std::optional<HttpReply> reply;
        // Replaces any callback the request had. It refers to the local reply, and checks on each
        // call that it is the first and runs on the main thread.
        request.done = [&](HttpReply got) {
            EXPECT_FALSE(reply) << "answered twice";
            EXPECT_TRUE(MainThread::IsCurrent());
            reply = std::move(got);
        };
        client.Send(std::move(request));
        // Even a request that fails at once has to wait for a later pump, so callers never see
        // their callback run before Send returns.
        EXPECT_FALSE(reply) << "answered inside Send";
        EXPECT_TRUE(PumpUntil([&] { return reply.has_value(); }));
        // Gives a second answer to the same request the chance to arrive and be noticed.
        MainThread::Pump();
        // After a wait in vain this returns a default reply, so the caller's own checks go on
        // without reading an empty optional.
        return reply.value_or(HttpReply());
    }

    HttpServer server;
    // Declared after the server and therefore destroyed before it, so requests still running end
    // while their server exists.
    HttpClient client;
};

std::string Text(const HttpReply& reply) {
    return std::string(AsText(reply.body));
}

TEST_F(HttpThreads, GetsABodyWithItsHeaders) {
    // The body holds a zero byte to show that lengths, not terminators, decide its end. The two
    // headers differ only in case: they arrive under one lower-case key, trimmed and joined by a
    // comma.
    server.Serve("/a b",
                 {.body = std::string("x\0y", 3), .headers = {{"X-Kind", " text "}, {"x-kind", "more"}}});
    const HttpReply reply =
        Fetch({.url = server.Url("/a b?q=1#part"), .headers = {{"X-Asked", "yes"}, {"X-Empty", ""}}});
    EXPECT_TRUE(reply.Ok());
    EXPECT_EQ(Text(reply), std::string("x\0y", 3));
    EXPECT_EQ(reply.headers.at("x-kind"), "text, more");
    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].method, "GET");
    // The part after # stays with the client and must not show up in the query.
    EXPECT_EQ(requests[0].query, "q=1");
    EXPECT_EQ(requests[0].headers.at("x-asked"), "yes");
    // A header with an empty value is still sent, not left out.
    EXPECT_EQ(requests[0].headers.at("x-empty"), "");
}

TEST_F(HttpThreads, FormsAreEncodedOrMultipartByTheirLongestValue) {
    server.Serve("/form", {.body = "taken"});
    const std::string text = "{\"名\": \"a&b=c+d\"}";
    EXPECT_TRUE(Fetch({.method = HttpRequest::Method::Post,
                       .url = server.Url("/form"),
                       .form = {{"data", text}, {"time", "12"}}})
                    .Ok());
    // 256 characters are not long, however many bytes they take.
    std::string long_text;
    // Each character takes three bytes, so the value has 768 bytes and yet stays within the limit
    // of 256.
    for (int i = 0; i < 256; ++i) long_text += "名";
    EXPECT_TRUE(
        Fetch(
            {.method = HttpRequest::Method::Post, .url = server.Url("/form"), .form = {{"data", long_text}}})
            .Ok());
    // The 257th character turns the whole form into multipart, including the short field beside
    // it.
    long_text += "!";
    EXPECT_TRUE(Fetch({.method = HttpRequest::Method::Post,
                       .url = server.Url("/form"),
                       .form = {{"time", "12"}, {"data", long_text}}})
                    .Ok());

    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 3u);
    // Fields keep their order. A space becomes %20 and a real plus sign %2B, so the two cannot be
    // confused.
    EXPECT_EQ(requests[0].body, "data=%7B%22%E5%90%8D%22%3A%20%22a%26b%3Dc%2Bd%22%7D&time=12");
    EXPECT_EQ(requests[0].headers.at("content-type"), "application/x-www-form-urlencoded");
    EXPECT_EQ(requests[1].headers.at("content-type"), "application/x-www-form-urlencoded");
    EXPECT_THAT(requests[2].headers.at("content-type"), HasSubstr("multipart/form-data; boundary="));
    EXPECT_THAT(requests[2].body, HasSubstr("name=\"time\"\r\n\r\n12\r\n"));
    // In multipart the value travels as it is, without percent signs.
    EXPECT_THAT(requests[2].body, HasSubstr("name=\"data\"\r\n\r\n" + long_text + "\r\n"));
}

TEST_F(HttpThreads, PostsPlainBodiesAndAsksForHeadersAlone) {
    server.Serve("/file", {.body = std::string(5000, 'x')});
    EXPECT_TRUE(Fetch({.method = HttpRequest::Method::Post,
                       .url = server.Url("/file"),
                       .headers = {{"Content-Type", "application/json"}},
                       .body = {'{', '}'}})
                    .Ok());
    // A post with neither form nor body is still a valid request and sends an empty body.
    EXPECT_TRUE(Fetch({.method = HttpRequest::Method::Post, .url = server.Url("/file")}).Ok());
    const HttpReply head =
        Fetch({.method = HttpRequest::Method::Head, .url = server.Url("/file"), .most_bytes = 10});
    // The limit of 10 bytes applies to what is received, not to the announced 5000, since a HEAD
    // reply has no body.
    EXPECT_TRUE(head.Ok());
    EXPECT_EQ(head.headers.at("content-length"), "5000");
    EXPECT_TRUE(head.body.empty());

    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[0].body, "{}");
    EXPECT_EQ(requests[0].headers.at("content-type"), "application/json");
    EXPECT_EQ(requests[1].body, "");
    EXPECT_EQ(requests[2].method, "HEAD");
}

TEST_F(HttpThreads, ErrorStatusesAreRepliesAndBrokenOnesAreNot) {
    server.Serve("/error", {.status = 503, .body = "later"});
    const HttpReply error = Fetch({.url = server.Url("/error")});
    // A status of 503 is still a complete answer: the outcome is Finished and the body is kept,
    // and only Ok() is false.
    EXPECT_EQ(error.outcome, Outcome::Finished);
    EXPECT_EQ(error.status, 503);
    EXPECT_EQ(Text(error), "later");
    EXPECT_FALSE(error.Ok());

    // The temporary server is gone when the lambda returns, which leaves an address where nobody
    // listens any more.
    const std::string closed = [] { return HttpServer().Url("/"); }();
    // Promises 100,000 bytes and stops after half of them.
    server.Serve("/cut", {.body = std::string(100'000, 'x'), .cut_after = 50'000});
    server.Serve("/silent", {.status = 0});
    server.Serve("/large", {.body = std::string(100'000, 'x')});
    server.Serve("/endless", {.body = std::string(100'000, 'x'), .tell_length = false});
    // One byte more than 64 MiB with no length told, so the client can notice the excess only by
    // counting what arrives.
    server.Serve("/huge", {.body = std::string((64 << 20) + 1, 'x'), .tell_length = false});
    // Both ways to exceed a limit are here: with the length known it shows from the headers,
    // without it only along the way. The broken header contains a line break, which would
    // otherwise begin a second header.
    const std::pair<std::string, HttpRequest> cases[] = {
        {"cut body", {.url = server.Url("/cut")}},
        {"no answer", {.url = server.Url("/silent")}},
        {"more than allowed", {.url = server.Url("/large"), .most_bytes = 99'999}},
        {"more than allowed, length untold", {.url = server.Url("/endless"), .most_bytes = 99'999}},
        {"more than is kept in memory", {.url = server.Url("/huge")}},
        {"refused connection", {.url = closed}},
        {"other protocol", {.url = "file:///etc/passwd"}},
        {"no address", {.url = "somewhere"}},
        {"broken header", {.url = server.Url("/error"), .headers = {{"X-Name", "a\r\nHost: other"}}}},
    };
    for (const auto& [name, request] : cases) {
        const HttpReply reply = Fetch(request);
        EXPECT_EQ(reply.outcome, Outcome::Failed) << name;
        // A failed reply hands out no partial body, even where half of it had arrived, and names
        // its problem.
        EXPECT_TRUE(reply.body.empty()) << name;
        EXPECT_FALSE(reply.problem.empty()) << name;
    }
    // The limit is inclusive: 100,000 bytes pass at 100,000 and failed above at 99,999.
    EXPECT_TRUE(Fetch({.url = server.Url("/large"), .most_bytes = 100'000}).Ok());
}

TEST_F(HttpThreads, FollowsRedirectsWithinHttpAndLimits) {
    server.Serve("/end", {.body = "there", .headers = {{"X-Last", "1"}}});
    server.Serve("/once",
                 {.status = 302, .body = "moved", .headers = {{"Location", "/end"}, {"X-First", "1"}}});
    server.Serve("/round", {.status = 302, .headers = {{"Location", "/round"}}});
    server.Serve("/away", {.status = 302, .headers = {{"Location", "file:///etc/passwd"}}});
    const HttpReply reply = Fetch({.url = server.Url("/once")});
    EXPECT_EQ(Text(reply), "there");
    EXPECT_EQ(reply.status, 200);
    // Headers of the redirecting reply must not mix with those of the final one.
    EXPECT_EQ(reply.headers.count("x-first"), 0u);
    EXPECT_EQ(Fetch({.url = server.Url("/round"), .most_redirects = 3}).outcome, Outcome::Failed);
    // Three redirects are followed, so the server sees the first request and three more before the
    // client gives up.
    EXPECT_EQ(server.RequestsFor("/round"), 4);
    // A redirect may not leave HTTP for a local file.
    EXPECT_EQ(Fetch({.url = server.Url("/away")}).outcome, Outcome::Failed);
}

TEST_F(HttpThreads, TellsProgressUpToTheEnd) {
    for (const bool tell_length : {true, false}) {
        // Ten pieces with pauses of 20 ms stretch the reply over about 200 ms, long enough for
        // several progress calls. The second round tells no length.
        server.Serve(
            "/slow",
            {.body = std::string(100'000, 'x'), .piece = 10'000, .pause = 20ms, .tell_length = tell_length});
        int steps = 0;
        int64_t last = 0;
        int64_t last_total = -1;
        const HttpReply reply =
            Fetch({.url = server.Url("/slow"), .progress = [&](int64_t received, int64_t total) {
                       EXPECT_TRUE(MainThread::IsCurrent());
                       EXPECT_GE(received, last);
                       // The total is 0 while unknown: throughout when the server tells no length,
                       // otherwise only before the first bytes arrive.
                       EXPECT_TRUE(total == 100'000 || (!tell_length && total == 0) || received == 0);
                       ++steps;
                       last = received;
                       last_total = total;
                   }});
        EXPECT_TRUE(reply.Ok());
        EXPECT_GT(steps, 2);
        // The last call has to report the full size, or a progress bar would stop short of its
        // end.
        EXPECT_EQ(last, 100'000);
        EXPECT_EQ(last_total, tell_length ? 100'000 : 0);
    }
}

TEST_F(HttpThreads, SlowServersRunIntoTheTimeout) {
    server.Serve("/late", {.body = "x", .delay = 30s});
    // A byte every 20 ms makes about 20 seconds in all. The connection is never silent for long,
    // so only a timeout over the whole request catches it.
    server.Serve("/dribble", {.body = std::string(1000, 'x'), .piece = 1, .pause = 20ms});
    for (const char* path : {"/late", "/dribble"}) {
        EXPECT_EQ(Fetch({.url = server.Url(path), .timeout = 0.2}).outcome, Outcome::Timeout) << path;
    }
    // The system takes the connection, but nobody answers the greeting of TLS.
    const int deaf = socket(AF_INET, SOCK_STREAM, 0);
    // The port stays zero, so the system picks a free one, and getsockname reads it back below.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(deaf, reinterpret_cast<sockaddr*>(&address), size), 0);
    // Nothing ever calls accept: the kernel completes the TCP connection by itself for sockets
    // that listen.
    ASSERT_EQ(listen(deaf, 5), 0);
    ASSERT_EQ(getsockname(deaf, reinterpret_cast<sockaddr*>(&address), &size), 0);
    const std::string url = "https://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
    // The greeting counts as part of connecting, so the outcome is ConnectTimeout and not Timeout.
    EXPECT_EQ(Fetch({.url = url, .connect_timeout = 0.2}).outcome, Outcome::ConnectTimeout);
    close(deaf);
}

TEST_F(HttpThreads, AbortsAtAnyMomentFromAnyThread) {
    server.Serve("/late", {.body = "x", .delay = 30s});
    server.Serve("/now", {.body = "x"});
    int aborted = 0;
    const auto count = [&](const HttpReply& reply) { aborted += reply.outcome == Outcome::Aborted; };
    for (int i = 0; i < 40; ++i) {
        // The remainders mix the cases: even rounds ask for the quick path and odd ones for the
        // late one, half of them wait a millisecond first, and every third aborts from another
        // thread. Round 0 is quick, waits and aborts from elsewhere; round 3 is late, aborts at
        // once and also from elsewhere.
        HttpClient::Handle handle = client.Send({.url = server.Url(i % 2 ? "/late" : "/now"), .done = count});
        if (i % 4 < 2) std::this_thread::sleep_for(1ms);
        if (i % 3) {
            handle.Abort();
        } else {
            std::thread([&] { handle.Abort(); }).join();
        }
    }
    // The loop never pumps, so a quick reply that has already come in is still undelivered when it
    // is aborted. It has to turn into Aborted as well, which is why all 40 count.
    EXPECT_TRUE(PumpUntil([&] { return aborted == 40; })) << aborted;
    // A handle that belongs to no request accepts the call too.
    HttpClient::Handle().Abort();
}

TEST_F(HttpThreads, ServesFiftyAtOnce) {
    constexpr int count = 50;
    std::mutex mutex;
    std::condition_variable changed;
    int asked = 0;
    for (int i = 0; i < count; ++i) {
        // Each handler holds its reply back until all 50 requests have arrived. A client that sent
        // them one after the other would leave the first waiting for 20 seconds and then get the
        // other text.
        server.ServeWith("/" + std::to_string(i), [&, i](const HttpServer::Request&) {
            std::unique_lock lock(mutex);
            ++asked;
            changed.notify_all();
            // Waiting releases the mutex, so the other handlers can enter and count themselves.
            const bool is_everybody_here = changed.wait_for(lock, 20s, [&] { return asked == count; });
            return HttpServer::Reply{.body =
                                         is_everybody_here ? std::to_string(i * i) : "one after the other"};
        });
    }
    std::vector<std::string> bodies(count);
    int done = 0;
    for (int i = 0; i < count; ++i) {
        client.Send({.url = server.Url("/" + std::to_string(i)), .done = [&, i](const HttpReply& reply) {
                         bodies[i] = Text(reply);
                         ++done;
                     }});
    }
    EXPECT_TRUE(PumpUntil([&] { return done == count; }, 60s));
    // The squares show that each reply reached its own callback: request 7 must get "49".
    for (int i = 0; i < count; ++i) EXPECT_EQ(bodies[i], std::to_string(i * i));
}

TEST_F(HttpThreads, ASlowReplyHoldsUpNoOther) {
    server.Serve("/late", {.body = "x", .delay = 30s});
    server.Serve("/now", {.body = "x"});
    // Has no callback and is still running when the test ends; the client's destructor deals with
    // it.
    client.Send({.url = server.Url("/late")});
    EXPECT_TRUE(Fetch({.url = server.Url("/now"), .timeout = 5}).Ok());
}

TEST_F(HttpThreads, ConnectionsThatDiedAreReplaced) {
    // The count lives in the handler and rises only when a request gets through.
    server.ServeWith("/", [count = 0](const HttpServer::Request&) mutable {
        return HttpServer::Reply{.body = std::to_string(++count)};
    });
    EXPECT_EQ(Text(Fetch({.url = server.Url("/")})), "1");
    server.SetDown(true);
    EXPECT_EQ(Fetch({.url = server.Url("/")}).outcome, Outcome::Failed);
    server.SetDown(false);
    // Receiving "2" shows that the request made while the server was down never reached the
    // handler, and that the client connects anew afterwards.
    EXPECT_EQ(Text(Fetch({.url = server.Url("/")})), "2");
    EXPECT_EQ(server.RequestsFor("/"), 2);
}

TEST_F(HttpThreads, ADownloadAppearsWholeOrNotAtAll) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "videos/intro";
    const std::string body(3'000'000, 'v');
    server.Serve("/video", {.body = body});
    server.Serve("/empty", {.body = ""});
    server.Serve("/gone", {.status = 404, .body = "no such video"});
    server.Serve("/cut", {.body = body, .cut_after = 2'000'000});

    // The body of an error reply goes to memory even when a file was asked for, so an error page
    // never lands under the wanted name.
    EXPECT_EQ(Text(Fetch({.url = server.Url("/gone"), .save_as = path})), "no such video");
    EXPECT_FALSE(Fetch({.url = server.Url("/cut"), .save_as = path}).Ok());
    EXPECT_FALSE(FileExists(path));

    const HttpReply saved = Fetch({.url = server.Url("/video"), .save_as = path});
    EXPECT_TRUE(saved.Ok());
    EXPECT_TRUE(saved.body.empty());
    EXPECT_EQ(ReadTextFile(path), body);
    // A later download that breaks off leaves the earlier file untouched, with all its 3,000,000
    // bytes.
    EXPECT_FALSE(Fetch({.url = server.Url("/cut"), .save_as = path}).Ok());
    EXPECT_EQ(FileSize(path), 3'000'000);

    // No data ever arrives here, yet an empty file must be created.
    EXPECT_TRUE(Fetch({.url = server.Url("/empty"), .save_as = folder / "empty"}).Ok());
    EXPECT_EQ(FileSize(folder / "empty"), 0);
    const LogCapture log;
    // The path is a file by now, so nothing can be made below it. The request with an empty body
    // has to fail as well, though it has nothing to write, and each logs one error.
    EXPECT_EQ(Fetch({.url = server.Url("/video"), .save_as = path + "/inside"}).outcome, Outcome::Failed);
    EXPECT_EQ(Fetch({.url = server.Url("/empty"), .save_as = path + "/inside"}).outcome, Outcome::Failed);
    EXPECT_EQ(log.Count(LogLevel::Error, "videos/intro"), 2);
}

// Otherwise nothing that tables give up would ever be freed again.
TEST_F(HttpThreads, TheNetworkThreadLetsGoOfWhatCallbacksFound) {
    struct Item {
        std::atomic<int>& freed;
        ~Item() { ++freed; }
    };
    server.Serve("/", {.body = "x"});
    std::atomic<bool> done = false;
    std::atomic<int> freed = 0;
    client.Send({.url = server.Url("/"),
                 .reply_on = HttpRequest::ReplyOn::NetworkThread,
                 .done = [&](const HttpReply&) {
                     // Makes the network thread hold deferred objects, as a callback that reads
                     // shared tables would.
                     DeferredFree::Hold();
                     done = true;
                 }});
    EXPECT_TRUE(PumpUntil([&] { return done.load(); }));
    // Freed only after the network thread took its hold, so the item must wait for that thread to
    // let go.
    DeferredFree::Free(new Item{freed});
    EXPECT_TRUE(PumpUntil([&] {
        // Lets go for this thread again and again. The network thread gets no further request
        // here, so it must let go by itself for the count to reach 1.
        DeferredFree::Rest();
        return freed == 1;
    }));
}

TEST_F(HttpThreads, AnswersInTheWorldOfTheSender) {
    server.Serve("/", {.body = "x"});
    const auto battle = std::make_shared<World>();
    for (const auto where : {HttpRequest::ReplyOn::MainThread, HttpRequest::ReplyOn::NetworkThread}) {
        std::atomic<bool> done = false;
        std::atomic<int> right = 0;
        const auto check = [&] {
            // Both have to be right for the call to count: the sender's world is current and the
            // thread is the one that was asked for.
            right += World::Current() == battle.get() &&
                     MainThread::IsCurrent() == (where == HttpRequest::ReplyOn::MainThread);
        };
        {
            // The scope closes right after Send, so a callback that finds this world got it from
            // the request and not from what is current while pumping.
            const WorldScope scope(battle);
            client.Send({.url = server.Url("/"),
                         .reply_on = where,
                         .progress =
                             [&, told = false](int64_t, int64_t) mutable {
                                 // Progress may be told any number of times; only the first call
                                 // checks, which makes exactly two checks with the one in done.
                                 if (!std::exchange(told, true)) check();
                             },
                         .done =
                             [&](const HttpReply&) {
                                 // Checks before setting done, so the count is final once the loop
                                 // below sees the flag.
                                 check();
                                 done = true;
                             }});
        }
        EXPECT_TRUE(PumpUntil([&] { return done.load(); }));
        EXPECT_EQ(right, 2);
    }
}

TEST_F(HttpThreads, EndingTheClientAbortsWhatRuns) {
    const LogCapture log;
    server.Serve("/late", {.body = "x", .delay = 30s});
    std::atomic<int> aborted = 0;
    int aborted_here = 0;
    {
        // Lives in an inner block so that its destructor runs while the counters, declared
        // outside, still exist.
        HttpClient ending;
        for (int i = 0; i < 10; ++i) {
            ending.Send({.url = server.Url("/late"), .done = [&](const HttpReply& reply) {
                             aborted_here += reply.outcome == Outcome::Aborted;
                         }});
            // One that tries again whatever happens must not keep the client alive.
            ending.Send({.url = server.Url("/late"),
                         .reply_on = HttpRequest::ReplyOn::NetworkThread,
                         .done = [&](const HttpReply& reply) {
                             aborted += reply.outcome == Outcome::Aborted;
                             ending.Send({.url = server.Url("/late")});
                         }});
        }
        std::this_thread::sleep_for(5ms);
    }
    // Replies on the network thread have all been given when the destructor returns, without any
    // pump.
    EXPECT_EQ(aborted, 10);
    MainThread::Pump();
    // Replies for the main thread were queued by then and are delivered even though their client
    // is gone.
    EXPECT_EQ(aborted_here, 10);
}

TEST_F(HttpThreads, TrustsOnlyCertificatesForTheHostThatItKnows) {
    const test::TemporaryFolder folder;
    const far_end::Certificate right = far_end::MakeCertificate("127.0.0.1");
    const far_end::Certificate other = far_end::MakeCertificate("example.com");
    HttpServer right_server(right);
    HttpServer other_server(other);
    right_server.Serve("/", {.body = "secret"});
    other_server.Serve("/", {.body = "secret"});
    // The fixture's client has never heard of this certificate, so the right host name does not
    // help.
    EXPECT_EQ(Fetch({.url = right_server.Url("/")}).outcome, Outcome::Failed);

    // Both certificates become known, which leaves the host name as the only reason to refuse the
    // second: it is made for example.com and served from 127.0.0.1.
    ASSERT_TRUE(WriteTextFile(folder / "trusted.pem", right.certificate + other.certificate));
    // The variable is set just while this client is constructed, so that the setting does not
    // reach clients made later.
    setenv("SSL_CERT_FILE", (folder / "trusted.pem").c_str(), 1);
    HttpClient trusting;
    unsetenv("SSL_CERT_FILE");
    std::map<std::string, HttpReply> replies;
    for (const HttpServer* secure : {&right_server, &other_server}) {
        trusting.Send({.url = secure->Url("/"), .done = [&, secure](HttpReply reply) {
                           replies[secure->Url("/")] = std::move(reply);
                       }});
    }
    EXPECT_TRUE(PumpUntil([&] { return replies.size() == 2; }));
    EXPECT_EQ(Text(replies[right_server.Url("/")]), "secret");
    EXPECT_EQ(replies[other_server.Url("/")].outcome, Outcome::Failed);
    // The connection is given up during the TLS handshake, before any request is sent.
    EXPECT_TRUE(other_server.Requests().empty());

    // Nor does a redirect lead out of the cipher.
    right_server.Serve("/away", {.status = 302, .headers = {{"Location", server.Url("/")}}});
    std::optional<HttpReply> away;
    trusting.Send(
        {.url = right_server.Url("/away"), .done = [&](HttpReply reply) { away = std::move(reply); }});
    EXPECT_TRUE(PumpUntil([&] { return away.has_value(); }));
    EXPECT_EQ(away->outcome, Outcome::Failed);
    // The unencrypted server must not even be asked; a failed outcome alone would not prove that.
    EXPECT_TRUE(server.Requests().empty());
}

TEST(HttpDeathTest, TheProcessEndsCleanlyWhileRequestsRun) {
    // This style starts the test program afresh for the child instead of going on in a plain fork,
    // which would copy only the calling thread.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto end_in_the_middle = [] {
        // std::exit does not unwind the stack but does destroy statics, so the server takes part
        // in the shutdown under test.
        static HttpServer server;
        server.Serve("/late", {.body = "x", .delay = 30s});
        for (int i = 0; i < 5; ++i) HttpClient::Shared().Send({.url = server.Url("/late")});
        // Gives the requests time to get under way, so the exit finds them in the middle.
        std::this_thread::sleep_for(20ms);
        std::exit(0);
    };
    EXPECT_EXIT(end_in_the_middle(), testing::ExitedWithCode(0), "");
}

TEST(Http, AddressesTakeTheirAbsoluteForm) {
    // An empty result means the address is refused. Otherwise scheme and default port are
    // normalized, dot segments are resolved and the fragment goes: the second case turns /x/../y
    // into /y. Spaces and non-ASCII bytes are escaped, while a %20 already there is not escaped
    // again.
    const std::pair<std::string, std::string> cases[] = {
        {"http://a.example", "http://a.example/"},
        {"HTTPS://a.example:443/x/../y?q=1#f", "https://a.example/y?q=1#f"},
        {"http://a.example:8080/member_ feedback%20名",
         "http://a.example:8080/member_%20feedback%20%e5%90%8d"},
        {"a.example/x", ""},
        {"/x", ""},
        {"", ""},
        {"http://", ""},
        {"ftp://a.example/x", ""},
        {"file:///etc/passwd", ""},
        {"javascript:alert(1)", ""},
    };
    for (const auto& [url, normal] : cases) EXPECT_EQ(NormalizeUrl(url), normal) << url;
}

}  // namespace
}  // namespace engine
