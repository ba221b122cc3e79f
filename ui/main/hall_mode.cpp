#include "ui/main/hall_mode.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <utility>

#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"
#include "ui/main/next_mode.h"

namespace game {

namespace {

// The cards of all modes that this build has.
std::vector<const HallMode*> AllCards() {
    std::vector<const HallMode*> cards;
    for (const Feature* feature : Features()) {
        for (const BattleMode& mode : feature->modes) {
            if (mode.card && (HasState(mode.card->state) || FindBattle(mode.card->battle)))
                cards.push_back(mode.card);
        }
    }
    std::ranges::stable_sort(cards, {}, &HallMode::order);
    return cards;
}

bool IsOpenAt(int32_t function, int32_t level) {
    const PlayerConfigManager& players = PlayerConfigManager::Instance();
    return Store<CampaignProgress>().IsOpenSpecialChannel ? players.GetIsChannelOpenFunction(function, level)
                                                          : players.GetIsOpenFunction(function, level);
}

constexpr HallMode all_modes_card{.order = 1000,
                                  .state = "GAME_STATE_MODES",
                                  .name = "HALL_ALL_MODES",
                                  .note = "HALL_ALL_MODES_NOTE",
                                  .landscape = "backdrop/season",
                                  .icon = "compass",
                                  .color = engine::Hex(0xc8d4e4)};

std::string VisitKey(const HallMode& mode) {
    return engine::Concat("hall_visited_", Store<UserCurrentDBVO>().session_id, '_', mode.function);
}
int32_t LastVisit(const HallMode* mode) {
    return engine::Preferences::Shared().GetInt(VisitKey(*mode), 0);
}

}  // namespace

std::vector<const HallMode*> HallMode::Open() {
    std::vector<const HallMode*> cards = AllCards();
    std::erase_if(cards, [](const HallMode* mode) {
        return !IsOpenAt(mode->function, Store<UserCurrentDBVO>().level);
    });
    const auto is_over = [](const HallMode* mode) { return mode->is_left && !mode->is_left(); };
    // Modes that the player has finished are left out, unless nothing else is left: he needs battles to reach
    // the level of the next mode.
    if (!std::ranges::all_of(cards, is_over)) std::erase_if(cards, is_over);
    return cards;
}

std::vector<const HallMode*> HallMode::Closed() {
    std::vector<const HallMode*> cards = AllCards();
    std::erase_if(
        cards, [](const HallMode* mode) { return IsOpenAt(mode->function, Store<UserCurrentDBVO>().level); });
    return cards;
}

const HallMode* NextMode() {
    std::vector<const HallMode*> cards = HallMode::Open();
    std::erase_if(cards, [](const HallMode* mode) { return mode->WhyOff() != nullptr; });
    if (cards.empty()) return nullptr;
    const HallMode* first = cards.front();
    return first->is_left && first->is_left() ? first : *std::ranges::max_element(cards, {}, LastVisit);
}

// First the modes that are due today, then up to two new ones, then those that the player has used last.
std::vector<const HallMode*> HallMode::OfHall(size_t most) {
    std::vector<const HallMode*> cards = Open();
    if (cards.size() <= most) return cards;
    int32_t new_ones = 0;
    const auto rank = [&](const HallMode* mode) {
        constexpr int32_t due = std::numeric_limits<int32_t>::max(), unseen = due - 1, most_new = 2;
        if ((mode->is_due && mode->is_due()) || mode->HasReward()) return due;
        return mode->IsNew() && ++new_ones <= most_new ? unseen : LastVisit(mode);
    };
    std::vector<std::pair<int32_t, const HallMode*>> ranked;
    for (const HallMode* mode : cards) ranked.emplace_back(rank(mode), mode);
    std::ranges::stable_sort(ranked, std::greater(), &std::pair<int32_t, const HallMode*>::first);
    cards.clear();
    for (size_t i = 0; i < most - 1; ++i) cards.push_back(ranked[i].second);
    std::ranges::stable_sort(cards, {}, &HallMode::order);
    cards.push_back(&all_modes_card);
    return cards;
}

const HallMode* HallMode::To(std::string_view state) {
    if (state == all_modes_card.state) return &all_modes_card;
    const std::vector<const HallMode*> cards = AllCards();
    const auto card = std::ranges::find(cards, state, &HallMode::state);
    return card == cards.end() || !HasState(state) ? nullptr : *card;
}

bool HallMode::IsClosed(std::string_view state) {
    const HallMode* mode = To(state);
    return mode && !IsOpenAt(mode->function, Store<UserCurrentDBVO>().level);
}

std::string HallMode::Name() const {
    return TextOf(name);
}

std::string HallMode::WhenItOpens() const {
    return TextOf(PlayerConfigManager::Instance().GetIsOpenFunctionTips(function));
}

std::string HallMode::Progress() const {
    const std::string reached = progress ? progress() : std::string();
    return reached.empty() ? TextOf(note) : reached;
}

void HallMode::AskProgress() {
    for (const HallMode* mode : Open()) {
        if (mode->ask_progress) mode->ask_progress();
    }
}

// A mode that opened several levels ago isn't new, even if this device has no visit stored: the player may
// come from another device.
bool HallMode::IsNew() const {
    constexpr int32_t levels = 3;
    const int32_t level = Store<UserCurrentDBVO>().level;
    return IsOpenAt(function, level) && !IsOpenAt(function, level - levels) &&
           !engine::Preferences::Shared().Has(VisitKey(*this));
}

void HallMode::Visit() const {
    const auto now = static_cast<int32_t>(Server::Now() / 1000);
    engine::Preferences::Shared().SetInt(VisitKey(*this), now);
}

}  // namespace game
