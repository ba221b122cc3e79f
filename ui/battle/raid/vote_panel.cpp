#include "ui/battle/raid/vote_panel.h"

#include <algorithm>
#include <cmath>

#include "app/text/text_of.h"
#include "battle/modes/wave_events.h"
#include "battle/raid/raid_events.h"
#include "engine/core/text.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::Concat;

FIELDS(VoteSideItem, name_text, share_text, bar, faces, Hidden(voted_gob));
FIELDS(VotePanel, In(window_gob, vote_icon, titleText, voteTimerText, close_button, sides, waitVoterCountText,
                     choose_buttons));

bool RaidVote::Side::IsChosenBy(int32_t session_id) const {
    return !is_silence && std::ranges::count(players, session_id) > 0;
}

bool RaidVote::HasVoted(int32_t session_id) const {
    return std::ranges::any_of(sides, [&](const Side& side) { return side.IsChosenBy(session_id); });
}

int32_t RaidVote::Missing() const {
    const size_t voted = sides[0].players.size() + sides[1].players.size();
    return std::max(voters - static_cast<int32_t>(voted), 0);
}

void VoteSideItem::SetData(const RaidVote::Side& side, int32_t voters) {
    const float share =
        voters > 0 ? std::min(static_cast<float>(side.players.size()) / static_cast<float>(voters), 1.0f) : 0;
    name_text->SetValue(side.name);
    share_text->SetValue(Concat(std::lround(share * 100), '%'));
    SlideBar::On(bar)->SlideTo(share);
    faces->Show(side.players);
    voted_gob.SetActive(side.IsChosenBy(RaidRooms::OwnPlayer()));
}

void VotePanel::OnCreate() {
    BasicUIScreen::OnCreate();
    ListenForLife(EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH, Bind<&VotePanel::TakeGap>(this));
}

// What was pressed before frames were missing may have been lost with the connection.
void VotePanel::TakeGap() {
    if (IsLocked()) pressed_.Begin();
    is_spent_ = false;
}

void VotePanel::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] {
        Close();
        EVENT_DEFINE::RAID_VOTE_HIDE_UI.Raise();
    });
    sides[0]->bar->SetColors(engine::look::gold, engine::look::dark_gold);
    for (size_t side = 0; side < choose_buttons.size(); ++side)
        Listen(choose_buttons[side], [this, side] { Choose(side); });
    Draw();
}

void VotePanel::OnStep() {
    if (was_locked_ != IsLocked()) Draw();
}

void VotePanel::Open(const RaidVote& vote) {
    if (vote.end != vote_.end) {  // in the same vote the player may have pressed already
        pressed_.End();
        is_spent_ = false;
    }
    vote_ = vote;
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    Draw();
}

void VotePanel::Update(const RaidVote& vote) {
    vote_ = vote;
    if (Visible()) Draw();
}

void VotePanel::Draw() {
    was_locked_ = IsLocked();
    vote_icon->SetSprite({.name = vote_.icon});
    titleText->SetValue(vote_.title);
    FrameCountdown::On(voteTimerText)->Until(vote_.end, vote_.length);
    const bool has_voted = vote_.HasVoted(RaidRooms::OwnPlayer());
    for (size_t side = 0; side < sides.size(); ++side) {
        const RaidVote::Side& shown = vote_.sides[side];
        sides[side]->SetData(shown, vote_.voters);
        choose_buttons[side].SetActive(shown.choose && !has_voted);
        choose_buttons[side]->SetLabel(shown.name);
        choose_buttons[side]->SetInteractable(!was_locked_);
    }
    constexpr float beside_another = 152, alone = 276;
    engine::Area& second = *engine::Area::Of(choose_buttons[1]->Object());
    second.SetSize({choose_buttons[0].Active() ? beside_another : alone, second.Size().y});
    const std::string missing = vote_.counts_missing && vote_.Missing() > 0
                                    ? TextOf("RAID_VOTE_MISSING", {Concat(vote_.Missing())})
                                    : std::string();
    waitVoterCountText->SetValue(missing + vote_.note);
}

// Locks the buttons until the vote has come back: a second press would count again.
void VotePanel::Choose(size_t side) {
    const RaidVote::Side& chosen = vote_.sides[side];
    if (IsLocked() || !chosen.choose || !chosen.choose()) return;
    pressed_.Begin();
    is_spent_ = vote_.answers_once;
    Draw();
}

}  // namespace game
