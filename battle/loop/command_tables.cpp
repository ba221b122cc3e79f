#include "battle/loop/command_tables.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/modes/wave_core.h"

namespace game::command_tables {

namespace {

using Code = FrameSyncActionType;
using Shop = InGameShopManager;

// A hero, and where to aim: x, y and z in hundredths.
int32_t HandUseSkill(int32_t session_id, std::span<const int32_t> args) {
    if (args.size() < 4) return 0;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(args[0]);
    if (!hero || hero->player_session_id != session_id) return 0;
    const engine::FixedVec3 hundredths{args[1], args[2], args[3]};
    return Shop::Instance().HandUseSkill(args[0], hundredths / 100);
}

template <class Waves>
int32_t StartWaves(int32_t, std::span<const int32_t>) {
    Waves::Instance().InitDoorAndDoMakeEnemy();
    return 1;
}

constexpr CommandRow tower_rows[] = {
    {Code::sell_hero_from_battle, cmd<&Shop::TowerSellHeroFromBattle>},
    {Code::shangzhen_from_backpack, cmd<&Shop::TowerGoBattleFromBackPack>},
    {Code::update_hero_equip_max, cmd<&Shop::UpdateHeroEquipMax>},
    {Code::hand_use_skill, HandUseSkill},
    {Code::set_use_skill_type, cmd<&Shop::SetUseHeroSkillType>},
    {Code::hand_use_skill_to_hero, cmd<&Shop::HandUseSkillToGround>},
    {Code::pet_emoji, cmd<&Shop::PetEmoji>},
    {Code::make_enemy, StartWaves<TowerMakeEnemyManager>},
};

// A tower under another name.
constexpr CommandRow stone_rows[] = {
    {Code::sell_hero_from_battle, cmd<&Shop::StoneSellHeroFromBattle>},
    {Code::shangzhen_from_backpack, cmd<&Shop::StoneGoBattleFromBackPack>},
    {Code::make_enemy, StartWaves<StoneMakeEnemyManager>},
};

}  // namespace

constinit const CommandTable tower{tower_rows};
constinit const CommandTable stone{stone_rows, &tower};

}  // namespace game::command_tables
