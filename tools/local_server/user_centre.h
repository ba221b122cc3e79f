#pragma once

#include <map>
#include <mutex>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "tests/support/http_server.h"
#include "tools/local_server/players.h"

namespace game {

// Accounts: registers them and signs players in, by posts of forms that hold a JSON record each.
class UserCentre {
  public:
    // Answers below "/uc".
    UserCentre(test::HttpServer& http, Players& players);

    // What was sent to this telephone, in place of a message. Empty: nothing.
    std::string CodeFor(const std::string& phone) const;

  private:
    struct Service;

    static nlohmann::json WriteOrder(UserCentre& centre, const nlohmann::json& asked);
    test::HttpServer::Reply Answer(const Service& service, const test::HttpServer::Request& request);

    Players& players_;
    mutable std::mutex mutex_;
    std::map<std::string, std::string> codes_;  // by telephone number
};

}  // namespace game
