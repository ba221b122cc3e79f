#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "tools/local_server/server_feature.h"

namespace game {

// An order that a player pays for. The payment service creates it, and the game server delivers the goods
// when it's paid.
struct Order {
    std::string trade_no;
    std::string product;  // a key of `money` in the shop's table
    bool is_paid = false;
    int32_t thing = 0;  // what the client has tied to the payment, such as a red packet

    static const tolvi::RecordType Type;
};
struct Orders {
    int32_t count = 0;                               // of all that he ever had
    std::vector<Order> open;                         // orders whose goods weren't delivered yet
    tolvi::OrderedMap<std::string, int32_t> bought;  // how often, by product
    std::vector<int32_t> cards;                      // for battles, that wait for one
    std::vector<int32_t> heroes;                     // paid heroes, also for the next battle
    int64_t week = 0;                                // in which nobles had their last welfare, since 1970
    int64_t month = 0, spent = 0;                    // in which he has paid last, and how much, in hundredths
    std::string held;                                // the product that he may pay for now

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Orders> orders{"orders"};

// The product that a payment is for, from the text that the client attaches to it. Empty if it names none.
std::string ProductIn(std::string_view attachment);
int32_t ThingIn(std::string_view attachment);
// What the player has paid this month, in hundredths. Minors have a limit, though no money moves here.
int64_t SpentBy(const Players& players, int32_t player);

// Marks an order as paid, once. Only works while the goods are held back for the player (`held`), as the
// limit for minors was checked then. Returns false if it isn't paid.
bool TakePayment(Players& players, const std::string& trade_no);

// Gives nobles their weekly welfare, which depends on the level.
Messages GiveWelfare(const Asked& asked);
// Delivers the goods of all paid orders, each once, and returns the messages about them.
Messages DeliverPaid(const Asked& asked);

}  // namespace game
