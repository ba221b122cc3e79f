#pragma once

#include <chrono>
#include <mutex>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "tools/far_end/http_server.h"
#include "tools/local_server/pace.h"
#include "tools/local_server/phone_codes.h"
#include "tools/local_server/players.h"

namespace game {

// Accounts: registers them and signs players in, by posts of forms that hold a JSON record each.
class UserCentre {
  public:
    // Answers below "/uc". So many accounts can be made at once from an address: more than a family ever
    // needs. Tests make more.
    UserCentre(far_end::HttpServer& http, Players& players, int most_accounts = 100);

    PhoneCodes& Codes() { return codes_; }
    // What was sent to this telephone, in place of a message. Empty: nothing that is still good.
    std::string CodeFor(const std::string& phone) const { return codes_.For(phone); }

  private:
    struct Service;

    // A request, and the address that it comes from.
    struct Question {
        const nlohmann::json& asked;
        const std::string& address;

        std::string Field(const char* name) const;
    };

    // Why not, or 0.
    int Register(const std::string& address, const std::string& account, const std::string& password);
    nlohmann::json SignIn(const Question& question);
    static nlohmann::json WriteOrder(UserCentre& centre, const Question& question);
    far_end::HttpServer::Reply Answer(const Service& service, const far_end::HttpServer::Request& request);

    Players& players_;
    PhoneCodes codes_;
    std::mutex paces_mutex_;
    Paces<std::string> new_accounts_;  // by address, as the next ones
    Paces<std::string> wrong_passwords_{50, std::chrono::minutes(1)};
};

}  // namespace game
