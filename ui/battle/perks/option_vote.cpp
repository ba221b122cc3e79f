#include "ui/battle/perks/option_vote.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "battle/commands/perks_commands.h"
#include "battle/commands/waves_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/player_name.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"

namespace game {

struct VoteKind {
    static constexpr int32_t undecided = -1;

    std::string_view title;
    CommandCode<void(int32_t)> command;
    int32_t time_to_vote;  // frames
    std::vector<int32_t> (*offer)();
    int32_t (*decision)();
    int32_t (*end)();  // frame
    std::shared_ptr<const std::map<int32_t, int32_t>> (*votes)();
    struct Texts {
        std::string name, desc, icon;  // keys, and an address
        int32_t gold = 0;              // in the second text
    };
    Texts (*texts)(int32_t option);
};

FIELDS(GodBlessPlayerItem, is_me, playerIcon, name_text);
FIELDS(OptionVoteItem, vote, btn_choose, icon, name_text, desc_text, voters);
FIELDS(OptionVote, Hidden(In(window_gob, title_text, countdown, bar, items, btn_choose)));

namespace {

int32_t OwnSession() {
    return BattleUserDBManager::Instance().current_session_id;
}

template <class Row>
VoteKind::Texts TextsOf(const Row* row) {
    return row ? VoteKind::Texts{row->name, row->desc, row->icon} : VoteKind::Texts();
}

// Makes a function that asks the battle about a vote. Duels and endless battles keep their votes in different
// classes.
template <auto Getter>
auto Ask() {
    return []<class Votes, class Answer>(Answer (Votes::*)() const) {
        return +[] { return (Votes::Instance().*Getter)(); };
    }(Getter);
}

// Skipping waves saves time, but brings a stronger enemy: the texts tell both, and what he is worth.
VoteKind::Texts TextsOfSkip(int32_t waves) {
    const SkipWaveInfo* info = EndlessSkipWaveManager::Instance().GetSkipWaveInfo();
    if (!info) return {};
    const auto place =
        static_cast<int32_t>(std::ranges::find(info->skip_wave_list, waves) - info->skip_wave_list.begin());
    // Nobody comes for those who skip none.
    const EnemyVO* enemy =
        waves == 0 ? nullptr
                   : BattleConfigManager::Instance().GetEnemyDataByID(ItemAt(info->enemy_id, place));
    return {ItemAt(info->skip_wave_title, place), ItemAt(info->skip_wave_desc, place),
            waves == 0 ? "icon/stairs" : "icon/wingfoot", FieldOf(enemy, &EnemyVO::coin)};
}

using Duel = PvpRandomEventsManager;
using Endless = EndlessSkipWaveManager;

const VoteKind vote_kinds[] = {
    {"VOTE_BLESSING", command::god_bless_select, Duel::time_to_vote, Ask<&Duel::GetCurrentGodBlessList>(),
     Ask<&Duel::GetCurrentGodBlessID>(), Ask<&Duel::GetGodBlessEndTime>(), Ask<&Duel::GetVotes>(),
     [](int32_t perk) { return TextsOf(HykesConfigManager::Instance().GetHykesDataVODyId(perk)); }},
    {"VOTE_CARDS", command::card_pool_select, Duel::time_to_vote, Ask<&Duel::GetCurrentCardPoolList>(),
     Ask<&Duel::GetCurrentCardPoolID>(), Ask<&Duel::GetCardPoolEndTime>(), Ask<&Duel::GetVotes>(),
     [](int32_t pool) { return TextsOf(RandomEventConfigManager::Instance().GetCardPoolConfigVO(pool)); }},
    {"VOTE_SKIP_WAVES", command::skip_wave, Endless::time_to_choose, Ask<&Endless::GetCurrentSkipWaveList>(),
     Ask<&Endless::GetCurrentSkipWaveID>(), Ask<&Endless::GetSkipWaveEndTime>(), Ask<&Endless::GetVotes>(),
     &TextsOfSkip},
};

}  // namespace

// ---- a voter

void GodBlessPlayerItem::SetData(int32_t session_id) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    Object().SetActive(player != nullptr);
    if (!player) return;
    is_me.SetActive(session_id == OwnSession());
    playerIcon->SetIcon(player->image);
    ShowPlayerName(name_text, player->name);
}

// ---- an option

void OptionVoteItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&OptionVoteItem::Choose>(this));
}

