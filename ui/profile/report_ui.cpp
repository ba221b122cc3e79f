#include "ui/profile/report_ui.h"

#include <algorithm>
#include <memory>
#include <string_view>
#include <utility>

#include "app/platform/open_file_panel_manager.h"
#include "app/services/segmented_utils.h"
#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "base/string_data.h"
#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "engine/render/photo.h"
#include "engine/templates/fields.h"
#include "net/messages/chat.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(ReportPhotoItem, btn_add_photo, Hidden(In(icon_obj, icon, btn_delete_photo)), Hidden(wait_gob));
FIELDS(ReportUI, player_name, type, reason, Hidden(reason_photo), description, reportPhotoItems, btn_report,
       close);
FIELDS(ReportSimpleUI, txt_be_reported_name, dropdown, btn_report, close);

namespace {

// "REPORT_TYPE_0", "REPORT_TYPE_1"...
std::vector<std::string> OptionsOf(std::string_view first) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    std::vector<std::string> options;
    for (int32_t i = 0; i < 6; ++i) options.push_back(texts.GetStringOffset(first, i));
    return options;
}

// As small as others need it, and without the place where it was taken. Nothing for what is no picture.
engine::Bytes FileToSend(const std::string& path) {
    constexpr int most_side = 1280;
    const std::optional<engine::Bytes> file = engine::ReadFile(path);
    const auto picture = file ? engine::DecodePhoto(*file, most_side) : std::nullopt;
    return picture ? engine::EncodeJpeg(*picture) : engine::Bytes();
}

}  // namespace

// ---- pictures

void ReportPhotoItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_add_photo, Bind<&ReportPhotoItem::Add>(this));
    Listen(btn_delete_photo, [this] { EVENT_DEFINE::DELETE_PHOTO_ITEM.Raise(uuid); });
    Listen(S2C_MESSAGE_TYPE::CHAT_AUDIO_UPLOAD, Bind<&ReportPhotoItem::Take>(this));
}

void ReportPhotoItem::OnHide() {
    BasicUIScreen::OnHide();
    SetSending(false);
}

void ReportPhotoItem::Open(const std::string& key, const std::string& path) {
    uuid = key;
    SetSending(false);
    icon_obj.SetActive(uuid != none);
    if (uuid != none) SetUrlRawImage(icon, UserDBManager::Instance().domain + path);
    Object().SetActive(true);
}

void ReportPhotoItem::Add() {
    OpenFilePanelManager::Instance().OpenFilePanel([self = engine::Ref(this)](const std::string& path) {
        if (path.empty() || !self) return;
        self->SetSending(true);
        engine::WorkerPool::Shared().Post([self, path] {
            engine::MainThread::Post([self, file = FileToSend(path)] {
                if (self && self->IsSending()) self->Send(file);
            });
        });
    });
}

void ReportPhotoItem::Send(const engine::Bytes& file) {
    constexpr float patience = 20;  // seconds
    if (file.empty()) return GiveUp();
    for (const C2S_SegmentFile& piece : SegmentedUtils::FileToSegments(file, uuid))
        Server::Send(C2S_MESSAGE_TYPE::CHAT_AUDIO_UPLOAD, piece);
    CallLater(patience, Bind<&ReportPhotoItem::GiveUp>(this));
}

void ReportPhotoItem::SetSending(bool is_sending) {
    if (!is_sending) CancelCalls();
    wait_gob.SetActive(is_sending);
    btn_add_photo->SetInteractable(!is_sending);
    if (std::exchange(is_sending_, is_sending) != is_sending && changed) changed();
}

void ReportPhotoItem::GiveUp() {
    uuid = none;
    SetSending(false);
    UIUtils::ShowTip("PICTURE_NOT_READ");
}

void ReportPhotoItem::Take(const S2C_FilePathHolder& stored) {
    if (!is_sending_ || stored.key != uuid) return;
    SetSending(false);
    EVENT_DEFINE::ADD_PHOTO_ITEM.Raise(stored.key, stored.path);
}

// ---- about a player

void ReportUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close, Bind<&ReportUI::Close>(this));
    Listen(btn_report, Bind<&ReportUI::Send>(this));
    Listen(type, Bind<&ReportUI::ShowReasons>(this));
    Listen(EVENT_DEFINE::ADD_PHOTO_ITEM,
           Callback<void(std::string, std::string)>([this](const std::string& key, const std::string& path) {
               path_holder_list_.push_back({.key = key, .path = path});
               ShowPhotos();
           }));
    Listen(EVENT_DEFINE::DELETE_PHOTO_ITEM, Callback<void(std::string)>([this](const std::string& key) {
               std::erase_if(path_holder_list_,
                             [&](const S2C_FilePathHolder& one) { return one.key == key; });
               ShowPhotos();
           }));
    for (const Widget<ReportPhotoItem>& item : reportPhotoItems)
        item->changed = Bind<&ReportUI::LetSend>(this);
}

void ReportUI::Open(const S2C_SimplePannel& player) {
    s2C_SimplePannel_ = player;
    path_holder_list_.clear();
    Object().SetActive(true);
    ShowPlayerName(player_name, player.name);
    type->SetOptions(OptionsOf("REPORT_TYPE_0"));
    reason->SetOptions(OptionsOf("REPORT_REASON_0"));
    reason_photo->SetOptions(OptionsOf("REPORT_PHOTO_REASON_0"));
    for (const auto& list : {type, reason, reason_photo}) list->SetValueSilently(0);
    description->SetValueSilently("");
    ShowReasons(0);
    ShowPhotos();
}

void ReportUI::ShowReasons(int chosen) {
    constexpr int about_pictures = 5;
    reason.SetActive(chosen != about_pictures);
    reason_photo.SetActive(chosen == about_pictures);
}

// An empty place follows the last picture.
void ReportUI::ShowPhotos() {
    const size_t count = path_holder_list_.size();
    for (size_t i = 0; i < reportPhotoItems.size(); ++i) {
        const Widget<ReportPhotoItem>& item = reportPhotoItems[i];
        if (i < count) {
            item->Open(path_holder_list_[i].key, path_holder_list_[i].path);
        } else if (i == count) {
            item->Open(std::string(ReportPhotoItem::none), "");
        } else {
            item->Close();
        }
    }
    LetSend();
}

// Not without a picture that is still on its way.
void ReportUI::LetSend() {
    btn_report->SetInteractable(std::ranges::none_of(
        reportPhotoItems, [](const Widget<ReportPhotoItem>& item) { return item->IsSending(); }));
}

void ReportUI::Send() {
    C2S_ReportPanel report{.session_id = s2C_SimplePannel_.session_id,
                           .type = type->Caption(),
                           .reason = (reason_photo.Active() ? reason_photo : reason)->Caption(),
                           .description = description->Value()};
    for (const S2C_FilePathHolder& picture : path_holder_list_) report.images.push_back(picture.path);
    Server::Send(C2S_MESSAGE_TYPE::REPORT_PANEL, report);
    Close();
    UIUtils::ShowTip("REPORT_SENT");
}

// ---- about something of his

void ReportSimpleUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close, Bind<&ReportSimpleUI::Close>(this));
    Listen(btn_report, Bind<&ReportSimpleUI::Send>(this));
}

void ReportSimpleUI::Open(int32_t player, const std::string& name, const std::string& id, Type type) {
    session_id_ = player;
    message_id_ = id;
    type_ = type;
    Object().SetActive(true);
    ShowPlayerName(txt_be_reported_name, name);
    dropdown->SetOptions(OptionsOf(type == photo ? "REPORT_PHOTO_REASON_0" : "REPORT_REASON_0"));
    dropdown->SetValueSilently(0);
}

void ReportSimpleUI::Send() {
    if (type_ == photo) {
        Server::Send(C2S_MESSAGE_TYPE::REPORT_IMAGE,
                     {.session_id = session_id_, .image_id = message_id_, .reason = dropdown->Caption()});
    } else {
        Server::Send(
            C2S_MESSAGE_TYPE::REPORT_REPLY,
            {.panel_session_id = session_id_, .message_id = message_id_, .reason = dropdown->Caption()});
    }
    Close();
    UIUtils::ShowTip("REPORT_SENT");
}

}  // namespace game
