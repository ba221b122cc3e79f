#pragma once

#include <cstdint>
#include <vector>

#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/training.h"
#include "battle/players/refusal.h"

namespace game {

struct WaveSVO;

namespace InGameShopManager {

// What the steps of tutorials and guides do for a player: just what they say, without the usual tests.
Refusal TutorialSetGold(int32_t session_id, int32_t count);
Refusal TutorialSetSoul(int32_t session_id, int32_t count);
Refusal TutorialSetPopulation(int32_t session_id, int32_t count);  // the level
// A challenge that costs what it does, but never has to cool down.
Refusal TutorialGveChanllenge(int32_t session_id, int32_t type);
// These heroes come into the shop, for the price of a draw: that of the player, or of a companion of his.
Refusal TutorialMakeHeroShop(int32_t session_id, int32_t target_session_id,
                             const std::vector<int32_t>& heros_id);
// On the first of these pads that is free.
Refusal GuideMakeHero(int32_t session_id, int32_t skin_id, int32_t star,
                      const std::vector<int32_t>& ditailist);
// A hero as a reward, to be taken later.
Refusal GuideMakeTaskHero(int32_t session_id, int32_t hero_id);
Refusal GuideReceiveTaskHero(int32_t session_id, int32_t hero_index);

// No commands: the main thread does these in the battle (RunInBattle), for the player or a companion.
// More of them are in sharing.h.
Refusal TutotialMakeEnemy(int32_t session_id, const WaveSVO& wave);
// At their own time behind this frame.
Refusal TutotialWaveMakeEnemy(int32_t session_id, const WaveSVO& wave, int32_t time_index);
Refusal TutotialChanllengeMakeEnemy(int32_t session_id, int32_t type);  // for nothing
Refusal PVPTutotialChanllengeMakeEnemy(int32_t session_id, int32_t type);
// A challenge of a duel, as strong as this wave, that costs what it does, but never has to cool down.
Refusal TutorialPvpNormalChanllenge(int32_t session_id, int32_t type, int32_t wave_enemy_index);
// However full the field is.
Refusal TutotialGoToBattle(int32_t session_id, int32_t skin_id, int32_t level, int32_t quality_level,
                           int32_t ditai_index);
// Only where there is room for him.
Refusal PVPTutotialGoToBattle(int32_t session_id, int32_t skin_id, int32_t level, int32_t quality_level,
                              int32_t ditai_index);
Refusal TutorialSellHeroFromBattle(int32_t session_id, int32_t hero_config);
// What can't be worn stays in the backpack.
Refusal TutorialLoadEquipment(int32_t session_id, int32_t hero_config, int32_t equip_config_id);
Refusal TutorialChangeHero(int32_t session_id, const std::vector<int32_t>& hero_ids);  // grown by nobody
Refusal TutorialGVELoadBuyHeroCard(int32_t session_id, const std::vector<int32_t>& heros_id);  // for nothing
inline constexpr auto& GVETutotialMakeEnemy = TutotialMakeEnemy;
inline constexpr auto& PVPTutotialMakeEnemy = TutotialMakeEnemy;
inline constexpr auto& GVETutotialWaveMakeEnemy = TutotialWaveMakeEnemy;
inline constexpr auto& PVPTutotialWaveMakeEnemy = TutotialWaveMakeEnemy;
inline constexpr auto& GVETutotialChanllengeMakeEnemy = TutotialChanllengeMakeEnemy;
inline constexpr auto& GVETutotialGoToBattle = TutotialGoToBattle;
inline constexpr auto& TutorialGVESellHeroFromBattle = TutorialSellHeroFromBattle;
inline constexpr auto& TutorialGVELoadEquipment = TutorialLoadEquipment;
inline constexpr auto& TutorialKillAllEnemy = TrainKillAllEnemy;
inline constexpr auto& TutorialGVEKillAllEnemy = TrainKillAllEnemy;
inline constexpr auto& TutorialNeedHero = UpdateNeedHero;
inline constexpr auto& TutorialGveNeedHero = UpdateNeedHero;
inline constexpr auto& TutotialPopulationUp = LevelUpPopulation;

}  // namespace InGameShopManager

}  // namespace game
