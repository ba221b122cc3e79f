#include "tools/local_server/user_centre.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>

#include "base/md5_utils.h"
#include "base/utils.h"
#include "engine/core/text.h"
#include "tools/local_server/recharge/orders.h"

namespace game {

using far_end::HttpServer;
using nlohmann::json;

namespace {

// Errors, for which clients show the texts "CASE_TIPS_" + number.
enum Problem {
    None = 0,
    WrongPassword = 3,
    AccountTaken = 4,
    WrongCode = 5,
    SignInAgain = 6,
    BadRequest = 7,
    CodeTooSoon = 8,
    TooLong = 9
};

json Failed(Problem problem) {
    return {{"code", problem}};
}

std::string Decoded(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size()) {
            uint8_t byte = 0;  // stays so when these are no digits
            std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16);
            decoded += static_cast<char>(byte);
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

// Reads a field of a form. Clients use both encodings for forms.
std::string FormField(const HttpServer::Request& request, std::string_view name) {
    const std::string_view body = request.body;
    if (const size_t part = body.find(engine::Concat("name=\"", name, "\""));
        part != std::string_view::npos) {
        const size_t start = body.find("\r\n\r\n", part);
        if (start == std::string_view::npos) return {};
        return std::string(body.substr(start + 4, body.find("\r\n--", start + 4) - start - 4));
    }
    size_t start = 0;
    while (start < body.size()) {
        const std::string_view pair = body.substr(start, body.find('&', start) - start);
        if (pair.starts_with(engine::Concat(name, "="))) return Decoded(pair.substr(name.size() + 1));
        start += pair.size() + 1;
    }
    return {};
}

json SignedIn(const Players& players, int32_t id) {
    const std::string pass = players.PassFor(id);
    return {{"code", None},        {"nickname", players.Find(id)->account},
            {"token", pass},       {"need_verify", false},
            {"has_account", true}, {"authorization", pass}};
}

// Creates an order for the player with this token. Its number begins with his id.
std::optional<std::string> OrderFor(Players& players, std::string_view token, std::string_view attachment) {
    const std::optional<int32_t> id = players.Owner(token);
    const std::string product = ProductIn(attachment);
    if (!id || product.empty()) return {};
    std::string trade_no;
    players.Change(*id, orders, [&](Orders& all, Player&) {
        constexpr size_t most = 20;  // most are given up, and never paid
        if (all.open.size() >= most) all.open.erase(all.open.begin());
        trade_no = engine::Concat(*id, '-', ++all.count, '-', RandomDigits());
        all.open.push_back({.trade_no = trade_no, .product = product, .thing = ThingIn(attachment)});
    });
    return trade_no;
}

}  // namespace

// A path and the function that answers requests there.
struct UserCentre::Service {
    const char* path;
    json (*answer)(UserCentre& centre, const json& asked);
};

json UserCentre::WriteOrder(UserCentre& centre, const json& asked) {
    const auto trade_no = OrderFor(centre.players_, asked.value("token", ""), asked.value("attach", ""));
    return trade_no ? json{{"code", None}, {"trade_no", *trade_no}} : Failed(SignInAgain);
}

UserCentre::UserCentre(HttpServer& http, Players& players) : players_(players) {
    static constexpr auto field = [](const json& asked, const char* name) {
        return asked.value(name, std::string());
    };
    static const Service services[] = {
        {"/account/reigstbyaccount",
         [](UserCentre& centre, const json& asked) {
             constexpr size_t longest = 64;  // bytes
             const std::string account = field(asked, "account"), password = field(asked, "pwd");
             if (std::max(account.size(), password.size()) > longest) return Failed(TooLong);
             return Failed(centre.players_.Register(account, password) ? None : AccountTaken);
         }},
        {"/account/quick",
         [](UserCentre& centre, const json&) -> json {
             const std::string account = "p" + RandomDigits();
             const std::string password = RandomDigits() + RandomDigits();
             if (!centre.players_.Register(account, password)) return Failed(AccountTaken);
             return {{"code", None}, {"account", account}, {"pwd", password}};
         }},
        {"/account/loginbyaccount",
         [](UserCentre& centre, const json& asked) {
             const auto id = centre.players_.SignIn(field(asked, "account"), field(asked, "pwd"));
             return id ? SignedIn(centre.players_, *id) : Failed(WrongPassword);
         }},
        {"/account/sendsmslogin",
         [](UserCentre& centre, const json& asked) {
             return Failed(centre.codes_.Send(field(asked, "phone")) ? None : CodeTooSoon);
         }},
        {"/account/loginbyphone",
         [](UserCentre& centre, const json& asked) {
             const std::string phone = field(asked, "phone");
             if (!centre.codes_.Take(phone, field(asked, "code"))) return Failed(WrongCode);
             return SignedIn(centre.players_, centre.players_.ByPhone(phone));
         }},
        {"/token/tokeninfo",
         [](UserCentre& centre, const json& asked) {
             const auto id = centre.players_.Owner(field(asked, "token"));
             return id ? SignedIn(centre.players_, *id) : Failed(SignInAgain);
         }},
        {"/token/bindaccount",
         [](UserCentre& centre, const json& asked) {
             const auto id = centre.players_.Owner(field(asked, "token"));
             if (!id) return Failed(SignInAgain);
             // An account's name can't be changed.
             if (centre.players_.Find(*id)->account != field(asked, "account")) return Failed(AccountTaken);
             centre.players_.SetPassword(*id, field(asked, "pwd"));
             return SignedIn(centre.players_, *id);
         }},
        {"/token/delaccount",
         [](UserCentre& centre, const json& asked) {
             return Failed(centre.players_.Delete(field(asked, "token")) ? None : SignInAgain);
         }},
        // Payments. No money moves here.
        {"/systime", [](UserCentre&, const json&) { return Failed(None); }},
        {"/pay/token/wx/order", WriteOrder},
        {"/pay/token/ali/order", WriteOrder},
        {"/pay/desktop/paid",
         [](UserCentre& centre, const json& asked) {
             return Failed(TakePayment(centre.players_, field(asked, "trade_no")) ? None : BadRequest);
         }},
        {"/p", [](UserCentre&, const json&) { return Failed(None); }},
    };
    for (const Service& service : services) {
        http.ServeWith(
            engine::Concat("/uc", service.path),
            [this, &service](const HttpServer::Request& request) { return Answer(service, request); });
    }
}

HttpServer::Reply UserCentre::Answer(const Service& service, const HttpServer::Request& request) {
    const std::string data = FormField(request, "data");
    const std::string sign = FormField(request, "sign");
    json answer = Failed(BadRequest);
    const json asked = json::parse(data.empty() ? "{}" : data, nullptr, false);
    const bool is_whole = sign.empty() || sign == tolvi::MD5Utils::hex_md5(data + FormField(request, "time"));
    if (asked.is_object() && is_whole) {
        try {
            answer = service.answer(*this, asked);
        } catch (const json::exception&) {
            // A field has the wrong type: the answer is still BadRequest.
        }
    }
    answer["time"] = tolvi::Utils::GetCurrentMillisecond();
    return {.body = answer.dump()};
}

}  // namespace game
