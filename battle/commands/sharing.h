#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/refusal.h"

namespace game {

struct HeroDataVO;
class PlayerInGameVO;

// What team mates leave to each other: a hero of the own shop for its price and a part more, heroes of the
// bench and equipment for nothing.
namespace InGameShopManager {

Refusal ShopShareHero(int32_t session_id, int32_t hero_config_id);  // -1: none
Refusal BuyShareHero(int32_t buy_session_id, int32_t shared_player_session_id, int32_t hero_shop_index,
                     int32_t want_buy_skin_id);
inline constexpr auto& RaidBuyShareHero = BuyShareHero;
// The gold that he costs the buyer. What is more than his price goes to the seller.
struct SharedPrice {
    int32_t price = 0;
    int32_t sellers_part = 0;
};
SharedPrice PriceOfShared(const PlayerInGameVO& buyer, const PlayerInGameVO& seller, const HeroDataVO& hero);

// Why he may not take this hero from a mate for nothing: a red one that he hasn't earned, or the room bars
// him.
Refusal WhyNotTake(const PlayerInGameVO& player, int32_t skin_id);

Refusal ShareBackPackHero(int32_t session_id, int32_t index);
Refusal ReceiveShareHero(int32_t session_id, int32_t share_hero_sm_id);
Refusal RaidReceiveShareHero(int32_t session_id, int32_t share_hero_smid);

// As many as the team has room for. Whatever is not there takes a place, too.
Refusal ShareEquipment(int32_t session_id, const std::vector<int32_t>& equip_smids);
Refusal ReceiveShareEquipment(int32_t session_id, int32_t equip_smid);
inline constexpr auto& EndlessShareEquipment = ShareEquipment;
inline constexpr auto& EndlessReceiveShareEquipment = ReceiveShareEquipment;

// Steps of tutorials put up what nobody had before, and let players buy heroes whom they have not earned or
// can't pay.
Refusal TutorialShareBackPackHero(int32_t session_id, int32_t skin_id);
Refusal TutorialShareEquip(int32_t session_id, int32_t equip_id);
Refusal TutorialBuyShopShareHero(int32_t buy_session_id, int32_t shared_player_session_id,
                                 int32_t hero_shop_index, int32_t want_buy_skin_id);
inline constexpr auto& TutorialGveShareBackPackHero = TutorialShareBackPackHero;
inline constexpr auto& TutorialGveShareEquip = TutorialShareEquip;

}  // namespace InGameShopManager

}  // namespace game
