#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>

#include "base/singleton.h"
#include "engine/core/bytes.h"
#include "engine/core/callback.h"
#include "engine/io/http.h"

namespace tolvi {

enum class RequestDataFormat : int32_t { JSON = 0, BYTE = 1 };
enum class RequestResultType : int32_t { COMPLETE = 0, ERROR = 1, REQUESTING = 2 };

struct NetRequestVO {
    // Gets no data with an error.
    using CallBack =
        engine::Callback<void(RequestResultType type, const engine::Bytes& data, const std::string& id)>;

    std::string url;
    engine::Bytes data{};
    CallBack call_back{};
    bool use_gzip = false;  // in both directions
    RequestDataFormat format = RequestDataFormat::JSON;
};

// Posts data to web servers, in turn or at once. Main thread only.
class HttpNetConnection : public Singleton<HttpNetConnection> {
  public:
    enum class Road { Queue, Fast };

    int32_t TIME_OUT_SECOND = 2;  // of a request from its start

    // Answers the request's id. Its callback comes in a later frame.
    std::string SendPostRequest(NetRequestVO request, Road road = Road::Queue);
    // Stops all requests. None of their callbacks comes any more.
    void Clear();

  private:
    void SendNextRequest();
    void Request(const std::string& id, const NetRequestVO& request);
    void OnRequestComplete(const std::string& id, const engine::HttpReply& reply);

    struct NetRequestingWWWVO {
        NetRequestVO request;
        engine::HttpClient::Handle handle;
    };
    std::map<std::string, NetRequestingWWWVO> running_;  // by id
    std::deque<std::pair<std::string, NetRequestVO>> queue_;
    std::string current_;  // the id of the queued request that runs
};

}  // namespace tolvi
