/*
 * Gives read access to the tables of random events. The getters for pads go through PadEvent and
 * then pick one field of its row; the others look their row up directly, by PVP level or by the
 * row's own id. A card pool takes two steps: GetCardPool finds the entry for a level,
 * GetCardPoolConfigVO a pool by its id.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/events.h"

namespace game {

// What happens at random in PVP battles: to pads, to equipment, to the pool of cards, and to the whole match.
// PVP levels count from 0.
class RandomEventConfigManager : public tolvi::ManifestData<RandomEventConfigManager, RandomEventConfigVO> {
  public:
    bool GetPvpIsSameEvent(int32_t pvp_level) const {
        // The flag is stored as a number, and just 1 means yes; 0 or 2 alike give false.
        return FieldOf(PadEvent(pvp_level), &PvpDiTaiEventVO::is_same_event) == 1;
    }
    // A reference, unlike the two lists below, so whoever wants to remove entries has to copy it
    // first.
    const std::vector<int32_t>& GetPvpGachaList(int32_t pvp_level) const {
        return FieldOf(PadEvent(pvp_level), &PvpDiTaiEventVO::pvp_gacha_list);
    }
    // These two are copies: a battle removes what it has drawn.
    std::vector<int32_t> GetPvpWaveList(int32_t pvp_level) const {
        return FieldOf(PadEvent(pvp_level), &PvpDiTaiEventVO::pvp_wave_list);
    }
    // The copy includes the inner lists, so drawing from one group leaves the loaded table as it
    // was.
    std::vector<std::vector<int32_t>> GetPvpDitaiGachaList(int32_t pvp_level) const {
        return FieldOf(PadEvent(pvp_level), &PvpDiTaiEventVO::pvp_ditai_gacha_list);
    }
    const DiTaiEventDataConfigVO* GetDiTaiEventConfigVO(int32_t ditai_event_id) const {
        return Required(Data().ditai_event_config, ditai_event_id);
    }
    const ExclusiveEquipmentEventVO* GetPvpExclusiveEquipEvent(int32_t pvp_level) const {
        return Required(Data().pvp_exclusive_equipment_event, pvp_level);
    }
    const CardPoolEvent* GetCardPool(int32_t pvp_battle_level) const {
        return Required(Data().card_pool_event, pvp_battle_level);
    }
    const CardPoolConfigDataVO* GetCardPoolConfigVO(int32_t card_pool_id) const {
        return Required(Data().card_pool_config, card_pool_id);
    }
    const RandomConfigDataVO* GetRandomConfigDataVO(int32_t event_id) const {
        return Required(Data().random_event_config, event_id);
    }
    // Counts rows, while GetRandomConfigDataVO takes an id. A number below this count is sure to
    // be an id only if the ids run from 0 without gaps.
    int32_t GetRandomConfigLength() const { return static_cast<int32_t>(Data().random_event_config.Count()); }

  private:
    // The one place where the four pad getters look up their row, so they agree on how a level is
    // matched.
    const PvpDiTaiEventVO* PadEvent(int32_t pvp_level) const {
        return Required(Data().pvp_ditai_event, pvp_level);
    }
};

}  // namespace game
