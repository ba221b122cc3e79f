#include <string_view>

#include "app/feature.h"
#include "app/states/screen_state.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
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

}  // namespace

namespace features {
extern const Feature team_preparation{.screens = screens, .states = states, .ways = ways, .events = events};
}

}  // namespace game
