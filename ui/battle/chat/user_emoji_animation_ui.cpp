#include "ui/battle/chat/user_emoji_animation_ui.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"

namespace game {

FIELDS(UserEmojiAnimationUI, tips_gob, In(emoji_gob, emoji_image));

void UserEmojiAnimationUI::OnShow() {
    BasicUIScreen::OnShow();
    CloseAniUI();
}

// The emoji hops, and rests for a moment.
void UserEmojiAnimationUI::OnStep() {
    constexpr double hop = 0.5, rest = 0.7;  // seconds
    if (!emoji_image.Active()) return;
    const double passed = std::fmod(engine::Runtime::Current().Clock().total - began_, hop + rest);
    motion_.Show("happy", std::min(passed / hop, 1.0));
}

void UserEmojiAnimationUI::ShowAni(const std::string& ani_name, bool is_show_tips) {
    static constexpr std::string_view families[] = {
        "xiangyu", "xiaoxiong", "huangmulan", "caocao",   "putong",   "guanyu",   "leizhenzi",
        "nezha",   "shaseng",   "yushi",      "zhubajie", "dongzhuo", "honghaier"};
    tips_gob.SetActive(is_show_tips);
    const std::string_view family = std::string_view(ani_name).substr(0, ani_name.find('_'));
    const bool is_known = std::find(std::begin(families), std::end(families), family) != std::end(families);
    emoji_image.SetActive(is_known);
    if (!is_known || !emoji_image) return;
    began_ = engine::Runtime::Current().Clock().total;
    motion_.SetBody(emoji_image->Object(), 24, engine::PlainMotion::Room::Flat);
    ShowAsset(emoji_image, engine::Concat("emoji/", ani_name.substr(ani_name.find('_') + 1)));
    auto& area = emoji_image->Object().GetOrAdd<engine::Area>();
    area.SetOpacity(0);
    engine::PlayTween(engine::FadeTo(area, 1, 0.15f));
}

}  // namespace game
