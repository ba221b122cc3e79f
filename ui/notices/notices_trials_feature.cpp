// For --screen: news, and what is new in an update.
#include "app/feature.h"
#include "app/stores/player/game_notice_manager.h"
#include "ui/notices/game_notice_ui.h"
#include "ui/notices/game_update_notice_ui.h"

namespace game {

namespace {

void ShowNotices(GameNoticeUI& window) {
    GameNoticeManager::Instance().all_note_menu_list = {
        {.type_first = 3, .title = "新的石环", .type = 1, .id = 1},
        {.type_first = 3, .title = "英雄的平衡", .type = 2, .id = 2},
        {.type_first = 1, .title = "维护时间", .type = 1, .id = 3},
    };
    GameNoticeManager::Instance().AddNotice({.id = 1,
                                             .content = "雾岭的石环又亮了起来，敌人正沿着旧路赶来。\n\n抽出英"
                                                        "雄，放上石座，三位相同的英雄可以合成更高的星级。"});
    window.Open();
}
void ShowUpdateNotes(GameUpdateNoticeUI& notes) {
    GameNoticeManager& notices = GameNoticeManager::Instance();
    notices.all_note_menu_list = {
        {.title = "新的石环", .id = 1, .resource_load_display = true},
        {.title = "英雄的平衡", .id = 2, .resource_load_display = true, .resource_load_priority = 1},
    };
    notices.AddNotice(
        {.id = 1,
         .content = "雾岭的石环又亮了起来，敌人正沿着旧路赶来。\n\n抽出英雄，放上石座，三位相同的英雄可以"
                    "合成更高的星级。"});
    notices.AddNotice({.id = 2, .content = "弓手更快了。"});
    notes.Open();
}

constexpr TrialRow trials[] = {
    Trial<GameNoticeUI, ShowNotices>("test/notices"),
    Trial<GameUpdateNoticeUI, ShowUpdateNotes>("test/update_notes"),
};

}  // namespace

namespace features {
extern const Feature notices_trials{.trials = trials};
}

}  // namespace game
