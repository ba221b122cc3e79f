#include "ui/battle/raid/challenge_vote.h"

#include <limits>
#include <memory>
#include <utility>

#include "app/text/text_of.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

FIELDS(ChallengeVote, chongneng_button, Hidden(In(cd_gob, cd_img, cd_left_text)),
       Hidden(open_challenge_vote_button), challengeVotingUI);

namespace {

constexpr int32_t ask_all = 14, answer = 15;  // messages between the rooms
constexpr int32_t none = -1, never = std::numeric_limits<int32_t>::max();

}  // namespace

void ChallengeVote::OnCreate() {
    BasicUIScreen::OnCreate();
    ListenForLife(EVENT_DEFINE::RAID_START_CANNON_VITE, Bind<&ChallengeVote::Start>(this));
    ListenForLife(EVENT_DEFINE::RAID_UPDATE_CANNON_VITE, Bind<&ChallengeVote::TakeVote>(this));
    ListenForLife(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, Bind<&ChallengeVote::Fail>(this));
}

void ChallengeVote::OnShow() {
    BasicUIScreen::OnShow();
    Listen(chongneng_button, Bind<&ChallengeVote::ChallengeChongneng>(this));
    Listen(open_challenge_vote_button, [this] { challengeVotingUI->Open(Vote()); });
}

void ChallengeVote::InitData(const Rules& rules) {
    rules_ = rules;
    time_limit_ = rules.wait;
    chongneng_button->SetLabel(TextOf(rules.name));
    chongneng_button->SetIcon(rules.icon);
    FrameCountdown::On(cd_left_text)->share = cd_img;
    cd_img->SetBlocksTouches(false);  // it lies on the buttons
}

int32_t ChallengeVote::EndFrame() const {
    return RaidRooms::Decisions()->GetCurrentMakeCannonReadyFailTimeIndex();
}
int32_t ChallengeVote::NextFrame() const {
    return RaidRooms::Decisions()->GetNextCannonReadyIndex();
}
bool ChallengeVote::Ask() const {
    return RaidRooms::SendRaidSync(ask_all);
}
bool ChallengeVote::IsDecided() const {
    return NextFrame() == never;
}

void ChallengeVote::ChallengeChongneng() {
    if (!asked_.IsDue() && Ask()) asked_.Begin();
}

void ChallengeVote::Start(int32_t) {
    asked_.End();
    challengeVotingUI->Open(Vote());
}

void ChallengeVote::TakeVote(int32_t, bool) {
    challengeVotingUI->Update(Vote());
}

// Begins the wait until the next vote; `kind` is 1 after a vote that hasn't passed, 0 after one that has.
void ChallengeVote::Fail(int32_t kind) {
    time_limit_ = kind == 0 ? rules_.wait : rules_.short_wait;
    if (kind != 0) UIUtils::ShowTip(rules_.failed);
}

RaidVote ChallengeVote::Vote() const {
    const std::shared_ptr<const RaidSyncQueries> raid = RaidRooms::Decisions();
    RaidVote vote{.title = TextOf(rules_.title),
                  .note = TextOf(rules_.note),
                  .icon = rules_.icon,
                  .voters = RaidRooms::PlayerCount(),
                  .end = raid->GetCurrentMakeCannonReadyFailTimeIndex(),
                  .length = rules_.vote};
    vote.sides[0] = {.name = TextOf("RAID_CHALLENGE_WAIT"),
                     .players = raid->GetCurrentCannonReadyFailList(),
                     .choose = [] { return RaidRooms::SendRaidSync(answer, {0}); }};
    vote.sides[1] = {.name = TextOf(rules_.name),
                     .players = raid->GetCurrentCannonReadySuccessList(),
                     .choose = [] { return RaidRooms::SendRaidSync(answer, {1}); }};
    const bool has_majority = static_cast<int32_t>(vote.sides[1].players.size()) > vote.voters / 2;
    if (has_majority) vote.title = TextOf("SYSTEM_TIPS_1254");
    return vote;
}

void ChallengeVote::OnStep() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const int32_t deadline = EndFrame();
    const bool is_voting = deadline != none && now < deadline;
    if (!is_voting && challengeVotingUI.Active()) challengeVotingUI->Close();
    open_challenge_vote_button.SetActive(is_voting && !challengeVotingUI.Active());
    const int32_t next = NextFrame();
    chongneng_button.SetActive(!is_voting && next != none && next != never);
    ShowWait(now, next);
}

void ChallengeVote::ShowWait(int32_t now, int32_t next) {
    const bool rests = chongneng_button.Active() && now < next;
    const bool is_away = open_challenge_vote_button.Active();  // the vote that runs
    // While the button rests, the seconds stand in place of its icon, as there is no room for both.
    if (std::exchange(rests_, rests) != rests) chongneng_button->SetIcon(rests ? std::string() : rules_.icon);
    cd_gob.SetActive(rests || is_away);
    if (rests) FrameCountdown::On(cd_left_text)->Until(next, time_limit_);
    if (is_away) FrameCountdown::On(cd_left_text)->Until(EndFrame(), rules_.vote);
    chongneng_button->SetInteractable(!rests && !asked_.IsDue());
}

}  // namespace game
