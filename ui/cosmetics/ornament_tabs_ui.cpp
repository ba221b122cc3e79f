#include "ui/cosmetics/ornament_tabs_ui.h"

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/ornament_entries.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"

namespace game {

FIELDS(UserRoomOranmentUI, btn_icon_frame, btn_room, btn_show, btn_achieve, btn_border, btn_message,
       iconFrameUI, roomUI, showUI, uesrAchieveUI, borderUI, messageUI);
FIELDS(UserOtherOranmentUI, btn_individual_bg, btn_main_bg, btn_visiting_card, btn_name, btn_chat_bg,
       btn_rank_bg, btn_battle_flag, individualbgUI, mainbgUI, visitingCardUI, nameUI, chatbgUI, rankbgUI,
       battleFlagUI);

std::vector<OrnamentTabsUI::Tab> UserRoomOranmentUI::Tabs() const {
    using enum OrnamentType;
    return {{ICONFRAME, btn_icon_frame, iconFrameUI},
            {ROOM, btn_room, roomUI},
            {SHOW, btn_show, showUI},
            {ACHIEVE, btn_achieve, uesrAchieveUI},
            {BORDER, btn_border, borderUI},
            {MESSAGE, btn_message, messageUI}};
}
std::vector<OrnamentTabsUI::Tab> UserOtherOranmentUI::Tabs() const {
    using enum OrnamentType;
    return {{INDIVIDUAL_BG, btn_individual_bg, individualbgUI},
            {MAIN_BG, btn_main_bg, mainbgUI},
            {VISITINGCARD, btn_visiting_card, visitingCardUI},
            {NAME, btn_name, nameUI},
            {CHAT_BG, btn_chat_bg, chatbgUI},
            {RANK_BG, btn_rank_bg, rankbgUI},
            {BATTLE_FLAG, btn_battle_flag, battleFlagUI}};
}

void OrnamentTabsUI::OnShow() {
    const std::vector<Tab> all = Tabs();
    std::vector<game::Tab> tabs;
    for (const Tab& tab : all)
        tabs.push_back({.button = tab.button, .page = engine::Ref(tab.chooser->Object())});
    const auto pages = TabPages::On(engine::Ref<engine::Component>(this));
    pages->chosen = [all](int page) {
        const Tab& tab = all[static_cast<size_t>(page)];
        tab.chooser->Open(OrnamentPage::Of(tab.page));
    };
    pages->SetTabs(tabs);
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&OrnamentTabsUI::UpdateUserIconRedDot>(this));
}

void OrnamentTabsUI::Open() {
    Object().SetActive(true);
    SetPage(Tabs().front().page);
    UpdateUserIconRedDot();
}

void OrnamentTabsUI::SetPage(OrnamentType page) {
    const std::vector<Tab> tabs = Tabs();
    for (size_t place = 0; place < tabs.size(); ++place) {
        if (tabs[place].page == page)
            TabPages::On(engine::Ref<engine::Component>(this))->Select(static_cast<int>(place));
    }
}

void OrnamentTabsUI::UpdateUserIconRedDot() {
    for (const Tab& tab : Tabs()) {
        if (tab.button)
            RedDotManager::ShowRedDot(tab.button->Object(), OrnamentPage::Of(tab.page).HasRedDot(), {-6, -4});
    }
}

}  // namespace game
