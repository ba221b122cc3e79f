#include "engine/io/http.h"

#include <csignal>
#include <cstdlib>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>

#include "engine/core/crash.h"
#include "engine/core/deferred_free.h"
#include "engine/core/error.h"
#include "engine/core/worker_pool.h"
#include "engine/io/http_transfer.h"

namespace engine {

// One thread moves all transfers. Those that finished a file wait for the disk on another, so that a slow
// disk holds up nobody's connection.
struct HttpClient::State {
    using Transfer = std::shared_ptr<HttpTransfer>;

    State() : multi(curl_multi_init()) {
        thread = std::thread([this] { Run(); });
    }
    ~State() { curl_multi_cleanup(multi); }

    // ---- from any thread

    void Send(Transfer transfer) {
        const std::lock_guard lock(mutex);
        if (ending) Throw(ErrorKind::InvalidOperation, "sent a request through a client that ends");
        sent.push_back(std::move(transfer));
        Wake();
    }

    // With the lock held: once the network thread has seen the reason, the client may be gone.
    void Wake() { curl_multi_wakeup(multi); }

    void LookForAborted() {
        const std::lock_guard lock(mutex);
        abort_asked = true;
        Wake();
    }

    void End() {
        {
            const std::lock_guard lock(mutex);
            ending = true;
            Wake();
        }
        if (thread.joinable()) thread.join();
    }

    // ---- on the network thread

    void Run() {
        // A broken connection is an answer, and signals are for the main thread.
        sigset_t all;
        sigfillset(&all);
        pthread_sigmask(SIG_BLOCK, &all, nullptr);
        BeginThread("http");

        while (TakeArrivals()) {
            int still_running = 0;
            curl_multi_perform(multi, &still_running);
            TakeFinished();
            DeferredFree::Rest();
            curl_multi_poll(multi, nullptr, 0, 60'000, nullptr);
        }
    }

    // False when the client has ended and nobody waits for a reply any more.
    bool TakeArrivals() {
        std::vector<Transfer> begin;
        std::vector<Transfer> deliver;
        bool end = false;
        bool look_for_aborted = false;
        {
            const std::lock_guard lock(mutex);
            begin.swap(sent);
            deliver.swap(saved);
            end = ending;
            look_for_aborted = std::exchange(abort_asked, false);
        }
        for (const Transfer& transfer : begin) Begin(transfer);
        saving -= deliver.size();
        for (const Transfer& transfer : deliver) transfer->Deliver();
        if (end || look_for_aborted) StopAborted(end);
        return !end || saving > 0;
    }

    void StopAborted(bool all) {
        std::vector<Transfer> aborted;
        for (const auto& [curl, transfer] : running) {
            if (all || transfer->Aborted()) aborted.push_back(transfer);
        }
        for (const Transfer& transfer : aborted) {
            Forget(transfer->Curl());
            transfer->End(HttpReply::Outcome::Aborted, "aborted");
            transfer->Deliver();
        }
    }

    void Begin(const Transfer& transfer) {
        CURL* const curl = transfer->Begin(settings);
        if (!curl) {
            transfer->Deliver();
            return;
        }
        running.emplace(curl, transfer);
        curl_multi_add_handle(multi, curl);
    }

    void Forget(CURL* curl) {
        curl_multi_remove_handle(multi, curl);
        running.erase(curl);
    }

    void TakeFinished() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            CURL* const curl = message->easy_handle;
            const CURLcode code = message->data.result;
            const Transfer transfer = running.at(curl);
            Forget(curl);
            transfer->End(code);
            if (transfer->MustSave()) {
                Save(transfer);
            } else {
                transfer->Deliver();
            }
        }
    }

    void Save(const Transfer& transfer) {
        ++saving;
        disk.Post([this, transfer] {
            transfer->Save();
            const std::lock_guard lock(mutex);
            saved.push_back(transfer);
            Wake();
        });
    }

    const HttpSettings settings = HttpSettings::FromEnvironment();
    CURLM* const multi;

    std::mutex mutex;
    std::vector<Transfer> sent;
    std::vector<Transfer> saved;
    bool abort_asked = false;
    bool ending = false;

    // Only the network thread knows these.
    std::unordered_map<CURL*, Transfer> running;
    size_t saving = 0;

    WorkerPool disk{1};
    std::thread thread;
};

void HttpClient::Handle::Abort() {
    if (!aborted_) return;
    *aborted_ = true;
    if (const std::shared_ptr<State> client = client_.lock()) client->LookForAborted();
}

HttpClient::HttpClient() {
    static const CURLcode prepared = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (prepared != CURLE_OK) Throw(ErrorKind::NotSupported, curl_easy_strerror(prepared));
    state_ = std::make_shared<State>();
}

HttpClient::~HttpClient() {
    state_->End();
}

HttpClient& HttpClient::Shared() {
    static HttpClient& client = []() -> HttpClient& {
        auto* const shared = new HttpClient;
        // Before the TLS library takes itself down.
        std::atexit([] { Shared().state_->End(); });
        return *shared;
    }();
    return client;
}

HttpClient::Handle HttpClient::Send(HttpRequest request) {
    Handle handle;
    handle.client_ = state_;
    handle.aborted_ = std::make_shared<std::atomic<bool>>(false);
    state_->Send(std::make_shared<HttpTransfer>(std::move(request), handle.aborted_));
    return handle;
}

std::string NormalizeUrl(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char* text = nullptr;
    // Spaces and the like are encoded; what is already encoded stays.
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), CURLU_URLENCODE) != CURLUE_OK ||
        curl_url_get(parts.get(), CURLUPART_URL, &text, CURLU_NO_DEFAULT_PORT) != CURLUE_OK) {
        return "";
    }
    std::string whole = text;
    curl_free(text);
    return whole.starts_with("http://") || whole.starts_with("https://") ? whole : "";
}

std::string UrlEncode(std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    std::string encoded;
    for (const char character : text) {
        const auto byte = static_cast<uint8_t>(character);
        if (plain.find(character) != std::string_view::npos) {
            encoded += character;
        } else {
            encoded += {'%', digits[byte >> 4], digits[byte & 15]};
        }
    }
    return encoded;
}

}  // namespace engine
