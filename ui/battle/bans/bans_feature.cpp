#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/bans/battle_ban_pool_ui.h"
#include "ui/canvases/hall_screens.h"

namespace game {

// There for who has left out somebody.
class BattleBanButton final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        Object().SetActive(!BattleBanPoolUI::Banned().empty());
        Listen(ban_pool_button, [] {
            HallScreens::OpenAnywhere<BattleBanPoolUI>([](BattleBanPoolUI& screen) { screen.Open(); });
        });
    }

    Widget<Button> ban_pool_button;
};
FIELDS(BattleBanButton, ban_pool_button);

namespace {

constexpr HudPartRow hud_parts[] = {HudPart<BattleBanButton>(ModeFamily::with_cards, "buttons")};
void ShowSome(BattleBanPoolUI& screen) {
    screen.Open({600300, 601900, 602800, 603600, 604100});
}
constexpr TrialRow trials[] = {Trial<BattleBanPoolUI, ShowSome>("test/battle_bans")};
constexpr HallScreenRow screens[] = {HallScreen<BattleBanPoolUI>("battle/ban_pool", "battleBanPoolUIRoot")};

}  // namespace

namespace features {
extern const Feature bans{.screens = screens, .hud_parts = hud_parts, .trials = trials};
}

}  // namespace game
