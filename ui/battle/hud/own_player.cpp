#include "ui/battle/hud/own_player.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_report.h"
#include "battle/commands/equipment/alchemy_commands.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/main_thread.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/named_places.h"
#include "ui/battle/training/replay_ui.h"

namespace game {

using engine::Bind;

const PlayerInGameVO* OwnPlayer::Vo() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players ? players->GetCurrentPlayerVO() : nullptr;
}

bool OwnPlayer::CanPay(const Price& price) {
    const PlayerInGameVO* me = Vo();
    return me && me->HasRes(static_cast<int32_t>(price.type), price.amount);
}

bool OwnPlayer::CanBuy(const Price& price) {
    if (CanPay(price)) return true;
    UIUtils::ShowTip(price.type == BattleCurrencyType::soul ? "GVE_WARNING_04" : NoGold());
    return false;
}

// A player who leads monsters gets his gold in another way, so he reads another hint.
std::string OwnPlayer::NoGold() {
    const PlayerInGameVO* me = Vo();
    return me && IsMode(me->game_mode, ModeFamily::jskp) ? "JSKP_NO_GOLD" : "GVE_WARNING_07";
}

int32_t OwnPlayer::StarsOf(const BasicHero& hero) {
    int32_t stars = hero.star;
    for (const OnItsWay& one : Current().on_their_way_) {
        if (!one.answer.IsDue()) continue;
        const std::vector<int32_t>& numbers = one.command.args;
        const auto code = static_cast<FrameSyncActionType>(numbers.front());
        if (code == command::hero_in_battle_field_and_backpack_levelup && one.things.back() == hero.SMID())
            stars += InGameShopManager::StarsOfCard(hero.game_mode);
        if (code != command::hero_in_battle_field_and_battle_levelup || numbers[1] != hero.SMID()) continue;
        const engine::Shared<BasicHero> used = BasicHeroManager::Instance().GetHero(numbers[2]);
        if (used) stars += used->star + 1;
    }
    return stars;
}

bool OwnPlayer::Merges(int32_t hero_smid, int32_t skin) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    return hero && hero->heroConfigData && !Current().IsLeaving(hero_smid) &&
           StarsOf(*hero) < BATTLE_DEFINE::HERO_MAX_STAR &&
           HeroUtils::HeroCanLevelUp(hero->heroConfigData->index, skin);
}

int32_t OwnPlayer::MergesWith(int32_t skin) {
    const PlayerInGameVO* me = Vo();
    if (!me) return -1;
    int32_t best = -1, stars = -1;
    for (const int32_t smid : me->heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero || hero->star <= stars || !Merges(smid, skin)) continue;
        best = smid;
        stars = hero->star;
    }
    return best;
}

bool OwnPlayer::HasNoUseFor(int32_t skin) {
    const PlayerInGameVO* me = Vo();
    if (!me || MergesWith(skin) != -1) return false;
    int32_t alike = 0;
    for (const int32_t smid : me->heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && HeroUtils::HasSameHeroInBattle(hero->hero_original_id, skin)) ++alike;
    }
    return alike > 0 && alike >= me->same_hero_can_battle_count;
}

void OwnPlayer::AskForCards(std::function<void(const Cards& cards)> then) {
    RunInBattle([then = std::move(then), own = BattleUserDBManager::Instance().current_session_id.Get()] {
        const PlayerInGameVO* me = PlayerInGameManager::GetPlayer(own);
        if (!me) return;
        engine::MainThread::Post([then, cards = me->GetCardPool(ModeFamily::with_cards)] { then(cards); });
    });
}

bool SendMerge(int32_t slot, int32_t hero_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const int32_t place = me ? me->heroInBattleSMID.IndexOf(hero_smid) : -1;
    return slot != -1 && place != -1 &&
           SendCommand(command::hero_in_battle_field_and_backpack_levelup, slot, place);
}

void OwnPlayer::OnStep() {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    if (std::exchange(session_id_, own) != own) ListenTo(own);
    SendKept();
    if (std::exchange(is_changed_, false)) changed.Raise();
}

bool OwnPlayer::Give(const D2D_CommondVO& command) {
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    OnItsWay one{.command = command, .things = NamedPlaces::ThingsIn(command), .answer = {}};
    one.is_kept = battle.MissesFrames() || MustWait(one);
    if (one.is_kept ? battle.state() != SyncFrameState::NORMAL : !battle.SendPlayerAction(command))
        return false;
    one.answer.Begin();
    on_their_way_.push_back(std::move(one));
    is_changed_ = true;  // buttons may wait for it
    return true;
}

// For what is sent already, and for what is kept before it.
bool OwnPlayer::MustWait(const OnItsWay& one) const {
    if (NamedPlaces::WillMove(one.command)) return true;
    bool is_before = true;
    return std::ranges::any_of(on_their_way_, [&](const OnItsWay& other) {
        if (&other == &one) is_before = false;
        return &other != &one && (is_before || !other.is_kept) && other.answer.IsDue() &&
               NamedPlaces::MayMove(other.command, one.command);
    });
}

void OwnPlayer::SendKept() {
    const auto is_over = [](const OnItsWay& one) { return !one.answer.IsDue(); };
    if (std::erase_if(on_their_way_, is_over) > 0) is_changed_ = true;
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    for (OnItsWay& one : on_their_way_) {
        if (!one.is_kept) continue;
        one.answer.Begin();
        one.is_kept = battle.MissesFrames() || MustWait(one);
        if (one.is_kept ||
            (NamedPlaces::Follow(one.command, one.things) && battle.SendPlayerAction(one.command)))
            continue;
        one.answer.End();
        is_changed_ = true;
    }
}

