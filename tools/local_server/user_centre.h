#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

#include "tools/far_end/http_server.h"
#include "tools/local_server/phone_codes.h"
#include "tools/local_server/players.h"

namespace game {

// Accounts: registers them and signs players in, by posts of forms that hold a JSON record each.
class UserCentre {
  public:
    // Answers below "/uc".
    UserCentre(far_end::HttpServer& http, Players& players);

    PhoneCodes& Codes() { return codes_; }
    // What was sent to this telephone, in place of a message. Empty: nothing that is still good.
    std::string CodeFor(const std::string& phone) const { return codes_.For(phone); }

  private:
    struct Service;

    static nlohmann::json WriteOrder(UserCentre& centre, const nlohmann::json& asked);
    far_end::HttpServer::Reply Answer(const Service& service, const far_end::HttpServer::Request& request);

    Players& players_;
    PhoneCodes codes_;
};

}  // namespace game
