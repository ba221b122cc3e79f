#include "ui/battle/hud/challenge_button_ui.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/commands/challenges.h"
#include "battle/commands/challenges_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/battle_define.h"
#include "config/constants/battle_notice.h"
#include "config/constants/sound_define.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/graphic.h"
#include "engine/ui/look.h"
#include "ui/base/long_press.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/hud_rules.h"

namespace game {

using engine::Hex;

FIELDS(ChallengeButtonUI, In(challenge_gob, challenge_button, challenge_icon, name_text, cost,
                             Hidden(In(cd_gob, cd_left_text)), Hidden(lock_obj), Hidden(challenge_tip_gob)));
FIELDS(ChallengesUI, gold_challenge, anima_challenge, soul_challenge, equip_challenge);

namespace {

struct Row {
    ButtonFunctionType function;
    int32_t banner;
    std::string_view icon;
    engine::Color color;
    std::string_view name;  // the key of its explanation ends with _DESC
    int32_t in_guides;      // the number by which guides know it: GuideManager::IsFunctionClose
};
// By the kind of challenge.
constexpr Row rows[] = {
    {ButtonFunctionType::CHALLENGE_GOLD, BattleNotice::gold_challenge, "two-coins", engine::look::gold,
     "CHALLENGE_FOR_GOLD", 1},
    {ButtonFunctionType::NONE, BattleNotice::stone_challenge, "fire-gem", Hex(0x8fe0b0),
     "CHALLENGE_FOR_STONES", 0},
    {ButtonFunctionType::CHALLENGE_SOUL, BattleNotice::soul_challenge, "spectre", Hex(0xd2a8ff),
     "CHALLENGE_FOR_SOULS", 3},
    {ButtonFunctionType::CHALLENGE_EQUIP, BattleNotice::equipment_challenge, "open-treasure-chest",
     Hex(0xffb35c), "CHALLENGE_FOR_EQUIPMENT", 2},
};
constexpr int32_t stones = 1;  // for formations; in the abyss the same kind brings alchemy
constexpr int32_t equipment = 3;
constexpr Row alchemy = {ButtonFunctionType::NONE, 10, "round-bottom-flask", Hex(0x8fe0b0),
                         "CHALLENGE_FOR_ALCHEMY",  0};

bool IsForStones(int32_t type) {
    return type == stones &&
           !IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::endless);
}
const Row& RowOf(int32_t type) {
    return type == stones && !IsForStones(type) ? alchemy : rows[static_cast<size_t>(type)];
}

Price PriceOf(const ChanllengeVO& challenge) {
    return {static_cast<BattleCurrencyType>(challenge.cost->type), challenge.cost->count};
}

const ChanllengeVO* FindChallenge(int32_t type) {
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(type);
    return challenge && challenge->cost ? challenge : nullptr;
}

void Explain(int32_t type, const engine::Ref<engine::Button>& button) {
    const BattleHud* hud = BattleHud::Current();
    // In duels a long press only keeps the player from calling them.
    if (!hud || IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus)) return;
    const Row& row = RowOf(type);
    hud->Explain(TextOf(row.name), TextOf(engine::Concat(row.name, "_DESC")),
                 engine::Concat("icon/", row.icon), button);
}

}  // namespace

void ChallengesUI::OnShow() {
    BasicUIScreen::OnShow();
    int32_t type = 0;
    for (const auto& challenge : {gold_challenge, anima_challenge, soul_challenge, equip_challenge}) {
        challenge.SetActive(FindChallenge(type) != nullptr);
        challenge->InitData(type++);
    }
}

bool ChallengesUI::BringEquipment() {
    return FindChallenge(equipment) &&
           BattleUserDBManager::Instance().HasFunction(ButtonFunctionType::CHALLENGE_EQUIP);
}

void ChallengeButtonUI::InitData(int32_t challenge_type) {
    type_ = challenge_type;
    const Row& row = RowOf(type_);
    challenge_icon->SetSprite({.name = std::string(row.icon)});
    challenge_icon->SetTint(row.color);
    name_text->SetValue(TextOf(row.name));
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void ChallengeButtonUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(challenge_button, Bind<&ChallengeButtonUI::SendChallenge>(this));
    // Pressed while it rests, it tells why.
    if (auto* shade = cd_gob->Get<engine::Graphic>()) shade->SetBlocksTouches(false);
    const Widget<LongPress> press = LongPress::On(challenge_button);
    press->held = engine::Callback<void()>([this] {
        if (is_unlock_challenge_ && !cd_gob.Active()) Explain(type_, challenge_button);
    });
    press->after = LongPress::soon;
}

