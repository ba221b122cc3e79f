/*
 * Indexes the anima rows twice, by id and as lists of ids by quality, and answers a quality with
 * the list that InitData filled.
 */
#include "config/managers/heroes/magic_formation_config_manager.h"

namespace game {

void MagicFormationIndex::InitData(const MagicFormationConfigVO& table) {
    anima_dict = LastBy(table.anima, &MagicAnimaVO::id);
    // Ids are appended, so within a quality they keep the order of the table.
    for (const MagicAnimaVO& anima : table.anima) {
        // An anima of another quality makes the table a broken one.
        anima_quality_list.at(static_cast<size_t>(anima.lv)).push_back(anima.id);
    }
}

const std::vector<int32_t>& MagicFormationConfigManager::GetAnimaListByQuality(int32_t quality) const {
    // The method returns a reference, so the empty answer has to outlive the call.
    static const std::vector<int32_t> none;
    const auto& lists = Lookup().anima_quality_list;
    // The sign is tested before the cast, as -1 would become a huge size_t. With three lists, 0 to
    // 2 pass and 3 gives the empty one.
    return quality >= 0 && static_cast<size_t>(quality) < lists.size() ? lists[static_cast<size_t>(quality)]
                                                                       : none;
}

}  // namespace game

INSTANCE(game::MagicFormationConfigManager)
