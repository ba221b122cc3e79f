#include "ui/team_preparation/pages/endless_summary_ui.h"

#include <algorithm>
#include <cmath>

#include "app/text/game_utils.h"
#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(EndlessBookItem, name_text);
FIELDS(PrepareForEndlessBuffInfoUI, listAdapter, close_button);

namespace {

enum Display : int32_t { name_only = -1, percent = 0, number = 1 };

}  // namespace

std::string EndlessBuffVO::Text() const {
    std::string text = tolvi::StringData::Instance().GetString(id);
    if (is_number == percent) text += "+ " + GameUtils::GetPercentStr(all_value, 1);
    if (is_number == number) text += engine::Concat("+ ", std::round(all_value * 1000) / 1000);
    return text;
}

// The first row of values counts, whatever the level.
std::vector<EndlessBuffVO> TalentSummary(const tolvi::OrderedMap<int32_t, int32_t>& talents) {
    std::vector<EndlessBuffVO> all;
    for (const auto& [id, level] : talents) {
        const SecretDictionTalentUp* talent =
            level > 0 ? LevelCampaignConfigManager::Instance().GetEndlessBookInfoById(id) : nullptr;
        if (!talent || talent->skill_level_effect.empty()) continue;
        const auto& values = talent->skill_level_effect.front();
        const bool has_own_text = values.size() > 1 && talent->titles.size() == 1;
        for (size_t i = 0; i < std::min(talent->titles.size(), values.size()); ++i) {
            const std::string& title = talent->titles[i];
            const auto known = std::ranges::find(all, title, &EndlessBuffVO::id);
            if (known != all.end()) {
                known->all_value += values[i].ToFloat();
                continue;
            }
            const auto& kinds = talent->is_number;
            const bool has_kind = !kinds.empty() && i < kinds.front().size();
            all.push_back({.id = title,
                           .all_value = values[i].ToFloat(),
                           .is_number = has_own_text ? name_only
                                        : has_kind   ? kinds.front()[i]
                                                     : percent});
        }
    }
    return all;
}

void PrepareForEndlessBuffInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&PrepareForEndlessBuffInfoUI::Close>(this));
}

void PrepareForEndlessBuffInfoUI::Open(const tolvi::OrderedMap<int32_t, int32_t>& talents) {
    Object().SetActive(true);
    FillLater(
        listAdapter, [this, all = TalentSummary(talents)] { listAdapter->SetData(all); }, Then::ToStart);
}

}  // namespace game
