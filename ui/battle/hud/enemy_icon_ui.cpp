#include "ui/battle/hud/enemy_icon_ui.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "app/text/number_texts.h"
#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/coop_data.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_define.h"
#include "config/constants/battle_notice.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/hud_rules.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Concat;
using engine::Hex;

FIELDS(EnemyIconItem, over_gob, current_gob, no_active_gob, icon);
FIELDS(EnemyIconUI, wave_text, In(boss_gob, boss_text), In(time_gob, next_wave_time_text),
       battle_duration_text, wave_bar, icon_items, Hidden(txt_ready_countdown));

namespace {

constexpr int32_t usual_page = 5;

constexpr struct {
    WaveKind kind;
    std::string_view icon;
    engine::Color color;
} looks[] = {
    {WaveKind::Usual, "goblin-head", Hex(0x9fc98d)},   {WaveKind::Gold, "two-coins", engine::look::gold},
    {WaveKind::Boss, "crowned-skull", Hex(0xff8a80)},  {WaveKind::FinalBoss, "daemon-skull", Hex(0xe0524d)},
    {WaveKind::Attack, "swords-power", Hex(0xfff8e3)}, {WaveKind::Perks, "stars-stack", Hex(0xd2a8ff)},
};

WaveKind KindOf(const std::set<int32_t>& types, const std::array<int32_t, 2>& boss_types) {
    const auto has = [&](int32_t type) { return types.contains(type); };
    if (has(EnemyType::FINAL_BOSS_1) || has(EnemyType::FINAL_BOSS_2)) return WaveKind::FinalBoss;
    if (has(EnemyType::PVP_CHARGE_BOSS_BASE) || std::ranges::any_of(boss_types, has)) return WaveKind::Boss;
    return has(EnemyType::GOLD_BOSS) ? WaveKind::Gold : WaveKind::Usual;
}

// Whether the strip tells of who has this type. Waves with such enemies are also announced by the banner.
bool IsBoss(int32_t type, const std::array<int32_t, 2>& boss_types) {
    constexpr int32_t always[] = {EnemyType::FINAL_BOSS_1, EnemyType::FINAL_BOSS_2,
                                  EnemyType::PVP_CHARGE_BOSS_BASE, EnemyType::WAVE_BOSS,
                                  EnemyType::LIMITED_TIME_BOSS};
    return std::ranges::count(always, type) > 0 || std::ranges::count(boss_types, type) > 0;
}

// The wave that is under way, from 1; 0 before the first one.
int32_t WaveUnderWay(const WaveMaker& waves) {
    const auto starts = waves.wave_starts.Get();
    const auto next = std::upper_bound(starts->begin(), starts->end(), TimeUtils::GetCurrentTimeIndex());
    return static_cast<int32_t>(next - starts->begin());
}

}  // namespace

// ---- one of them

void EnemyIconItem::SetData(WaveKind kind, State state) {
    const auto* look = std::ranges::find(looks, kind, &std::remove_cvref_t<decltype(looks[0])>::kind);
    if (look == std::end(looks)) return;
    over_gob.SetActive(state == State::Over);
    current_gob.SetActive(state == State::Current);
    no_active_gob.SetActive(state == State::Coming);
    icon->SetSprite({.name = std::string(look->icon)});
    icon->SetTint(state == State::Over ? Hex(0x5b7391) : look->color);
}

// ---- all of them

void EnemyIconUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::GOLD_BOSS_COMMING, Bind<&EnemyIconUI::SetGoldBossWave>(this));
    FrameCountdown::On(txt_ready_countdown)->text = [](int64_t seconds) {
        return TextOf("SYSTEM_TIPS_1211", {std::to_string(seconds)});
    };
    wave_bar->SetColors(engine::look::gold, engine::look::dark_gold);
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BattleHud* hud = BattleHud::Current();
    const HudRules rules = hud ? hud->Rules() : HudRules();
    boss_types_ = rules.boss_types;
    wave_ = -1;
    boss_ = boss_wave_ = 0;
    is_boss_there_ = false;
    has_to_hurry_ = false;
    is_announced_ = false;
    round_ = IsMode(battle.current_game_mode, ModeFamily::angels)
                 ? PvpBattleConfigManager::Instance().GetAngleAndDemonWaveInterval(battle.battle_level)
                 : 0;
    waves_.clear();
    for (int32_t wave = 0; wave < config.GetWavesLength(); ++wave) {
        const std::set<int32_t> types = config.GetWaveEnemysType(wave);
        const bool has_perks =
            rules.has_perks_of_waves &&
            HykesInGameManager::IsHykesWave(battle.current_game_mode, battle.battle_level, wave + 1);
        const bool has_boss =
            std::ranges::any_of(types, [&](int32_t type) { return IsBoss(type, rules.boss_types); });
        const bool may_have_gold_boss =
            types.contains(EnemyType::GOLD_BOSS) || types.contains(EnemyType::RANDOM_BOSS);
        waves_.push_back(
            {has_perks ? WaveKind::Perks : KindOf(types, rules.boss_types), has_boss, may_have_gold_boss});
    }
}

