#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/battle_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct ShopConfigVO;
struct VipCardShopVO;

// What a player has put into his battle, and gets back if the server ends before that does.
struct Stake {
    std::string battle_uid;              // empty: nothing
    std::string server;                  // which fights it (running_servers.h)
    std::vector<int32_t> cards, heroes;  // as in his orders
    int32_t skill_card = 0;              // an item; 0: none

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Stake> stake{"stake"};
// For what he puts into this battle, too.
Stake& StakeIn(Changes& all, int32_t player, const std::string& battle_uid);
// Called when the battle is over for him.
void ForgetStake(const Asked& asked);
// Gives back what the player has put into a battle that the server has not seen to its end.
Messages GiveBack(const Asked& asked);

// The card that is sold as this product; null for other products.
const VipCardShopVO* CardOf(const ShopConfigVO& shop, const std::string& product);
// Sends the cards and heroes that the player has paid for to his battle with others. Without one they wait
// for the next.
void PlayCards(const Asked& asked);
// Kinds of the cards that count in each battle.
std::vector<int32_t> CardKindsOf(const Asked& asked);
// The command that plays these cards in a battle on his own machine; none without cards.
std::vector<D2D_PlayerActionsVO> LastingCardsOf(const Asked& asked);

}  // namespace game
