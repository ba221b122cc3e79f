#include <algorithm>
#include <vector>

#include "config/constants/frame_sync_action_type.h"
#include "config/managers/items/emoji_rules.h"
#include "config/managers/lookup.h"
#include "config/records/items.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "tools/local_server/emojis/emoji_price.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr Kept<S2C_UserExpressionInfo> chosen{"emojis"};

constexpr int32_t co_op = 1, duels = 2;  // types of emojis
constexpr size_t places = 6;

// All players have all emojis of this type, but for those that are used up: these are things.
std::vector<int32_t> EmojisFor(const Asked& asked, int32_t type) {
    std::vector<int32_t> emojis;
    for (const auto& [id, emoji] : asked.service.tables.Get<ItemConfigVO>().expression) {
        if (emoji.type == type && !EmojiRules::IsUsedUp(emoji)) emojis.push_back(id);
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

// Whether the list has emojis of this type alone, each once; 0 is an empty place. One that is used up keeps
// its place when the player has none left.
bool MayChoose(const Asked& asked, const C2S_ExpressionConfigInfo& wanted) {
    const auto& emojis = asked.service.tables.Get<ItemConfigVO>().expression;
    const std::vector<int32_t>& list = wanted.expression_list;
    const bool is_known = wanted.config_type == co_op || wanted.config_type == duels;
    return is_known && list.size() <= places && std::ranges::all_of(list, [&](int32_t id) {
               const ExpressionInfo* emoji = emojis.Find(id);
               return id == 0 ||
                      (emoji && emoji->type == wanted.config_type && std::ranges::count(list, id) == 1);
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

Price PriceOf(const ServerTables& tables, const D2D_CommondVO& command) {
    if (ItemAt(command.args, 0) != static_cast<int32_t>(FrameSyncActionType::pet_emoji)) return {};
    const ItemInfo* spent = EmojiRules::SpentWith(tables.Get<ItemConfigVO>(), ItemAt(command.args, 1));
    if (!spent) return {};
    return {.items = {{.id = spent->id, .count = 1}}};
}

namespace server_features {
extern const ServerFeature emojis{.answers = answers, .after_login = Greet, .after_return = Greet};
}

}  // namespace game
