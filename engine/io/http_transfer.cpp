#include "engine/io/http_transfer.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"

namespace engine {

namespace {

constexpr size_t most_header_bytes = 1 << 20;
// A form with a longer value goes out as multipart. Counted in UTF-16 units.
constexpr size_t longest_encoded_value = 256;

std::string Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

long Milliseconds(double seconds) {
    // Zero would mean libcurl's own idea of a time-out.
    return static_cast<long>(std::clamp(seconds * 1000, 1.0, 1e9));
}

}  // namespace

HttpSettings HttpSettings::FromEnvironment() {
    HttpSettings settings{Environment("SSL_CERT_FILE"), Environment("SSL_CERT_DIR"), Environment("no_proxy")};
    if (settings.no_proxy.empty()) settings.no_proxy = Environment("NO_PROXY");
    // A server on this very machine is never behind a proxy. "*" only counts alone.
    if (settings.no_proxy != "*") settings.no_proxy += ",localhost,127.0.0.1,::1";
    return settings;
}

// Somebody who waits for a reply. On the main thread many steps of a download share one item of its queue.
struct HttpTransfer::Listener {
    const bool on_main_thread;
    const std::function<void(int64_t received, int64_t total)> progress;
    const std::function<void(HttpReply)> done;
    const std::shared_ptr<std::atomic<bool>> aborted;
    std::atomic<int64_t> received{0};
    std::atomic<int64_t> total{0};
    std::atomic<bool> told{true};

    void TellProgress() {
        told = true;
        if (!*aborted) progress(received, total);
    }

    void Finish(HttpReply reply) {
        if (!done) return;
        if (*aborted && reply.outcome == HttpReply::Outcome::Finished) {
            reply = {};
            reply.outcome = HttpReply::Outcome::Aborted;
            reply.problem = "aborted";
        }
        done(std::move(reply));
    }
};

HttpTransfer::HttpTransfer(HttpRequest request, std::shared_ptr<std::atomic<bool>> aborted)
    : request_(std::move(request)), aborted_(std::move(aborted)) {
    listener_.reset(new Listener{request_.reply_on == HttpRequest::ReplyOn::MainThread,
                                 std::move(request_.progress), std::move(request_.done), aborted_});
}

HttpTransfer::~HttpTransfer() {
    curl_easy_cleanup(curl_);
    curl_mime_free(multipart_);
    curl_slist_free_all(headers_);
}

CURL* HttpTransfer::Begin(const HttpSettings& settings) {
    const std::string url = NormalizeUrl(request_.url);
    std::string problem = url.empty() ? "not an http or https address" : ProblemOfHeaders();
    if (!problem.empty()) {
        End(HttpReply::Outcome::Failed, std::move(problem));
        return nullptr;
    }
    curl_ = curl_easy_init();
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl_, option, value); };

    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_ERRORBUFFER, curl_problem_);
    set(CURLOPT_NOSIGNAL, 1L);
    // Without it an abort waits until the host's name is resolved.
    set(CURLOPT_QUICK_EXIT, 1L);

    set(CURLOPT_PROTOCOLS_STR, "http,https");
    // What has begun enciphered never goes on in the clear.
    set(CURLOPT_REDIR_PROTOCOLS_STR, url.starts_with("https:") ? "https" : "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, static_cast<long>(request_.most_redirects));
    set(CURLOPT_NOPROXY, settings.no_proxy.c_str());
    set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_2TLS});
    // Rather share a connection that is being made than make another. Without TLS that would mean to wait for
    // its first reply.
    set(CURLOPT_PIPEWAIT, long{url.starts_with("https:")});
    set(CURLOPT_SSL_VERIFYPEER, 1L);
    set(CURLOPT_SSL_VERIFYHOST, 2L);
    if (!settings.certificate_file.empty()) set(CURLOPT_CAINFO, settings.certificate_file.c_str());
    if (!settings.certificate_folder.empty()) set(CURLOPT_CAPATH, settings.certificate_folder.c_str());

    set(CURLOPT_CONNECTTIMEOUT_MS, Milliseconds(request_.connect_timeout));
    set(CURLOPT_TIMEOUT_MS, Milliseconds(request_.timeout));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(request_.stall_timeout));

    set(CURLOPT_HEADERFUNCTION, &OnHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, &OnBody);
    set(CURLOPT_WRITEDATA, this);
    if (listener_->progress) {
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFOFUNCTION, &OnProgress);
        set(CURLOPT_XFERINFODATA, this);
    }
    SetMethod();
    SetHeaders();
    return curl_;
}

