#include "ui/settings/bug_feedback_ui.h"

#include <algorithm>

#include "app/services/game_up_image_manager.h"
#include "app/text/text_of.h"
#include "engine/core/utf8.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(BugFeedBackUI, shuomingIF, reportPhotoItems, sendButton, closeButton);

// ---- pictures

void BugPhotoItem::Open(const engine::Bytes& imagedata) {
    imagedata_ = imagedata;
    SetBusy(false);
    icon_obj.SetActive(!imagedata_.empty());
    if (!imagedata_.empty()) SetImageByBytes(icon, imagedata_);
    Object().SetActive(true);
}

void BugPhotoItem::Take(const engine::Bytes& file) {
    Open(file);
    EVENT_DEFINE::ADD_PHOTO_INDEX.Raise(index);
}

// ---- words

void BugFeedBackUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(closeButton, Bind<&BugFeedBackUI::Close>(this));
    Listen(sendButton, Bind<&BugFeedBackUI::OnClickSend>(this));
    Listen(shuomingIF, Bind<&BugFeedBackUI::InputEndValue>(this));
    Listen(EVENT_DEFINE::ADD_PHOTO_INDEX, Bind<&BugFeedBackUI::AddPhotoItem>(this));
    Listen(EVENT_DEFINE::DELETE_PHOTO_INDEX, Bind<&BugFeedBackUI::DeletePhotoItem>(this));
    for (size_t i = 0; i < reportPhotoItems.size(); ++i) {
        reportPhotoItems[i]->index = static_cast<int32_t>(i);
        reportPhotoItems[i]->changed = Bind<&BugFeedBackUI::LetSend>(this);
    }
}

void BugFeedBackUI::Open(const std::string& battleid) {
    Object().SetActive(true);
    battle_report_id_ = battleid;
    shuomingIF->SetValue("");
    themary_.clear();
    ShowPhotos();
}

// Replaces blanks by wide ones, which don't leave gaps at the ends of lines.
void BugFeedBackUI::InputEndValue(const std::string& value) {
    std::string wide;
    for (const char c : value) {
        if (c == ' ') {
            wide += "\u3000";
        } else {
            wide += c;
        }
    }
    shuomingIF->SetValueSilently(wide);
}

void BugFeedBackUI::AddPhotoItem(int32_t place) {
    themary_.push_back(reportPhotoItems.at(static_cast<size_t>(place))->ImageData());
    ShowPhotos();
}

void BugFeedBackUI::DeletePhotoItem(int32_t place) {
    if (place < 0 || place >= std::ssize(themary_)) return;
    themary_.erase(themary_.begin() + place);
    ShowPhotos();
}

// Shows the pictures, followed by an empty place for the next one.
void BugFeedBackUI::ShowPhotos() {
    for (size_t i = 0; i < reportPhotoItems.size(); ++i) {
        if (i <= themary_.size()) {
            reportPhotoItems[i]->Open(i < themary_.size() ? themary_[i] : engine::Bytes());
        } else {
            reportPhotoItems[i]->Close();
        }
    }
    LetSend();
}

// The report can't be sent while a picture is still being read.
void BugFeedBackUI::LetSend() {
    sendButton->SetInteractable(std::ranges::none_of(
        reportPhotoItems, [](const Widget<BugPhotoItem>& item) { return item->IsBusy(); }));
}

void BugFeedBackUI::OnClickSend() {
    constexpr size_t fewest = 10;  // UTF-16 units
    constexpr int32_t general = 1, of_battle = 2;
    const std::string& text = shuomingIF->Value();
    if (engine::Utf16Units(text) < fewest) return UIUtils::ShowError(TextOf("SYSTEM_TIPS_23"));
    GameUpImageManager::Instance().AddUpImage(themary_,
                                              {.describe = text,
                                               .type = battle_report_id_.empty() ? general : of_battle,
                                               .battle_report_id = battle_report_id_});
    Close();
}

}  // namespace game
