#include "ui/notices/game_update_notice_ui.h"

#include <algorithm>

#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/notice_events.h"
#include "engine/templates/view_template.h"
#include "engine/ui/list_view.h"

namespace game {

FIELDS(GameUpdateNoticeItem, title_text, noteInfo);
FIELDS(GameUpdateNoticeUI, In(Hidden(card_gob), pages_gob, left_button, right_button));

void GameUpdateNoticeItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::GAMENOTICE_DOWNLOAD_INFO_FINISH, Bind<&GameUpdateNoticeItem::OnNotice>(this));
}

void GameUpdateNoticeItem::SetData(const GameNoteMenuCustomConfigVO& entry) {
    id_ = entry.id;
    title_text->SetValue(entry.title);
    noteInfo->SetNull();
    if (GameNoticeManager::Instance().GetNotice(id_)) return OnNotice(id_);
    GameNoticeManager::Instance().DownloadGameNotice(id_, entry.url);
}

void GameUpdateNoticeItem::OnNotice(int32_t id) {
    const GameNoteCustomConfigVO* notice = GameNoticeManager::Instance().GetNotice(id);
    if (id == id_ && notice) noteInfo->SetData(*notice);
}

void GameUpdateNoticeUI::OnStart() {
    BasicUIScreen::OnStart();
    auto& pages = engine::AddWidget<engine::ListView>(*pages_gob, "pages", engine::AreaLayout::Fill(),
                                                      engine::ScrollView::Axes::Horizontal);
    pages.snaps = true;
    pages.spacing = 0;
    engine::MakeView<GameUpdateNoticeItem>(pages.AddTemplate("page", engine::AreaLayout::Fill()));
    pages.snapped.Add(Bind<&GameUpdateNoticeUI::NoticeChange>(this));
    notice_page_view_adapter_ = pages.Object().Add<NoticePageViewAdapter>();
    Fill();
}

void GameUpdateNoticeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::GAMENOTICE_DOWNLOAD_MENU_FINISH, Bind<&GameUpdateNoticeUI::OnMenu>(this));
    Listen(left_button, [this] { TurnTo(index_ - 1); });
    Listen(right_button, [this] { TurnTo(index_ + 1); });
}

void GameUpdateNoticeUI::Open() {
    Object().SetActive(true);
    GameNoticeManager& notices = GameNoticeManager::Instance();
    if (notices.all_note_menu_list.empty()) {
        notices.LoadDownloadMenu();
    } else {
        OnMenu();
    }
}

void GameUpdateNoticeUI::OnMenu() {
    notelist_ = GameNoticeManager::Instance().GetResourceLoadDisplay();
    std::stable_sort(notelist_.begin(), notelist_.end(), [](const auto& a, const auto& b) {
        return a.resource_load_priority < b.resource_load_priority;
    });
    card_gob.SetActive(!notelist_.empty());
    Fill();
}

void GameUpdateNoticeUI::Fill() {
    NoticeChange(0);
    if (!notice_page_view_adapter_) return;  // OnStart makes it
    FillLater(
        notice_page_view_adapter_, [this] { notice_page_view_adapter_->SetData(notelist_); }, Then::ToStart);
}

void GameUpdateNoticeUI::TurnTo(int page) {
    notice_page_view_adapter_->SmoothScrollTo(page, 0.5f, engine::centred);
    NoticeChange(page);
}

void GameUpdateNoticeUI::NoticeChange(int page) {
    index_ = page;
    left_button.SetActive(page > 0);
    right_button.SetActive(page + 1 < static_cast<int>(notelist_.size()));
}

}  // namespace game
