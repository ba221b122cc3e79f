#include <string>

#include "app/feature.h"
#include "net/messages/profile.h"
#include "ui/canvases/hall_screens.h"
#include "ui/profile/cutting_image_ui.h"
#include "ui/profile/game_user_record_info_ui.h"
#include "ui/profile/photo_pop_ups.h"
#include "ui/profile/profile_events.h"
#include "ui/profile/report_ui.h"
#include "ui/profile/sound_recording_ui.h"

// Windows over a profile: past battles, reports, and the player's own pictures.
namespace game {

namespace {

void ShowBattle(int32_t player, const std::string& room_id) {
    HallScreens::Open<GameUserRecordInfoUI>(
        [player, room_id](GameUserRecordInfoUI& record) { record.OpenUI(player, room_id); });
}
void ReportPlayer(const S2C_SimplePannel& player) {
    HallScreens::Open<ReportUI>([player](ReportUI& report) { report.Open(player); });
}
template <ReportSimpleUI::Type type>
void ReportThing(int32_t player, const std::string& name, const std::string& id) {
    HallScreens::Open<ReportSimpleUI>(
        [player, name, id](ReportSimpleUI& report) { report.Open(player, name, id, type); });
}

constexpr HallScreenRow window_screens[] = {
    HallScreen<GameUserRecordInfoUI>("mainui/social_record", "gameUserRecordInfoUIRoot"),
    HallScreen<PhotoUserAddPopUI>("mainui/social_photo_add", "photoUserAddPopUIRoot"),
    HallScreen<PhotoUserDelPopUI>("mainui/social_photo_delete", "photoUserDelPopUIRoot"),
    HallScreen<CuttingImageUI>("mainui/cutting_image", "cuttingImageUIRoot"),
    HallScreen<SoundRecordingUI>("mainui/sound_recording", "soundRecordingUIRoot"),
    HallScreen<ReportUI>("mainui/report", "reportUIRoot"),
    HallScreen<ReportSimpleUI>("mainui/report_simple", "reportSimpleUIRoot"),
};
constexpr EventRow window_events[] = {
    When<EVENT_DEFINE::SHOW_SELF_RECORD, ShowBattle>(),
    When<EVENT_DEFINE::REPORT_PLAYER, ReportPlayer>(),
    When<EVENT_DEFINE::REPORT_MESSAGE, ReportThing<ReportSimpleUI::message>>(),
    When<EVENT_DEFINE::REPORT_PHOTO, ReportThing<ReportSimpleUI::photo>>(),
};

}  // namespace

namespace features {
extern const Feature profile_windows{.screens = window_screens, .events = window_events};
}

}  // namespace game