void EnemyIconUI::OnStep() {
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    const WaveMaker* waves = WaveMaker::Of(mode);
    if (!waves) return;
    const auto starts = waves->wave_starts.Get();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const auto next = std::upper_bound(starts->begin(), starts->end(), now);
    const bool is_last = next == starts->end();
    const int32_t before = next == starts->begin() ? 0 : *(next - 1);
    // After the last wave the time runs until the final bosses are over, or until the enemies who come for
    // points are.
    const auto* coop = dynamic_cast<const CoopData*>(BaseGameDataInBattleManager::Of(mode));
    const int32_t points_end = waves->PointsEnd();
    const int32_t end = !is_last ? 0 : points_end > 0 ? points_end : coop ? coop->final_wave_end() : 0;
    // Angels and demons prepare for each round: the time until the fight tells how long they may still buy.
    const int32_t fight =
        round_ > 0 ? AngleAndDemonGameDataInBattleManager::Instance().change_state_time_index() : 0;
    const bool is_ready = fight > now;
    constexpr int32_t soon = 600;
    const bool is_next_told = !is_last && !IsMode(mode, ModeFamily::prologue) &&
                              (!IsMode(mode, ModeFamily::coop) || *next - now <= soon);
    time_gob.SetActive(!is_ready && (is_next_told || end > now));
    wave_bar.SetActive(!is_ready);
    battle_duration_text.SetActive(IsMode(mode, ModeFamily::versus));
    if (battle_duration_text.Active()) {
        const int32_t second = now / BATTLE_DEFINE::FRAME_RATE;
        if (std::exchange(second_, second) != second)
            battle_duration_text->SetValue(TimeTexts::GetTimeDownSec(second));
    }
    next_wave_time_text->SetColor(is_last && !is_ready ? engine::look::bad : engine::look::text);
    if (is_ready) {
        FrameCountdown::On(txt_ready_countdown)->Until(fight);
    } else if (end > now) {
        FrameCountdown::On(next_wave_time_text)->Until(end);
    } else if (!is_last) {
        FrameCountdown::On(next_wave_time_text)->Until(*next, *next - before);
    }
    // RoundTips tells of those who come in rounds.
    if (before == 0 && !is_last && round_ == 0) AnnounceFirst(*next - now);
    // Those who come for points are the last wave of the table.
    const auto wave = static_cast<int32_t>(points_end > 0 ? waves_.size() : next - starts->begin());
    const bool is_other = std::exchange(wave_, wave) != wave;
    if (is_other) WaveInfo(wave);
    const bool has_to_hurry = is_last && end > now && points_end == 0;
    const bool hurries = std::exchange(has_to_hurry_, has_to_hurry);
    if (has_to_hurry && (!hurries || is_other)) {
        boss_gob.SetActive(true);  // another one may have fallen just before
        constexpr int32_t on_screen = 1;
        const bool is_won = IsMode(mode, ModeFamily::bsyz);  // by then only points are left
        boss_text->SetValue(TextOf(is_won ? "BSYZ_IS_HELD" : "BOSS_IN_TIME"));
        if (is_won && !hurries)
            EVENT_DEFINE::BATTLE_TIPS.Queue({TextOf("BSYZ_IS_HELD_TIP"), true, on_screen});
    }
    if (points_end > 0) ShowFinalDamage();
    if (points_end > 0 || has_to_hurry) {
        is_boss_there_ = true;
        boss_wave_ = wave_;
    } else {
        FollowBoss();
    }
    if (std::exchange(is_ready_, is_ready) != is_ready || is_other) SetWaveState();
    ShowProgress(is_last ? 1 : static_cast<float>(now - before) / static_cast<float>(*next - before));
}

// The gold boss may come in a wave that was shown with another boss; where it has perks, they stay. When he
// is told the strip may not have moved on to his wave yet, or the battle may be beyond it.
void EnemyIconUI::SetGoldBossWave() {
    const WaveMaker* waves = WaveMaker::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    auto wave = waves ? std::min(WaveUnderWay(*waves), static_cast<int32_t>(waves_.size())) : 0;
    while (wave > 0 && !waves_[static_cast<size_t>(wave - 1)].may_have_gold_boss) --wave;
    if (wave == 0 || waves_[static_cast<size_t>(wave - 1)].kind == WaveKind::Perks) return;
    waves_[static_cast<size_t>(wave - 1)].kind = WaveKind::Gold;
    SetWaveState();
}

void EnemyIconUI::AnnounceFirst(int32_t frames) {
    const bool is_duel = IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
    const int32_t ahead = is_duel ? 240 : 90;
    if (frames > ahead || std::exchange(is_announced_, true)) return;
    ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
             BattleNotice::first_enemies);
}

// Against the final boss only the damage counts, so it replaces the waves.
void EnemyIconUI::ShowFinalDamage() {
    const auto own =
        StatisticsManager::Instance().GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    const engine::BigInt damage = own ? own->final_boss_damage.Get() : engine::BigInt();
    boss_gob.SetActive(true);
    boss_text->SetValue(TextOf("BOSS_OWN_DAMAGE", {NumberTexts::GetSimpleValue(damage)}));
}

