#pragma once

#include <curl/curl.h>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/world.h"
#include "engine/io/http.h"
#include "engine/io/new_file.h"

namespace engine {

// What all requests of a client have in common, taken from the environment once.
struct HttpSettings {
    std::string certificate_file;    // empty for the system's own
    std::string certificate_folder;  // likewise
    std::string no_proxy;            // hosts that are reached directly

    static HttpSettings FromEnvironment();
};

// One request on its way, as a handle of libcurl. Belongs to the network thread once it is sent.
class HttpTransfer {
  public:
    HttpTransfer(HttpRequest request, std::shared_ptr<std::atomic<bool>> aborted);
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    // Null when the request is refused; the reply says why.
    CURL* Begin(const HttpSettings& settings);
    void End(CURLcode code);
    void End(HttpReply::Outcome outcome, std::string problem);

    CURL* Curl() const { return curl_; }
    bool Aborted() const { return *aborted_; }

    // A finished download waits for the disk before its file appears: a step for another thread.
    bool MustSave() const { return file_.has_value(); }
    void Save();

    // Hands the reply over. The last thing that happens.
    void Deliver();

  private:
    struct Listener;

    std::string ProblemOfHeaders() const;
    void SetMethod();
    void SetPostedBody();
    void SetHeaders();

    static size_t OnHeader(char* data, size_t size, size_t count, void* self);
    static size_t OnBody(char* data, size_t size, size_t count, void* self);
    static int OnProgress(void* self, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t);
    bool TakeHeader(std::string_view line);
    bool TakeBody(ByteView data);
    void TellProgress(int64_t received, int64_t total);
    int Status() const;
    bool GoesIntoFile() const;
    int64_t MostBytes(bool into_file) const;
    // Ends the transfer from inside. Always false.
    bool Refuse(std::string_view problem);

    HttpRequest request_;
    std::shared_ptr<std::atomic<bool>> aborted_;
    std::shared_ptr<World> world_ = World::Share();
    std::shared_ptr<Listener> listener_;

    CURL* curl_ = nullptr;
    curl_slist* headers_ = nullptr;
    curl_mime* multipart_ = nullptr;
    char curl_problem_[CURL_ERROR_SIZE] = "";

    HttpReply reply_;
    std::string problem_;  // why we ended it ourselves
    size_t header_bytes_ = 0;
    int64_t body_bytes_ = 0;
    std::optional<NewFile> file_;
};

}  // namespace engine
