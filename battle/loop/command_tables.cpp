#include "battle/loop/command_tables.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/wave_core.h"

namespace game {

namespace {

using Code = FrameSyncActionType;
using Shop = InGameShopManager;

using namespace ModeFamily;
using namespace MoreCommands;

constexpr Modes towers = stone | tower;
constexpr Modes training = gve_train | endless_train | bsyz_train | pvp_train;

// A hero, and where to aim: x, y and z in hundredths.
int32_t HandUseSkill(int32_t session_id, std::span<const int32_t> args) {
    if (args.size() < 4) return 0;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(args[0]);
    if (!hero || hero->player_session_id != session_id) return 0;
    const engine::FixedVec3 hundredths{args[1], args[2], args[3]};
    return Shop::Instance().HandUseSkill(args[0], hundredths / 100);
}

// Heroes and pads in turn.
int32_t PlaceHeroes(int32_t session_id, std::span<const int32_t> args) {
    std::vector<int32_t> heroes, pads;
    for (size_t i = 0; i < args.size(); ++i) (i % 2 == 0 ? heroes : pads).push_back(args[i]);
    return Shop::Instance().PveHerosGoBattleFromBackPack(session_id, heroes, pads);
}

template <GameMode mode>
int32_t BuyVip(int32_t session_id, std::span<const int32_t> args) {
    return Shop::Instance().VipPrivilege(session_id, mode, {args.begin(), args.end()});
}

template <class Waves>
int32_t StartWaves(int32_t, std::span<const int32_t>) {
    Waves::Instance().InitDoorAndDoMakeEnemy();
    return 1;
}

constexpr CommandRow rows[] = {
    // The hero shop.
    {Code::refresh_hero_shop, coop & ~jskp, cmd<&Shop::RefreshHeroShop>},
    {Code::refresh_hero_shop, jskp, cmd<&Shop::JSKPRefreshHeroShop>},
    {Code::refresh_hero_shop, pvp, cmd<&Shop::RefreshHeroPoolShop>},
    {Code::refresh_hero_shop, angels, cmd<&Shop::AngleAndDemonRefreshHeroPoolShop>},
    {Code::buy_hero_shop, coop & ~jskp, cmd<&Shop::BuyHero>},
    {Code::buy_hero_shop, jskp, cmd<&Shop::JSKPBuyHero>},
    {Code::buy_hero_shop, pvp, cmd<&Shop::BuyPoolHero>},
    {Code::buy_hero_shop, angels, cmd<&Shop::AngleAndDemonBuyPoolHero>},
    {Code::buy_special_hero_shop, versus | gve | endless | mgve | raid, cmd<&Shop::BuySpecialHeroShop>},
    {Code::sell_hero_from_backpack, coop, cmd<&Shop::SellHeroFromBackPack>},
    {Code::sell_hero_from_backpack, pvp, cmd<&Shop::SellHeroPoolFromBackPack>},
    {Code::sell_hero_from_backpack, angels, cmd<&Shop::AngleAndDemonSellHeroPoolFromBackPack>},
    {Code::update_need_hero, coop | versus, cmd<&Shop::UpdateNeedHero>},
    {Code::update_filter_full_star, coop | versus, cmd<&Shop::UpdateFilterFullStar>},
    {Code::receive_vip_hero, coop & ~mgve, cmd<&Shop::ReceiveVipHero>},

    // Heroes on the field.
    {Code::sell_hero_from_battle, gve | mgve | raid | bsyz | prologue, cmd<&Shop::SellHeroFromBattle>},
    {Code::sell_hero_from_battle, endless, cmd<&Shop::EndlessSellHeroFromBattle>},
    {Code::sell_hero_from_battle, pve, cmd<&Shop::PveSellHeroFromBattle>},
    {Code::sell_hero_from_battle, story, cmd<&Shop::StorySellHeroFromBattle>},
    {Code::sell_hero_from_battle, stone, cmd<&Shop::StoneSellHeroFromBattle>},
    {Code::sell_hero_from_battle, tower, cmd<&Shop::TowerSellHeroFromBattle>},
    {Code::sell_hero_from_battle, pvp, cmd<&Shop::SellHeroPoolFromBattle>},
    {Code::sell_hero_from_battle, angels, cmd<&Shop::AngleAndDemonSellHeroPoolFromBattle>},
    {Code::shangzhen_from_backpack, coop | versus, cmd<&Shop::GoBattleFromBackPack>},
    {Code::shangzhen_from_backpack, pve, cmd<&Shop::PveGoBattleFromBackPack>},
    {Code::shangzhen_from_backpack, story, cmd<&Shop::StoryGoBattleFromBackPack>},
    {Code::shangzhen_from_backpack, stone, cmd<&Shop::StoneGoBattleFromBackPack>},
    {Code::shangzhen_from_backpack, tower, cmd<&Shop::TowerGoBattleFromBackPack>},
    {Code::pve_shangzhen_from_backpack, jskp, cmd<&Shop::JSKPHerosGoBattleFromBackPack>},
    {Code::pve_shangzhen_from_backpack, pve, PlaceHeroes},
    {Code::hero_in_battle_field_and_backpack_levelup, coop | versus, cmd<&Shop::LevelUpInBattleAndBackPack>},
    {Code::hero_in_battle_field_and_battle_levelup, versus | gve | mgve | raid | prologue,
     cmd<&Shop::LevelUpBattleAndBattle>},
    {Code::hero_in_battle_field_and_battle_levelup, endless, cmd<&Shop::EndlessLevelUpBattleAndBattle>},
    {Code::change_hero_position_from_battle, gve | endless | raid | prologue,
     cmd<&Shop::ChangeHeroPositionInBattle>},
    {Code::hero_replace_select, coop | versus | pve, cmd<&Shop::UpdateHeroReplace>},
    {Code::story_put_save_hero_to_battle, story, cmd<&Shop::StoryPutBattleHeroGoBattle>},
    {Code::jskp_shangzhen_enemy_from_enemy_backpack, jskp, cmd<&Shop::JskpEnemyGoBattleFromEnemyBackPack>},
    {Code::population_level_up, gve | endless | mgve | raid | prologue, cmd<&Shop::LevelUpPopulation>},
    {Code::population_level_up, jskp, cmd<&Shop::JSKPLevelUpPopulation>},
    {Code::pvp_population_level_up, pvp, cmd<&Shop::PvpLevelUpPopulation>},
    {Code::pvp_population_level_up, angels, cmd<&Shop::AngleAndDemonLevelUpPopulation>},

    // Equipment.
    {Code::update_hero_equip_max, coop | versus | towers | pve, cmd<&Shop::UpdateHeroEquipMax>},
    {Code::buy_box, (coop | versus) & ~bsyz, cmd<&Shop::BuyRandomEquipmentBox>},
    {Code::buy_box, pve, cmd<&Shop::PveBuyRandomEquipmentBox>},
    {Code::buy_equipment, gve | endless | mgve | raid | pve, cmd<&Shop::BuyBlackStoreEquipment>},
    {Code::refresh_equipment_shop, gve | endless | mgve | raid, cmd<&Shop::RefreshBlackStoreBySoul>},
    {Code::refresh_equipment_shop, pve, cmd<&Shop::PveRefreshBlackStore>},
    {Code::sell_equipment, (coop | versus | pve) & ~bsyz, cmd<&Shop::SellStoreEquipment>},
    {Code::batch_sell_equipment, coop | versus | pve, cmd<&Shop::PatchSellStoreEquipment>},
    {Code::equipment_load, coop | versus | pve | story, cmd<&Shop::LoadEquipment>},
    {Code::equipment_load_by_equip_config_id, gve | raid, cmd<&Shop::LoadEquipmentByEquipConfigID>},
    {Code::unload_equipment, coop | versus | pve | story, cmd<&Shop::UnLoadEquipment>},
    {Code::all_hero_unload_equipment, versus, cmd<&Shop::AllHeroUnLoadEquipment>},
    {Code::equip_recast_select, coop | versus | pve, cmd<&Shop::UpdateEquipRecast>},
    {Code::equipment_smelt, gve | endless | raid | prologue | pve, cmd<&Shop::EquipSmelt>},
    {Code::auto_equipment_smelt, gve | endless | raid | prologue | pve, cmd<&Shop::AutoEquipSmelt>},
    {Code::auto_synthesis_equipment, coop | versus | pve, cmd<&Shop::AutoSynthesisAllEquipment>},
    {Code::auto_synthesis_same_equipment, coop | versus | pve, cmd<&Shop::AutoSynthesisSameEquipment>},
    {Code::pvp_choose_drop_equipment, coop | versus, cmd<&Shop::PvpDropEquipment>},

    // Alchemy and anima.
    {Code::load_alchemy_equipment, endless, cmd<&Shop::LoadAlchemyEquipment>},
    {Code::unload_alchemy_equipment, endless, cmd<&Shop::UnLoadAlchemyEquipment>},
    {Code::synthesis_alchemy_equipment, endless, cmd<&Shop::SynthesisAlchemyEquipment>},
    {Code::synthesis_alchemy_exclusive_equipment, endless, cmd<&Shop::SynthesisAlchemyExclusiveEquipment>},
    {Code::auto_synthesis_anima, gve, cmd<&Shop::AutoSynthesisAnima>},
    {Code::put_anima_into_magic_formation, gve, cmd<&Shop::PutAnimaIntoMagicFormation>},
    {Code::put_magic_formation_into_hero, gve, cmd<&Shop::LoadMagicFormationToHero>},

    // Among team mates.
    {Code::share_shop_hero, (coop | versus) & ~jskp, cmd<&Shop::ShopShareHero>},
    {Code::buy_share_shop_hero, coop & ~(raid | jskp), cmd<&Shop::BuyShareHero>},
    {Code::buy_share_shop_hero, raid, cmd<&Shop::RaidBuyShareHero>},
    {Code::buy_share_shop_hero, pvp, cmd<&Shop::BuySharePoolHero>},
    {Code::buy_share_shop_hero, angels, cmd<&Shop::AngleAndDemonBuySharePoolHero>},
    {Code::share_equipment, (coop | versus) & ~(endless | jskp), cmd<&Shop::ShareEquipment>},
    {Code::share_equipment, endless, cmd<&Shop::EndlessShareEquipment>},
    {Code::recvive_share_equipment, (coop | versus) & ~(endless | jskp), cmd<&Shop::ReceiveShareEquipment>},
    {Code::recvive_share_equipment, endless, cmd<&Shop::EndlessReceiveShareEquipment>},
    {Code::share_backpack_heroid, (coop | versus) & ~jskp, cmd<&Shop::ShareBackPackHero>},
    {Code::receive_share_backpack_heroid, (coop | versus) & ~(raid | jskp), cmd<&Shop::ReceiveShareHero>},
    {Code::receive_share_backpack_heroid, raid, cmd<&Shop::RaidReceiveShareHero>},

    // Skills, souls, perks and challenges.
    {Code::player_use_skill, (coop | versus) & ~bsyz, cmd<&Shop::PlayerUseSkill>},
    {Code::hand_use_skill, coop | versus | towers | story, HandUseSkill},
    {Code::set_use_skill_type, coop | versus | towers | story, cmd<&Shop::SetUseHeroSkillType>},
    {Code::hand_use_skill_to_hero, coop | versus | towers | story, cmd<&Shop::HandUseSkillToGround>},
    {Code::soul_shop_level_up, (coop | versus) & ~bsyz, cmd<&Shop::SoulShopLevelUP>},
    {Code::refresh_soul_shop, (coop | versus) & ~endless, cmd<&Shop::RefreshSoulShopBySpendSoul>},
    {Code::buy_soul_buff, gve | mgve | raid | prologue, cmd<&Shop::AddSoulBuff>},
    {Code::uninstall_soul_buff, coop & ~(endless | bsyz), cmd<&Shop::RemoveSoulBuff>},
    {Code::hykes_select, coop | versus, cmd<&HykesInGameManager::ChooseHykes>},
    {Code::receive_hykes_equip, coop | versus, cmd<&Shop::ReceiveHykesEquip>},
    {Code::final_reward_select, pvp, cmd<&Shop::FinalRewardChoose>},
    {Code::final_reward_select, angels, cmd<&Shop::AngleAndDemonFinalRewardChoose>},
    {Code::challenge, versus | gve | raid | prologue, cmd<&Shop::Chanllenge>},
    {Code::challenge, endless, cmd<&Shop::EndlessChanllenge>},
    {Code::challenge, mgve, cmd<&Shop::MGveChanllenge>},
    {Code::pvp_normal_challenge, pvp, cmd<&Shop::PvpNormalChanllenge>},
    {Code::angle_and_demon_normal_challenge, angels, cmd<&Shop::PvpNormalChanllenge>},
    {Code::buy_gold_tower, coop & ~bsyz, cmd<&Shop::BuyGoldTower>},

    // The rest.
    {Code::pet_emoji, (coop | versus | towers | pve) & ~(bsyz | jskp), cmd<&Shop::PetEmoji>},
    {Code::quick_chat, (coop | versus) & ~(bsyz | jskp), cmd<&Shop::SendQuickChat>},
    {Code::quit_game, gve, cmd<&Shop::QuitGame>},
    {Code::quit_game, endless, cmd<&Shop::EndlessQuitGame>},
    {Code::quit_game, mgve, cmd<&Shop::MGveQuitGame>},
    {Code::quit_game, raid, cmd<&Shop::RaidQuitGame>},
    {Code::quit_game, prologue, cmd<&Shop::SinglePrologueQuitGame>},
    {Code::quit_game, jskp, cmd<&Shop::JSKPQuitGame>},
    {Code::quit_game, endless_replay, cmd<&Shop::EndlessReplayQuitGame>},
    {Code::make_enemy, stone, StartWaves<StoneMakeEnemyManager>},
    {Code::make_enemy, tower, StartWaves<TowerMakeEnemyManager>},
    {Code::make_enemy, story, StartWaves<StoryMakeEnemyManager>},
    {Code::make_enemy, pve, StartWaves<PveMakeEnemyManager>},
    {Code::buy_vip, gve, BuyVip<GameMode::gve>},
    {Code::buy_vip, endless, BuyVip<GameMode::endless>},
    {Code::buy_vip, mgve, BuyVip<GameMode::mgve>},
    {Code::buy_vip, raid, BuyVip<GameMode::raid>},
    {Code::buy_vip, prologue, BuyVip<GameMode::single_prologue>},
    {Code::bought_vip, coop & ~(bsyz | jskp), cmd<&Shop::BoughtVip>},
    {Code::buy_first_charge, gve, cmd<&Shop::BuyFirstCharge>},

    // Raids.
    {Code::raid_make_cannon_ready_enemy, raid, cmd<&Shop::RaidMakeCannonReadyEnemy>},
    {Code::agree_raid_make_cannon_ready_enemy, raid, cmd<&Shop::AgreeRaidMakeCannonReadyEnemy>},
    {Code::add_debuff_to_boss, raid, cmd<&Shop::AddDebuffToBoss>},
    {Code::raid_update_choose_symbol, raid, cmd<&Shop::RaidUpdateChooseSymbol>},
    {Code::raid_set_effective_damage_type, raid, cmd<&Shop::RaidSetEffectiveDamageType>},
    {Code::raid_set_choose_shield, raid, cmd<&Shop::RaidSetChooseShield>},
    {Code::raid_start_change_shield, raid, cmd<&Shop::RaidStartChangeChield>},
    {Code::raid_change_shield, raid, cmd<&Shop::RaidChangeChield>},

    // Training, and what tutorials do for a player.
    {Code::train_add_gold, training, cmd<&Shop::TrainAddGold>},
    {Code::train_add_soul, training, cmd<&Shop::TrainAddSoul>},
    {Code::train_make_enemy, gve_train, cmd<&Shop::TrainMakeEnemy>},
    {Code::train_make_enemy, endless_train, cmd<&Shop::EndlessTrainMakeEnemy>},
    {Code::train_make_enemy, bsyz_train, cmd<&Shop::BSYZTrainMakeEnemy>},
    {Code::pvp_train_make_enemy, pvp_train, cmd<&Shop::PvpTrainMakeEnemy>},
    {Code::train_buy_hero, training, cmd<&Shop::TrainBuyHero>},
    {Code::train_buy_equipment, training, cmd<&Shop::TrainBuyEquipment>},
    {Code::train_buy_alchemy_equipment, endless_train | bsyz_train, cmd<&Shop::TrainBuyAlchemyEquipment>},
    {Code::train_kill_all_enemy, training, cmd<&Shop::TrainKillAllEnemy>},
    {Code::train_clear_damage_record, training, cmd<&Shop::TrainClearDamageRecord>},
    {Code::train_sell_all_hero, training, cmd<&Shop::SellAllHero>},
    {Code::train_select_hykes, training, cmd<&HykesInGameManager::TrainChooseHykes>},
    {Code::train_clear_hykes, training, cmd<&HykesInGameManager::TrainHykesClear>},
    {Code::train_put_save_hero_to_battle, training, cmd<&Shop::TrainHeroGoBattle>},
    {Code::tutorial_gve_challenge, gve_tutorial, cmd<&Shop::TutorialGveChanllenge>},
    {Code::tutorial_set_gold, prologue | gve_tutorial, cmd<&Shop::TutorialSetGold>},
    {Code::tutorial_set_soul, prologue | gve_tutorial, cmd<&Shop::TutorialSetSoul>},
    {Code::tutorial_set_population, prologue | gve_tutorial, cmd<&Shop::TutorialSetPopulation>},
    {Code::tutorial_set_shop, prologue, cmd<&Shop::TutorialMakeHeroShop>},
    {Code::guide_make_hero, prologue, cmd<&Shop::GuideMakeHero>},
    {Code::guide_make_task_hero, prologue, cmd<&Shop::GuideMakeTaskHero>},
    {Code::guide_receive_task_hero, prologue, cmd<&Shop::GuideReceiveTaskHero>},
};

}  // namespace

CommandTable CommandsOf(GameMode mode) {
    const ModeRow* row = FindModeRow(mode);
    if (!row) return {{}, 0};
    return {rows, row->more_commands, ModeFamily::Of(mode)};
}

}  // namespace game
