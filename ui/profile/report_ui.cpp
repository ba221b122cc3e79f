#include "ui/profile/report_ui.h"

#include <algorithm>
#include <string_view>

#include "app/services/segmented_utils.h"
#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "base/string_data.h"
#include "engine/templates/fields.h"
#include "net/messages/chat.h"
#include "net/messages/profile.h"
#include "ui/base/player_name.h"

namespace game {

FIELDS(ReportUI, player_name, type, reason, Hidden(reason_photo), description, reportPhotoItems, btn_report,
       close);
FIELDS(ReportSimpleUI, txt_be_reported_name, dropdown, btn_report, close);

namespace {

// The texts of all options, from this key on: "REPORT_TYPE_0", "REPORT_TYPE_1"...
std::vector<std::string> OptionsOf(std::string_view first) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    std::vector<std::string> options;
    for (int32_t i = 0; i < 6; ++i) options.push_back(texts.GetStringOffset(first, i));
    return options;
}

}  // namespace

// ---- pictures

void ReportPhotoItem::OnShow() {
    PhotoSlot::OnShow();
    Listen(S2C_MESSAGE_TYPE::CHAT_AUDIO_UPLOAD, Bind<&ReportPhotoItem::TakeAnswer>(this));
}

void ReportPhotoItem::Open(const std::string& key, const std::string& path) {
    uuid = key;
    SetBusy(false);
    icon_obj.SetActive(uuid != none);
    if (uuid != none) SetUrlRawImage(icon, UserDBManager::Instance().domain + path);
    Object().SetActive(true);
}

void ReportPhotoItem::Take(const engine::Bytes& file) {
    constexpr float patience = 20;  // seconds
    for (const C2S_SegmentFile& piece : SegmentedUtils::FileToSegments(file, uuid))
        Server::Send(C2S_MESSAGE_TYPE::CHAT_AUDIO_UPLOAD, piece);
    CancelCalls();
    CallLater(patience, [this] {
        if (IsBusy()) GiveUp();
    });
}

void ReportPhotoItem::DeletePhoto() {
    EVENT_DEFINE::DELETE_PHOTO_ITEM.Raise(uuid);
}

void ReportPhotoItem::TakeAnswer(const S2C_FilePathHolder& stored) {
    if (!IsBusy() || stored.key != uuid) return;
    SetBusy(false);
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

// Shows the pictures, followed by an empty place for the next one.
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

// The report can't be sent while a picture is still being uploaded.
void ReportUI::LetSend() {
    btn_report->SetInteractable(std::ranges::none_of(
        reportPhotoItems, [](const Widget<ReportPhotoItem>& item) { return item->IsBusy(); }));
}

void ReportUI::Send() {
    C2S_ReportPanel report{.session_id = s2C_SimplePannel_.session_id,
                           .type = type->Caption(),
                           .reason = (reason_photo.Active() ? reason_photo : reason)->Caption(),
                           .description = description->Value()};
    for (const S2C_FilePathHolder& picture : path_holder_list_) report.images.push_back(picture.path);
    Server::Send(C2S_MESSAGE_TYPE::REPORT_PANEL, report);
    Close();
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
}

}  // namespace game
