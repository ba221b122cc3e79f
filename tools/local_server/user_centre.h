#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

#include "tools/far_end/http_server.h"
#include "tools/local_server/phone_codes.h"
#include "tools/local_server/players.h"

namespace game {

// The user centre: it registers accounts and signs players in. Requests are posted forms with a JSON record.
class UserCentre {
  public:
    // Answers all requests to paths below "/uc".
    UserCentre(far_end::HttpServer& http, Players& players);

    PhoneCodes& Codes() { return codes_; }
    // The valid code for this number, as no messages are sent; empty if there is none.
    std::string CodeFor(const std::string& phone) const { return codes_.For(phone); }

  private:
    struct Service;

    static nlohmann::json WriteOrder(UserCentre& centre, const nlohmann::json& asked);
    far_end::HttpServer::Reply Answer(const Service& service, const far_end::HttpServer::Request& request);

    Players& players_;
    PhoneCodes codes_;
};

}  // namespace game
