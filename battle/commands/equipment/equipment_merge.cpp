#include "battle/commands/command_tables.h"

// Equipment that players sell, merge, smelt and recast.
namespace game {

namespace command_rows {

constexpr CommandRow equipment_merge_rows[] = {
    {Code::sell_equipment, (coop | versus | pve) & ~bsyz, to_come("SellStoreEquipment")},
    {Code::batch_sell_equipment, coop | versus | pve, to_come("PatchSellStoreEquipment")},
    {Code::equip_recast_select, coop | versus | pve, to_come("UpdateEquipRecast")},
    {Code::equipment_smelt, gve | endless | raid | prologue | pve, to_come("EquipSmelt")},
    {Code::auto_equipment_smelt, gve | endless | raid | prologue | pve, to_come("AutoEquipSmelt")},
    {Code::auto_synthesis_equipment, coop | versus | pve, to_come("AutoSynthesisAllEquipment")},
    {Code::auto_synthesis_same_equipment, coop | versus | pve, to_come("AutoSynthesisSameEquipment")},
};
const CommandRows equipment_merge = equipment_merge_rows;

}  // namespace command_rows

}  // namespace game
