#include "ui/battle/raid/level_3/brief_notice.h"

#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(BriefNotice, close_button, notice_icon, num_text);

void BriefNotice::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&BriefNotice::Close>(this));
}

void BriefNotice::Open(const std::string& text, const std::string& icon) {
    constexpr int32_t stays = 2 * BATTLE_DEFINE::FRAME_RATE;
    num_text->SetValue(text);
    notice_icon->SetSprite({.name = icon});
    close_time_index_ = TimeUtils::GetCurrentTimeIndex() + stays;
    Object().SetActive(true);
}

void BriefNotice::OnStep() {
    if (TimeUtils::GetCurrentTimeIndex() >= close_time_index_) Close();
}

}  // namespace game
