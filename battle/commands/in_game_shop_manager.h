/*
 * Gathers what a player can do in a battle behind one singleton, from the shop, the bench and the
 * field to equipment, skills, raids and training. Operations get a session id with plain ids or
 * indexes; the helpers and triggers near the end do the shared work, some of them on objects that
 * are already looked up. HeroPlacing carries the input of MakeHeroGoBattle, and EnemyKill that of
 * EnemyDead. The class declares no data members, so the state that it changes is held by others.
 * Many operations come in several forms told apart by a prefix, and the caller has to choose the
 * right one.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "battle/players/player_items.h"
#include "config/constants/game_mode.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

// Declaring these types is enough here, as they are used by reference only. A file that reaches
// into one, for example in the body of an onGotoBattle, has to include its definition.
class BasicHero;
class PlayerInGameVO;
// Built from a session id, and false when there is no such player: PvpLevelUpPopulation in
// pool_shop.cpp tests it before it goes through vo. ClearHeroInBattleVO gets one that its caller
// has already built.
struct Actor;

// A hero for the field, and what happens once it stands there, before anybody hears of it.
struct HeroPlacing {
    // The struct is an aggregate, so a braced list fills the fields in the order written here. The
    // first five are all int32_t, and two swapped values still compile: {7, 1, 2} is star 1 at
    // level 2, not the reverse. A field left out is 0, which nothing tells from a 0 that was
    // meant.
    int32_t skin_id = 0;
    int32_t star = 0;
    int32_t level = 0;
    int32_t quality = 0;
    int32_t ditai_index = 0;
    // Empty unless it is set, and calling an empty std::function throws std::bad_function_call, so
    // test it first. The hero comes by reference, so what the callback changes stays on the placed
    // hero. Whatever the callback captures by reference must live until the placing is done.
    std::function<void(BasicHero& hero)> onGotoBattle;
};

// An enemy that died, and who is paid for it.
struct EnemyKill {
    // This and the owner below are set separately, and nothing here derives one from the other.
    // Both start at 0, so a sender has to fill in each of them.
    int32_t attacker_session_id = 0;
    int32_t enemy_owner_session_id = 0;
    // Compare it with -1 and do not test it as a truth value: -1 converts to true, so `if
    // (hero_smid)` would take a kill without a hero for one with a hero.
    int32_t hero_smid = -1;  // -1 when no hero did it
    int32_t enemy_smid = 0;
    // An owned copy, so the record can still be read when the enemy that it tells of has been
    // removed.
    std::string enemy_config_id;
    int32_t enemy_type = 0;
    bool is_clone_enemy = false;
    // Coin and soul both start at 0, so a kill for which the sender sets neither carries no pay.
    int32_t coin = 0;
    int32_t soul = 0;
    // The one field besides the string without an initializer here: what it holds at first is up
    // to FixedVec3 itself, so set it whenever the place matters.
    engine::FixedVec3 pos;
};

// What players do in a battle. Each operation looks the player up, refuses what is not allowed or not theirs,
// and answers 1 when it did its work. Refused, it answers 0 and has changed nothing: no state, no draw, no
// id.
class InGameShopManager : public tolvi::WorldSingleton<InGameShopManager> {
  public:
    // The hero shop.
    int32_t RefreshHeroShop(int32_t session_id, bool is_auto, bool is_free);
    // Takes neither of the flags of RefreshHeroShop, so an automatic refresh looks the same as one
    // by hand in this form.
    int32_t JSKPRefreshHeroShop(int32_t session_id);
    int32_t RefreshHeroPoolShop(int32_t session_id, bool is_auto, bool is_free);
    int32_t AngleAndDemonRefreshHeroPoolShop(int32_t session_id, bool is_auto, bool is_free);
    int32_t BuyHero(int32_t session_id, int32_t skin_id);
    int32_t JSKPBuyHero(int32_t session_id, int32_t skin_id);
    int32_t BuyPoolHero(int32_t session_id, int32_t skin_id);
    int32_t AngleAndDemonBuyPoolHero(int32_t session_id, int32_t skin_id);
    int32_t BuySpecialHeroShop(int32_t session_id, int32_t skin_id);
    // Names the hero by his place on the bench, as a skin id alone could not tell two copies of
    // one hero apart. The index is good only for the bench as it stood when it was read.
    int32_t SellHeroFromBackPack(int32_t session_id, int32_t backpack_index);
    int32_t SellHeroPoolFromBackPack(int32_t session_id, int32_t backpack_index);
    int32_t AngleAndDemonSellHeroPoolFromBackPack(int32_t session_id, int32_t backpack_index);
    int32_t UpdateNeedHero(int32_t session_id, int32_t hero_config_id);
    int32_t UpdateFilterFullStar(int32_t session_id, bool is_filter);
    int32_t ReceiveVipHero(int32_t session_id, int32_t hero_index);

    // Heroes on the field.
    int32_t SellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    // This form and those after it, down to AngleAndDemonSellHeroPoolFromBattle, have the same
    // signature as SellHeroFromBattle. The compiler cannot notice when a caller names the wrong
    // one, so check the name against the mode when tying it to a command.
    int32_t EndlessSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t PveSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t StorySellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t StoneSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t TowerSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t SellHeroPoolFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t AngleAndDemonSellHeroPoolFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t GoBattleFromBackPack(int32_t session_id, int32_t backpack_index, int32_t ditai_index);
    // The second argument changes its meaning here: it is a skin id, where GoBattleFromBackPack
    // takes an index on the bench. Both are int32_t, so a caller that passes bench index 3 still
    // compiles but asks for skin 3.
    int32_t PveGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
    int32_t StoryGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
    int32_t StoneGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
    int32_t TowerGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
    int32_t PveHerosGoBattleFromBackPack(int32_t session_id, const std::vector<int32_t>& hero_config_ids,
                                         const std::vector<int32_t>& ditai_indexs);
    int32_t JSKPHerosGoBattleFromBackPack(int32_t session_id);
    int32_t LevelUpInBattleAndBackPack(int32_t session_id, int32_t backpack_index,
                                       int32_t hero_in_battle_field_index);
    // The order of the two ids matters: the first hero stays and gains the level, the second is
    // used up. Both are ids of heroes on the field, so swapped arguments compile and spend the
    // wrong one.
    int32_t LevelUpBattleAndBattle(int32_t session_id, int32_t level_up_hero_smid, int32_t destory_hero_smid);
    int32_t EndlessLevelUpBattleAndBattle(int32_t session_id, int32_t level_up_hero_smid,
                                          int32_t destory_hero_smid);
    int32_t ChangeHeroPositionInBattle(int32_t session_id, int32_t hero_smid, int32_t ditai_index);
    int32_t UpdateHeroReplace(int32_t session_id, int32_t hero_backpack_index, int32_t hero_replace_id);
    int32_t StoryPutBattleHeroGoBattle(int32_t session_id, int32_t skin_id, int32_t hero_star,
                                       int32_t ditai_index, const std::vector<int32_t>& equips);
    int32_t JskpEnemyGoBattleFromEnemyBackPack(int32_t session_id, int32_t smid, int32_t door_index);
    int32_t LevelUpPopulation(int32_t session_id);
    int32_t JSKPLevelUpPopulation(int32_t session_id);
    // The answer of 1 or 0 does not say why a player was refused. The function of this name in
    // pool_shop.cpp answers a Refusal instead, which tells a missing player from a population that
    // is already at its highest level.
    int32_t PvpLevelUpPopulation(int32_t session_id);
    int32_t AngleAndDemonLevelUpPopulation(int32_t session_id);

    // Equipment.
    int32_t UpdateHeroEquipMax(int32_t session_id, int32_t hero_smid, int32_t count);
    int32_t BuyRandomEquipmentBox(int32_t session_id, int32_t level);
    int32_t PveBuyRandomEquipmentBox(int32_t session_id, int32_t level);
    int32_t BuyBlackStoreEquipment(int32_t session_id, int32_t smid);
    int32_t RefreshBlackStoreBySoul(int32_t session_id);
    int32_t PveRefreshBlackStore(int32_t session_id);
    int32_t SellStoreEquipment(int32_t session_id, int32_t smid);
    // A vector may name the same item twice, so its size is not the number of items to sell: {5,
    // 5} is two entries but one item.
    int32_t PatchSellStoreEquipment(int32_t session_id, const std::vector<int32_t>& sell_ids);
    int32_t LoadEquipment(int32_t session_id, int32_t hero_smid, int32_t smid, int32_t replace_smid);
    // Here equip_config_id names a kind of item, while hero_smid and replace_smid name single
    // things in this battle. A caller that cares which of two equal items is put on should use
    // LoadEquipment with the item's own id.
    int32_t LoadEquipmentByEquipConfigID(int32_t session_id, int32_t hero_smid, int32_t equip_config_id,
                                         int32_t replace_smid);
    int32_t UnLoadEquipment(int32_t session_id, int32_t hero_smid, int32_t smid);
    int32_t AllHeroUnLoadEquipment(int32_t session_id);
    int32_t UpdateEquipRecast(int32_t session_id, int32_t equip_smid, int32_t equip_recast_id);
    int32_t EquipSmelt(int32_t session_id, int32_t formula_id, const std::vector<int32_t>& equips);
    // EquipSmelt is told which items to use up; this form gets only the kind, the formula and the
    // hero, so finding the items is left to the method.
    int32_t AutoEquipSmelt(int32_t session_id, int32_t equipment_config_id, int32_t formula_id,
                           int32_t hero_smid);
    int32_t AutoSynthesisAllEquipment(int32_t session_id, const std::vector<int32_t>& sell_ids);
    int32_t AutoSynthesisSameEquipment(int32_t session_id, const std::vector<int32_t>& sell_ids);
    // Settles an offer that DropEquipsByBoss made: the index picks the one item to take from it.
    // It is a place within that offer and not the id of an item.
    int32_t PvpDropEquipment(int32_t session_id, int32_t index);

    // Alchemy and anima.
    int32_t LoadAlchemyEquipment(int32_t session_id, int32_t hero_smid, int32_t smid, int32_t replace_smid);
    int32_t UnLoadAlchemyEquipment(int32_t session_id, int32_t hero_smid, int32_t smid);
    int32_t SynthesisAlchemyEquipment(int32_t session_id, const std::vector<int32_t>& alchemy_equipments);
    int32_t SynthesisAlchemyExclusiveEquipment(int32_t session_id, int32_t alchemy_equipment_smid,
                                               int32_t equipment_smid);
    int32_t AutoSynthesisAnima(int32_t session_id, const std::vector<int32_t>& sell_ids);
    int32_t PutAnimaIntoMagicFormation(int32_t session_id, int32_t sm_id, int32_t magic_formation_id,
                                       int32_t index);
    int32_t LoadMagicFormationToHero(int32_t session_id, int32_t hero_sm_id, int32_t magic_formation_id);

    // Among team mates.
    int32_t ShopShareHero(int32_t session_id, int32_t hero_config_id);
    // The buyer comes first and the player who shares second. The index says where to look in the
    // shop, and want_buy_skin_id what the buyer expects there. Having both lets a stale request be
    // noticed: if place 2 was asked for with skin 31 but holds skin 40 by now, the two no longer
    // agree.
    int32_t BuyShareHero(int32_t session_id, int32_t shared_player_session_id, int32_t hero_shop_index,
                         int32_t want_buy_skin_id);
    int32_t RaidBuyShareHero(int32_t session_id, int32_t shared_player_session_id, int32_t hero_shop_index,
                             int32_t want_buy_skin_id);
    int32_t BuySharePoolHero(int32_t session_id, int32_t shared_player_session_id, int32_t hero_shop_index,
                             int32_t want_buy_skin_id);
    int32_t AngleAndDemonBuySharePoolHero(int32_t session_id, int32_t shared_player_session_id,
                                          int32_t hero_shop_index, int32_t want_buy_skin_id);
    int32_t ShareEquipment(int32_t session_id, const std::vector<int32_t>& equip_smids);
    int32_t EndlessShareEquipment(int32_t session_id, const std::vector<int32_t>& equip_smids);
    int32_t ReceiveShareEquipment(int32_t session_id, int32_t equip_smid);
    int32_t EndlessReceiveShareEquipment(int32_t session_id, int32_t equip_smid);
    int32_t ShareBackPackHero(int32_t session_id, int32_t index);
    int32_t ReceiveShareHero(int32_t session_id, int32_t share_hero_sm_id);
    int32_t RaidReceiveShareHero(int32_t session_id, int32_t share_hero_sm_id);

    // Skills, souls, perks and challenges.
    int32_t PlayerUseSkill(int32_t session_id, int32_t current_wave, int32_t arg1, int32_t arg2);
    // Answers a bool and takes no session id, unlike the operations around it. It therefore cannot
    // compare the hero's owner with a sender, and a caller that acts for a player has to do so
    // beforehand.
    bool HandUseSkill(int32_t hero_smid, engine::FixedVec3 pos);
    int32_t SetUseHeroSkillType(int32_t session_id, int32_t hero_smid, int32_t use_skill_type);
    int32_t HandUseSkillToGround(int32_t session_id, int32_t hero_smid, int32_t ditai_index);
    int32_t SoulShopLevelUP(int32_t session_id);
    int32_t RefreshSoulShopBySpendSoul(int32_t session_id);
    // A buff is bought by its place in the shop but removed by its own id (RemoveSoulBuff), so the
    // two numbers must not be mixed. RefreshSoulShop puts other buffs up for sale, after which an
    // index read earlier may mean another buff.
    int32_t AddSoulBuff(int32_t session_id, int32_t soul_buff_shop_index);
    int32_t RemoveSoulBuff(int32_t session_id, int32_t soul_buff_id);
    int32_t ReceiveHykesEquip(int32_t session_id, int32_t equip_sm_id);
    int32_t FinalRewardChoose(int32_t session_id, int32_t final_reward_index);
    int32_t AngleAndDemonFinalRewardChoose(int32_t session_id, int32_t final_reward_index);
    int32_t Chanllenge(int32_t session_id, int32_t type);
    int32_t EndlessChanllenge(int32_t session_id, int32_t type);
    int32_t MGveChanllenge(int32_t session_id, int32_t type);
    int32_t PvpNormalChanllenge(int32_t session_id, int32_t type, int32_t wave_enemy_index);
    int32_t BuyGoldTower(int32_t session_id, int32_t gold_tower_level);

    // The rest.
    int32_t PetEmoji(int32_t session_id, int32_t emoji_id, int32_t item_id);
    int32_t SendQuickChat(int32_t session_id, int32_t msg_id);
    int32_t QuitGame(int32_t session_id);
    int32_t EndlessQuitGame(int32_t session_id);
    int32_t MGveQuitGame(int32_t session_id);
    int32_t RaidQuitGame(int32_t session_id);
    int32_t SinglePrologueQuitGame(int32_t session_id);
    int32_t JSKPQuitGame(int32_t session_id);
    int32_t EndlessReplayQuitGame(int32_t session_id);
    int32_t VipPrivilege(int32_t session_id, GameMode game_mode, const std::vector<int32_t>& vip_types);
    int32_t BoughtVip(int32_t session_id, const std::vector<int32_t>& vips);
    int32_t BuyFirstCharge(int32_t session_id, const std::vector<int32_t>& first_charges);

    // Raids.
    int32_t RaidMakeCannonReadyEnemy(int32_t session_id);
    // Saying no is a valid use too: the result tells whether the player's answer was accepted, not
    // what that answer was.
    int32_t AgreeRaidMakeCannonReadyEnemy(int32_t session_id, bool is_agree);
    int32_t AddDebuffToBoss(int32_t session_id);
    int32_t RaidUpdateChooseSymbol(int32_t session_id, int32_t choose_index);
    int32_t RaidSetEffectiveDamageType(int32_t session_id, bool is_effective_damage_type);
    int32_t RaidSetChooseShield(int32_t session_id);
    int32_t RaidStartChangeChield(int32_t session_id);
    int32_t RaidChangeChield(int32_t session_id, int32_t room_index);

    // Training, and what tutorials do for a player.
    int32_t TrainAddGold(int32_t session_id, int32_t count);
    int32_t TrainAddSoul(int32_t session_id, int32_t count);
    int32_t TrainMakeEnemy(int32_t session_id, int32_t wave_index, int32_t game_level);
    int32_t EndlessTrainMakeEnemy(int32_t session_id, int32_t wave_index, int32_t game_level);
    int32_t BSYZTrainMakeEnemy(int32_t session_id, int32_t wave_index, int32_t game_level);
    // Has no game_level, which the three forms above it take as their last argument.
    int32_t PvpTrainMakeEnemy(int32_t session_id, int32_t wave_index);
    int32_t TrainBuyHero(int32_t session_id, int32_t skin_id);
    int32_t TrainBuyEquipment(int32_t session_id, int32_t equipment_id);
    int32_t TrainBuyAlchemyEquipment(int32_t session_id, int32_t equipment_id);
    int32_t TrainKillAllEnemy(int32_t session_id);
    int32_t TrainClearDamageRecord(int32_t session_id);
    int32_t SellAllHero(int32_t session_id);
    int32_t TrainHeroGoBattle(int32_t session_id, int32_t skin_id, int32_t hero_star, int32_t ditai_index,
                              const std::vector<int32_t>& equips);
    int32_t TutorialGveChanllenge(int32_t session_id, int32_t type);
    int32_t TutorialSetGold(int32_t session_id, int32_t count);
    int32_t TutorialSetSoul(int32_t session_id, int32_t count);
    int32_t TutorialSetPopulation(int32_t session_id, int32_t count);
    // Two sessions in a row, the one that asks and the one whose shop is made. They have the same
    // type, so mixing them up compiles and reaches the wrong player.
    int32_t TutorialMakeHeroShop(int32_t session_id, int32_t target_session_id,
                                 const std::vector<int32_t>& heros_id);
    int32_t GuideMakeHero(int32_t session_id, int32_t skin_id, int32_t star,
                          const std::vector<int32_t>& ditailist);
    int32_t GuideMakeTaskHero(int32_t session_id, int32_t hero_id);
    int32_t GuideReceiveTaskHero(int32_t session_id, int32_t hero_index);

    // What operations do with heroes. Whoever places one has tested the pad and the population.
    int32_t MakeHeroGoBattle(int32_t session_id, const HeroPlacing& placing);  // answers its id, or -1
    // Its equipment goes back to the player.
    void ClearHeroFromBattle(int32_t session_id, int32_t hero_smid);
    // The same while another hero takes its place: neither population nor bonds change.
    void ClearHeroInBattleVO(const Actor& actor, BasicHero& hero);
    // Works on a hero that the caller has already found, and answers nothing. A caller that has
    // only an id must look the hero up and deal with a missing one before the call.
    void UpdateBuffByHeroPassiveSkill(BasicHero& hero);
    // Pays for an enemy.
    void EnemyDead(const EnemyKill& kill);

    // What triggers do with the heroes and the equipment of a player.
    int32_t DoMakeHero(int32_t session_id, int32_t hero_config_id, int32_t star, int32_t level,
                       int32_t quality,
                       int32_t ditai_index);  // answers its id
    // Takes no session id, unlike DeleteHero and LevelDownHeroInBattle, so the hero's id is all
    // that can lead to its player.
    int32_t DoSwapHero(int32_t hero_smid, int32_t new_hero_skin_id, int32_t new_hero_star);
    int32_t DeleteHero(int32_t session_id, int32_t hero_smid);
    // Here reduce_star is the number of stars to take away, while new_hero_star in DoSwapHero is
    // the number to end with.
    int32_t LevelDownHeroInBattle(int32_t session_id, int32_t hero_smid, int32_t reduce_star);
    int32_t ChangeCardPool(int32_t session_id, int32_t remove_hero_config_id, int32_t new_hero_config_id);
    int32_t PutHeroCardInHand(int32_t session_id, int32_t hero_config_id);
    int32_t PutHeroCardInHandByColor(int32_t session_id, int32_t color);
    Equipment CreatEqipment(int32_t equipment_config_id);  // null for an unknown one
    int32_t DropEquipInGround(int32_t session_id, int32_t equip_config_id, engine::FixedVec3 pos);
    int32_t DropEquipsByEquipLevel(int32_t session_id, const std::vector<int32_t>& equip_level_list,
                                   engine::FixedVec3 pos);

    // Equipment by chance, of a level from 0 and none of these kinds. -1, or null, when nothing is left; that
    // is a draw too. The black store does not ask what the player's own items are.
    int32_t CreateBattleEquipmentConfigId(int32_t session_id, int32_t item_level,
                                          const std::set<int32_t>& has_equip_index = {});
    // Gives an item where CreateBattleEquipmentConfigId gives an id, so test for null here and for
    // -1 there. Use one or the other for a drop: calling both makes two draws, which may choose
    // different kinds and shifts the draws that come later.
    Equipment CreateBattleEquipmentVO(int32_t session_id, int32_t item_level,
                                      const std::set<int32_t>& has_equip_index = {});
    // Takes the mode where the two above take a session. Kinds to leave out have to come in
    // has_equip_index: {3, 8} rules out those two, and the empty default rules out none.
    Equipment BlackShopCreateBattleEquipmentVO(GameMode game_mode, int32_t item_level,
                                               const std::set<int32_t>& has_equip_index = {});

    // What bosses leave behind. Of an offer the player takes one item (PvpDropEquipment); the others land on
    // the ground and are the player's.
    void DropEquipsByBoss(int32_t session_id, const EquipDropVO& drop, engine::FixedVec3 pos);
    // Answers nothing, like the boss drops after it, so a caller cannot learn from it whether an
    // item landed. DropEquipInGround, for a single kind, does give a result.
    void DropEquipsByEquipConfigId(int32_t session_id, const std::vector<int32_t>& equip_config_id_list,
                                   engine::FixedVec3 pos);
    void DropEquipByHykes(int32_t session_id);
    void EquipBossDropEquip(int32_t session_id, const std::string& enemy_config_id, engine::FixedVec3 pos,
                            int32_t count);
    // Gets the level itself, where EquipBossDropEquip gets the id of the enemy. The level stands
    // before the position and the count after it; as both are int32_t, swapping them still
    // compiles.
    void EquipBossDropEquipByItemLevel(int32_t session_id, int32_t item_level, engine::FixedVec3 pos,
                                       int32_t count);
    void SmeltBossDropEquip(int32_t session_id, const std::string& enemy_config_id, engine::FixedVec3 pos);
    // What a player gets for the damage done to a gold boss. `place` is that among the players.
    void AddGoldBossRes(int32_t session_id, std::string_view enemy_id, const engine::BigInt& damage,
                        int32_t place);

    // Other soul buffs to buy.
    void RefreshSoulShop(PlayerInGameVO& player);
};

}  // namespace game
