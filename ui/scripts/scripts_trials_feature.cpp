// For --screen: a list with more levels than there is room for, in every state, and a page that a script
// brings.
#include "app/feature.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "ui/scripts/hosted_screen_ui.h"
#include "ui/scripts/script_view.h"

namespace game {

namespace {

void ShowManyLevels(HostedScreenUI& screen) {
    HostedPage page{.title = "主线", .purse = "94/100", .chosen = 2};
    for (int level = 1; level <= 12; ++level) {
        page.rows.push_back({.state = level < 3    ? HostedRow::State::Done
                                      : level == 3 ? HostedRow::State::Open
                                                   : HostedRow::State::Locked,
                             .picture = level % 3 == 0 ? "enemy/yeti" : "enemy/orc",
                             .name = "第一章　雾岭古道上名字很长很长的一关",
                             .note = "推荐等级 12",
                             .desc =
                                 "雾气从山口涌下来，守夜人的火把一支接一支地熄灭。兽人刀手正沿着古道往上走，"
                                 "狼骑兵在林子里绕路，谁也不知道他们有多少。",
                             .enemies = {{"enemy/orc", "兽人刀手"},
                                         {"enemy/wolf_rider", "狼骑兵"},
                                         {"enemy/yeti", "雪岭猿王"}},
                             .rewards = {ItemAnyInfo::OfItem(100001, 3), ItemAnyInfo::OfItem(600200, 1)},
                             .start_text = "挑战",
                             .cost = 6,
                             .start = [] {}});
    }
    screen.Open(std::move(page));
}

// Opens the sample script's page of all modes, as the hall does.
class ScriptTrialUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = false;
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
};
FIELDS(ScriptTrialUI);
void ScriptTrialUI::OnShow() {
    BasicUIScreen::OnShow();
    Store<UserCurrentDBVO>().level = 8;
    YVKBridgeManager::Instance().Init();
    ScriptView::Open("GAME_STATE_MODES");
}

constexpr TrialRow trials[] = {
    Trial<HostedScreenUI, ShowManyLevels>("test/hosted"),
    Trial<ScriptTrialUI>("test/script"),
};

}  // namespace

namespace features {
extern const Feature scripts_trials{.trials = trials};
}

}  // namespace game
