#include "battle/commands/command_tables.h"

// What tutorials and guides do for a player.
namespace game {

namespace command_rows {

constexpr CommandRow tutorial_rows[] = {
    {Code::tutorial_gve_challenge, gve_tutorial, to_come("TutorialGveChanllenge")},
    {Code::tutorial_set_gold, prologue | gve_tutorial, to_come("TutorialSetGold")},
    {Code::tutorial_set_soul, prologue | gve_tutorial, to_come("TutorialSetSoul")},
    {Code::tutorial_set_population, prologue | gve_tutorial, to_come("TutorialSetPopulation")},
    {Code::tutorial_set_shop, prologue, to_come("TutorialMakeHeroShop")},
    {Code::guide_make_hero, prologue, to_come("GuideMakeHero")},
    {Code::guide_make_task_hero, prologue, to_come("GuideMakeTaskHero")},
    {Code::guide_receive_task_hero, prologue, to_come("GuideReceiveTaskHero")},
};
const CommandRows tutorial = tutorial_rows;

}  // namespace command_rows

}  // namespace game
