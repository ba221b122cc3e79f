// Operations that the rest of a battle already calls and that do nothing yet. Whoever writes one takes it out
// here.
#include "battle/commands/in_game_shop_manager.h"
#include "battle/modes/game_mechanics.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/robots/pvp_robot_manager.h"

namespace game {

// Mechanics of the map.
void GameMechanicsFreezeHeroManager::SetRandomHero(int32_t, int32_t, int32_t, const std::string&) {}
void GameMechanicsTransferDoorManager::InstantiateDoor(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsTransferDoorManager::InstantiateBurrow(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsInstantiateEnemyManager::InstantiateEnemy(const std::string&, const MechanicsPlace&) {}
void GameMechanicsCureTrapManager::Instantiate(int32_t, int32_t, const MechanicsPlace&) {}

// Robots.
void PvpRobotManager::Init() {}
void PvpRobotManager::Update() {}
void PvpRobotManager::Clear() {}

// Commands: refused.
using Ids = const std::vector<int32_t>&;
#define REFUSED(operation, ...)                                                \
    int32_t InGameShopManager::operation(int32_t __VA_OPT__(, ) __VA_ARGS__) { \
        return 0;                                                              \
    }
// clang-format off
REFUSED(JSKPRefreshHeroShop)
REFUSED(RefreshHeroPoolShop, bool, bool)
REFUSED(AngleAndDemonRefreshHeroPoolShop, bool, bool)
REFUSED(JSKPBuyHero, int)
REFUSED(BuyPoolHero, int)
REFUSED(AngleAndDemonBuyPoolHero, int)
REFUSED(SellHeroPoolFromBackPack, int)
REFUSED(AngleAndDemonSellHeroPoolFromBackPack, int)
REFUSED(ReceiveVipHero, int)
REFUSED(EndlessSellHeroFromBattle, int)
REFUSED(SellHeroPoolFromBattle, int)
REFUSED(AngleAndDemonSellHeroPoolFromBattle, int)
REFUSED(JSKPHerosGoBattleFromBackPack)
REFUSED(EndlessLevelUpBattleAndBattle, int, int)
REFUSED(JskpEnemyGoBattleFromEnemyBackPack, int, int)
REFUSED(JSKPLevelUpPopulation)
REFUSED(PvpLevelUpPopulation)
REFUSED(AngleAndDemonLevelUpPopulation)
REFUSED(SellStoreEquipment, int)
REFUSED(PatchSellStoreEquipment, Ids)
REFUSED(UpdateEquipRecast, int, int)
REFUSED(EquipSmelt, int, Ids)
REFUSED(AutoEquipSmelt, int, int, int)
REFUSED(AutoSynthesisAllEquipment, Ids)
REFUSED(AutoSynthesisSameEquipment, Ids)
REFUSED(LoadAlchemyEquipment, int, int, int)
REFUSED(UnLoadAlchemyEquipment, int, int)
REFUSED(SynthesisAlchemyEquipment, Ids)
REFUSED(SynthesisAlchemyExclusiveEquipment, int, int)
REFUSED(AutoSynthesisAnima, Ids)
REFUSED(PutAnimaIntoMagicFormation, int, int, int)
REFUSED(LoadMagicFormationToHero, int, int)
REFUSED(ShopShareHero, int)
REFUSED(BuyShareHero, int, int, int)
REFUSED(RaidBuyShareHero, int, int, int)
REFUSED(BuySharePoolHero, int, int, int)
REFUSED(AngleAndDemonBuySharePoolHero, int, int, int)
REFUSED(ShareEquipment, Ids)
REFUSED(EndlessShareEquipment, Ids)
REFUSED(ReceiveShareEquipment, int)
REFUSED(EndlessReceiveShareEquipment, int)
REFUSED(ShareBackPackHero, int)
REFUSED(ReceiveShareHero, int)
REFUSED(RaidReceiveShareHero, int)
REFUSED(PlayerUseSkill, int, int, int)
REFUSED(FinalRewardChoose, int)
REFUSED(AngleAndDemonFinalRewardChoose, int)
REFUSED(EndlessChanllenge, int)
REFUSED(MGveChanllenge, int)
REFUSED(PvpNormalChanllenge, int, int)
REFUSED(PetEmoji, int, int)
REFUSED(SendQuickChat, int)
REFUSED(QuitGame)
REFUSED(EndlessQuitGame)
REFUSED(MGveQuitGame)
REFUSED(RaidQuitGame)
REFUSED(JSKPQuitGame)
REFUSED(EndlessReplayQuitGame)
REFUSED(VipPrivilege, GameMode, Ids)
REFUSED(BoughtVip, Ids)
REFUSED(BuyFirstCharge, Ids)
REFUSED(RaidMakeCannonReadyEnemy)
REFUSED(AgreeRaidMakeCannonReadyEnemy, bool)
REFUSED(AddDebuffToBoss)
REFUSED(RaidUpdateChooseSymbol, int)
REFUSED(RaidSetEffectiveDamageType, bool)
REFUSED(RaidSetChooseShield)
REFUSED(RaidStartChangeChield)
REFUSED(RaidChangeChield, int)
REFUSED(TrainAddGold, int)
REFUSED(TrainAddSoul, int)
REFUSED(TrainMakeEnemy, int, int)
REFUSED(EndlessTrainMakeEnemy, int, int)
REFUSED(BSYZTrainMakeEnemy, int, int)
REFUSED(PvpTrainMakeEnemy, int)
REFUSED(TrainBuyHero, int)
REFUSED(TrainBuyEquipment, int)
REFUSED(TrainBuyAlchemyEquipment, int)
REFUSED(TrainKillAllEnemy)
REFUSED(TrainClearDamageRecord)
REFUSED(TrainHeroGoBattle, int, int, int, Ids)
REFUSED(TutorialGveChanllenge, int)
REFUSED(TutorialSetGold, int)
REFUSED(TutorialSetSoul, int)
REFUSED(TutorialSetPopulation, int)
REFUSED(TutorialMakeHeroShop, int, Ids)
REFUSED(GuideMakeHero, int, int, Ids)
REFUSED(GuideMakeTaskHero, int)
REFUSED(GuideReceiveTaskHero, int)
// clang-format on
#undef REFUSED

}  // namespace game

INSTANCE(game::InGameShopManager)
INSTANCE(game::GameMechanicsCureTrapManager)
INSTANCE(game::GameMechanicsFreezeHeroManager)
INSTANCE(game::GameMechanicsInstantiateEnemyManager)
INSTANCE(game::GameMechanicsTransferDoorManager)
INSTANCE(game::PvpRobotManager)