void EnemyIconUI::WaveInfo(int32_t wave) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (wave > 1) EVENT_DEFINE::BATTLE_TIPS.Queue({TextOf("ENEMY_COME"), battle.is_blue_team, 0});
    const int32_t shown = std::max(wave, 1);
    const bool has_count = !IsMode(battle.current_game_mode, ModeFamily::versus | ModeFamily::mgve);
    const std::string number = has_count ? Concat(shown, '/', waves_.size()) : std::to_string(shown);
    const bool has_waves = !has_count || !waves_.empty();  // lessons may have none
    wave_text->SetValue(has_waves ? TextOf("SYSTEM_TIPS_21", {number}) : "");
    ShowBoss(wave);
}

// Tells of the next boss who comes with this wave or later.
void EnemyIconUI::ShowBoss(int32_t wave) {
    const auto from = waves_.begin() + std::clamp(wave - 1, 0, static_cast<int32_t>(waves_.size()));
    const auto boss = std::find_if(from, waves_.end(), [](const Wave& each) { return each.has_boss; });
    boss_gob.SetActive(boss != waves_.end());
    const auto distance = static_cast<int32_t>(boss - waves_.begin()) + 1 - wave_;
    const char* const here = BattleUserDBManager::Instance().userDB.is_jskp() ? "JSKP_BOSS_IS_HERE"
                             : IsRace(wave_)                                  ? "DUEL_FINAL_BOSS"
                                                                              : "BOSS_IS_HERE";
    boss_text->SetValue(distance <= 0 ? TextOf(here) : TextOf("BOSS_IN_WAVES", {std::to_string(distance)}));
}

bool EnemyIconUI::IsRace(int32_t wave) const {
    return IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus) && wave > 0 &&
           wave <= std::ssize(waves_) && waves_[static_cast<size_t>(wave - 1)].kind == WaveKind::FinalBoss;
}

// Who has fallen isn't told of any more: until the next wave it may take minutes, and after the last one none
// comes. If he was of an earlier wave, the boss of this one is still to come.
void EnemyIconUI::FollowBoss() {
    int32_t latest = 0;
    for (const Unit& unit : BattleUnits::Instance().All())
        if (unit.left < 0 && IsBoss(unit.type, boss_types_)) latest = std::max(latest, unit.smid);
    if (latest > boss_) {
        boss_ = latest;
        boss_wave_ = wave_;
    }
    const bool is_there = latest > 0;
    if (std::exchange(is_boss_there_, is_there) != is_there)
        ShowBoss(is_there ? wave_ : std::max(wave_, boss_wave_ + 1));
}

EnemyIconUI::Page EnemyIconUI::PageOf(int32_t wave) const {
    const int32_t length = round_ > 0 ? round_ : usual_page, count = static_cast<int32_t>(waves_.size());
    const int32_t end = std::min((std::max(wave, 1) + length - 1) / length * length, count);
    return {std::max(end - length, 0), end};
}

// While angels and demons prepare for a round, the time until the fight stands in place of the waves.
void EnemyIconUI::SetWaveState() {
    page_ = is_ready_ ? Page() : PageOf(wave_);
    const engine::AreaLayout line = engine::Area::Of(wave_bar->Object())->Layout();
    const int32_t count = IconCount(), current = std::max(wave_, 1);  // as the text tells it
    for (int32_t place = 0; place < static_cast<int32_t>(icon_items.size()); ++place) {
        Widget<EnemyIconItem>& item = icon_items[static_cast<size_t>(place)];
        item.SetActive(place < count);
        if (place >= count) continue;
        const int32_t wave = page_.begin + place + 1;
        using State = EnemyIconItem::State;
        item->SetData(wave > page_.end ? WaveKind::Attack : waves_[static_cast<size_t>(wave - 1)].kind,
                      wave < current    ? State::Over
                      : wave == current ? State::Current
                                        : State::Coming);
        const float share = (static_cast<float>(place) + 0.5f) / static_cast<float>(count);
        engine::Area::Of(item->Object())
            ->SetPosition({line.position.x + (share - 0.5f) * line.size.x, line.position.y});
    }
}

int32_t EnemyIconUI::IconCount() const {
    const int32_t waves = page_.end - page_.begin, attack = round_ > 0 && waves > 0 ? 1 : 0;
    return std::min(waves + attack, static_cast<int32_t>(icon_items.size()));
}

// The line reaches an icon when its wave comes.
void EnemyIconUI::ShowProgress(float share_of_wave) {
    const int32_t count = IconCount(), place = wave_ - page_.begin;  // of the next one
    if (count == 0) return wave_bar->SetValue(share_of_wave);
    const float from = place == 0 ? 0 : static_cast<float>(place) - 0.5f;
    const float to = place >= count ? static_cast<float>(count) : static_cast<float>(place) + 0.5f;
    wave_bar->SetValue((from + (to - from) * share_of_wave) / static_cast<float>(count));
}

}  // namespace game
