#include "ui/tips/hero_video_tips_ui.h"

#include <algorithm>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/reward_look.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(HeroVideoTipsUI, img_bkg, light, videoPreview, shade, hero_name, skin_name, colour_text,
       hero_quality_item, btn_close, close_tips_gob);

void HeroVideoTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    // In front of the list of rewards, which opens at the same time.
    Object().Parent()->GetOrAdd<engine::StaysInFront>().order = 0;
    for (const Widget<Button>& button : {btn_close, close_tips_gob})
        Listen(button, Bind<&HeroVideoTipsUI::Close>(this));
}

void HeroVideoTipsUI::ShowUI(int32_t skin_id) {
    if (!Object().Active()) skins_.clear();
    const bool is_free = skins_.empty();
    const bool is_known = HeroConfigManager::Instance().GetSkinData(skin_id) != nullptr;
    if (is_known && std::ranges::find(skins_, skin_id) == skins_.end()) skins_.push_back(skin_id);
    if (!is_free || skins_.empty()) return;
    Object().SetActive(true);
    Enter();
}

void HeroVideoTipsUI::Enter() {
    const int32_t skin_id = skins_.front();
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    const bool has_background = !skin->skin_background.empty() && skin->skin_background != DEFINE::EMPTY;
    img_bkg.SetActive(has_background);  // that of the hero before him may still be there
    if (has_background) SetAddressableRawImage(img_bkg, skin->skin_background);
    const int32_t colour = HeroUtils::ColourOf(skin_id);
    light->SetColor(RewardLook::GetColorByItemAnyInfo(ItemAnyInfo::OfItem(skin_id, 1)));
    hero_name->SetValue(TextOf(skin->name));
    skin_name->SetValue(SkinNameOf(*skin));
    colour_text->SetValue(tolvi::StringData::Instance().GetStringOffset("HERO_COLOUR_0", colour));
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(skin_id);
    hero_quality_item.SetActive(quality > 0);
    hero_quality_item->SetQuality(quality, colour);
    close_tips_gob.SetActive(false);
    SoundPlayManager::Instance().PlaySound(SOUND_DEFINE::function_yingxiongchenlie);
    videoPreview->SetData(skin_id, Callback<void()>([this] { close_tips_gob.SetActive(true); }));
}

void HeroVideoTipsUI::Close() {
    if (!close_tips_gob.Active()) return;
    if (!skins_.empty()) skins_.pop_front();
    if (skins_.empty()) {
        Object().SetActive(false);
    } else {
        Enter();
    }
}

}  // namespace game
