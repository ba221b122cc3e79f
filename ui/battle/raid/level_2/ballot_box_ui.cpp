#include "ui/battle/raid/level_2/ballot_box_ui.h"

#include <algorithm>

#include "app/text/labels.h"
#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/level_2/symbol_puzzle.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::Concat;

FIELDS(RaidPhaseTwoBallotBoxQuestionItemUI, Hidden(gap_gob), Hidden(own_gap_gob), contentValueText,
       teamNameText);
FIELDS(RaidPhaseTwoBallotBoxOptionItemUI, clickButton, voteNumText, voters_template);
FIELDS(RaidPhaseTwoBallotBoxUI, In(window_gob, titleText, timerText, timerBar, hide_button, questions,
                                   options, other_teams_text, note_text, choose_button));

namespace {

using Question = RaidPhaseTwoBallotBoxQuestionItemUI;

constexpr int32_t last_operand = 4;  // the result stands behind it

// 0 means a gap, but not for the result of the equation.
bool IsGap(const std::vector<int32_t>& target, size_t place) {
    return place <= last_operand && ItemAt(target, place) == 0;
}

// Whether a room hasn't answered in time: only for that reason fails what is right.
bool IsLate(const std::vector<int32_t>& values) {
    if (SymbolPuzzle::CheckSymbol(values)) return true;
    const std::vector<int32_t> target = RaidRooms::Decisions()->GetCurrentSymbolTarget();
    for (size_t place = 0; place < target.size(); ++place) {
        if (IsGap(target, place) && ItemAt(values, place) == 0) return true;
    }
    return false;
}

bool IsVoteOnItsWay() {
    return OwnPlayer::Current().IsOnItsWay(command::raid_update_choose_symbol);
}

std::vector<std::set<int32_t>> Votes() {
    return RaidGameDataInBattleManager::Instance().GetCurrentChooses();
}

}  // namespace

// ---- a place of the equation

void RaidPhaseTwoBallotBoxQuestionItemUI::RefreshData(int32_t value, int32_t room) {
    const bool is_gap = room != nobody, is_open = value == 0 || value == undecided;
    gap_gob.SetActive(is_gap && room != RaidRooms::Own());
    own_gap_gob.SetActive(is_gap && room == RaidRooms::Own());
    contentValueText->SetValue(is_gap && is_open ? TextOf("SYSTEM_TIPS_1243") : Labels::GetRaidSymbol(value));
    contentValueText->SetColor(is_gap && !is_open ? engine::look::gold : engine::look::text);
    teamNameText.SetActive(is_gap);
    if (is_gap) RaidRooms::ShowName(teamNameText, room);
}

void RaidPhaseTwoBallotBoxQuestionItemUI::RefreshResult(bool is_right) {
    contentValueText->SetColor(is_right ? engine::look::good : engine::look::bad);
}

// ---- a value to choose

void RaidPhaseTwoBallotBoxOptionItemUI::RefreshData(int32_t value, const std::set<int32_t>& session_ids,
                                                    bool has_voted) {
    clickButton->SetLabel(Labels::GetRaidSymbol(value));
    voteNumText->SetValue(TextOf("RAID_VOTES", {Concat(session_ids.size())}));
    std::vector<const S2C_SimpleUserInfo*> players;
    for (const int32_t session_id : session_ids) {
        const S2C_SimpleUserInfo* player = has_voted ? RaidRooms::FindPlayer(session_id) : nullptr;
        if (player) players.push_back(player);
    }
    voters_.Show(voters_template, players, [](PlayerIconItem& face, const S2C_SimpleUserInfo* player) {
        face.SetData(CardOf(*player));
    });
}

void RaidPhaseTwoBallotBoxOptionItemUI::SetChoose(bool is_chosen) {
    clickButton->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Plain);
}

// ---- all of it

void RaidPhaseTwoBallotBoxUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(hide_button, [this] { Close(); });
    Listen(choose_button, Bind<&RaidPhaseTwoBallotBoxUI::Vote>(this));
    for (size_t option = 0; option < options.size(); ++option)
        Listen(options[option]->clickButton, [this, option] { ChooseOption(option); });
    Listen(EVENT_DEFINE::RAID_UPDATE_BALLOT_SYMBOL_QUESTION,
           Bind<&RaidPhaseTwoBallotBoxUI::UpdateSymbol>(this));
    Listen(EVENT_DEFINE::RAID_UPDATE_BALLOT_SYMBOL_ANSWER,
           Bind<&RaidPhaseTwoBallotBoxUI::UpdateSymbol>(this));
    UpdateSymbol();
}

void RaidPhaseTwoBallotBoxUI::OnStep() {
    if (close_time_index_ != -1 && TimeUtils::GetCurrentTimeIndex() >= close_time_index_) return Close();
    if (was_locked_ && !IsVoteOnItsWay()) UpdateSymbol();
}

void RaidPhaseTwoBallotBoxUI::Open() {
    is_result_ = false;
    close_time_index_ = -1;
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    UpdateSymbol();
}

void RaidPhaseTwoBallotBoxUI::OpenResult(bool is_success) {
    constexpr int32_t stays = 60, stays_to_learn = 300;  // frames
    is_result_ = true;
    is_success_ = is_success;
    // Answers that are still on their way fill their gaps later, and change nothing.
    is_late_ = !is_success && IsLate(RaidRooms::Decisions()->GetCurrentSymbolValues());
    close_time_index_ = TimeUtils::GetCurrentTimeIndex() + (is_success ? stays : stays_to_learn);
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    UpdateSymbol();
}

