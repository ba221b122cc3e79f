// Operations that the rest of a battle already calls and that do nothing yet. Whoever writes one takes it out
// here.
#include "battle/commands/in_game_shop_manager.h"
#include "battle/modes/game_mechanics.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/robots/pvp_robot_manager.h"

namespace game {

// Players.
void PlayerInGameVO::AddResByWave(int32_t) {}
void PlayerInGameVO::AddPopExp(int32_t) {}

// Mechanics of the map.
void GameMechanicsFreezeHeroManager::SetRandomHero(int32_t, int32_t, int32_t, const std::string&) {}
void GameMechanicsTransferDoorManager::InstantiateDoor(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsTransferDoorManager::InstantiateBurrow(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsInstantiateEnemyManager::InstantiateEnemy(const std::string&, const MechanicsPlace&) {}
void GameMechanicsCureTrapManager::Instantiate(int32_t, int32_t, const MechanicsPlace&) {}

// Perks, robots.
void HykesInGameManager::Init(const tolvi::FixedArray<int32_t>&, GameMode, int32_t) {}
void HykesInGameManager::TowerInitHykes() {}
void HykesInGameManager::FrameUpdate() {}
int32_t HykesInGameManager::ChooseHykes(int32_t, int32_t) {
    return 0;
}
int32_t HykesInGameManager::TrainChooseHykes(int32_t, int32_t) {
    return 0;
}
int32_t HykesInGameManager::TrainHykesClear(int32_t) {
    return 0;
}
void HykesInGameManager::Clear() {}
void PvpRobotManager::Init() {}
void PvpRobotManager::Update() {}
void PvpRobotManager::Clear() {}

// Commands: refused.
int32_t InGameShopManager::ChangeCardPool(int32_t, int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::PutHeroCardInHand(int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::PutHeroCardInHandByColor(int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::DropEquipInGround(int32_t, int32_t, engine::FixedVec3) {
    return 0;
}
int32_t InGameShopManager::DropEquipsByEquipLevel(int32_t, const std::vector<int32_t>&, engine::FixedVec3) {
    return 0;
}
using Ids = const std::vector<int32_t>&;
#define REFUSED(operation, ...)                                                \
    int32_t InGameShopManager::operation(int32_t __VA_OPT__(, ) __VA_ARGS__) { \
        return 0;                                                              \
    }
// clang-format off
REFUSED(RefreshHeroShop, bool, bool)
REFUSED(EndlessRefreshHeroShop, bool, bool)
REFUSED(MGVERefreshHeroShop, bool, bool)
REFUSED(RaidRefreshHeroShop, bool, bool)
REFUSED(SinglePrologueRefreshHeroShop, bool, bool)
REFUSED(BSYZRefreshHeroShop, bool, bool)
REFUSED(JSKPRefreshHeroShop)
REFUSED(RefreshHeroPoolShop, bool, bool)
REFUSED(AngleAndDemonRefreshHeroPoolShop, bool, bool)
REFUSED(BuyHero, int)
REFUSED(JSKPBuyHero, int)
REFUSED(BuyPoolHero, int)
REFUSED(AngleAndDemonBuyPoolHero, int)
REFUSED(BuySpecialHeroShop, int)
REFUSED(SellHeroFromBackPack, int)
REFUSED(SellHeroPoolFromBackPack, int)
REFUSED(AngleAndDemonSellHeroPoolFromBackPack, int)
REFUSED(UpdateNeedHero, int)
REFUSED(UpdateFilterFullStar, bool)
REFUSED(ReceiveVipHero, int)
REFUSED(SellHeroFromBattle, int)
REFUSED(EndlessSellHeroFromBattle, int)
REFUSED(SinglePrologueSellHeroFromBattle, int)
REFUSED(PveSellHeroFromBattle, int)
REFUSED(StorySellHeroFromBattle, int)
REFUSED(SellHeroPoolFromBattle, int)
REFUSED(AngleAndDemonSellHeroPoolFromBattle, int)
REFUSED(GoBattleFromBackPack, int, int)
REFUSED(PveGoBattleFromBackPack, int, int)
REFUSED(StoryGoBattleFromBackPack, int, int)
REFUSED(JSKPHerosGoBattleFromBackPack)
REFUSED(PveHerosGoBattleFromBackPack, Ids, Ids)
REFUSED(LevelUpInBattleAndBackPack, int, int)
REFUSED(SinglePrologueLevelUpInBattleAndBackPack, int, int)
REFUSED(BSYZLevelUpInBattleAndBackPack, int, int)
REFUSED(LevelUpBattleAndBattle, int, int)
REFUSED(EndlessLevelUpBattleAndBattle, int, int)
REFUSED(ChangeHeroPositionInBattle, int, int)
REFUSED(UpdateHeroReplace, int, int)
REFUSED(StoryPutBattleHeroGoBattle, int, int, int, Ids)
REFUSED(JskpEnemyGoBattleFromEnemyBackPack, int, int)
REFUSED(LevelUpPopulation)
REFUSED(MGveLevelUpPopulation)
REFUSED(JSKPLevelUpPopulation)
REFUSED(PvpLevelUpPopulation)
REFUSED(AngleAndDemonLevelUpPopulation)
REFUSED(BuyRandomEquipmentBox, int)
REFUSED(PveBuyRandomEquipmentBox, int)
REFUSED(GveBuyBlackStoreEquipment, int)
REFUSED(EndlessBuyBlackStoreEquipment, int)
REFUSED(MGveBuyBlackStoreEquipment, int)
REFUSED(RaidBuyBlackStoreEquipment, int)
REFUSED(PveBuyBlackStoreEquipment, int)
REFUSED(RefreshBlackStoreBySoul)
REFUSED(EndlessRefreshBlackStoreBySoul)
REFUSED(MGveRefreshBlackStoreBySoul)
REFUSED(RaidRefreshBlackStoreBySoul)
REFUSED(PveRefreshBlackStore)
REFUSED(SellStoreEquipment, int)
REFUSED(PatchSellStoreEquipment, Ids)
REFUSED(UpdateEquipRecast, int, int)
REFUSED(EquipSmelt, int, Ids)
REFUSED(AutoEquipSmelt, int, int, int)
REFUSED(AutoSynthesisAllEquipment, Ids)
REFUSED(AutoSynthesisSameEquipment, Ids)
REFUSED(PvpDropEquipment, int)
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
REFUSED(SoulShopLevelUP)
REFUSED(RefreshSoulShopBySpendSoul)
REFUSED(AddSoulBuff, int)
REFUSED(MGveAddSoulBuff, int)
REFUSED(RaidAddSoulBuff, int)
REFUSED(RemoveSoulBuff, int)
REFUSED(ReceiveHykesEquip, int)
REFUSED(FinalRewardChoose, int)
REFUSED(AngleAndDemonFinalRewardChoose, int)
REFUSED(Chanllenge, int)
REFUSED(EndlessChanllenge, int)
REFUSED(MGveChanllenge, int)
REFUSED(PvpNormalChanllenge, int, int)
REFUSED(BuyGoldTower, int)
REFUSED(PetEmoji, int, int)
REFUSED(SendQuickChat, int)
REFUSED(QuitGame)
REFUSED(EndlessQuitGame)
REFUSED(MGveQuitGame)
REFUSED(RaidQuitGame)
REFUSED(SinglePrologueQuitGame)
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
REFUSED(SellAllHero)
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
