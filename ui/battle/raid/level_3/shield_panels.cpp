#include "ui/battle/raid/level_3/shield_panels.h"

#include <string>

#include "app/text/text_of.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/raid_players.h"
#include "battle/raid/raid_message.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

namespace {

constexpr auto change_color = static_cast<int32_t>(SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR);

}  // namespace

FIELDS(RaidShieldVoterTeamItem, votingUI, choose_button, Hidden(choose_gob), room_text, faces);
FIELDS(RaidShieldTransVotingUI, title_text, cd_text, cd_bar, teamItems, tips_text, vote_button);
FIELDS(RaidDispelUI, desc_text, items, close_button, receive_button, trans_button);

// ---- sending a shield

void RaidShieldVoterTeamItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { votingUI->ChooseRoomIndex(room_index_); });
}

void RaidShieldVoterTeamItem::SetData(int32_t room_index, const std::vector<int32_t>& votes) {
    room_index_ = room_index;
    RaidRooms::ShowName(room_text, room_index);
    faces->Show(votes);
}

void RaidShieldTransVotingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(vote_button, Bind<&RaidShieldTransVotingUI::VoteClick>(this));
}

void RaidShieldTransVotingUI::Open(int32_t end_time_index, int32_t length) {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    const Widget<FrameCountdown> countdown = FrameCountdown::On(cd_text);
    countdown->share = cd_bar;
    countdown->text = [](int64_t seconds) { return std::to_string(seconds); };
    countdown->Until(end_time_index, length);
    UpateVote({});
    ChooseRoomIndex(0);
}

void RaidShieldTransVotingUI::UpateVote(const Votes& votes) {
    std::array<std::vector<int32_t>, 3> players;
    for (const auto& [session_id, room] : votes) {
        if (room >= 0 && static_cast<size_t>(room) < players.size())
            players[static_cast<size_t>(room)].push_back(session_id);
    }
    for (size_t room = 0; room < players.size(); ++room)
        teamItems[room]->SetData(static_cast<int32_t>(room), players[room]);
    vote_button->SetInteractable(!votes.contains(BattleUserDBManager::Instance().current_session_id));
}

void RaidShieldTransVotingUI::ChooseRoomIndex(int32_t room_index) {
    choose_room_index_ = room_index;
    int32_t room = 0;
    for (const auto& item : teamItems) item->SetChoose(room++ == room_index);
}

void RaidShieldTransVotingUI::VoteClick() {
    SendCommand(command::raid_change_shield, choose_room_index_);
}

// ---- scales

bool RaidDispelUI::HoldsOne() {
    const auto* me = dynamic_cast<const RaidPlayerInGameVO*>(OwnPlayer::Vo());
    return me && me->player_color != RaidPlayerColor::NONE;
}

void RaidDispelUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&RaidDispelUI::Close>(this));
    Listen(receive_button, [this] { Send(-1); });
    Listen(trans_button, [this] { Send(1); });
}

void RaidDispelUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    Draw();
}

void RaidDispelUI::UpdateInfo(int32_t count) {
    count_ = count;
    Draw();
}

void RaidDispelUI::Draw() {
    for (size_t item = 0; item < items.size(); ++item)
        items[item].SetActive(static_cast<int32_t>(item) < count_);
    const bool has_one = HoldsOne();
    was_locked_ = IsLocked();
    desc_text->SetValue(TextOf(has_one      ? "RAID_SCALE_HELD"
                               : count_ > 0 ? "RAID_SCALE_MISSING"
                                            : "RAID_SCALE_AWAITED"));
    receive_button.SetActive(!has_one);
    receive_button->SetInteractable(count_ > 0 && !was_locked_);
    trans_button.SetActive(has_one);
    trans_button->SetInteractable(!was_locked_);
}

// Until the battle has answered, as a second command would count, too; and for a while, as the other button
// comes into the same place.
bool RaidDispelUI::IsLocked() const {
    return RaidRooms::IsOnItsWay(change_color) || engine::Runtime::Current().Clock().total < locked_until_;
}

void RaidDispelUI::Send(int32_t value) {
    constexpr double rests = 2;  // seconds
    if (IsLocked() || (value > 0) != HoldsOne()) return;
    if (!RaidRooms::SendRaidSync(change_color, {value})) return;
    locked_until_ = engine::Runtime::Current().Clock().total + rests;
    Draw();
}

void RaidDispelUI::OnStep() {
    if (was_locked_ && !IsLocked()) Draw();
}

}  // namespace game
