/*
 * Posts requests over HTTP and hands each reply to the request's callback. A queued request waits
 * until current_ is empty, so one of them runs at a time, while a fast one goes straight to
 * Request. Both kinds sit in running_ by id until OnRequestComplete takes them out, calls back and
 * starts the next queued one.
 */
#include "base/http_net_connection.h"

#include <optional>
#include <utility>

#include "base/utils.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"

namespace tolvi {

std::string HttpNetConnection::SendPostRequest(NetRequestVO request, Road road) {
    std::string id = "NRVO" + Utils::GuidTo16String();
    if (road == Road::Fast) {
        Request(id, request);
    } else {
        queue_.emplace_back(id, std::move(request));
        SendNextRequest();
    }
    return id;
}

void HttpNetConnection::SendNextRequest() {
    if (!current_.empty() || queue_.empty()) return;
    const auto [id, request] = std::move(queue_.front());
    queue_.pop_front();
    current_ = id;
    Request(id, request);
}

void HttpNetConnection::Request(const std::string& id, const NetRequestVO& request) {
    const bool has_query = request.url.find('?') != std::string::npos;
    const std::string type =
        request.format == RequestDataFormat::BYTE ? "application/x-protobuf" : "application/json";
    engine::HttpRequest post;
    post.method = engine::HttpRequest::Method::Post;
    // The time joins a query that is already there: "a?x=1" gets "&t=", plain "a" gets "?t=".
    post.url = engine::Concat(request.url, has_query ? "&t=" : "?t=", Utils::GetCurrentSecond());
    post.headers = {{"content-type", type}, {"accept", type}, {"accept-charset", "UTF-8"}};
    if (request.use_gzip) post.headers.emplace_back("accept-encoding", "gzip");
    post.body = request.use_gzip ? Utils::ByteArrayToGZip(request.data) : request.data;
    post.timeout = TIME_OUT_SECOND;
    post.done = [this, id](const engine::HttpReply& reply) { OnRequestComplete(id, reply); };
    // OnRequestComplete finds a request only once it is stored here, so a reply must not arrive
    // inside Send.
    running_[id] = {request, engine::HttpClient::Shared().Send(std::move(post))};
}

void HttpNetConnection::OnRequestComplete(const std::string& id, const engine::HttpReply& reply) {
    // Taking the entry out first keeps the request alive through its callback, even if that calls
    // Clear. An id that Clear has dropped ends here.
    const auto ended = running_.extract(id);
    if (!ended) return;
    const NetRequestVO& request = ended.mapped().request;
    std::optional<engine::Bytes> data;
    if (reply.Ok()) data = request.use_gzip ? Utils::GZipToByteArray(reply.body) : reply.body;
    engine::Guard("web request", [&] {
        request.call_back(data ? RequestResultType::COMPLETE : RequestResultType::ERROR,
                          data.value_or(engine::Bytes()), id);
    });
    // Cleared after the callback, so what that queues waits its turn. The comparison leaves
    // current_ alone when a fast request ends, or when the callback has cleared everything and
    // queued anew.
    if (current_ == id) current_.clear();
    SendNextRequest();
}

void HttpNetConnection::Clear() {
    for (auto& [id, running] : running_) running.handle.Abort();
    running_.clear();
    queue_.clear();
    current_.clear();
}

}  // namespace tolvi

INSTANCE(tolvi::HttpNetConnection)
