#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/refusal.h"

namespace game {

class PlayerInGameVO;

// The hero shop, and the bench that its heroes come to.
namespace InGameShopManager {

// `is_free` is what the sender says, and counts for nothing: the battle knows when it is
// (PlayerInGameVO::refresh_shop_is_free).
Refusal RefreshHeroShop(int32_t session_id, bool is_auto, bool is_free);
Refusal BuyHero(int32_t session_id, int32_t skin_id);
Refusal JSKPRefreshHeroShop(int32_t session_id);
Refusal JSKPBuyHero(int32_t session_id, int32_t skin_id);  // for nothing
Refusal BuySpecialHeroShop(int32_t session_id, int32_t skin_id);
Refusal SellHeroFromBackPack(int32_t session_id, int32_t backpack_index);
Refusal UpdateNeedHero(int32_t session_id, int32_t hero_config_id);
Refusal UpdateFilterFullStar(int32_t session_id, bool is_filter);
Refusal UpdateHeroReplace(int32_t session_id, int32_t hero_backpack_index, int32_t hero_replace_id);
Refusal LevelUpPopulation(int32_t session_id);

// What triggers do with cards: 1 when it is done.
int32_t ChangeCardPool(int32_t session_id, int32_t remove_hero_config_id, int32_t new_hero_config_id);
int32_t PutHeroCardInHand(int32_t session_id, int32_t hero_config_id);
int32_t PutHeroCardInHandByColor(int32_t session_id, int32_t color);

}  // namespace InGameShopManager

// Whether nobody waits for this hero, as he has all his stars: where two sides fight, or if the player wants
// it so.
bool IsPassedOver(const PlayerInGameVO& player, int32_t skin_id);
// All offers go back to where they came from, but for the one that was bought.
void EmptyShop(PlayerInGameVO& player, int32_t bought_skin_id = -1);
// The cards of this colour, or of the next lower one that has any; null without one.
std::vector<int32_t>* CardsUpTo(std::vector<std::vector<int32_t>>& cards, int32_t colour);
// How likely each colour comes, as those without cards are replaced in that way.
std::vector<int32_t> ChancesWith(const std::vector<std::vector<int32_t>>& cards,
                                 std::vector<int32_t> chances);

}  // namespace game
