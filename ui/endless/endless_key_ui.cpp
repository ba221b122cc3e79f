#include "ui/endless/endless_key_ui.h"

#include <string>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/lookup.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_levels.h"

namespace game {

using engine::Area;
using engine::Vec2;

FIELDS(EndlessKeyUI, add_gob, key_icon, name_text, grade_text, open_button, replace_button);
FIELDS(EndlessKeyEffectUI, In(altar_gob, icon, lights));
FIELDS(EndlessKeyRewardUI, gob_zhuzi_desc, gob_shiban_desc, rewardIcons, tip_text, tip_button);
FIELDS(EndlessKeyRewardPreviewItem, key_icon, name_text, tip_text, rewardIcons);
FIELDS(EndlessKeyRewardPreviewUI, scrollView, close_button);

namespace {

enum KeyType : int32_t { of_doors = 1, of_stone = 2 };

const EndlessKeyInfo* KeyOf(int32_t id) {
    return EndlessLevelCampaignConfigManager::Instance().TryGetEndlessKeyVO(id);
}

std::vector<ItemAnyInfo> KeyRewardsOf(const EndlessKeyInfo& key) {
    return RewardLists::GetAnyInfoList(key.show_special_rewards_resouece, key.show_special_rewards_item);
}
// Names the grade of the equipment that can be won with this key.
std::string EquipmentOf(const EndlessKeyInfo& key) {
    const StageRewardInfo* win =
        EndlessLevelCampaignConfigManager::Instance().GetStageRewardInfo(key.reward_win_id);
    if (!win || win->equip_id.size() < 2) return {};
    return TextOf("SYSTEM_TIPS_1270", {std::to_string(win->equip_id[1])});
}

}  // namespace

// ---- the place for a key

void EndlessKeyUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const ScriptButton* button : {&open_button, &replace_button})
        Listen(*button, [] { YVKBridgeManager::Instance().OpenEndlessKeyUseUI(); });
}

void EndlessKeyUI::SetUseData(int32_t key_id) {
    const EndlessKeyInfo* key = KeyOf(key_id);
    key_icon.SetActive(key != nullptr);
    replace_button.SetActive(key != nullptr);
    add_gob.SetActive(!key);
    ShowAsset(key_icon, FieldOf(key, &EndlessKeyInfo::icon));
    name_text->SetValue(TextOf(key ? key->name : "SYSTEM_TIPS_1218"));
    grade_text->SetValue(key ? TextOf("ENDLESS_KEY_GRADE", {std::to_string(key->level)}) : "");
}

// ---- its altar

void EndlessKeyEffectUI::SetUseData(int32_t key_id) {
    const EndlessKeyInfo* key = KeyOf(key_id);
    Object().SetActive(true);
    if (altar_gob) {
        Area& area = *Area::Of(*altar_gob);
        engine::StopTweensOf(area);
        area.SetShift({});
    }
    icon.SetActive(key != nullptr);
    ShowAsset(icon, FieldOf(key, &EndlessKeyInfo::icon));
    const int32_t grade = FieldOf(key, &EndlessKeyInfo::level);
    for (int32_t light = 0; light < static_cast<int32_t>(highest); ++light)
        lights[static_cast<size_t>(light)]->SetTint(light < grade ? engine::Hex(0xffe6b0)
                                                                  : engine::Hex(0x3a1a20));
}

void EndlessKeyEffectUI::OpenDoor() {
    constexpr float height = 60, seconds = 0.3f;
    if (!altar_gob) return;
    engine::PlayTween(
        engine::ChangeTo<&Area::Shift, &Area::SetShift>(*Area::Of(*altar_gob), Vec2{0, height}, seconds)
            .Ease(engine::easing::InQuad));
}

// ---- what it brings

void EndlessKeyRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(tip_button, Bind<&EndlessKeyRewardUI::RewardTipClick>(this));
}

void EndlessKeyRewardUI::ShowRewards(int32_t key_id) {
    const EndlessKeyInfo* key = KeyOf(key_id);
    if (!key) return;
    std::vector<ItemAnyInfo> rewards = KeyRewardsOf(*key);
    Object().SetActive(!rewards.empty());
    RewardLists::ListClearRepeat(rewards);
    rewardIcons->SetShowName(false, false);
    rewardIcons->SetData(rewards);
    gob_zhuzi_desc.SetActive(key->key_type == of_doors);
    gob_shiban_desc.SetActive(key->key_type == of_stone);
    const bool has_win =
        EndlessLevelCampaignConfigManager::Instance().GetStageRewardInfo(key->reward_win_id) != nullptr;
    tip_text->SetValue(key->key_type == of_doors              ? EquipmentOf(*key)
                       : key->key_type == of_stone && has_win ? TextOf("SYSTEM_TIPS_1621")
                                                              : "");
    endless_type_ = key->key_type;
    curr_key_id_ = key_id;
}

void EndlessKeyRewardUI::RewardTipClick() const {
    if (endless_type_ == of_doors)
        HallScreens::Open<EndlessKeyRewardPreviewUI>(
            [key = curr_key_id_](EndlessKeyRewardPreviewUI& preview) { preview.Open(key); });
    if (endless_type_ == of_stone) YVKBridgeManager::Instance().OpenEndlessSecretRewardUI(curr_key_id_);
}

// ---- and what others would

void EndlessKeyRewardPreviewItem::SetRewards(int32_t key_id) {
    const EndlessKeyInfo* key = KeyOf(key_id);
    ShowAsset(key_icon, FieldOf(key, &EndlessKeyInfo::icon));
    name_text->SetValue(TextOf(FieldOf(key, &EndlessKeyInfo::name)));
    tip_text->SetValue(key ? EquipmentOf(*key) : "");
    rewardIcons->SetShowName(false, false);
    rewardIcons->SetData(key ? KeyRewardsOf(*key) : std::vector<ItemAnyInfo>());
}

void EndlessKeyRewardPreviewUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&EndlessKeyRewardPreviewUI::Close>(this));
}

void EndlessKeyRewardPreviewUI::Open(int32_t key_id) {
    Object().SetActive(true);
    const EndlessKeyInfo* chosen = KeyOf(key_id);
    std::vector<int32_t> keys;
    for (const EndlessKeyInfo& key : EndlessLevelCampaignConfigManager::Instance().GetKeyInfos()) {
        const bool is_alike = chosen && key.key_type == chosen->key_type &&
                              (key.key_type == of_doors ||
                               (key.key_type == of_stone && key.elements_type == chosen->elements_type));
        if (is_alike && !KeyRewardsOf(key).empty()) keys.push_back(key.id);
    }
    FillLater(
        scrollView, [this, keys] { scrollView->SetData(keys); }, Then::ToStart);
}

}  // namespace game
