#include "battle/commands/command_tables.h"

// What players have paid for.
namespace game {

namespace command_rows {

constexpr CommandRow vip_rows[] = {
    {Code::receive_vip_hero, coop & ~mgve, to_come("ReceiveVipHero")},
    {Code::buy_vip, gve | endless | mgve | raid | prologue, to_come("VipPrivilege")},
    {Code::bought_vip, coop & ~(bsyz | jskp), to_come("BoughtVip")},
    {Code::buy_first_charge, gve, to_come("BuyFirstCharge")},
};
const CommandRows vip = vip_rows;

}  // namespace command_rows

}  // namespace game
