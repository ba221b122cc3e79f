#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "tools/local_server/server_feature.h"

namespace game {

// Something that a player wants to pay for. The payment service writes it, the game server hands the goods
// over once it's paid.
struct Order {
    std::string trade_no;
    std::string product;  // a key of `money` in the shop's table
    bool is_paid = false;
    int32_t thing = 0;  // what it's for, as the client has tied it to the payment; 0 without

    static const tolvi::RecordType Type;
};
struct Orders {
    int32_t count = 0;                               // of all that he ever had
    std::vector<Order> open;                         // those that haven't brought their goods yet
    tolvi::OrderedMap<std::string, int32_t> bought;  // how often, by product
    std::vector<int32_t> cards;                      // for battles, that wait for one
    std::vector<int32_t> heroes;                     // the same
    int64_t week = 0;                                // in which nobles had their last welfare, since 1970
    int64_t month = 0, spent = 0;                    // in which he has paid last, and how much, in hundredths
    std::string held;                                // the product that he may pay for now

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Orders> orders{"orders"};

// Which product a payment is for, by what the client has tied to it; nothing without one.
std::string ProductIn(std::string_view attachment);
int32_t ThingIn(std::string_view attachment);
// What he has paid this month, in hundredths. For minors that counts, though no money moves here.
int64_t SpentBy(const Players& players, int32_t player);

// Takes the money for an order, once, and only while its goods are held back: what a minor may spend has been
// looked at then. False: it isn't paid.
bool TakePayment(Players& players, const std::string& trade_no);

// The goods of what has been paid, each once, with the messages that tell of them.
Messages DeliverPaid(const Asked& asked);
// Cards and heroes that he has paid for count in the battle in which he stands beside others, or else in his
// next one.
void PlayCards(const Asked& asked);
// What those are for that count in each battle.
std::vector<int32_t> CardKindsOf(const Asked& asked);

}  // namespace game
