#include "ui/gve/filter_room_ui.h"

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/templates/fields.h"
#include "ui/gve/gve_lobby_events.h"

namespace game {

FIELDS(FilterRoomUI, chapter_dropdown, roomListUI, close_button);

namespace {

constexpr int32_t here = 1;  // a place to return to

int32_t FirstLevelOf(int32_t chapter) {
    for (const LevelInfo& level : LevelCampaignConfigManager::Instance().GetLevelInfos()) {
        if (level.chapter == chapter) return level.level;
    }
    return 0;
}

}  // namespace

void FilterRoomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&FilterRoomUI::Close>(this));
    Listen(chapter_dropdown, Callback<void(int)>([this](int value) {
               roomListUI->InitData(FirstLevelOf(value + 1), value + 1, have_endless_);
           }));
}

void FilterRoomUI::Open(bool isendless) {
    Show(FirstLevelOf(1), 1, isendless);
}

void FilterRoomUI::Restore() {
    CampaignProgress& progress = Store<CampaignProgress>();
    const int32_t chapter = progress.currentSelectChapter > 0 ? progress.currentSelectChapter : 1;
    const int32_t level = progress.currentSelectLevel();
    Show(level > 0 ? level : FirstLevelOf(chapter), chapter, true);
}

void FilterRoomUI::Show(int32_t level, int32_t chapter, bool isendless) {
    Store<CampaignProgress>().RollBackList.push_back(here);
    have_endless_ = isendless;
    Object().SetActive(true);
    std::vector<std::string> chapters;
    const int32_t count = Store<CampaignProgress>().GetChapterNum(true);
    for (int32_t number = 1; number <= count; ++number)
        chapters.push_back(TextOf("CHAPTER_TIPS", {GameUtils::GetChineseNum(number)}));
    chapter_dropdown->SetOptions(std::move(chapters));
    chapter_dropdown->SetValueSilently(chapter - 1);
    roomListUI.SetActive(true);
    roomListUI->InitData(level, chapter, isendless);
}

void FilterRoomUI::Close() {
    Object().SetActive(false);
    std::vector<int32_t>& places = Store<CampaignProgress>().RollBackList;
    if (places.empty()) return;
    const int32_t place = places.back();
    places.pop_back();
    EVENT_DEFINE::FILTERROOMUI_CLOSE.Raise(place);
}

}  // namespace game