bool RaidPhaseTwoBallotBoxUI::HasVoted() const {
    return std::ranges::any_of(
        Votes(), [](const std::set<int32_t>& voters) { return voters.contains(RaidRooms::OwnPlayer()); });
}

void RaidPhaseTwoBallotBoxUI::UpdateSymbol() {
    const std::vector<int32_t> values = RaidRooms::Decisions()->GetCurrentSymbolValues();
    titleText->SetValue(TextOf(!is_result_   ? "RAID_RIDDLE"
                               : is_success_ ? "RAID_RIDDLE_RIGHT"
                               : is_late_    ? "RAID_RIDDLE_LATE"
                                             : "RAID_RIDDLE_WRONG"));
    titleText->SetColor(!is_result_   ? engine::look::text
                        : is_success_ ? engine::look::good
                                      : engine::look::bad);
    CountDownUpdate();
    DrawQuestions(values);
    if (is_result_) UpdateResult();
    DrawOptions();
    DrawOtherRooms();
    const bool has_voted = HasVoted();
    note_text->SetValue(TextOf(!is_result_   ? has_voted ? "RAID_RIDDLE_WAIT" : "RAID_RIDDLE_NOTE"
                               : is_success_ ? "RAID_RIDDLE_RIGHT_NOTE"
                               : is_late_    ? "RAID_RIDDLE_LATE_NOTE"
                                             : "RAID_RIDDLE_WRONG_NOTE"));
    choose_button.SetActive(!is_result_ && !has_voted);
    was_locked_ = IsVoteOnItsWay();
    choose_button->SetInteractable(!was_locked_);
}

void RaidPhaseTwoBallotBoxUI::CountDownUpdate() {
    FrameCountdown::On(timerText)->share = timerBar;
    FrameCountdown::On(timerText)->text = &TimeTexts::GetTimeDownSec;
    FrameCountdown::On(timerText)->Until(is_result_ ? 0 : RaidRooms::Decisions()->GetRemainedTimeIndex(),
                                         limit);
    timerBar.SetActive(!is_result_);
}

// Shows for each gap whether the value that its room has chosen was right.
void RaidPhaseTwoBallotBoxUI::UpdateResult() {
    for (const auto& question : questions) {
        if (question->teamNameText.Active()) question->RefreshResult(is_success_);
    }
}

void RaidPhaseTwoBallotBoxUI::DrawQuestions(const std::vector<int32_t>& values) {
    const std::vector<int32_t> target = RaidRooms::Decisions()->GetCurrentSymbolTarget();
    int32_t gaps = 0;
    for (size_t place = 0; place < questions.size(); ++place) {
        questions[place].SetActive(place < target.size());
        if (place >= target.size()) continue;
        const bool is_gap = IsGap(target, place);
        if (place > last_operand && target[place] == 0) {
            questions[place]->RefreshData(0, Question::nobody);
            questions[place]->contentValueText->SetValue("0");
        } else {
            questions[place]->RefreshData(ItemAt(values, place), is_gap ? gaps : Question::nobody);
        }
        if (is_gap) ++gaps;
    }
}

void RaidPhaseTwoBallotBoxUI::DrawOptions() {
    const auto votes = Votes();
    const std::vector<int32_t> choose =
        ItemAt(RaidRooms::Decisions()->GetCurrentSymbolChoose(), RaidRooms::Own());
    const bool has_voted = HasVoted(), may_vote = !is_result_ && !has_voted;
    for (size_t option = 0; option < options.size(); ++option) {
        options[option].SetActive(option < choose.size());
        if (option >= choose.size()) continue;
        options[option]->RefreshData(choose[option], ItemAt(votes, option), has_voted);
        options[option]->clickButton->SetInteractable(may_vote);
        options[option]->SetChoose(may_vote ? option == choose_option_index_
                                            : ItemAt(votes, option).contains(RaidRooms::OwnPlayer()));
    }
    if (choose_option_index_ >= choose.size()) return;
    choose_button->SetLabel(
        TextOf("RAID_RIDDLE_CHOOSE", {Labels::GetRaidSymbol(choose[choose_option_index_])}));
}

// Lists the values from which the other rooms choose.
void RaidPhaseTwoBallotBoxUI::DrawOtherRooms() {
    std::string text;
    int32_t room = 0;
    for (const std::vector<int32_t>& choose : RaidRooms::Decisions()->GetCurrentSymbolChoose()) {
        if (room != RaidRooms::Own()) {
            std::string values;
            for (const int32_t value : choose)
                values += values.empty() ? Labels::GetRaidSymbol(value)
                                         : Concat(" / ", Labels::GetRaidSymbol(value));
            text += Concat(text.empty() ? "" : "\n", RaidRooms::NameOf(room), "：", values);
        }
        ++room;
    }
    other_teams_text->SetValue(text);
}

void RaidPhaseTwoBallotBoxUI::ChooseOption(size_t option) {
    choose_option_index_ = option;
    DrawOptions();
}

// Locks the button until the vote has come back: a second press would count again.
void RaidPhaseTwoBallotBoxUI::Vote() {
    if (IsVoteOnItsWay() || HasVoted()) return;
    if (!SendCommand(command::raid_update_choose_symbol, static_cast<int32_t>(choose_option_index_))) return;
    was_locked_ = true;
    choose_button->SetInteractable(false);
}

}  // namespace game