void ChallengeButtonUI::Refresh(const PlayerInGameVO& me) {
    const ChanllengeVO* challenge = FindChallenge(type_);
    if (!challenge) return;
    cost->Set(PriceOf(*challenge));
    next_ = InGameShopManager::NextChallenge(me, type_);
}

void ChallengeButtonUI::OnStep() {
    OwnPlayerView::OnStep();
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(db.userDB.current_game_mode);
    const ChanllengeVO* challenge = FindChallenge(type_);
    const auto function = db.GetBattleFunctionByType(RowOf(type_).function);
    const GameMode mode = db.userDB.current_game_mode;
    const bool is_in_time =
        battle && challenge &&
        (IsMode(mode, ModeFamily::versus | ModeFamily::prologue | ModeFamily::mgve) ||
         (battle->current_wave() >= challenge->start_wave && battle->current_wave() < challenge->end_wave));
    const bool is_before_first = IsMode(mode, ModeFamily::pvp) && !IsTraining(mode) && is_in_time &&
                                 battle->current_wave() <= challenge->start_wave;
    waits_for_wave_ = is_before_first || (IsMode(mode, ModeFamily::angels) &&
                                          !AngleAndDemonGameDataInBattleManager::Instance().IsReadyState());
    const bool is_offered = is_in_time && function.state != ButtonFunctionValue::HIDE &&
                            !(IsForStones(type_) && MagicFormationUI::AreOff()) &&
                            !GuideManager::Instance().IsFunctionClose(RowOf(type_).in_guides);
    challenge_gob.SetActive(is_offered);
    if (!is_offered) return;
    SetLock(function.state != ButtonFunctionValue::LOCK, function.tips);
    const bool rests = is_unlock_challenge_ && (waits_for_wave_ || next_ > TimeUtils::GetCurrentTimeIndex());
    cd_gob.SetActive(rests);
    challenge_tip_gob.SetActive(IsChanllenge() && TutorialGates::Instance().isCanChanllengeShow);
    if (rests) FrameCountdown::On(cd_left_text)->Until(next_);
}

void ChallengeButtonUI::SetLock(bool is_unlock, std::string_view tips) {
    lock_obj.SetActive(!is_unlock);
    if (std::exchange(is_unlock_challenge_, is_unlock) != is_unlock) lock_tips_ = tips;
}

bool ChallengeButtonUI::IsChanllenge() const {
    const ChanllengeVO* challenge = FindChallenge(type_);
    return challenge && is_unlock_challenge_ && !waits_for_wave_ && challenge_gob.Active() &&
           next_ <= TimeUtils::GetCurrentTimeIndex() && OwnPlayer::CanPay(PriceOf(*challenge));
}

void ChallengeButtonUI::SendChallenge() {
    const ChanllengeVO* challenge = FindChallenge(type_);
    if (!challenge) return;
    if (!is_unlock_challenge_) {
        if (!lock_tips_.empty() && lock_tips_ != "empty") UIUtils::ShowTip(lock_tips_);
        return;
    }
    if (next_ > TimeUtils::GetCurrentTimeIndex()) return UIUtils::ShowTip("GVE_WARNING_18");
    if (waits_for_wave_) return UIUtils::ShowTip("CHALLENGE_WAITS");
    if (!OwnPlayer::CanBuy(PriceOf(*challenge))) return;
    const BattleHud* hud = BattleHud::Current();
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(mode);
    if (!hud || !battle) return;
    const auto& of_wave = hud->Rules().challenge_of_wave;
    const bool is_sent = of_wave ? SendCommand(*of_wave, type_, battle->current_wave())
                                 : SendCommand(command::challenge, type_);
    if (!is_sent) return;
    EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get())
        .Queue(RowOf(type_).banner);
    if (!IsMode(mode, ModeFamily::mgve | ModeFamily::endless | ModeFamily::prologue))
        SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_tiaozhan);
}

}  // namespace game
