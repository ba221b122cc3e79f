/*
 * Works out which triggers a hero's element cards set off, by matching the cards in their slots
 * against the combo tables. One TriggerList gathers the result in four passes: slot pairs,
 * seasons, elements and accessories. The pair pass also counts pairs by season, and the season
 * pass reads those counts, so it has to come second. The other two passes depend on the cards and
 * tables alone.
 */
#include "app/stores/belongings/element_triggers.h"

#include <algorithm>

#include "config/managers/heroes/element_card_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

// Null both for an empty slot and for a card id without a table entry, so callers need one check
// for the two cases.
const ElementCardVO* CardIn(const ElementCards& cards, int32_t slot) {
    const BattleEditorHeroElementCardVO* card = cards.Find(slot);
    return card ? ElementCardConfigManager::Instance().GetElementCardVO(card->element_card_id) : nullptr;
}

// The highest threshold that is reached and counts.
template <class Counts>
int HighestReached(const std::vector<int32_t>& thresholds, int32_t count, const Counts& counts) {
    // The search runs down from the last step, so the thresholds must ascend. With {2, 4, 6} and a
    // count of 5, step 2 fails and step 1 is the answer. The index is signed because it ends at -1
    // when no step is reached or the list is empty.
    int at = static_cast<int>(thresholds.size()) - 1;
    while (at >= 0 && (count < thresholds[static_cast<size_t>(at)] || !counts(at))) --at;
    return at;
}

class TriggerList {
  public:
    explicit TriggerList(const ElementCards& cards) : cards_(cards) {}

    // Two cards whose slots belong together.
    void AddPairs() {
        for (const ElementCardSlotComboVO& slots : table_.GetSlotCombos()) {
            const ElementCardVO* master = CardIn(cards_, slots.master);
            const ElementCardVO* slave = CardIn(cards_, slots.slave);
            int32_t effect_id = 0;
            if (!master || !slave || !table_.IsComboEffect(master->id, slave->id, effect_id)) continue;
            const ElementCardSlotComboEffectVO* effect = table_.GetSlotComboEffectVO(effect_id);
            if (!effect) continue;
            triggers.push_back(effect->trigger_id);
            // The first number is a colour, the second how many of the two cards must have it. {3,
            // 2} asks for both cards in colour 3, {3, 1} for either. The second trigger comes on
            // top of the first.
            if (effect->card_num.size() >= 2) {
                const int32_t colour = effect->card_num[0];
                const int32_t fitting = (master->color == colour) + (slave->color == colour);
                if (fitting >= effect->card_num[1]) triggers.push_back(effect->trigger_id_two);
            }
            // Only pairs that have an effect get this far, so a pair without one doesn't count for
            // its season.
            ++seasons_[effect->season];
        }
    }

    // What the pairs of a season have together, unless pairs of several seasons have more.
    void AddSeasons() {
        bool is_special = false;
        for (const ElementCardSeasonSpecialComboEffectVO& special : table_.GetSeasonSpecialComboEffecs()) {
            // A condition is a season and the pairs it needs: {2, 3} holds from three pairs of
            // season 2 on. A season without pairs has no entry and fails.
            const auto holds = [&](const std::vector<int32_t>& condition) {
                const int32_t* pairs = seasons_.Find(ItemAt(condition, 0));
                return pairs && *pairs >= ItemAt(condition, 1);
            };
            if (!std::all_of(special.conditions.begin(), special.conditions.end(), holds)) continue;
            triggers.push_back(special.trigger_id);
            is_special = true;
        }
        // Several special effects can apply side by side, but a single one is enough to shut out
        // all the plain season effects.
        if (is_special) return;
        for (const auto& [season, pairs] : seasons_) {
            const ElementCardSeasonComboEffectVO* effect = table_.GetSeasonComboEffectVO(season);
            if (effect && pairs >= effect->num) triggers.push_back(effect->trigger_id);
        }
    }

    // Cards of one element. Where pairs share a slot, its card counts for each.
    void AddElements() {
        for (const ElementCardZhouYiComboVO& element : table_.GetZhouyiCombos()) {
            constexpr int32_t masters = 1;
            int32_t count = 0;
            // Unlike in AddPairs, the other card of the pair may be missing: only the side that
            // the element asks for is looked at.
            for (const ElementCardSlotComboVO& slots : table_.GetSlotCombos()) {
                const ElementCardVO* card =
                    CardIn(cards_, element.site == masters ? slots.master : slots.slave);
                if (card && (card->master_type == element.type || card->slave_type == element.type)) ++count;
            }
            // Only the highest step gives its trigger; the lower ones don't add theirs. The index
            // found in num is used for trigger_id as well, so both lists must run in step.
            const int reached = HighestReached(element.num, count, [](int) { return true; });
            if (reached >= 0) triggers.push_back(ItemAt(element.trigger_id, reached));
        }
    }

    // Cards with two accessories, equal or different ones.
    void AddAccessories() {
        int32_t equal = 0, different = 0;
        for (const auto& [slot, card] : cards_) {
            const BattleEditorHeroAccessoryVO* first = card.accessory_dict.Find(1);
            const BattleEditorHeroAccessoryVO* second = card.accessory_dict.Find(2);
            // A card with only one accessory counts for neither side.
            if (first && second) ++(first->accessory_id == second->accessory_id ? equal : different);
        }
        for (const ElementCardHeroAccessoryEffectVO& effect : table_.GetHeroAccessoryEffects()) {
            constexpr int32_t of_equal_ones = 1;
            // Steps that also need a score are passed over.
            const auto counts = [&](int at) { return ItemAt(effect.score_limit, at) <= 0; };
            // With num {2, 4}, score_limit {0, 50} and a count of 4, step 1 is passed over for its
            // score and step 0 gives the trigger.
            const int reached =
                HighestReached(effect.num, effect.type == of_equal_ones ? equal : different, counts);
            if (reached >= 0) triggers.push_back(ItemAt(effect.trigger_id, reached));
        }
    }

    std::vector<int32_t> triggers;

  private:
    const ElementCardConfigManager& table_ = ElementCardConfigManager::Instance();
    // Only a reference, so the cards must outlive the list.
    const ElementCards& cards_;
    tolvi::OrderedMap<int32_t, int32_t> seasons_;  // how many pairs each has
};

}  // namespace

std::vector<int32_t> GetElementTriggerList(const ElementCards& cards) {
    TriggerList list(cards);
    list.AddPairs();
    list.AddSeasons();
    list.AddElements();
    list.AddAccessories();
    // A member isn't moved implicitly on return, so without std::move the vector would be copied.
    return std::move(list.triggers);
}

}  // namespace game
