#include "config/managers/lookup.h"
#include "config/records/items.h"
#include "net/messages/gve.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/heroes/refusals.h"

// Sells skins of heroes for resources and items.
namespace game {

namespace {

using S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY, S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY_ERROR;

Messages SellSkin(const Asked& asked, const C2S_GveShopBuy& wanted) {
    const SkinShopVO* offer = FirstWhere(asked.service.tables.Get<GveShopConfigVO>().skin, &SkinShopVO::id,
                                         wanted.shop_id, &SkinShopVO::activity_id, wanted.activity_id);
    if (!offer || offer->price.Empty()) return {Refuse(GVE_SHOP_SKIN_BUY_ERROR, refused::NotForSale)};
    Messages messages;
    Refused why_not = Refused::No;
    asked.players.Change(asked.player, [&](Player& player) {
        const auto& had = player.heroes.hero_have_skin_ids;
        if (std::ranges::count(had, offer->id) > 0) {
            why_not = refused::HasItAlready;
        } else if (!Price::Of(offer->price, {}).TakeFrom(player)) {
            why_not = refused::TooDear;
        } else {
            messages = Players::Give(player, {}, std::vector<S2C_ItemReward>{{offer->id, 1}});
        }
    });
    if (why_not != Refused::No) return {Refuse(GVE_SHOP_SKIN_BUY_ERROR, why_not)};
    messages.push_back(Say(GVE_SHOP_SKIN_BUY));
    return messages;
}

constexpr ServerAnswer skin_answers[] = {On<C2S_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY, SellSkin>()};

}  // namespace

namespace server_features {
extern const ServerFeature skin_shop{.answers = skin_answers};
}  // namespace server_features

}  // namespace game
