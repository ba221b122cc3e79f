#include <algorithm>
#include <chrono>

#include "base/utils.h"
#include "net/messages/account.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/names.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/phone_codes.h"
#include "tools/local_server/settings/refusals.h"
#include "tools/local_server/social/ties.h"
#include "tools/local_server/system_settings.h"

// Settings of the account: the player's name, and what others see of him.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

Messages Hide(const Asked& asked, const C2S_InvisibleSetting& wanted) {
    asked.players.Change(asked.player, ties, [&](Ties& own, Player& player) {
        player.character.invisible = wanted.invisible;
        own.hides_since = wanted.invisible ? tolvi::Utils::GetCurrentMillisecond() : 0;
    });
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character)};
}

Messages HidePeerage(const Asked& asked, const C2S_BoolHolder& wanted) {
    asked.players.Change(asked.player,
                         [&](Player& player) { player.character.peerage_hide = wanted.bool_value; });
    ShowOthers(asked);
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character)};
}

// ---- another name

// Takes cards if the player has enough of them, and else the resource. If that isn't enough, premium currency
// makes up the rest.
bool PayForName(const SystemVO& cost, Player& player) {
    constexpr int32_t premium = 1;
    const Price cards = Price::Of({}, cost.item_rewards);
    if (!cards.items.empty() && cards.TakeFrom(player)) return true;
    Price price = Price::Of(cost.resource, {});
    int64_t rest = 0;
    for (S2C_UserResourcesVO& part : price.resources) {
        if (part.type == premium) continue;
        const int64_t has = player.character.resources[static_cast<size_t>(part.type)];
        rest += std::max<int64_t>(part.count - has, 0);
        part.count = std::min(part.count, has);
    }
    if (rest > 0) price.resources.push_back({.type = premium, .count = rest});
    return price.TakeFrom(player);
}

// Changes the name for a price. A repeated request gets the same answer, and costs nothing.
Messages Rename(const Asked& asked, const C2S_UpdateUserName& wanted) {
    constexpr auto price = static_cast<SYSTEMCONFIG_ID>(10000);
    const auto refuse = [](Refused why) -> Messages { return {Refuse(answer::UPDATE_USER_NAME_ERROR, why)}; };
    const std::string name = NameIn(wanted.name, longest_player_name);
    if (name != asked.Self().character.name) {
        const Refused why_not = WhyNotCalled(asked.players, name);
        if (why_not != Refused::No) return refuse(why_not);
        const SystemVO* cost = Setting(asked.service.tables, price);
        bool is_done = false;
        asked.players.Change(asked.player, [&](Player& player) {
            is_done = !cost || PayForName(*cost, player);
            if (is_done) player.character.name = name;
        });
        if (!is_done) return refuse(refused::TooDear);
        ShowOthers(asked);
    }
    const Player self = asked.Self();
    return {Say(answer::PACKAGE_BASE_SYNC, self.items), Say(answer::UPDATE_USER_DATA, self.character)};
}

// ---- a proof that he is there

Messages MakeCode(const Asked&) {
    using namespace std::chrono;
    const auto end = system_clock::now() + seconds(30);
    return {Say(answer::GET_GEN_CODE,
                {.gen_code = RandomDigits(),
                 .expire_time = duration_cast<milliseconds>(end.time_since_epoch()).count()})};
}

constexpr ServerAnswer answers[] = {
    On<ask::INVISIBLE_SETTING, Hide>(),
    On<ask::PEERAGE_HIDE_SETTING, HidePeerage>(),
    On<ask::UPDATE_USER_NAME, Rename>(),
    On<ask::GET_GEN_CODE, MakeCode>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature account{.answers = answers};
}

}  // namespace game
