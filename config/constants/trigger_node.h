#pragma once

#include <cstdint>
#include <string_view>

namespace game {

// All kinds of nodes in trigger graphs, in the order of their numbers.
// clang-format off
#define TRIGGER_NODES(N) \
    N(CleanBuffNode) N(AddBuffNode) N(AddRangeBuffNode) N(MakeDamageNode) N(SpellSkillNode) N(PrintNode) \
    N(SetFPNode) N(SetHeroPropertyNode) N(SetIntNode) N(SetPlayerPropertyNode) N(FPAsIntViewModel) \
    N(FPAsLongViewModel) N(FPAsStringViewModel) N(IntAsFPViewModel) N(IntAsStringViewModel) \
    N(LongAsFPViewModel) N(LongAsStringViewModel) N(SMIDAsEnemyViewModel) N(SMIDAsHeroViewModel) \
    N(SMIDAsPlayerViewModel) N(SMIDAsIntViewModel) N(ActionModeCompareNode) N(ActionTypeCompareNode) \
    N(BoolAndCompareNode) N(BoolOrCompareNode) N(DamageTypeCompareNode) N(GetBuffValueNodeViewModel) \
    N(EnemyTypeCompareNode) N(SMIDCompareNode) N(FPCompareNode) N(HeroLableCompareNode) \
    N(IntCompareNode) N(ActionModeLiteralNode) N(ActionTypeLiteralNode) N(BoolLiteralNode) \
    N(BuffTypeLiteralNode) N(CurrentFrameNode) N(CustomFPLiteralNode) N(CustomIntLiteralNode) \
    N(DamageTypeLiteralNode) N(EnemyTypeLiteralNode) N(FPLiteralNode) N(HeroLableLiteralNode) \
    N(IntLiteralNode) N(TextLiteralNode) N(ETEnemyDeadViewModel) N(ETEnemyPassiveViewModel) \
    N(ETEnemyTimerViewModel) N(ETEnemyUnderAttackViewModel) N(ETHeroAfterMakeDamageViewModel) \
    N(ETHeroKillEnemyViewModel) N(ETHeroNormalAttackViewModel) N(ETHeroPassiveViewModel) \
    N(ETHeroSpellSkillViewModel) N(ETHeroTimerViewModel) N(ETBattleWaveViewModel) \
    N(ETEquipItemViewModel) N(ETFetterOnReadViewModel) N(ETHeroOnGroundViewModel) \
    N(ETHeroStarUpViewModel) N(ETPlayerPassiveViewModel) N(ETPlayerTimerViewModel) \
    N(EnemyListFilterNode) N(EnemyListForEachLoopNode) N(ForLoopNode) N(HeroListFilterNode) \
    N(HeroListForEachLoopNode) N(IFThenNode) N(FPDivisionNodeViewModel) N(FPProductNodeViewModel) \
    N(FPSubtractionNodeViewModel) N(FPSumNodeViewModel) N(IntDivisionNodeViewModel) \
    N(IntProductNodeViewModel) N(IntRandomNodeViewModel) N(IntRemainderNodeViewModel) \
    N(IntSubtractionNodeViewModel) N(IntSumNodeViewModel) N(AttackTypePackNodeViewModel) \
    N(AttackTypePropertyNodeViewModel) N(EnemyListPropertyNodeViewModel) N(EnemyPropertyNodeViewModel) \
    N(HeroListPropertyNodeViewModel) N(HeroPropertyNodeViewModel) N(PlayerPropertyNodeViewModel) \
    N(V2PropertyNodeViewModel) N(BattleWaveViewModel) N(EnemyDeadViewModel) N(EnemyPassiveViewModel) \
    N(EnemyTimerViewModel) N(EnemyUnderAttackViewModel) N(EquipItemViewModel) N(FetterOnReadViewModel) \
    N(HeroAfterMakeDamageViewModel) N(HeroKillEnemyViewModel) N(HeroNormalAttackViewModel) \
    N(HeroOnGroundViewModel) N(HeroPassiveViewModel) N(HeroSpellSkillViewModel) N(HeroTimerViewModel) \
    N(HeroStarUpViewModel) N(PlayerPassiveViewModel) N(PlayerTimerViewModel) \
    N(EnemyListGetElementNodeViewModel) N(HeroListGetElementNodeViewModel) N(BoolenAsNotViewModel) \
    N(IntMaxNodeViewModel) N(IntMinNodeViewModel) N(FPMaxNodeViewModel) N(FPMinNodeViewModel) \
    N(IntAsSMIDViewModel) N(CurrentTriggerSMIDNode) N(CleanEXTriggerNode) N(SkillEditorViewModel) \
    N(MakeBulletNode) N(PlayerRefreshHeroShopViewModel) N(LongDivisionNodeViewModel) \
    N(LongMaxNodeViewModel) N(LongMinNodeViewModel) N(LongProductNodeViewModel) \
    N(LongSubtractionNodeViewModel) N(LongSumNodeViewModel) N(LongCompareNode) N(LongLiteralNode) \
    N(V2DistanceCompareNode) N(PlayerPVPHpViewModel) N(ETPlayerPVPHpViewModel) \
    N(PlayerPopulationEXPViewModel) N(ETPlayerPopulationEXPViewModel) N(SwapHeroNode) \
    N(SpellSkillNodeToPos) N(RemoveBulletEmitter) N(MakeBulletEmitter) N(V3PropertyNodeViewModel) \
    N(V3PackNodeViewModel) N(V2PackNodeViewModel) N(CustomGlobalIntLiteralNode) N(SetGloablIntNode) \
    N(ChangeCardPoolNode) N(SummonSoilderNode) N(SummonAfterMakeDamageViewModel) \
    N(ETSummonAfterMakeDamageViewModel) N(StringCompareNode) N(SummonPropertyNodeViewModel) \
    N(SMIDAsSummonViewModel) N(SummonDeadViewModel) N(ETSummonDeadViewModel) N(MakeBulletCountEmitter) \
    N(AddEquipItemNode) N(EquipPropertyNodeViewModel) N(DropEquipItemNode) N(PutHeroCardInHandNode) \
    N(ItemFourInOneNode) N(BuyEquipViewModel) N(ETBuyEquipViewModel) N(PutRandomHeroCardInHandNode) \
    N(CurrentBattleWaveNode) N(IntAsLongViewModel) N(LongRemainderNodeViewModel) N(AddHeroAbnormalNode) \
    N(SetEnemyPropertyNode) N(SummonEnemyNode) N(DeleteHeroNode) N(SequenceNode) N(SwitchIntNode) \
    N(SwitchStringNode) N(EnemyTypeAsIntViewModel) N(MakeHeroNode) N(PlayerHeroBeforcOnGroundViewModel) \
    N(HeroSpellSkillToGroundViewModel) N(ETHeroSpellSkillToGroundViewModel) N(MakeBulletEffectNode) \
    N(FetterCompareNode) N(AddEffectToEnemyNode) N(CreateNewSMIDNode) N(MakeTriggerNode) \
    N(DeleteTriggerNode) N(IntListPropertyNodeViewModel) N(StringListPropertyNodeViewModel) \
    N(IntListGetElementNodeViewModel) N(StringListGetElementNodeViewModel) N(IntListFilterNode) \
    N(StringListFilterNode) N(IntListForEachLoopNode) N(StringListForEachLoopNode) \
    N(CurrentPlayerSMIDNode) N(EnemyLableLiteralNode) N(EnemyLableCompareNode) N(DoHeroReduceStarNode) \
    N(MakeSkillEmitter) N(MakeSkillCountEmitter) N(RemoveSkillEmitter)
// clang-format on

enum class NodeID : int32_t {
#define N(name) name,
    TRIGGER_NODES(N)
#undef N
        count,
    none = 9999,  // no node
};

// Empty for a number that is no kind of node.
std::string_view NameOf(NodeID node);

}  // namespace game
