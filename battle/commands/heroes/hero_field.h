#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace game {

class BasicHero;
struct Actor;

// A hero for the field, and what happens once it stands there, before anybody hears of it.
struct HeroPlacing {
    int32_t skin_id = 0;
    int32_t star = 0;
    int32_t level = 0;
    int32_t quality = 0;
    int32_t ditai_index = 0;
    std::function<void(BasicHero& hero)> onGotoBattle;
};

// Fits a hero's passive skill and his triggers to his new stars.
void StarsChanged(const Actor& actor, BasicHero& hero);
// Lets the player see the room that a hero has left to others.
void ShowRoomLeft(const Actor& actor, const BasicHero& hero);

// How heroes come to the field, change there, and leave.
namespace InGameShopManager {

// Whoever places a hero has tested the pad and the population. Answers its id, or -1.
int32_t MakeHeroGoBattle(int32_t session_id, const HeroPlacing& placing);
// The hero leaves the field, and his equipment goes back to the player. Who is made anew at once leaves no
// room.
void ClearHeroFromBattle(int32_t session_id, int32_t hero_smid, bool is_made_anew = false);
// The same while another hero takes its place: neither population nor bonds change.
void ClearHeroInBattleVO(const Actor& actor, BasicHero& hero);
inline constexpr auto& EndlessClearHeroFromBattle = ClearHeroFromBattle;
inline constexpr auto& EndlessClearHeroInBattleVO = ClearHeroInBattleVO;
void UpdateBuffByHeroPassiveSkill(BasicHero& hero);

// What triggers do: 1 when it is done.
int32_t DoMakeHero(int32_t session_id, int32_t hero_config_id, int32_t star, int32_t level, int32_t quality,
                   int32_t ditai_index);  // answers its id
int32_t DoSwapHero(int32_t hero_smid, int32_t new_hero_skin_id, int32_t new_hero_star);
int32_t DeleteHero(int32_t session_id, int32_t hero_smid);
int32_t LevelDownHeroInBattle(int32_t session_id, int32_t hero_smid, int32_t reduce_star);
// A star less for each of the player's heroes on these pads.
void LevelDownHeroInBattleByDitais(int32_t session_id, const std::vector<int32_t>& ditais);

}  // namespace InGameShopManager

}  // namespace game
