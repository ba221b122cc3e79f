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

// The user centre: it registers accounts and signs players in. Requests are posted forms with a JSON record.
class UserCentre {
  public:
    // Answers all requests to paths below "/uc". An address can make `most_accounts` at once, which is more
    // than a family needs; tests make more.
    UserCentre(far_end::HttpServer& http, Players& players, int most_accounts = 100);

    PhoneCodes& Codes() { return codes_; }
    // The valid code for this number, as no messages are sent; empty if there is none.
    std::string CodeFor(const std::string& phone) const { return codes_.For(phone); }

  private:
    struct Service;

    // A request, and the address that it comes from.
    struct Question {
        const nlohmann::json& asked;
        const std::string& address;

        std::string Field(const char* name) const;
    };

    // Returns the number of the error, or 0.
    int Register(const std::string& address, const std::string& account, const std::string& password);
    nlohmann::json SignIn(const Question& question);
    static nlohmann::json WriteOrder(UserCentre& centre, const Question& question);
    far_end::HttpServer::Reply Answer(const Service& service, const far_end::HttpServer::Request& request);

    Players& players_;
    PhoneCodes codes_;
    std::mutex paces_mutex_;
    Paces<std::string> new_accounts_;  // by address
    // By address and account. Who guesses at the same address keeps nobody out whose device has his pass.
    Paces<std::string> sign_ins_{50, std::chrono::minutes(1)};
};

}  // namespace game
