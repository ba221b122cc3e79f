#include "ui/star_map/endless_skill_pop_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"

namespace game {

FIELDS(EndlessSkillPopUI, close_utton, skill_icon, title_name, level, desc, own_num, need_num, up_lv_button);

void EndlessSkillPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_utton, Bind<&EndlessSkillPopUI::Close>(this));
    Listen(up_lv_button, Bind<&EndlessSkillPopUI::UpgradeLv>(this));
    Listen(S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_UPLEVEL, Bind<&EndlessSkillPopUI::SetData>(this));
    SetData();
}

void EndlessSkillPopUI::Open(int32_t id, bool can_open) {
    skill_id = id;
    is_can_open = can_open;
    if (Visible()) SetData();
    Object().SetActive(true);
}

// The price of the next level. Levels behind the end of the price list cost as much as the last one in it.
int32_t EndlessSkillPopUI::GetCostSkillDot() const {
    const std::vector<int32_t>& prices = FieldOf(skill_info, &SecretDictionTalentUp::skill_level_up);
    return prices.empty() ? 0 : prices[std::min(static_cast<size_t>(skill_data_level), prices.size() - 1)];
}

void EndlessSkillPopUI::SetData() {
    skill_info = LevelCampaignConfigManager::Instance().GetEndlessBookInfoById(skill_id);
    if (!skill_info) return;
    const int32_t* reached = StarPages::Shown().talent_info_map.Find(skill_id);
    skill_data_level = std::max(reached ? *reached : 0, 0);
    const int64_t points = StarPages::Shown().talent_skill_point;
    const int32_t cost = GetCostSkillDot();
    ShowTalentIcon(skill_icon, skill_info->icon);
    title_name->SetValue(TextOf(skill_info->name));
    own_num->SetValue(std::to_string(points));
    need_num->SetValue(std::to_string(cost));
    level->SetValue(std::to_string(std::min(skill_data_level + 1, skill_info->level)));
    desc->SetValue("");
    up_lv_button->SetInteractable(points >= cost && skill_data_level < skill_info->level && is_can_open);
}

void EndlessSkillPopUI::UpgradeLv() {
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_UPLEVEL,
                 {.skill_id = skill_id, .current_knowledge_index = StarPages::ShownIndex()});
    LockUntilAnswer(up_lv_button, {S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_UPLEVEL});
}

}  // namespace game