void OptionVoteItem::SetData(const VoteKind& kind, int32_t option) {
    option_ = option;
    const VoteKind::Texts about = kind.texts(option);
    const std::string icon_name = about.icon.substr(about.icon.rfind('/') + 1);
    SetAddressableRawImage(icon, about.icon, {icon_name, engine::look::gold});
    name_text->SetValue(TextOf(about.name));
    desc_text->SetValue(TextOf(about.desc, {std::to_string(about.gold)}));
    const std::vector<int32_t> session_ids = vote->VotersFor(option);
    constexpr float line = 268, height = 24, gap = 1, beside_name = 30;
    const size_t count = std::min(session_ids.size(), voters.size());
    for (size_t i = 0; i < voters.size(); ++i) {
        voters[i].SetActive(i < count);
        if (i >= count) continue;
        voters[i]->SetData(session_ids[i]);
        const float needed = voters[i]->name_text->PreferredWidth() + beside_name;
        const float share = line / static_cast<float>(count) - gap;
        engine::Area::Of(voters[i]->Object())->SetSize({std::min(needed, share), height});
    }
    const int32_t lit = vote->Decision() != -1 ? vote->Decision() : vote->Selected();
    btn_choose->SetStyle(option == lit ? Button::Style::Chosen : Button::Style::Quiet);
    engine::Area::Of(Object())->SetOpacity(vote->Decision() == -1 || option == vote->Decision() ? 1 : 0.35f);
}

void OptionVoteItem::Choose() {
    vote->Select(option_);
}

// ---- all of them

void OptionVote::OnCreate() {
    BasicUIScreen::OnCreate();
    if (window_gob) window_place_ = engine::Area::Of(*window_gob)->Layout();
}

void OptionVote::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&OptionVote::OnChooseBtnClick>(this));
}

std::vector<int32_t> OptionVote::VotersFor(int32_t option) const {
    std::vector<int32_t> voters;
    if (!votes_) return voters;
    for (const auto& [session_id, choice] : *votes_) {
        if (choice == option) voters.push_back(session_id);
    }
    return voters;
}

// Only once the battle has his vote: one that gets lost with the connection can be given again.
bool OptionVote::HasVoted() const {
    return votes_ && votes_->contains(OwnSession());
}

void OptionVote::Begin(const VoteKind& kind, const std::vector<int32_t>& offer) {
    kind_ = &kind;
    offer_ = offer;
    end_ = kind.end();
    selected_ = decision_ = -1;
    votes_ = kind.votes();
    FrameCountdown::On(countdown)->share = bar;
    FrameCountdown::On(countdown)->text = &TimeTexts::GetRecordControlTime;
    window_gob.SetActive(true);
    FitWindow();
    Draw();
}

// Polls the battle, so that a player who joins late or has missed the event also sees the vote.
void OptionVote::OnStep() {
    constexpr double seen_for = 2;
    if (!kind_) {
        if (DragItem::IsDragging()) return;  // somebody who is being put onto the field
        for (const VoteKind& kind : vote_kinds) {
            const std::vector<int32_t> offer = kind.offer();
            if (!offer.empty() && kind.decision() == VoteKind::undecided) return Begin(kind, offer);
        }
        return;
    }
    // The next one may begin before the screen has seen how this one ended: the player was away.
    const bool is_open = kind_->decision() == VoteKind::undecided;
    if (is_open && kind_->end() != end_) {
        const std::vector<int32_t> offer = kind_->offer();
        if (!offer.empty()) return Begin(*kind_, offer);  // else the battle is over
    }
    FrameCountdown::On(countdown)->Until(kind_->end(), kind_->time_to_vote);
    if (const auto now = kind_->votes(); now != votes_) {
        votes_ = now;
        Draw();
    }
    if (const int32_t decision = kind_->decision(); decision != decision_) {
        decision_ = decision;
        seconds_left_ = seen_for;
        return Draw();
    }
    if (decision_ == -1) return;
    seconds_left_ -= engine::Runtime::Current().Clock().delta;
    if (seconds_left_ > 0) return;
    window_gob.SetActive(false);
    kind_ = nullptr;  // so that another vote can begin
}

void OptionVote::Select(int32_t option) {
    if (HasVoted() || decision_ != -1) return;
    selected_ = option == selected_ ? -1 : option;
    Draw();
}

// As high as its options, so that it hides no more of the field.
void OptionVote::FitWindow() {
    if (!window_gob) return;
    const float step = engine::Area::Of(items[0]->Object())->Position().y -
                       engine::Area::Of(items[1]->Object())->Position().y;
    const float free = step * static_cast<float>(items.size() - std::min(items.size(), offer_.size()));
    engine::Area::Of(*window_gob)->SetLayout(window_place_.Shortened(free));
}

void OptionVote::Draw() {
    if (!kind_) return;
    title_text->SetValue(TextOf(kind_->title));
    for (size_t i = 0; i < items.size(); ++i) {
        items[i].SetActive(i < offer_.size());
        if (i < offer_.size()) items[i]->SetData(*kind_, offer_[i]);
    }
    btn_choose->SetInteractable(selected_ != -1 && !HasVoted() && decision_ == -1);
}

void OptionVote::OnChooseBtnClick() {
    if (kind_ && selected_ != -1) SendCommand(kind_->command, selected_);
}

}  // namespace game
