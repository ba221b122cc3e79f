#include <string_view>
#include <vector>

#include "app/feature.h"
#include "app/states/screen_state.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/line_ups.h"
#include "ui/home/home_main_ui.h"
#include "ui/rewards/reward_events.h"
#include "ui/team_preparation/presets/prepare_for_war_ui.h"
#include "ui/team_preparation/skills/pet_use_skill_ui.h"

namespace game {

namespace {

class GameStateBanPool final : public ScreenState<PrepareForWarUI_V2> {
  public:
    using ScreenState::ScreenState;

  protected:
    void DelayEnter(PrepareForWarUI_V2& window) override {
        if (!ComesBack()) is_from_hall_ = self.LastStateName() == hall;
        window.Open();
        Listen(window.close, Bind<&GameStateBanPool::Close>(this));
        TellGuides();
    }
    void CloseUI() override {
        if (const auto window = HallScreens::Held<PrepareForWarUI_V2>()) window->Close();
    }

  private:
    static constexpr std::string_view hall = "GAME_STATE_MAIN";

    // Into the hall, or else into his own home, whomever he has visited before.
    void Close() {
        if (is_from_hall_) return self.SetState(hall);
        self.SetState("GAME_STATE_HOME", {HomeParams{.session_id = Store<UserCurrentDBVO>().session_id}});
    }

    bool is_from_hall_ = false;
};

constexpr StateRow states[] = {GameState<GameStateBanPool>("GAME_STATE_BAN_POOL")};
constexpr HallScreenRow screens[] = {
    HallScreen<PrepareForWarUI_V2>("mainui/hore_disable_new_v2", "prepareForWarUIRoot"),
    HallScreen<RoomPrepareUI_V2>("mainui/new_ui_figh_tprepare_v2", "roomPrepareUIRoot"),
    HallScreen<MapSkinTipUI>("mainui/map_skin_tip", "mapSkinTipUIRoot"),
    HallScreen<PetUseSkillUI>("mainui/pet_use_skill", "petUseSkillUIRoot"),
};

// Rewards contain the id of a skin's small form. The last five digits are the same as in the skin's own id.
void OpenMapSkinVideo(int32_t item) {
    constexpr int32_t digits = 100'000, first = 1'200'000;
    HallScreens::OpenAnywhere<MapSkinTipUI>(
        [skin = first + item % digits](MapSkinTipUI& tip) { tip.Open(skin); });
}
constexpr EventRow events[] = {When<EVENT_DEFINE::OPEN_MAPSKIN_VIDEO, OpenMapSkinVideo>()};

constexpr Way ways[] = {{.widget = "prepare_button", .towards = "GAME_STATE_BAN_POOL"}};

// ---- to look at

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
constexpr TrialRow trials[] = {
    Trial<PrepareForWarUI_V2, ShowPresets>("test/presets"),
    Trial<RoomPrepareUI_V2, ShowInRoom>("test/presets_in_room"),
    Trial<PetUseSkillUI, ShowSkills>("test/room_skills"),
    Trial<MapSkinTipUI, ShowMap>("test/map_skin_tip"),
    Trial<PrepareForWarUI_V2, ShowWindow<&PrepareForWarEditUI::mapSkinUI>>("test/map_skins"),
    Trial<PrepareForWarUI_V2, ShowWindow<&PrepareForWarEditUI::petSkinUI>>("test/pets"),
    Trial<PrepareForWarUI_V2, ShowWindow<&PrepareForWarEditUI::petPrepareEquipSuitUI>>("test/pet_suits"),
};

}  // namespace

namespace features {
extern const Feature team_preparation{
    .screens = screens, .states = states, .trials = trials, .ways = ways, .events = events};
}

}  // namespace game
