#include "ui/battle/raid/level_4/raid_level4_vote_ui.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/text.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::Concat;

FIELDS(RaidLevel4VoteItem, voteUI, choose_button, name_text, team_texts, faces);
FIELDS(RaidLevel4VoteUI,
       In(window_gob, title_text, cd_text, close_button, vote_items, note_text, switch_btn, vote_btn));

namespace {

constexpr int32_t on_enemy = 0, on_buffs = 1;
constexpr int32_t rooms = 2;

// The text of a perk without its full stop, as other words follow.
std::string TextOfPerk(int32_t hykes_id) {
    constexpr std::string_view full_stop = "。";
    if (hykes_id < 0) return {};
    const RaidHykesConfigVO* perk = RaidBattleConfigManager::Instance().GetRaidHykesConfigVO(hykes_id);
    std::string text = perk ? TextOf(perk->desc) : std::string();
    if (text.ends_with(full_stop)) text.resize(text.size() - full_stop.size());
    return text;
}

// What an option brings to a room. The perks of the rooms stand by turns in the list: 0 and 2 are those of
// the first one. Before them stands whom the room meets, if the vote is about that.
std::string PerksOf(const std::vector<int32_t>& option, int32_t room, std::string_view enemy = {}) {
    std::vector<int32_t> own;
    for (size_t column = static_cast<size_t>(room); column < option.size(); column += rooms)
        own.push_back(option[column]);
    const std::string perks = RaidLevel4VoteUI::TextOfPerks(own);
    return Concat(RaidRooms::NameOf(room), "：", enemy, enemy.empty() || perks.empty() ? "" : "，", perks);
}

}  // namespace

// ---- an option

void RaidLevel4VoteItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { voteUI->SelectChoice(choice_); });
}

void RaidLevel4VoteItem::SetData(const Option& option) {
    Object().SetActive(true);
    choice_ = option.index;
    choose_button->SetStyle(option.is_chosen ? Button::Style::Chosen : Button::Style::Plain);
    name_text->SetValue(option.title);
    for (int32_t room = 0; room < rooms; ++room) {
        const Widget<Text>& line = team_texts[static_cast<size_t>(room)];
        line->SetValue(option.of_rooms[static_cast<size_t>(room)]);
        line->SetColor(RaidRooms::ColorOf(room));
    }
    faces->Show(option.voters);
}

// ---- the vote

std::string RaidLevel4VoteUI::TextOfPerks(const std::vector<int32_t>& hykes_ids) {
    std::string text;
    for (const int32_t id : hykes_ids) {
        const std::string perk = TextOfPerk(id);
        if (!perk.empty()) text += Concat(text.empty() ? "" : "，", perk);
    }
    return text;
}

void RaidLevel4VoteUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&RaidLevel4VoteUI::Close>(this));
    Listen(switch_btn, Bind<&RaidLevel4VoteUI::OnSwitchClick>(this));
    Listen(vote_btn, Bind<&RaidLevel4VoteUI::OnVoteClick>(this));
    FrameCountdown::On(cd_text)->text = [](int64_t seconds) { return Concat(seconds); };
}

void RaidLevel4VoteUI::Open(int32_t exit_time_index, int32_t vote_type) {
    exit_time_index_ = exit_time_index;
    self_vote_type_ = vote_type_ = vote_type;
    selected_choice_ = -1;
    votes_ = RaidGameDataInBattleManager::Instance().GetCurrentChooses();
    votes_.resize(vote_items.size());
    Reopen();
}

void RaidLevel4VoteUI::Reopen() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    FrameCountdown::On(cd_text)->Until(exit_time_index_);
    Draw();
}

bool RaidLevel4VoteUI::IsVoteFinished() const {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    return std::ranges::any_of(votes_, [&](const std::set<int32_t>& voters) { return voters.contains(own); });
}

void RaidLevel4VoteUI::UpdateVoter(int32_t session_id, int32_t choice) {
    for (std::set<int32_t>& voters : votes_) voters.erase(session_id);
    if (choice >= 0 && choice < static_cast<int32_t>(votes_.size()))
        votes_[static_cast<size_t>(choice)].insert(session_id);
    if (Visible()) Draw();
}

void RaidLevel4VoteUI::SelectChoice(int32_t choice) {
    if (vote_type_ != self_vote_type_ || IsVoteFinished()) return;
    selected_choice_ = choice;
    Draw();
}

void RaidLevel4VoteUI::OnSwitchClick() {
    vote_type_ = vote_type_ == on_enemy ? on_buffs : on_enemy;
    selected_choice_ = -1;
    Draw();
}

void RaidLevel4VoteUI::OnVoteClick() const {
    if (selected_choice_ >= 0) SendCommand(command::raid_l4_p3_vote, selected_choice_);
}

void RaidLevel4VoteUI::Draw() {
    static constexpr std::string_view buff_titles[] = {"SYSTEM_TIPS_1703", "SYSTEM_TIPS_1704",
                                                       "SYSTEM_TIPS_1705"};
    static constexpr std::string_view enemy_titles[] = {"SYSTEM_TIPS_1706", "SYSTEM_TIPS_1707"};
    // With option 0 the king goes to the first room, with option 1 to the second.
    static constexpr std::string_view enemy_options[] = {"SYSTEM_TIPS_1708", "SYSTEM_TIPS_1709"};
    const bool is_on_buffs = vote_type_ == on_buffs, is_own = vote_type_ == self_vote_type_;
    const auto raid = RaidSyncMeaasgeManager::Instance().Now();
    const auto options = is_on_buffs ? raid->GetBuffVoteOptions() : raid->GetEnemyVoteOptions();
    const auto enemy_of = [&](int32_t option, int32_t room) {
        return is_on_buffs ? std::string() : TextOf(enemy_options[option == room ? 0 : 1]);
    };
    const size_t count = is_on_buffs ? std::size(buff_titles) : std::size(enemy_titles);
    for (size_t i = 0; i < vote_items.size(); ++i) {
        if (i >= count || i >= options.size()) {
            vote_items[i].SetActive(false);
            continue;
        }
        const auto index = static_cast<int32_t>(i);
        const std::set<int32_t> voters = is_own ? votes_[i] : std::set<int32_t>();
        vote_items[i]->SetData({.index = index,
                                .title = TextOf(is_on_buffs ? buff_titles[i] : enemy_titles[i]),
                                .of_rooms = {PerksOf(options[i], 0, enemy_of(index, 0)),
                                             PerksOf(options[i], 1, enemy_of(index, 1))},
                                .voters = {voters.begin(), voters.end()},
                                .is_chosen = index == selected_choice_});
    }
    title_text->SetValue(TextOf(is_on_buffs ? "RAID_L4_VOTE_BUFFS" : "RAID_L4_VOTE_ENEMY"));
    const bool has_voted = IsVoteFinished();
    note_text->SetValue(TextOf(!is_own       ? "RAID_L4_VOTE_OTHERS"
                               : has_voted   ? "RAID_L4_VOTED"
                               : is_on_buffs ? "RAID_L4_VOTE_BUFFS_NOTE"
                                             : "RAID_L4_VOTE_ENEMY_NOTE"));
    switch_btn->SetLabel(TextOf(is_own ? "RAID_L4_LOOK_AT_OTHERS" : "RAID_L4_LOOK_AT_OWN"));
    vote_btn->SetLabel(TextOf("RAID_L4_VOTE"));
    vote_btn.SetActive(is_own && !has_voted);
    vote_btn->SetInteractable(selected_choice_ >= 0);
}

}  // namespace game
