#include "app/feature.h"
#include "ui/pvp/pvp_match_success_ui.h"
#include "ui/pvp/pvp_number_of_people_choose_ui.h"
#include "ui/pvp/pvp_prepare_2v2_ui.h"
#include "ui/pvp/pvp_prepare_rank_ui.h"
#include "ui/pvp/pvp_random_event_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<PvpMatchSuccessUI>("mainui/new_ui_pipei_successful", "pvpMatchSuccessUIRoot"),
    HallScreen<PvpPrepareRankUI_V2>("mainui/pvp_room_pipei_v2", "pvpPrepareRankUIRoot"),
    HallScreen<PvpPrepareRankUI>("mainui/pvp_room_pipei", "pvpPrepareRankUIRoot_V1"),
    HallScreen<PvpPrepare1v1UI>("mainui/pvp_room_info_1v1", "pvpPrepare1V1UIRoot"),
    HallScreen<PvpPrepare2v2UI>("mainui/mod_2v2", "pvpPrepare2V2UIRoot"),
    HallScreen<PvpNumberOfPeopleChooseUI>("mainui/pvp_choose", "pvpNumberOfPeopleChooseUIRoot"),
    HallScreen<PvpMatchingUI>("mainui/pvp_matching", "pvpMatchingUIRoot"),
    HallScreen<PvpRandomEventUI>("mainui/pvp_random_event", "pvpRandomEventUIRoot"),
};
constexpr CanvasRow canvases[] = {SceneCanvas<PvpEventCanvasUI>("battle_clean", 2)};

}  // namespace

namespace features {
extern const Feature pvp{.screens = screens, .canvases = canvases};
}

}  // namespace game
