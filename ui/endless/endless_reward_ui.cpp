#include "ui/endless/endless_reward_ui.h"

#include <utility>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "ui/endless/endless_levels.h"
#include "ui/gve/gve_lobby_events.h"

namespace game {

FIELDS(EndlessRewardUI, firstbutton, wavebutton, level_name_text, In(condition_gob, text_condition),
       endlessRewardListAdapter);

namespace {

EndlessRewardModel RowOf(std::string_view title, int32_t wave, const StageRewardInfo& reward, bool received) {
    std::vector<ItemAnyInfo> rewards =
        RewardLists::GetAnyInfoList(reward.resource_rewards, reward.item_rewards);
    RewardLists::ListClearRepeat(rewards);
    RewardLists::SortRewards(rewards);
    return {
        .title = TextOf(title, {std::to_string(wave)}), .rewards = std::move(rewards), .received = received};
}

// The grade of the mainland behind this level, which grows with the player's battles there.
int32_t GradeOf(int32_t level) {
    int32_t experience = Store<CampaignProgress>().EndlessGetMainLandExp(level), grade = 0;
    for (const EndlessMainlandLevelVO& row : EndlessLevels::Table().GetEndlessMainlandLevels()) {
        if (row.level_id != level) continue;
        if (row.exp > experience) break;
        grade = row.mainland_level;
        experience -= row.exp;
    }
    return grade;
}

std::vector<const StageRewardInfo*> BandsOf(int32_t level, int32_t key) {
    const bool is_mainland = EndlessLevels::TypeOf(level) == EndlessType::USE_STONE;
    const int32_t grade = is_mainland ? GradeOf(level) : 0;
    const EndlessMainlandLevelVO* land =
        grade > 0 ? EndlessLevels::Table().GetEndlessMainlandLevelVOByID(level, grade) : nullptr;
    if (!land) return EndlessLevels::BandsOf(level, key);
    std::vector<const StageRewardInfo*> bands;
    for (const std::string& id : land->wave_show_id) {
        if (const StageRewardInfo* band = EndlessLevels::Table().GetStageRewardInfo(id))
            bands.push_back(band);
    }
    return bands;
}

}  // namespace

// ---- what there is

std::vector<EndlessRewardModel> EndlessRewardUI::First(int32_t level) {
    const StageReward* stage = EndlessLevels::Table().GetStageRewardList(level);
    if (!stage) return {};
    const CampaignProgress& progress = Store<CampaignProgress>();
    std::vector<EndlessRewardModel> rows;
    if (const StageRewardInfo* reward = EndlessLevels::Table().GetStageRewardInfo(stage->reward_first_win_id))
        rows.push_back(
            RowOf("SYSTEM_TIPS_554", reward->wave_max, *reward, progress.EndlessIsPassLevel(level)));
    const S2C_GVELevelInfo* reached = EndlessLevels::ProgressIn(level);
    for (const std::string& id : stage->first_wave_id) {
        const StageRewardInfo* reward = EndlessLevels::Table().GetStageRewardInfo(id);
        if (!reward) continue;
        const bool received = reached && Has(reached->received_stages, reward->wave_min);
        rows.push_back(RowOf("SYSTEM_TIPS_555", reward->wave_min, *reward, received));
    }
    return rows;
}

// The furthest band stands first, and again at its place at the end.
std::vector<EndlessRewardModel> EndlessRewardUI::Waves(int32_t level, int32_t use_key_id) {
    if (!EndlessLevels::Table().GetStageRewardList(level)) return {};
    const int32_t paid = Store<CampaignProgress>().EndlessGetMaxWave(level);
    const std::vector<const StageRewardInfo*> bands = BandsOf(level, use_key_id);
    std::vector<EndlessRewardModel> rows;
    if (!bands.empty())
        rows.push_back(
            RowOf("SYSTEM_TIPS_556", bands.back()->wave_max, *bands.back(), paid >= bands.back()->wave_min));
    for (const StageRewardInfo* band : bands)
        rows.push_back(RowOf("SYSTEM_TIPS_1119", band->wave_max, *band, paid >= band->wave_min));
    return rows;
}

// ---- the panel

void EndlessRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(firstbutton, Bind<&EndlessRewardUI::OpenFirstReward>(this));
    Listen(wavebutton, Bind<&EndlessRewardUI::OpenWaveReward>(this));
    Listen(EVENT_DEFINE::GVE_REWARD_SHOW, Bind<&EndlessRewardUI::SetShowReward>(this));
    SetSelectState(Then::ToStart);
}

void EndlessRewardUI::SetRewardList(int32_t level, bool init) {
    current_level_ = level;
    if (init) {
        hide_reward_list_.clear();
        const EndlessType type = EndlessLevels::TypeOf(level);
        level_name_text->SetValue(EndlessLevels::NameOf(level));
        firstbutton.SetActive(type == EndlessType::NORMAL);
        condition_gob.SetActive(type != EndlessType::USE_KEY);
        std::string conditions;
        for (const std::string& line : FieldOf(EndlessLevels::InfoOf(level), &EndlessLevelInfo::level_desc)) {
            if (!conditions.empty()) conditions += "\n";
            conditions += TextOf(line);
        }
        text_condition->SetValue(conditions);
    }
    PlaceList();
    if (Visible()) SetSelectState(init ? Then::ToStart : Then::Stay);
}

// The list fills the room between the line above it and the panel below.
void EndlessRewardUI::PlaceList() {
    const float top = condition_gob.Active() ? 96 : 52, bottom = leaves_room_ ? 230 : 302;
    engine::Area::Of(endlessRewardListAdapter->Object())
        ->SetLayout(engine::AreaLayout::At(4, top, 440, bottom - top));
}

void EndlessRewardUI::OpenTab(GVE_REWARD_STATE state) {
    if (std::exchange(rewardState, state) == state) return;
    hide_reward_list_.clear();
    SetSelectState(Then::ToStart);
}

void EndlessRewardUI::SetShowReward(int32_t index, bool is_show) {
    if (is_show) {
        hide_reward_list_.erase(index);
    } else {
        hide_reward_list_.insert(index);
    }
    SetRewardList(current_level_, false);
}

void EndlessRewardUI::SetSelectState(Then then) {
    const bool is_first = rewardState == GVE_REWARD_STATE::FIRST;
    firstbutton->SetStyle(is_first ? Button::Style::Chosen : Button::Style::Row);
    wavebutton->SetStyle(is_first ? Button::Style::Row : Button::Style::Chosen);
    std::vector<EndlessRewardModel> rows =
        is_first ? First(current_level_) : Waves(current_level_, use_key_id_);
    int32_t index = 0;
    for (EndlessRewardModel& row : rows) {
        row.index = index++;
        row.is_hidden = IsRewardHide(row.index);
    }
    FillLater(
        endlessRewardListAdapter, [this, rows = std::move(rows)] { endlessRewardListAdapter->SetData(rows); },
        then);
}

}  // namespace game
