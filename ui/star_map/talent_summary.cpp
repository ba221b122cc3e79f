#include "ui/star_map/talent_summary.h"

#include <algorithm>
#include <cmath>

#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(EndlessInfoItem, icon, buff_name, share_bar, value_text);

namespace {

enum Display : int32_t { name_only = -1, percent = 0, number = 1 };

using Table = std::vector<const SecretDictionTalentUp*>;

// The star with this id; null if it belongs to another part.
const SecretDictionTalentUp* TalentOf(StarMapType type, int32_t id) {
    const LevelCampaignConfigManager& table = LevelCampaignConfigManager::Instance();
    return type == StarMapType::Null ? table.GetEndlessBookInfoById(id)
                                     : table.GetStarMapInfoById(static_cast<int32_t>(type), id);
}

// Adds the bonuses of a star. Stars count with the values of their first level, whatever level they have.
void Add(std::vector<EndlessBuffVO>& all, const SecretDictionTalentUp& talent) {
    if (talent.skill_level_effect.empty()) return;
    const auto& values = talent.skill_level_effect.front();
    const bool has_own_text = values.size() > 1 && talent.titles.size() == 1;
    for (size_t i = 0; i < std::min(talent.titles.size(), values.size()); ++i) {
        const std::string& title = talent.titles[i];
        const auto known = std::ranges::find(all, title, &EndlessBuffVO::id);
        if (known != all.end()) {
            known->all_value += values[i].ToFloat();
            continue;
        }
        const auto& kinds = talent.is_number;
        const bool has_kind = !kinds.empty() && i < kinds.front().size();
        all.push_back({.id = title,
                       .all_value = values[i].ToFloat(),
                       .is_number = has_own_text ? name_only
                                    : has_kind   ? kinds.front()[i]
                                                 : percent,
                       .icon = talent.icon});
    }
}

// The sum of a bonus with all stars lit. Where a star lowers one value to raise another, the loss is left
// out.
float MostOf(const std::string& title, StarMapType type) {
    float most = 0;
    for (int32_t part = 1; part <= star_map_parts; ++part) {
        if (type != StarMapType::Null && part != static_cast<int32_t>(type)) continue;
        for (const SecretDictionTalentUp* talent :
             LevelCampaignConfigManager::Instance().GetStarMapInfosByType(part)) {
            std::vector<EndlessBuffVO> bonuses;
            Add(bonuses, *talent);
            for (const EndlessBuffVO& bonus : bonuses)
                if (bonus.id == title) most += std::max(bonus.all_value, 0.0f);
        }
    }
    return most;
}

}  // namespace

std::string EndlessBuffVO::Name() const {
    return TextOf(id);
}

std::string EndlessBuffVO::Value() const {
    if (is_number != percent && is_number != number) return "";
    const float size = std::abs(all_value);
    return engine::Concat(all_value < 0 ? "- " : "+ ",
                          is_number == percent ? GameUtils::GetPercentStr(size, 1)
                                               : engine::Concat(std::nearbyint(size * 1000) / 1000));
}

std::string EndlessBuffVO::Text() const {
    const std::string value = Value();
    return value.empty() ? Name() : engine::Concat(Name(), "<color=#6EFFAF>", value, "</color>");
}

std::vector<EndlessBuffVO> TalentSummary(const StarPages::Levels& levels, StarMapType type) {
    std::vector<EndlessBuffVO> all;
    for (const auto& [id, level] : levels) {
        const SecretDictionTalentUp* talent = level > 0 ? TalentOf(type, id) : nullptr;
        if (talent) Add(all, *talent);
    }
    for (EndlessBuffVO& bonus : all) {
        const float most = MostOf(bonus.id, type);
        bonus.share = most > 0 ? std::clamp(bonus.all_value / most, 0.0f, 1.0f) : 0;
    }
    return all;
}

std::string TalentDescription(const SecretDictionTalentUp& talent, int32_t level) {
    constexpr size_t most = 3;  // values that a text can name
    const auto row = static_cast<size_t>(std::max(level - 1, 0));
    std::vector<std::string> values;
    if (row < talent.skill_level_effect.size()) {
        const auto& effect = talent.skill_level_effect[row];
        for (size_t i = 0; i < effect.size(); ++i) {
            const bool is_number = row < talent.is_number.size() &&
                                   ItemAt(talent.is_number[row], static_cast<int32_t>(i)) == number;
            values.push_back(is_number ? engine::Concat(effect[i].ToFloat())
                                       : engine::Concat((effect[i] * 100).ToFloat(), '%'));
        }
    }
    if (talent.des.empty()) return "";
    const bool can_name = !values.empty() && values.size() <= most;
    return can_name ? TextOf(talent.des.back(), values) : TextOf(talent.des.back());
}

void ShowTalentIcon(const Widget<Picture>& picture, const std::string& address) {
    picture->SetSprite({.name = address.substr(address.rfind('/') + 1)});
}

void EndlessInfoItem::SetData(const EndlessBuffVO& bonus) {
    ShowTalentIcon(icon, bonus.icon);
    buff_name->SetValue(bonus.Name());
    value_text->SetValue(bonus.Value());
    share_bar->SetValue(bonus.share);
}

}  // namespace game