bool OwnPlayer::IsOnItsWay(const D2D_CommondVO& command) const {
    return std::ranges::any_of(
        on_their_way_, [&](const OnItsWay& one) { return one.command == command && one.answer.IsDue(); });
}

int32_t OwnPlayer::OnTheirWay(FrameSyncActionType code) const {
    return static_cast<int32_t>(std::ranges::count_if(on_their_way_, [&](const OnItsWay& one) {
        return static_cast<FrameSyncActionType>(one.command.args.front()) == code && one.answer.IsDue();
    }));
}

// Each draw brings something else, and each level a bit more: all touches are meant, however fast, and so are
// those that take something in training. And who changes his mind and changes it back has the last word.
bool OwnPlayer::IsAskedAgain(const D2D_CommondVO& command) const {
    using enum FrameSyncActionType;
    constexpr FrameSyncActionType meant_each_time[] = {
        refresh_hero_shop,          tutorial_set_shop,      population_level_up, pvp_population_level_up,
        soul_shop_level_up,         refresh_available_task, train_add_gold,      train_add_soul,
        train_make_enemy,           pvp_train_make_enemy,   train_buy_hero,      train_buy_equipment,
        train_buy_alchemy_equipment};
    if (std::ranges::count(meant_each_time, static_cast<FrameSyncActionType>(command.args.front())) > 0)
        return false;
    const auto latest = std::find_if(on_their_way_.rbegin(), on_their_way_.rend(), [&](const OnItsWay& one) {
        return one.command.args.front() == command.args.front();
    });
    return latest != on_their_way_.rend() && latest->command == command && latest->answer.IsDue();
}

bool OwnPlayer::AwaitsBattle() const {
    return std::ranges::any_of(on_their_way_, &AwaitedAnswer::IsDue, &OnItsWay::answer);
}

bool OwnPlayer::IsTaken(int32_t slot) const {
    const D2D_CommondVO another = command::sell_hero_from_backpack(slot);
    return std::ranges::any_of(on_their_way_, [&](const OnItsWay& one) {
        return one.answer.IsDue() && NamedPlaces::MayMove(one.command, another);
    });
}

bool OwnPlayer::IsLeaving(int32_t hero_smid) const {
    return std::ranges::any_of(on_their_way_, [&](const OnItsWay& one) {
        const auto code = static_cast<FrameSyncActionType>(one.command.args.front());
        const bool leaves = code == command::sell_hero_from_battle ||
                            code == command::hero_in_battle_field_and_battle_levelup;
        return leaves && one.command.args.back() == hero_smid && one.answer.IsDue();
    });
}

int32_t OwnPlayer::ReplacedBy(int32_t item_smid, int32_t worn_smid, int32_t hero_smid) const {
    int32_t before = worn_smid;
    for (const OnItsWay& one : on_their_way_) {
        const std::vector<int32_t>& args = one.command.args;
        const auto code = static_cast<FrameSyncActionType>(args.front());
        const bool replaces = code == command::equipment_load || code == command::load_alchemy_equipment;
        if (replaces && one.answer.IsDue() && args[1] == hero_smid && args[3] == worn_smid)
            before = std::exchange(worn_smid, args[2]);
    }
    return worn_smid == item_smid ? before : worn_smid;
}

void OwnPlayer::TakeAnswer(const std::vector<int32_t>& command) {
    const auto answered = std::ranges::find_if(
        on_their_way_, [&](const OnItsWay& one) { return !one.is_kept && one.command.args == command; });
    if (answered == on_their_way_.end()) return;
    on_their_way_.erase(answered);
    is_changed_ = true;  // also when the battle has refused it
}

void OwnPlayer::ListenTo(int32_t session_id) {
    EndListening();
    Listen(EVENT_DEFINE::COMMAND_ANSWERED, Bind<&OwnPlayer::TakeAnswer>(this));
    // What was on its way when frames were missing was done in one of them, or is lost. What waited for them
    // may have been sent already.
    Listen(EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH, engine::Callback<void()>([this] {
               const int32_t asked_in = BattleSyncFrameManager::Instance().asked_in();
               std::erase_if(on_their_way_, [asked_in](const OnItsWay& one) {
                   return !one.is_kept && one.answer.BegunIn() <= asked_in;
               });
               is_changed_ = true;
           }));
    const auto handler = Bind<&OwnPlayer::SetChanged>(this);
    Listen(EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id), handler);
    Listen(EVENT_DEFINE::REFRESH_PLAYER_SHOP(session_id), handler);
    Listen(EVENT_DEFINE::REFRESH_PLAYER_RESOURCE, handler);
    is_changed_ = true;
}

bool SendCommand(const D2D_CommondVO& command) {
    const auto code = static_cast<FrameSyncActionType>(command.args.front());
    // Somebody who watches a replay can only leave it.
    if (ReplayUI::IsWatching() && code != FrameSyncActionType::quit_game) {
        UIUtils::ShowTip("BATTLE_IS_WATCHED");
        return false;
    }
    OwnPlayer& player = OwnPlayer::Current();
    if (!player.IsAskedAgain(command) && !player.Give(command)) return false;
    player.acted.Raise(code);  // each time, as a lesson may have stopped the battle before the first one came
    return true;
}

}  // namespace game
