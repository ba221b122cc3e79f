#include "net/messages/account.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/phone_codes.h"
#include "tools/local_server/settings/refusals.h"

// Telephone numbers with which players can sign in instead of a password.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The reward for adding a number, which each player gets once.
struct PhoneReward {
    bool is_taken = false;

    static const tolvi::RecordType Type;
};
RECORD(PhoneReward, is_taken);
constexpr Kept<PhoneReward> reward{"phone"};

Messages TellPhone(const Asked& asked) {
    return {
        Say(answer::BIND_PHONE_INFO, {.has_bind = !asked.Self().phone.empty(),
                                      .has_received = asked.players.Find(asked.player, reward).is_taken})};
}

Messages SendCode(const Asked& asked, const C2S_SendBindSms& wanted) {
    if (asked.service.Remember<PhoneCodes>().Send(wanted.phone, std::to_string(asked.player))) return {};
    return {Refuse(answer::GLOBAL_ERROR_MESSAGE, refused::CodeTooSoon)};
}

Messages Bind(const Asked& asked, const C2S_BindPhone& wanted) {
    const auto refuse = [](Refused why) -> Messages { return {Refuse(answer::GLOBAL_ERROR_MESSAGE, why)}; };
    if (!asked.Self().phone.empty()) return TellPhone(asked);
    if (!asked.service.Remember<PhoneCodes>().Take(wanted.phone, std::to_string(asked.player), wanted.code))
        return refuse(refused::WrongPhoneCode);
    if (!asked.players.BindPhone(asked.player, wanted.phone)) return refuse(refused::PhoneIsTaken);
    return TellPhone(asked);
}

Messages TakeReward(const Asked& asked) {
    constexpr S2C_UserResourcesVO jade{.type = 1, .count = 100};
    constexpr S2C_ItemReward card{.id = 100'480, .count = 1};  // for another name
    if (asked.Self().phone.empty()) return {Refuse(answer::RECEIVE_BIND_REWARDS_ERROR, refused::NoPhoneYet)};
    Messages messages;
    asked.players.Change(asked.player, reward, [&](PhoneReward& own, Player& player) {
        if (std::exchange(own.is_taken, true)) return;
        messages = Players::Give(player, {&jade, 1}, {&card, 1});
    });
    messages.push_back(TellPhone(asked).front());
    return messages;
}

constexpr ServerAnswer phone_answers[] = {
    On<ask::BIND_PHONE_INFO, TellPhone>(),
    On<ask::SEND_BINDING_SMS, SendCode>(),
    On<ask::DO_BIND, Bind>(),
    On<ask::RECEIVE_BIND_REWARDS, TakeReward>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature phones{.answers = phone_answers};
}

}  // namespace game
