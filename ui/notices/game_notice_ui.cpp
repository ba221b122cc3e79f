#include "ui/notices/game_notice_ui.h"

#include <algorithm>

#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/notice_events.h"
#include "app/text/game_utils.h"
#include "engine/io/device.h"

namespace game {

FIELDS(GameNoticeMenuItem, noticeUI, txt_menu_name, type_gob, redpoint_gob, btn_menu);
FIELDS(GameNoticeBanner, raw_image, btn_jump);
FIELDS(GameNoticeInfo, title_text, In(scrollRect, content_text, raw_template));
FIELDS(GameNoticeUI, btn_close, btn_type_system, btn_type_activity, btn_type_update, btn_type_gameinfo,
       redpoint_gob, menulistAdapter, Hidden(In(none_gob, none_text, missing_text)), Hidden(noteInfo),
       Hidden(load_gob));

// ---- an entry of the menu

void GameNoticeMenuItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_menu, [this] { EVENT_DEFINE::GAMENOTICE_SELECT_MENU.Raise(menu_data_.id, menu_data_.url); });
    Listen(EVENT_DEFINE::GAMENOTICE_SELECT_MENU, Bind<&GameNoticeMenuItem::OnSelect>(this));
    Listen(EVENT_DEFINE::GAMENOTICE_REMOVE_RED, Bind<&GameNoticeMenuItem::OnRead>(this));
}

void GameNoticeMenuItem::SetData(const GameNoteMenuCustomConfigVO& entry) {
    menu_data_ = entry;
    txt_menu_name->SetValue(entry.title);
    for (size_t i = 0; i < type_gob.size(); ++i)
        type_gob[i].SetActive(static_cast<int32_t>(i) + 1 == entry.type);
    redpoint_gob.SetActive(!GameNoticeManager::Instance().IsRecordByID(entry.id));
    OnSelect(noticeUI->CurrentId(), {});
}

void GameNoticeMenuItem::OnSelect(int32_t id, const std::string&) {
    btn_menu->SetStyle(id == menu_data_.id ? Button::Style::Chosen : Button::Style::Row);
}

void GameNoticeMenuItem::OnRead(int32_t id) {
    if (id == menu_data_.id) redpoint_gob.SetActive(false);
}

// ---- the notice

void GameNoticeBanner::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_jump, [this] { engine::OpenWebAddress(goto_url_); });
}

void GameNoticeBanner::JumpUrl(const std::string& url) {
    goto_url_ = url;
    btn_jump.SetActive(url.find("http") != std::string::npos);
}

void GameNoticeInfo::OnHide() {
    BasicUIScreen::OnHide();
    ++shown_;
    rawimg_list_.Clear();
}

void GameNoticeInfo::SetData(const GameNoteCustomConfigVO& notice) {
    Object().SetActive(true);
    ++shown_;
    scrollRect.SetActive(true);
    scrollRect->SetOffset({});
    awaited_ = notice.banner_image_urls.size();
    content_text.SetActive(awaited_ == 0);
    content_text->SetValue(notice.content);
    rawimg_list_.Show(raw_template, notice.banner_image_urls,
                      [&](GameNoticeBanner& banner, const std::string& address) {
                          ShowBanner(banner, address, notice.goto_url);
                      });
    if (awaited_ == 0) EVENT_DEFINE::GAMENOTICE_LOAD_FINISH.Raise();
}

void GameNoticeInfo::ShowBanner(GameNoticeBanner& banner, const std::string& address,
                                const std::string& goto_url) {
    const bool is_plain = address.find("http") != std::string::npos;
    banner.JumpUrl(goto_url);
    SetNoticeUrlRawImage(banner.raw_image, is_plain ? address : GameUtils::Base64Decode(address),
                         Size::Native, Meanwhile::Nothing, [self = engine::Ref(this), notice = shown_] {
                             if (self) self->TakeAnswer(notice);
                         });
}

void GameNoticeInfo::TakeAnswer(int64_t notice) {
    if (notice == shown_ && awaited_ > 0 && --awaited_ == 0) EVENT_DEFINE::GAMENOTICE_LOAD_FINISH.Queue();
}

void GameNoticeInfo::SetNull() {
    ++shown_;
    awaited_ = 0;
    Object().SetActive(false);
    EVENT_DEFINE::GAMENOTICE_LOAD_FINISH.Raise();
}

// ---- the window

void GameNoticeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GameNoticeUI::Close>(this));
    const std::pair<Widget<Button>, GameNoticePage> tabs[] = {{btn_type_system, GameNoticePage::SYSTEM},
                                                              {btn_type_activity, GameNoticePage::ACTIVITY},
                                                              {btn_type_update, GameNoticePage::UPDATE},
                                                              {btn_type_gameinfo, GameNoticePage::GAMEINFO}};
    for (const auto& [button, page] : tabs) Listen(button, [this, page = page] { SetPage(page); });
    Listen(EVENT_DEFINE::GAMENOTICE_DOWNLOAD_MENU_FINISH, Bind<&GameNoticeUI::OnMenu>(this));
    Listen(EVENT_DEFINE::GAMENOTICE_DOWNLOAD_INFO_FINISH, Bind<&GameNoticeUI::OnNotice>(this));
    Listen(EVENT_DEFINE::GAMENOTICE_SELECT_MENU, Bind<&GameNoticeUI::SetNoteInfo>(this));
    Listen(EVENT_DEFINE::GAMENOTICE_REMOVE_RED, Bind<&GameNoticeUI::OnRead>(this));
    Listen(EVENT_DEFINE::GAMENOTICE_LOAD_FINISH, Bind<&GameNoticeUI::OnLoaded>(this));
}