void HttpTransfer::SetMethod() {
    switch (request_.method) {
        case HttpRequest::Method::Get:
            break;
        case HttpRequest::Method::Head:
            curl_easy_setopt(curl_, CURLOPT_NOBODY, 1L);
            break;
        case HttpRequest::Method::Post:
            SetPostedBody();
            break;
    }
    // In a HEAD reply the length is a fact, not a burden.
    if (request_.method != HttpRequest::Method::Head) {
        curl_easy_setopt(curl_, CURLOPT_MAXFILESIZE_LARGE,
                         static_cast<curl_off_t>(MostBytes(!request_.save_as.empty())));
    }
}

void HttpTransfer::SetPostedBody() {
    const auto& form = request_.form;
    if (std::any_of(form.begin(), form.end(),
                    [](const auto& field) { return Utf16Units(field.second) > longest_encoded_value; })) {
        multipart_ = curl_mime_init(curl_);
        for (const auto& [name, value] : form) {
            curl_mimepart* part = curl_mime_addpart(multipart_);
            curl_mime_name(part, name.c_str());
            curl_mime_data(part, value.data(), value.size());
        }
        curl_easy_setopt(curl_, CURLOPT_MIMEPOST, multipart_);
        return;
    }
    if (!form.empty()) {
        std::string encoded;
        for (const auto& [name, value] : form) {
            encoded += Concat(encoded.empty() ? "" : "&", UrlEncode(name), '=', UrlEncode(value));
        }
        request_.body.assign(encoded.begin(), encoded.end());
    }
    // libcurl reads the bytes in place. Without any it must still get a pointer.
    curl_easy_setopt(curl_, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
    curl_easy_setopt(curl_, CURLOPT_POSTFIELDS, request_.body.empty() ? "" : AsText(request_.body).data());
}

std::string HttpTransfer::ProblemOfHeaders() const {
    const auto is_control = [](char character) {
        return static_cast<uint8_t>(character) < ' ' && character != '\t';
    };
    for (const auto& [name, value] : request_.headers) {
        const std::string both = name + value;
        if (name.empty() || name.find(':') != std::string::npos ||
            std::any_of(both.begin(), both.end(), is_control)) {
            return "a header that would break the request";
        }
    }
    return "";
}

void HttpTransfer::SetHeaders() {
    // Servers of games rarely answer the question whether they want the body, and libcurl would wait for it.
    headers_ = curl_slist_append(nullptr, "Expect:");
    for (const auto& [name, value] : request_.headers) {
        // libcurl's way of writing an empty value.
        const std::string line = value.empty() ? name + ";" : Concat(name, ": ", value);
        headers_ = curl_slist_append(headers_, line.c_str());
    }
    curl_easy_setopt(curl_, CURLOPT_HTTPHEADER, headers_);
}

void HttpTransfer::End(CURLcode code) {
    using Outcome = HttpReply::Outcome;
    reply_.status = Status();
    if (code == CURLE_OK) {
        reply_.outcome = Outcome::Finished;
        // An empty body is a file too.
        if (GoesIntoFile() && !file_) file_.emplace(request_.save_as);
        return;
    }
    if (code == CURLE_OPERATION_TIMEDOUT) {
        curl_off_t connected_after = 0;
        curl_easy_getinfo(curl_, CURLINFO_PRETRANSFER_TIME_T, &connected_after);
        End(connected_after > 0 ? Outcome::Timeout : Outcome::ConnectTimeout, "took too long");
        return;
    }
    if (problem_.empty()) problem_ = *curl_problem_ ? curl_problem_ : curl_easy_strerror(code);
    End(Outcome::Failed, std::move(problem_));
}

void HttpTransfer::End(HttpReply::Outcome outcome, std::string problem) {
    reply_.outcome = outcome;
    reply_.problem = std::move(problem);
    reply_.body.clear();
    file_.reset();
}

void HttpTransfer::Save() {
    if (!file_->Commit()) End(HttpReply::Outcome::Failed, "could not save the file");
}

void HttpTransfer::Deliver() {
    // The rest of an address may hold a token, and what is before its host a password.
    std::string_view url = std::string_view(request_.url).substr(0, request_.url.find('?'));
    url.remove_prefix(url.rfind('@') + 1);
    LogDebug(reply_.status, ' ', url, ' ', reply_.problem);
    const WorldScope scope(world_);
    const bool on_main_thread = listener_->on_main_thread;
    // The listener goes along, so that what the callbacks hold ends on their own thread.
    auto finish = [listener = std::move(listener_), reply = std::move(reply_)]() mutable {
        listener->Finish(std::move(reply));
    };
    if (on_main_thread) {
        MainThread::Post(std::move(finish));
    } else {
        Guard("reply to a request", finish);
    }
}

int HttpTransfer::Status() const {
    long status = 0;
    curl_easy_getinfo(curl_, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
}

int64_t HttpTransfer::MostBytes(bool into_file) const {
    constexpr int64_t most_in_memory = 64 << 20;
    return into_file ? request_.most_bytes : std::min(request_.most_bytes, most_in_memory);
}

bool HttpTransfer::GoesIntoFile() const {
    const int status = Status();
    return !request_.save_as.empty() && request_.method != HttpRequest::Method::Head && status >= 200 &&
           status < 300;
}

// ---- what libcurl calls. A failure must not leave through it as an exception.

size_t HttpTransfer::OnHeader(char* data, size_t, size_t size, void* self) {
    bool taken = false;
    Guard("header of a reply", [&] { taken = static_cast<HttpTransfer*>(self)->TakeHeader({data, size}); });
    return taken ? size : 0;
}

size_t HttpTransfer::OnBody(char* data, size_t, size_t size, void* self) {
    bool taken = false;
    Guard("body of a reply", [&] {
        taken = static_cast<HttpTransfer*>(self)->TakeBody(AsBytes({data, size}));
    });
    return taken ? size : CURL_WRITEFUNC_ERROR;
}

int HttpTransfer::OnProgress(void* self, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t) {
    static_cast<HttpTransfer*>(self)->TellProgress(received, total);
    return 0;
}

bool HttpTransfer::TakeHeader(std::string_view line) {
    header_bytes_ += line.size();
    if (header_bytes_ > most_header_bytes) return Refuse("too many headers");
    if (line.starts_with("HTTP/")) {
        // Of several replies, as with a redirect, the last one counts.
        reply_.headers.clear();
        return true;
    }
    const size_t colon = line.find(':');
    if (colon == std::string_view::npos) return true;
    std::string name(line.substr(0, colon));
    std::transform(name.begin(), name.end(), name.begin(),
                   [](uint8_t letter) { return std::tolower(letter); });
    line.remove_prefix(colon + 1);
    constexpr std::string_view blanks = " \t\r\n";
    const size_t begin = std::min(line.find_first_not_of(blanks), line.size());
    const std::string_view value = line.substr(begin, line.find_last_not_of(blanks) + 1 - begin);
    std::string& kept = reply_.headers[std::move(name)];
    kept += kept.empty() ? value : Concat(", ", value);
    return true;
}

bool HttpTransfer::TakeBody(ByteView data) {
    body_bytes_ += static_cast<int64_t>(data.size());
    if (body_bytes_ > MostBytes(GoesIntoFile())) return Refuse("a larger reply than allowed");
    if (!GoesIntoFile()) {
        reply_.body.insert(reply_.body.end(), data.begin(), data.end());
        return true;
    }
    if (!file_) file_.emplace(request_.save_as);
    return file_->Append(data) || Refuse("could not save the file");
}

bool HttpTransfer::Refuse(std::string_view problem) {
    problem_ = problem;
    return false;
}

void HttpTransfer::TellProgress(int64_t received, int64_t total) {
    Listener& listener = *listener_;
    if (received == listener.received && total == listener.total) return;
    listener.received = received;
    listener.total = total;
    const WorldScope scope(world_);
    if (!listener.on_main_thread) {
        Guard("progress of a request", [&] { listener.TellProgress(); });
    } else if (listener.told.exchange(false)) {
        MainThread::Post([listener = listener_] { listener->TellProgress(); });
    }
}

}  // namespace engine
