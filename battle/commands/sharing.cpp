#include "battle/commands/command_tables.h"

// What team mates leave to each other.
namespace game {

namespace command_rows {

constexpr CommandRow sharing_rows[] = {
    {Code::share_shop_hero, (coop | versus) & ~jskp, to_come("ShopShareHero")},
    {Code::buy_share_shop_hero, coop & ~(raid | jskp), to_come("BuyShareHero")},
    {Code::buy_share_shop_hero, raid, to_come("RaidBuyShareHero")},
    {Code::share_equipment, (coop | versus) & ~(endless | jskp), to_come("ShareEquipment")},
    {Code::share_equipment, endless, to_come("EndlessShareEquipment")},
    {Code::recvive_share_equipment, (coop | versus) & ~(endless | jskp), to_come("ReceiveShareEquipment")},
    {Code::recvive_share_equipment, endless, to_come("EndlessReceiveShareEquipment")},
    {Code::share_backpack_heroid, (coop | versus) & ~jskp, to_come("ShareBackPackHero")},
    {Code::receive_share_backpack_heroid, (coop | versus) & ~(raid | jskp), to_come("ReceiveShareHero")},
    {Code::receive_share_backpack_heroid, raid, to_come("RaidReceiveShareHero")},
};
const CommandRows sharing = sharing_rows;

}  // namespace command_rows

}  // namespace game
