#include <algorithm>
#include <vector>

#include "config/managers/lookup.h"
#include "config/records/items.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr Kept<S2C_UserExpressionInfo> chosen{"emojis"};

constexpr int32_t co_op = 1, duels = 2;  // types of emojis
constexpr size_t places = 6;

// All players have all emojis of this type.
std::vector<int32_t> EmojisFor(const Asked& asked, int32_t type) {
    std::vector<int32_t> emojis;
    for (const auto& [id, emoji] : asked.service.tables.Get<ItemConfigVO>().expression) {
        if (emoji.type == type) emojis.push_back(id);
    }
    std::ranges::sort(emojis);
    return emojis;
}

// The emojis for quick use. Players who haven't chosen any get the first ones.
S2C_UserExpressionInfo ChosenBy(const Asked& asked) {
    S2C_UserExpressionInfo all = asked.players.Find(asked.player, chosen);
    const auto fill = [&](S2C_ExpressionConfigInfo& one, int32_t type) {
        if (!one.manual_expression_list.empty()) return;
        one.manual_expression_list = EmojisFor(asked, type);
        one.manual_expression_list.resize(std::min(one.manual_expression_list.size(), places));
    };
    fill(all.gve_expression_config_info, co_op);
    fill(all.pvp_expression_config_info, duels);
    return all;
}

Messages TellOwned(const Asked& asked) {
    return {Say(answer::PACKAGE_EXPRESSION_SYNC, {.expression_list = EmojisFor(asked, co_op),
                                                  .pvp_expression_list = EmojisFor(asked, duels)})};
}
Messages Greet(const Asked& asked) {
    Messages messages = TellOwned(asked);
    messages.push_back(Say(answer::GET_EXPRESSION_INFO, ChosenBy(asked)));
    return messages;
}

// Whether the player has all emojis of the list. 0 is an empty place.
bool MayChoose(const Asked& asked, const C2S_ExpressionConfigInfo& wanted) {
    const std::vector<int32_t> owned = EmojisFor(asked, wanted.config_type);
    const std::vector<int32_t>& list = wanted.expression_list;
    return !owned.empty() && list.size() <= places && std::ranges::all_of(list, [&](int32_t emoji) {
        return emoji == 0 || (Has(owned, emoji) && std::ranges::count(list, emoji) == 1);
    });
}

// Saves the emojis for quick use. There is a list that the player has chosen and an automatic one; a request
// without a list only says which of them is in use.
Messages Choose(const Asked& asked, const C2S_ExpressionConfigInfo& wanted) {
    if (!MayChoose(asked, wanted)) return {Say(answer::GET_EXPRESSION_INFO_ERROR)};
    asked.players.Change(asked.player, chosen, [&](S2C_UserExpressionInfo& all, Player&) {
        S2C_ExpressionConfigInfo& one =
            wanted.config_type == duels ? all.pvp_expression_config_info : all.gve_expression_config_info;
        one.is_automatic = wanted.is_automatic;
        if (wanted.expression_list.empty()) return;
        (wanted.is_automatic ? one.automatic_expression_list : one.manual_expression_list) =
            wanted.expression_list;
    });
    return {Say(answer::GET_EXPRESSION_INFO, ChosenBy(asked))};
}

constexpr ServerAnswer answers[] = {
    On<ask::PACKAGE_EXPRESSION_SYNC, TellOwned>(),
    On<ask::SET_EXPRESSION_INFO, Choose>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature emojis{.answers = answers, .after_login = Greet, .after_return = Greet};
}

}  // namespace game
