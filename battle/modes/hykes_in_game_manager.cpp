#include "battle/modes/hykes_in_game_manager.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/tower_players.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"

namespace game {

using tolvi::FakeRandom;

namespace {

using Table = HykesConfigManager;
using Perks = Table::Perks;

constexpr int32_t usual_offer = 3;      // perks
constexpr int32_t time_to_choose = 30;  // seconds
constexpr int32_t pvp_time_to_choose = 20;
constexpr int32_t guided_hall = 5;  // levels there are played as the prologue

// Where the perks of a mode stand.
struct PerkTable {
    uint32_t modes;
    bool (Table::*has_wave)(std::string_view wave) const;
    const GveHykesWaveVO* (Table::*wave)(std::string_view wave) const;
    Perks (Table::*of_level)(int32_t level) const;
};
constexpr PerkTable perk_tables[] = {
    {ModeFamily::prologue, &Table::IsSinglePrologueCreateHykes,
     &Table::GetSinglePrologueHykesWaveVOByWaveIndex, &Table::GetSinglePrologueHykesIDsByLevel},
    {ModeFamily::gve, &Table::IsGveCreateHykes, &Table::GetGveHykesWaveVOByWaveIndex,
     &Table::GetGveHykesIDsByLevel},
    {ModeFamily::endless, &Table::IsEndlessCreateHykes, &Table::GetEndlessHykesWaveVOByWaveIndex,
     &Table::GetEndlessHykesIDsByLevel},
    {ModeFamily::mgve, &Table::IsMgveCreateHykes, &Table::GetMgveHykesWaveVOByWaveIndex,
     &Table::GetMgveHykesIDsByLevel},
    {ModeFamily::raid, &Table::IsRaidCreateHykes, &Table::GetRaidHykesWaveVOByWaveIndex,
     &Table::GetRaidHykesIDsByLevel},
    {ModeFamily::jskp, &Table::IsJSKPCreateHykes, &Table::GetJSKPHykesWaveVOByWaveIndex,
     &Table::GetJSKPHykesIDsByLevel},
    {ModeFamily::bsyz, &Table::IsBSYZCreateHykes, &Table::GetBSYZHykesWaveVOByWaveIndex,
     &Table::GetBSYZHykesIDsByLevel},
};

// Null in a mode without perks to choose from, and where players fight each other.
const PerkTable* TableOf(GameMode mode) {
    const auto* found = std::find_if(std::begin(perk_tables), std::end(perk_tables),
                                     [&](const PerkTable& table) { return IsMode(mode, table.modes); });
    return found == std::end(perk_tables) ? nullptr : found;
}

std::string WaveId(int32_t battle_level, int32_t wave) {
    return engine::Concat(battle_level, '_', wave);
}

const HykesWaveVO* PvpWave(GameMode mode, int32_t wave) {
    const Table& table = Table::Instance();
    if (IsMode(mode, ModeFamily::angels)) return table.GetAngleAndDemonHykesWaveVODict().Find(wave);
    return (AreHeroesEqual(mode) ? table.GetPvpFairHykesWaveVODict() : table.GetPvpHykesWaveVODict())
        .Find(wave);
}

Perks PvpPerks(GameMode mode, int32_t level) {
    const Table& table = Table::Instance();
    return AreHeroesEqual(mode) ? table.GetPvpFairHykesIDsByLevel(level) : table.GetPvpHykesIDsByLevel(level);
}

void TakeOut(Perks& perks, const tolvi::FixedArray<int32_t>& owned) {
    for (const int32_t id : owned) {
        const auto found = std::find(perks.begin(), perks.end(), id);
        if (found != perks.end()) perks.erase(found);
    }
}

}  // namespace

void HykesInGameManager::Init(const tolvi::FixedArray<int32_t>& players, GameMode game_mode,
                              int32_t battle_level) {
    Clear();
    is_init_ = true;
    game_mode_ = game_mode;
    battle_level_ = battle_level;
    for (const int32_t session_id : players) {
        sessions_.push_back(session_id);
        players_.TrySet(session_id, engine::MakeShared<Player>(session_id));
    }
}

void HykesInGameManager::Clear() {
    is_init_ = false;
    current_wave_ = 0;
    for (const int32_t session_id : sessions_) {
        if (Player* player = Find(session_id)) player->perks.Clear();
    }
    sessions_.clear();
    players_.Clear();
}

void HykesInGameManager::AddTo(StateDigest& digest) const {
    for (const int32_t session_id : sessions_) {
        const Player& player = *Find(session_id);
        player.perks.AddTo(digest);
        digest.AddList(player.offer.GetReadOnlyArray());
    }
}

HykesInGameManager::Player* HykesInGameManager::Find(int32_t session_id) const {
    const engine::Shared<Player>* player = players_.TryGetRefValue(session_id);
    return player ? player->Get() : nullptr;
}

tolvi::FixedArray<int32_t> HykesInGameManager::GetHykesIdList(int32_t session_id) const {
    const Player* player = Find(session_id);
    return player ? player->perks.GetHykesIdList() : tolvi::FixedArray<int32_t>();
}

tolvi::FixedArray<int32_t> HykesInGameManager::GetCurrentSelectingHykes(int32_t session_id) const {
    const Player* player = Find(session_id);
    return player ? player->offer.GetReadOnlyArray() : tolvi::FixedArray<int32_t>();
}

// Offers.

bool HykesInGameManager::IsHykesWave(GameMode mode, int32_t battle_level, int32_t wave) {
    if (IsMode(mode, ModeFamily::versus)) return PvpWave(mode, wave) != nullptr;
    const PerkTable* table = TableOf(mode);
    return table && (Table::Instance().*table->has_wave)(WaveId(battle_level, wave));
}

void HykesInGameManager::SetWave(int32_t wave) {
    if (!is_init_ || wave == current_wave_) return;
    current_wave_ = wave;
    const int32_t own_player = BattleUserDBManager::Instance().current_session_id;
    if (!IsHykesWave(game_mode_, battle_level_, wave)) return;
    if (IsMode(game_mode_, ModeFamily::versus)) {
        AutoChooseHykes(pvp_time_to_choose);
        Offer(PvpWave(game_mode_, wave)->percent);
        Show(EVENT_DEFINE::PVP_STATE_SET_TIME, choose_until_.Get());
    } else {
        const auto* row = (Table::Instance().*TableOf(game_mode_)->wave)(WaveId(battle_level_, wave));
        AutoChooseHykes(time_to_choose);
        Offer(FieldOf(row, &GveHykesWaveVO::percent));
    }
    PopupHykes(own_player);
}

void HykesInGameManager::PopupSinglePrologueGuideHykes(std::string_view wave_id) {
    RunInBattle([this, id = std::string(wave_id)] {
        const Table& table = Table::Instance();
        if (!is_init_ || !table.IsSinglePrologueCreateHykes(id)) return;
        AutoChooseHykes(time_to_choose);
        Offer(FieldOf(table.GetSinglePrologueHykesWaveVOByWaveIndex(id), &GveHykesWaveVO::percent));
        PopupHykes(BattleUserDBManager::Instance().current_session_id);
    });
}

// Players without a pool of their own choose from one list: what one has is gone for those behind, and a
// level that a buff forces upon one holds for them too.
void HykesInGameManager::Offer(const std::vector<int32_t>& percent) {
    const int32_t drawn_level = DrawPlace(percent);
    Perks of_all = PerksOfLevel(drawn_level);
    for (const int32_t session_id : sessions_) {
        PlayerInGameVO* state = PlayerInGameManager::GetPlayer(session_id);
        Player& player = *Find(session_id);
        engine::Fixed value;
        if (!state || state->GetBuffValue(TriggerBuffType::ban_hykes, value)) continue;
        int32_t level = drawn_level;
        if (state->GetBuffValue(TriggerBuffType::hykes_force_color, value)) {
            level = value.ToInt();
            of_all = PerksOfLevel(level);
        }
        Perks* own = IsGuided() ? nullptr : state->GetHykesPool(level);
        Perks& perks = own ? *own : of_all;
        TakeOut(perks, player.perks.GetHykesIdList());
        const int32_t more = state->GetBuffValue(TriggerBuffType::add_hykes_select_num).ToInt();
        const int32_t count = std::clamp(usual_offer + more, 0, static_cast<int32_t>(perks.size()));
        const std::vector<int32_t> offer = FakeRandom::NoRepeatRandom(count, perks);
        player.offer.Clear();
        player.offer.AddRange(offer);
        StatisticsManager::Instance().AddHykesShow(session_id, offer);
    }
}

bool HykesInGameManager::IsGuided() const {
    return IsMode(game_mode_, ModeFamily::gve) &&
           FieldOf(LevelCampaignConfigManager::Instance().GetLevelInfo(battle_level_),
                   &LevelInfo::hall_type) == guided_hall;
}

std::vector<int32_t> HykesInGameManager::PerksOfLevel(int32_t level) const {
    const Table& table = Table::Instance();
    if (IsMode(game_mode_, ModeFamily::versus)) return PvpPerks(game_mode_, level);
    if (IsGuided()) return table.GetSinglePrologueHykesIDsByLevel(level);
    const PerkTable* of_mode = TableOf(game_mode_);
    return of_mode ? (table.*of_mode->of_level)(level) : Perks();
}

void HykesInGameManager::PopupHykes(int32_t session_id) const {
    const tolvi::FixedArray<int32_t> offer = GetCurrentSelectingHykes(session_id);
    if (offer.Count() == 0) return;
    ShowLive(EVENT_DEFINE::HYKES_CHOOSE_POP(session_id), std::vector<int32_t>(offer.begin(), offer.end()));
}

// Players who have not chosen by then get one of what is offered at that time. Comes before the offer:
// screens that see one ask how long it stands.
void HykesInGameManager::AutoChooseHykes(int32_t seconds) {
    const int32_t frame = TimeUtils::GetCurrentTimeIndex() + seconds * BATTLE_DEFINE::FRAME_RATE;
    choose_until_ = frame;
    for (const int32_t session_id : PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
        DelayFrameManager::Instance().AddAction(frame, [session_id] { Instance().ChooseFor(session_id); });
    }
}

void HykesInGameManager::ChooseFor(int32_t session_id) {
    Player* player = Find(session_id);
    const tolvi::FixedArray<int32_t> offer = GetCurrentSelectingHykes(session_id);
    if (!player || offer.Count() == 0) return;
    const int32_t hykes_id = offer[FakeRandom::Range(0, offer.Count())];
    Give(session_id, *player, hykes_id);
    player->offer.Clear();
    ShowLive(EVENT_DEFINE::HYKES_CHOSED_POP(session_id), hykes_id);
}

// Perks that players get.

void HykesInGameManager::Give(int32_t session_id, Player& player, int32_t hykes_id) const {
    player.perks.AddHykes(hykes_id);
    StatisticsManager::Instance().SetHykes(session_id, player.perks.GetHykesIdList());
}

int32_t HykesInGameManager::AddHykes(int32_t session_id, int32_t hykes_id) {
    Player* player = Find(session_id);
    if (!player) return 0;
    Give(session_id, *player, hykes_id);
    return 1;
}

Refusal HykesInGameManager::ChooseHykes(int32_t session_id, int32_t hykes_id) {
    Player* player = Find(session_id);
    if (!player) return Refusal::no_such_player;
    if (!player->offer.Contains(hykes_id)) return Refusal::not_on_offer;
    player->offer.Clear();
    Give(session_id, *player, hykes_id);
    return Refusal::none;
}

Refusal HykesInGameManager::TrainChooseHykes(int32_t session_id, int32_t hykes_id) {
    if (IsHasHykes(session_id, hykes_id)) return Refusal::already_there;
    return AddHykes(session_id, hykes_id) ? Refusal::none : Refusal::no_such_thing;
}

Refusal HykesInGameManager::TrainHykesClear(int32_t session_id) {
    Player* player = Find(session_id);
    if (!player) return Refusal::no_such_player;
    player->perks.Clear();
    if (const PlayerInGameVO* state = PlayerInGameManager::GetPlayer(session_id)) state->RefreshScreen();
    return Refusal::none;
}

void HykesInGameManager::TowerInitHykes() {
    for (const int32_t session_id : sessions_) {
        const auto* climber = dynamic_cast<TowerPlayerInGameVO*>(PlayerInGameManager::GetPlayer(session_id));
        if (!climber) continue;
        for (const int32_t hykes_id : climber->buffs) AddHykes(session_id, hykes_id);
    }
}

void HykesInGameManager::PvpFinalRewardCreatHykes(int32_t session_id, int32_t level) {
    Player* player = Find(session_id);
    if (!player || !IsMode(game_mode_, ModeFamily::versus)) return;
    Perks perks = PvpPerks(game_mode_, level);
    TakeOut(perks, player->perks.GetHykesIdList());
    if (perks.empty()) return;
    const int32_t hykes_id = *DrawOne(perks);
    Give(session_id, *player, hykes_id);
    ShowLive(EVENT_DEFINE::FINAL_REWARD_HYKES_SELECT(session_id), hykes_id);
}

}  // namespace game

INSTANCE(game::HykesInGameManager)
