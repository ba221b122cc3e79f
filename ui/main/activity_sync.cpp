#include "ui/main/activity_sync.h"

#include <algorithm>

#include "app/stores/server.h"
#include "app/text/game_clock.h"
#include "app/text/time_texts.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(UIActivitySyncPannel, update_activity_message_id);
FIELDS(UIActivitySyncImage, pannel, image);
FIELDS(UIActivitySyncText, current_text, auto_reduction_time);

void UIActivitySyncPannel::OnShow() {
    BasicUIScreen::OnShow();
    if (update_activity_message_id != -1) Server::Send(Request<C2S_EmptyVO>{update_activity_message_id});
}

const engine::Sprite* UIActivitySyncPannel::GetSpriteByName(std::string_view name) const {
    const auto found = std::find_if(atalas.begin(), atalas.end(),
                                    [&](const engine::Sprite& sprite) { return sprite.name == name; });
    return found == atalas.end() ? nullptr : &*found;
}

void UIActivitySyncImage::SetImageSprite(std::string_view name) {
    if (const engine::Sprite* sprite = pannel->GetSpriteByName(name)) image->SetSprite(*sprite);
}

void UIActivitySyncText::TextString(const std::string& value) {
    if (auto_reduction_time) {
        engine::ParseNumber(value, reduction_finish_time_);
    } else {
        current_text->SetValue(value);
    }
}

void UIActivitySyncText::OnStep() {
    if (!auto_reduction_time) return;
    const int64_t left = (reduction_finish_time_ - GameClock::GetCurrentMillSecond()) / 1000;
    current_text->SetValue(TimeTexts::GetTimeDownWithDay(std::max<int64_t>(left, 0), TimeTexts::Form::Full));
}

}  // namespace game
