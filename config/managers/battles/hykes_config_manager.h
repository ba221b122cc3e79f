/*
 * Answers which perks a battle can offer and with what chances, from lists and wave tables kept
 * apart by mode. A caller first finds out whether the wave has an entry, then takes its row of
 * chances, draws a level, gets the perk ids of that level and finally looks up each chosen id with
 * GetHykesDataVODyId. The drawing is left to the caller, and nothing here remembers what was
 * offered before. All steps must use the getters of the same mode, because each reads its own
 * field of the table.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/buffs.h"

namespace game {

// Perks that players choose from during a battle, called hykes. After some waves, a perk level is drawn by
// the chances of the wave, and then perks are offered from those of that level. Each mode has lists of its
// own:
//
//     Get..HykesIDsByLevel           the perks of a level; a list to change as one likes
//     Get..HykesGachaList            those of all levels
//     Is..CreateHykes                whether perks are offered after a wave
//     Get..HykesWaveVOByWaveIndex    the chances after a wave
//
// Waves are named by level and number, as "12_30", but in PVP by their number alone.
class HykesConfigManager : public tolvi::ManifestData<HykesConfigManager, HykesConfigVO> {
  public:
    using Perks = std::vector<int32_t>;

    const HykesDataVO* GetHykesDataVODyId(int32_t id) const { return Data().hykes_config.Find(id); }
    // Goes by the level field of the rows and ignores modes, so the result can differ from a
    // mode's own list for that level.
    std::vector<const HykesDataVO*> GetHykesByLevel(int32_t level) const {
        return AllWhere(Data().hykes_config, &HykesDataVO::level, level);
    }

    // Returned by value, so that a caller can take out perks already offered without changing the
    // table for the next draw. The level is a place in the outer list.
    Perks GetSinglePrologueHykesIDsByLevel(int32_t level) const {
        return ItemAt(Data().tutorial_hykes_gacha_list, level);
    }
    // Asks the same map as the getter below, so true means that the getter finds a row.
    bool IsSinglePrologueCreateHykes(std::string_view wave) const {
        return Data().tutorial_hykes_wave_dict.Has(wave);
    }
    // Many waves may have no entry, and Required expects one, so ask IsSinglePrologueCreateHykes
    // first. The other modes with named waves follow the same order.
    const GveHykesWaveVO* GetSinglePrologueHykesWaveVOByWaveIndex(std::string_view wave) const {
        return Required(Data().tutorial_hykes_wave_dict, wave);
    }

    Perks GetJSKPHykesIDsByLevel(int32_t level) const { return ItemAt(Data().jskp_hykes_gacha_list, level); }
    // The table's own lists by reference, with the level as the outer index; copy them before
    // taking perks out.
    const std::vector<Perks>& GetJSKPHykesGachaList() const { return Data().jskp_hykes_gacha_list; }
    bool IsJSKPCreateHykes(std::string_view wave) const { return Data().jskp_hykes_wave_dict.Has(wave); }
    const GveHykesWaveVO* GetJSKPHykesWaveVOByWaveIndex(std::string_view wave) const {
        return Required(Data().jskp_hykes_wave_dict, wave);
    }

    Perks GetBSYZHykesIDsByLevel(int32_t level) const { return ItemAt(Data().bsyz_hykes_gacha_list, level); }
    bool IsBSYZCreateHykes(std::string_view wave) const { return Data().bsyz_hykes_wave_dict.Has(wave); }
    // Modes with named waves all share the row type GveHykesWaveVO, so code that draws from one
    // can serve the others.
    const GveHykesWaveVO* GetBSYZHykesWaveVOByWaveIndex(std::string_view wave) const {
        return Required(Data().bsyz_hykes_wave_dict, wave);
    }

    Perks GetGveHykesIDsByLevel(int32_t level) const { return ItemAt(Data().gve_hykes_gacha_list, level); }
    const std::vector<Perks>& GetGveHykesGachaList() const { return Data().gve_hykes_gacha_list; }
    // The whole name has to match: "12_3" and "12_30" are different waves.
    bool IsGveCreateHykes(std::string_view wave) const { return Data().gve_hykes_wave_dict.Has(wave); }
    const GveHykesWaveVO* GetGveHykesWaveVOByWaveIndex(std::string_view wave) const {
        return Required(Data().gve_hykes_wave_dict, wave);
    }

    Perks GetRaidHykesIDsByLevel(int32_t level) const { return ItemAt(Data().raid_hykes_gacha_list, level); }
    bool IsRaidCreateHykes(std::string_view wave) const { return Data().raid_hykes_wave_dict.Has(wave); }
    const GveHykesWaveVO* GetRaidHykesWaveVOByWaveIndex(std::string_view wave) const {
        return Required(Data().raid_hykes_wave_dict, wave);
    }

    Perks GetEndlessHykesIDsByLevel(int32_t level) const {
        return ItemAt(Data().endless_hykes_gacha_list, level);
    }
    const std::vector<Perks>& GetEndlessHykesGachaList() const { return Data().endless_hykes_gacha_list; }
    bool IsEndlessCreateHykes(std::string_view wave) const {
        return Data().endless_hykes_wave_dict.Has(wave);
    }
    const GveHykesWaveVO* GetEndlessHykesWaveVOByWaveIndex(std::string_view wave) const {
        return Required(Data().endless_hykes_wave_dict, wave);
    }

    Perks GetMgveHykesIDsByLevel(int32_t level) const { return ItemAt(Data().mgve_hykes_gacha_list, level); }
    bool IsMgveCreateHykes(std::string_view wave) const { return Data().mgve_hykes_wave_dict.Has(wave); }
    const GveHykesWaveVO* GetMgveHykesWaveVOByWaveIndex(std::string_view wave) const {
        return Required(Data().mgve_hykes_wave_dict, wave);
    }

    Perks GetPvpHykesIDsByLevel(int32_t level) const { return ItemAt(Data().pvp_hykes_gacha_list, level); }
    // Numbered waves use HykesWaveVO, a different type from the rows of named waves.
    const HykesWaveVO* GetPvpHykesWaveVOByWaveIndex(int32_t wave) const {
        return Required(Data().pvp_hykes_wave, wave);
    }
    // PVP has no Is..CreateHykes, so this map is the way to see whether a wave has an entry before
    // asking for its row.
    const tolvi::RowMap<int32_t, HykesWaveVO>& GetPvpHykesWaveVODict() const { return Data().pvp_hykes_wave; }

    // Fair PVP has its own perks and its own chances. Take both from the fair getters, or a level
    // drawn by one set of chances is filled from the other set of perks.
    Perks GetPvpFairHykesIDsByLevel(int32_t level) const {
        return ItemAt(Data().fair_pvp_hykes_gacha_list, level);
    }
    const std::vector<Perks>& GetFairPvpHykesGachaList() const { return Data().fair_pvp_hykes_gacha_list; }
    const HykesWaveVO* GetPvpFairHykesWaveVOByWaveIndex(int32_t wave) const {
        return Required(Data().fair_pvp_hykes_wave, wave);
    }
    const tolvi::RowMap<int32_t, HykesWaveVO>& GetPvpFairHykesWaveVODict() const {
        return Data().fair_pvp_hykes_wave;
    }

    // Only the chances are separate here; this class has no perk list under that name.
    const HykesWaveVO* GetAngleAndDemonHykesWaveVOByWaveIndex(int32_t wave) const {
        return Required(Data().angle_and_demon_hykes_wave, wave);
    }
    const tolvi::RowMap<int32_t, HykesWaveVO>& GetAngleAndDemonHykesWaveVODict() const {
        return Data().angle_and_demon_hykes_wave;
    }

    // The blessings of a god.
    Perks GetGveGodBlessGachaList() const { return Data().gve_god_bless_gacha_list; }
    // One flat list for each mode, not split by level, so no level has to be drawn first. It is a
    // copy, as with the perks.
    Perks GetMGveGodBlessGachaList() const { return Data().mgve_god_bless_gacha_list; }
    Perks GetPvpGodBlessGachaList() const { return Data().pvp_god_bless_gacha_list; }
};

}  // namespace game
