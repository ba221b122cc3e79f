// For --screen: what a player prepares for his battles.
#include <vector>

#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/line_ups.h"
#include "ui/team_preparation/presets/prepare_for_war_ui.h"
#include "ui/team_preparation/recommend_hero_item.h"
#include "ui/team_preparation/skills/pet_use_skill_ui.h"

namespace game {

namespace {

// Fills the stores as for somebody who has played for some weeks.
void Answer() {
    HeroCollection& heroes = Store<HeroCollection>();
    const std::vector<int32_t> best = {600300, 600400, 600500, 600600, 601400, 600700, 600800};
    for (const int32_t id : best) {
        GveHeroInfo& hero = heroes.gve_card_package[id];
        hero.count = -1;
        hero.level = 40 + id / 100 % 20;
        hero.quality = 4;
    }
    const std::vector<int32_t> banned = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000};
    S2C_GetPresets presets{.used_presets_index = 1};
    S2C_RecommondBattleArrays teams;
    S2C_BanCardPoolList pools;
    const char* const names[] = {"守岭五人", "屠龙速攻", "empty"};
    for (int32_t i = 0; i < 3; ++i) {
        presets.presets_info_array.push_back(
            {.name = names[i],
             .set_map = {{1, 0}, {2, 0}, {3, i}, {4, i}, {5, 1200001 + i}, {6, 0}, {8, 900021 + i}}});
        const auto from = best.begin() + i;
        teams.recommond_battle_arrays.push_back(
            {.name = names[i],
             .hero_ids = i < 2 ? std::vector<int32_t>(from, from + 5 + i) : std::vector<int32_t>()});
        pools.pool_info.push_back({.pool_name = i == 1 ? "清场流" : "empty",
                                   .ban_card_config_ids = i == 1 ? banned : std::vector<int32_t>()});
    }
    Hear(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, presets);
    Hear(S2C_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY, teams);
    Hear(S2C_MESSAGE_TYPE::GVE_BAN_CARD_POOL_INFO, pools);
}
void ShowPresets(PrepareForWarUI_V2& window) {
    window.Open();
    Answer();
}
void ShowInRoom(RoomPrepareUI_V2& window) {
    window.Open(GameMode::gve);
    Answer();
}
void ShowSkills(PetUseSkillUI& skills) {
    skills.Open(GameMode::gve);
}
void ShowMap(MapSkinTipUI& tip) {
    tip.Open(1200003);
}
template <auto window>
void ShowWindow(PrepareForWarUI_V2& screen) {
    ShowPresets(screen);
    (screen.prepareForWarEditUI.Get()->*window)->Open();
}

void ShowRecommended(RecommendHeroItem& item) {
    constexpr int32_t hero = 602000;
    item.SetCoreHeroData(hero);
}

constexpr TrialRow trials[] = {
    Trial<PrepareForWarUI_V2, ShowPresets>("test/presets"),
    Trial<RoomPrepareUI_V2, ShowInRoom>("test/presets_in_room"),
    Trial<PetUseSkillUI, ShowSkills>("test/room_skills"),
    Trial<MapSkinTipUI, ShowMap>("test/map_skin_tip"),
    Trial<PrepareForWarUI_V2, ShowWindow<&PrepareForWarEditUI::mapSkinUI>>("test/map_skins"),
    Trial<PrepareForWarUI_V2, ShowWindow<&PrepareForWarEditUI::petSkinUI>>("test/pets"),
    Trial<PrepareForWarUI_V2, ShowWindow<&PrepareForWarEditUI::petPrepareEquipSuitUI>>("test/pet_suits"),
    Trial<RecommendHeroItem, ShowRecommended>("test/recommended_hero"),
};

}  // namespace

namespace features {
extern const Feature team_preparation_trials{.trials = trials};
}

}  // namespace game
