/*
 * Plans the random event of a duel at its start and carries it out as the battle runs. Init draws
 * all that the event needs: either an offer to vote on, or a plan of what comes in which wave.
 * Votes lead to a single decision, made when everybody has voted or when the time is up. Plans
 * wait until SetWave names their wave, and the next FrameUpdate hands them to the players and
 * removes them. Offer, votes and decision also go into the state digest.
 */
#include "battle/modes/pvp_random_events.h"

#include <algorithm>

#include "battle/combat/effect_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/pvp_players.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/battles/random_event_config_manager.h"

namespace game {

using Type = GameRandomEventType;
using tolvi::FakeRandom;

namespace {

// A session that isn't among the sites gets their count, one past the last seat.
size_t SeatOf(int32_t session_id) {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    return static_cast<size_t>(std::find(sites.begin(), sites.end(), session_id) - sites.begin());
}

// Some of them in random order, as many as there are.
std::vector<int32_t> DrawSome(size_t count, const std::vector<int32_t>& items) {
    // The smaller of the two numbers, because no item may be drawn twice: 4 wanted out of 3 gives
    // 3.
    return FakeRandom::NoRepeatRandom(static_cast<int32_t>(std::min(count, items.size())), items);
}

}  // namespace

void PvpRandomEventsManager::Init(int32_t battle_level, const tolvi::FixedArray<int32_t>& players,
                                  Type type) {
    constexpr size_t blessings_on_offer = 4;
    // Has to come before `sessions_` is replaced, since Clear uses the old sessions to empty their
    // blessings.
    Clear();
    type_ = type;
    battle_level_ = battle_level;
    sessions_ = players;
    switch (type) {
        case Type::god_bless:
            // Each player gets his blessing now, while the vote is still open. Decide relies on
            // that and doesn't check for a missing one.
            for (const int32_t session_id : players) {
                blessings_.TrySet(session_id, engine::MakeShared<HykesInGameVO>(session_id));
            }
            return offer_.Set(
                DrawSome(blessings_on_offer, HykesConfigManager::Instance().GetPvpGodBlessGachaList()));
        case Type::card_pool: {
            const CardPoolEvent* event = RandomEventConfigManager::Instance().GetCardPool(battle_level);
            // One whole list of cards is drawn and becomes the offer. If there is none, the offer
            // is empty: every vote is refused and FrameUpdate never decides.
            const std::vector<int32_t>* drawn = DrawOne(FieldOf(event, &CardPoolEvent::card_pool));
            return offer_.Set(drawn ? *drawn : std::vector<int32_t>());
        }
        case Type::exclusive_equipment:
            return PlanExclusiveEquipment();
        case Type::ditai_buff:
            return PlanPadEvents();
        case Type::none:
        case Type::angle_and_demon:
        case Type::jing_dian_2:
            return;
    }
}

void PvpRandomEventsManager::PlanExclusiveEquipment() {
    const ExclusiveEquipmentEventVO* event =
        RandomEventConfigManager::Instance().GetPvpExclusiveEquipEvent(battle_level_);
    if (!event) return;
    for (size_t place = 0; place < event->wave_list.size(); ++place) {
        // Wave and colour belong together by their place in the two lists. If a wave is listed
        // twice, the later colour stays.
        hero_colours_[event->wave_list[place]] = ItemAt(event->hero_color_list, place);
    }
}

// Each player has the same pads in his own part of the field.
void PvpRandomEventsManager::PlanPadEvents() {
    const RandomEventConfigManager& config = RandomEventConfigManager::Instance();
    const std::vector<int32_t> waves = config.GetPvpWaveList(battle_level_);
    std::vector<int32_t> drawn, all;
    // Either one event serves all waves, or one is drawn for each wave. These draws don't depend
    // on each other, so the same event can come up again.
    for (size_t count = config.GetPvpIsSameEvent(battle_level_) ? 1 : waves.size(); count > 0; --count) {
        const int32_t* event_id = DrawOne(config.GetPvpGachaList(battle_level_));
        if (event_id) drawn.push_back(*event_id);
    }
    const std::vector<std::vector<int32_t>> pads = config.GetPvpDitaiGachaList(battle_level_);
    // Pads are drawn from the first seat's list only. What the other players get is the pad at the
    // same place in their own lists.
    const std::vector<int32_t> of_first = ItemAt(pads, 0);
    const std::vector<int32_t> chosen = DrawSome(waves.size(), of_first);
    // Ends with the shorter of waves and pads: with 5 waves and 3 pads, the last two waves bring
    // nothing.
    for (size_t place = 0; place < chosen.size() && !drawn.empty(); ++place) {
        // If the first seat has pads 11, 12 and 13 and 13 was chosen, this is 2, and the player in
        // seat 1 gets `pads[1][2]`.
        const auto pad = std::find(of_first.begin(), of_first.end(), chosen[place]) - of_first.begin();
        PadEvent& event = pad_events_[waves[place]];
        // Wraps around, so a single drawn event is used for every wave.
        event.event_id = drawn[place % drawn.size()];
        const DiTaiEventDataConfigVO* row = config.GetDiTaiEventConfigVO(event.event_id);
        for (const int32_t session_id : sessions_) {
            // Looked up by seat but stored in the order of `sessions_`. FrameUpdate reads them
            // back by that order, so the two loops have to agree.
            event.pads.push_back(ItemAt(ItemAt(pads, SeatOf(session_id)), pad));
            Show(EVENT_DEFINE::BATTLE_PLAY_DITAI_EFFECT, event.pads.back(),
                 FieldOf(row, &DiTaiEventDataConfigVO::effect), waves[place]);
        }
        if (!Has(all, event.event_id)) all.push_back(event.event_id);
    }
    pad_event_ids_.Set(std::move(all));
}

// Gives nothing out itself: FrameUpdate looks up this wave in the plans.
void PvpRandomEventsManager::SetWave(int32_t wave) {
    current_wave_ = wave;
    if (Is(Type::ditai_buff)) Show(EVENT_DEFINE::DITAI_BUFF_EFFECT_UPDATE_WAVE, wave);
}

// What a wave brings, it brings once.
void PvpRandomEventsManager::FrameUpdate() {
    // If all have voted earlier, Decide finds the decision made and returns at once.
    if (!offer_.Get()->empty() && TimeUtils::GetCurrentTimeIndex() == time_to_vote) Decide();
    const auto* players = PlayerInGameManager::Instance();
    // Taking the entry out of the map is what makes it happen once. The frames that follow in the
    // same wave find nothing.
    if (const auto colour = hero_colours_.extract(current_wave_)) {
        for (const int32_t session_id : sessions_) {
            auto* player = players->GetPlayerInGameVO<PvpPlayerInGameVO>(session_id);
            if (player) player->RandomEventAddExclusiveEquip(colour.mapped());
        }
    }
    if (const auto event = pad_events_.extract(current_wave_)) {
        for (int32_t place = 0; place < sessions_.Count(); ++place) {
            auto* player = players->GetPlayerInGameVO<PvpPlayerInGameVO>(sessions_[place]);
            if (player)
                player->RandomEventAddDiTaiBuff(event.mapped().event_id, ItemAt(event.mapped().pads, place));
        }
    }
}

// Refuses in this order: another event, a stranger, then a vote that comes after the decision or
// for something that isn't offered. A second vote replaces the first, so the number of votes is
// the number of players who have voted.
Refusal PvpRandomEventsManager::Vote(Type type, int32_t session_id, int32_t option) {
    if (!Is(type)) return Refusal::not_in_this_mode;
    if (!sessions_.Contains(session_id)) return Refusal::no_such_player;
    if (decision_ != undecided || !Has(*offer_.Get(), option)) return Refusal::not_on_offer;
    votes_.Change([&](auto& votes) { votes[session_id] = option; });
    ShowLive(type == Type::god_bless ? EVENT_DEFINE::GOD_BLESS_CHOOSE_ITEM(option)
                                     : EVENT_DEFINE::PVP_CARD_POOL_CHOOSE_ITEM(option),
             session_id);
    // Only players of this duel get this far, so equal sizes mean that nobody is missing.
    if (votes_.Get()->size() == sessions_.size()) Decide();
    return Refusal::none;
}

// One vote of all is drawn, so two for the same have twice the chance.
void PvpRandomEventsManager::Decide() {
    if (decision_ != undecided) return;
    std::vector<int32_t> candidates;
    const auto votes = votes_.Get();
    // Goes by the order of `sessions_`. Votes 5, 5 and 7 give three candidates, and 5 is drawn in
    // two cases out of three. Who hasn't voted adds none.
    for (const int32_t session_id : sessions_) {
        const auto vote = votes->find(session_id);
        if (vote != votes->end()) candidates.push_back(vote->second);
    }
    // If nobody has voted, the whole offer is drawn from.
    if (candidates.empty()) candidates = *offer_.Get();
    const int32_t* drawn = DrawOne(candidates);
    if (!drawn) return;
    // From here on Vote refuses, and another call of Decide does nothing.
    decision_ = *drawn;
    if (Is(Type::god_bless)) {
        for (const int32_t session_id : sessions_) (*blessings_.TryGetRefValue(session_id))->AddHykes(*drawn);
        return ShowLive(
            EVENT_DEFINE::GOD_BLESS_CHOSED_POP(BattleUserDBManager::Instance().current_session_id), *drawn);
    }
    EVENT_DEFINE::PVP_CARD_POOL_CHOSED.Raise(*drawn);
    ShowLive(EVENT_DEFINE::PVP_CARD_POOL_CHOSED_POP(BattleUserDBManager::Instance().current_session_id),
             *drawn);
}

std::vector<int32_t> PvpRandomEventsManager::Offer(Type type) const {
    return Is(type) ? *offer_.Get() : std::vector<int32_t>();
}

tolvi::FixedArray<int32_t> PvpRandomEventsManager::GetHykesIdList(int32_t session_id) const {
    const engine::Shared<HykesInGameVO>* blessing = blessings_.TryGetRefValue(session_id);
    return blessing ? (*blessing)->GetHykesIdList() : tolvi::FixedArray<int32_t>();
}

std::vector<int32_t> PvpRandomEventsManager::GetCardPoolIds() const {
    return Is(Type::card_pool) ? std::vector<int32_t>{decision_} : std::vector<int32_t>();
}

std::vector<int32_t> PvpRandomEventsManager::GetDitaiEventIds() const {
    return *pad_event_ids_.Get();
}

// The battle level itself is the id of the row.
std::vector<int32_t> PvpRandomEventsManager::GetExclusiveEquipmentIds() const {
    return Is(Type::exclusive_equipment) ? std::vector<int32_t>{battle_level_} : std::vector<int32_t>();
}

void PvpRandomEventsManager::Clear() {
    // Needs `sessions_` and `blessings_` as they were, so it comes before both are emptied.
    for (const int32_t session_id : sessions_) {
        if (const auto* blessing = blessings_.TryGetRefValue(session_id)) (*blessing)->Clear();
    }
    type_ = Type::none;
    battle_level_ = 0;
    sessions_ = {};
    current_wave_ = 0;
    offer_.Set({});
    votes_.Set({});
    decision_ = undecided;
    blessings_.Clear();
    hero_colours_.clear();
    pad_events_.clear();
    pad_event_ids_.Set({});
}

void PvpRandomEventsManager::AddTo(StateDigest& digest) const {
    // Of the plans only the sizes count. They shrink as waves take their entries, so a wave handed
    // out in one state and not in the other shows up.
    digest.AddAll(type_, decision_, hero_colours_.size(), pad_events_.size());
    digest.AddList(*offer_.Get());
    for (const auto& [session_id, vote] : *votes_.Get()) digest.AddAll(session_id, vote);
}

}  // namespace game

INSTANCE(game::PvpRandomEventsManager)