void GameNoticeUI::OnHide() {
    BasicUIScreen::OnHide();
    current_page_ = GameNoticePage::NONE;
}

void GameNoticeUI::Open() {
    Object().SetActive(true);
    noteInfo.SetActive(false);
    none_gob.SetActive(false);
    GameNoticeManager& notices = GameNoticeManager::Instance();
    load_gob.SetActive(notices.all_note_menu_list.empty());
    if (notices.all_note_menu_list.empty()) {
        notices.LoadDownloadMenu();
    } else {
        OnMenu();
    }
}

void GameNoticeUI::Close() {
    EVENT_DEFINE::GAMENOTICE_UI_CLOSE.Raise();
    Object().SetActive(false);
}

void GameNoticeUI::OnMenu() {
    load_gob.SetActive(false);
    if (none_gob.Active()) current_page_ = GameNoticePage::NONE;  // was chosen before its notices came
    ShowRedPoints();
    SetPage(GameNoticePage::UPDATE);
}

void GameNoticeUI::ShowRedPoints() {
    for (size_t i = 0; i < redpoint_gob.size(); ++i)
        redpoint_gob[i].SetActive(
            GameNoticeManager::Instance().IsRedPointByType(static_cast<int32_t>(i) + 1));
}

void GameNoticeUI::SetPage(GameNoticePage page) {
    if (page == current_page_) return;
    current_page_ = page;
    const Widget<Button> tabs[] = {btn_type_system, btn_type_activity, btn_type_update, btn_type_gameinfo};
    for (size_t i = 0; i < std::size(tabs); ++i) {
        const bool is_chosen = static_cast<int32_t>(i) + 1 == static_cast<int32_t>(page);
        tabs[i]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
    }
    noteInfo.SetActive(false);
    FillLater(menulistAdapter, Bind<&GameNoticeUI::UpdateMenu>(this), Then::ToStart);
}

void GameNoticeUI::UpdateMenu() {
    std::vector<GameNoteMenuCustomConfigVO> menu;
    for (const GameNoteMenuCustomConfigVO& entry : GameNoticeManager::Instance().all_note_menu_list) {
        if (entry.type_first == static_cast<int32_t>(current_page_)) menu.push_back(entry);
    }
    std::stable_partition(menu.begin(), menu.end(),
                          [](const GameNoteMenuCustomConfigVO& entry) { return entry.type == pinned; });
    menulistAdapter->SetData(menu);
    ShowNone(menu.empty(), GameNoticeManager::Instance().IsMenuMissing());
    if (menu.empty()) {
        EVENT_DEFINE::GAMENOTICE_SELECT_MENU.Raise(-1, "");
    } else {
        EVENT_DEFINE::GAMENOTICE_SELECT_MENU.Raise(menu.front().id, menu.front().url);
    }
}

void GameNoticeUI::ShowNone(bool is_shown, bool is_missing) {
    none_gob.SetActive(is_shown);
    none_text.SetActive(!is_missing);
    missing_text.SetActive(is_missing);
}

void GameNoticeUI::SetNoteInfo(int32_t id, const std::string& url) {
    load_gob.SetActive(true);
    current_id_ = id;
    if (id == -1) return noteInfo->SetNull();
    none_gob.SetActive(false);
    GameNoticeManager& notices = GameNoticeManager::Instance();
    if (const GameNoteCustomConfigVO* notice = notices.GetNotice(id)) {
        Read(*notice);
    } else {
        notices.DownloadGameNotice(id, url);
    }
}

void GameNoticeUI::Read(const GameNoteCustomConfigVO& notice) {
    GameNoticeManager& notices = GameNoticeManager::Instance();
    if (!notices.IsRecordByID(notice.id)) {
        notices.AddRecord(notice.id);
        EVENT_DEFINE::GAMENOTICE_REMOVE_RED.Raise(notice.id);
    }
    const auto entry =
        std::ranges::find(notices.all_note_menu_list, notice.id, &GameNoteMenuCustomConfigVO::id);
    noteInfo->title_text->SetValue(entry == notices.all_note_menu_list.end() ? std::string() : entry->title);
    noteInfo->SetData(notice);
}

// The notice may not have been loaded.
void GameNoticeUI::OnNotice(int32_t id) {
    if (id != current_id_) return;
    const GameNoteCustomConfigVO* notice = GameNoticeManager::Instance().GetNotice(id);
    ShowNone(!notice, true);
    if (notice) {
        Read(*notice);
    } else {
        noteInfo->SetNull();
    }
}

void GameNoticeUI::OnLoaded() {
    load_gob.SetActive(false);
}

}  // namespace game
