#include "battle/commands/command_tables.h"

// Alchemy equipment, animas, and the magic formations that hold them.
namespace game {

namespace command_rows {

constexpr CommandRow alchemy_anima_rows[] = {
    {Code::load_alchemy_equipment, endless, to_come("LoadAlchemyEquipment")},
    {Code::unload_alchemy_equipment, endless, to_come("UnLoadAlchemyEquipment")},
    {Code::synthesis_alchemy_equipment, endless, to_come("SynthesisAlchemyEquipment")},
    {Code::synthesis_alchemy_exclusive_equipment, endless, to_come("SynthesisAlchemyExclusiveEquipment")},
    {Code::auto_synthesis_anima, gve, to_come("AutoSynthesisAnima")},
    {Code::put_anima_into_magic_formation, gve, to_come("PutAnimaIntoMagicFormation")},
    {Code::put_magic_formation_into_hero, gve, to_come("LoadMagicFormationToHero")},
};
const CommandRows alchemy_anima = alchemy_anima_rows;

}  // namespace command_rows

}  // namespace game
