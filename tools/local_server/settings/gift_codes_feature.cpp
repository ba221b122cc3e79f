#include <algorithm>

#include "net/messages/account.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/settings/gift_codes.h"
#include "tools/local_server/settings/refusals.h"

namespace game {

namespace {

// Codes that the player has used.
struct UsedCodes {
    std::vector<std::string> codes;

    static const tolvi::RecordType Type;
};
RECORD(UsedCodes, codes);
constexpr Kept<UsedCodes> used_codes{"gift_codes"};

// Gives the rewards of a code, once for each player.
Messages Exchange(const Asked& asked, const C2S_CdkExchange& wanted) {
    const auto refuse = [](Refused why) -> Messages {
        return {Refuse(S2C_MESSAGE_TYPE::CDK_EXCHANGE_ERROR, why)};
    };
    const GiftCode* gift = asked.service.Remember<GiftCodes>().Find(wanted.cdk_code);
    if (!gift) return refuse(refused::NoSuchCode);
    Messages messages;
    asked.players.Change(asked.player, used_codes, [&](UsedCodes& used, Player& player) {
        if (std::ranges::find(used.codes, gift->code) != used.codes.end()) return;
        used.codes.push_back(gift->code);
        messages = Players::Give(player, gift->resources, gift->items);
    });
    if (!messages.empty()) return messages;
    // The answer to the first request may have been lost, so the player's data is sent again.
    messages = Players::TellAgain(asked.Self());
    messages.push_back(refuse(refused::CodeIsUsed).front());
    return messages;
}

constexpr ServerAnswer gift_code_answers[] = {On<C2S_MESSAGE_TYPE::CDK_EXCHANGE, Exchange>()};

}  // namespace

namespace server_features {
extern const ServerFeature gift_codes{.answers = gift_code_answers};
}

}  // namespace game
