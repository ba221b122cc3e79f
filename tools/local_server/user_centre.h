#pragma once

#include <map>
#include <mutex>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "tools/far_end/http_server.h"
#include "tools/local_server/players.h"

namespace game {

// Accounts: registers them and signs players in, by posts of forms that hold a JSON record each.
class UserCentre {
  public:
    // Answers below "/uc".
    UserCentre(far_end::HttpServer& http, Players& players);

    // What was sent to this telephone, in place of a message. Empty: nothing that is still good.
    std::string CodeFor(const std::string& phone) const;

  private:
    struct Service;
    struct Code {
        std::string digits;
        int tries = 0;
    };

    // Uses it up.
    bool TakeCode(const std::string& phone, const std::string& digits);
    static nlohmann::json WriteOrder(UserCentre& centre, const nlohmann::json& asked);
    far_end::HttpServer::Reply Answer(const Service& service, const far_end::HttpServer::Request& request);

    Players& players_;
    mutable std::mutex mutex_;
    std::map<std::string, Code> codes_;  // by telephone number
};

}  // namespace game
