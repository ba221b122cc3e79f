#include "tools/local_server/tower/climb_map.h"

#include <vector>

#include "config/managers/lookup.h"
#include "tools/local_server/tower/luck.h"

namespace game {

namespace {

template <class Records>
const auto* At(const Records& lists, int32_t difficulty) {
    const auto place = static_cast<size_t>(difficulty - 1);
    return difficulty >= 1 && place < lists.size() ? &lists[place] : nullptr;
}

}  // namespace

ClimbMap::ClimbMap(TowerRecord& record, const TowerConfigVO& table)
    : record_(record), climb_(record.climb), table_(table) {
    of_teams_.InitData(table);
}

const tolvi::Rows<TowerNextStepPathVO>* ClimbMap::Nodes() const {
    const bool is_alone = record_.place == TowerRecord::alone;
    return At(is_alone ? table_.next_step_path : of_teams_.team_next_step_path, climb_.difficulty);
}

const TowerNextStepPathVO* ClimbMap::NodeAt(int32_t chapter, int32_t node) const {
    const auto* nodes = Nodes();
    if (!nodes) return nullptr;
    for (const TowerNextStepPathVO& row : *nodes) {
        if (row.chapter == chapter && row.choose_id == node) return &row;
    }
    return nullptr;
}

bool ClimbMap::HasFloor(int32_t chapter, int32_t floor) const {
    const auto* nodes = Nodes();
    if (!nodes) return false;
    for (const TowerNextStepPathVO& row : *nodes) {
        if (row.chapter == chapter && row.level == floor) return true;
    }
    return false;
}

const TowerLevelTypeVO* ClimbMap::NodeOf(int32_t chapter, int32_t node, int32_t type) const {
    const auto* rows = At(table_.level_type, climb_.difficulty);
    if (!rows) return nullptr;
    for (const TowerLevelTypeVO& row : *rows) {
        if (row.chapter == chapter && row.choose_id == node && row.level_type == type) return &row;
    }
    return nullptr;
}

int32_t ClimbMap::Argument(size_t place) const {
    const S2C_IntArrHolder* history = climb_.step_choose_history.Find(record_.node_chapter);
    if (!history || history->int_arr.empty()) return 0;
    const TowerLevelTypeVO* row =
        NodeOf(record_.node_chapter, history->int_arr.back(), climb_.current_event.event_type);
    return row && place < row->args.size() ? row->args[place] : 0;
}

// Draws the nodes of this floor, the next one and the last one of the chapter, which is all that the player
// sees.
void ClimbMap::Reveal(int32_t chapter, int32_t floor, tolvi::OrderedMap<int32_t, int32_t>& revealed) {
    const auto* rows = At(table_.level_type, climb_.difficulty);
    const auto* nodes = Nodes();
    if (!rows || !nodes) return;
    Luck luck(record_.luck);
    tolvi::OrderedMap<int32_t, int32_t>& known = climb_.all_step_events[chapter].chapter_all_step_events;
    for (const TowerNextStepPathVO& node : *nodes) {
        const bool is_near = node.level == floor || node.level == floor + 1;
        const bool is_last = !HasFloor(chapter, node.level + 1);
        if (node.chapter != chapter || !(is_near || is_last) || known.Has(node.choose_id)) continue;
        std::vector<int32_t> types, weights;
        for (const TowerLevelTypeVO& row : *rows) {
            if (row.chapter != chapter || row.choose_id != node.choose_id) continue;
            types.push_back(row.level_type);
            weights.push_back(row.type_weight);
        }
        const int32_t type = luck.DrawId(types, weights);
        if (type < 0) continue;
        revealed[node.choose_id] = type;
        known[node.choose_id] = type;
    }
}

bool ClimbMap::LeadsTo(int32_t node) const {
    const TowerNextStepPathVO* next = NodeAt(climb_.chapter, node);
    if (!next || next->level != climb_.chapter_level + 1) return false;
    if (climb_.chapter_level == 0) return true;
    const S2C_IntArrHolder* history = climb_.step_choose_history.Find(climb_.chapter);
    const TowerNextStepPathVO* here =
        history && !history->int_arr.empty() ? NodeAt(climb_.chapter, history->int_arr.back()) : nullptr;
    return here && Has(here->next_step_path, node);
}

bool ClimbMap::IsLastNode() const {
    return record_.node_chapter == climb_.chapter && !HasFloor(climb_.chapter, climb_.chapter_level + 1);
}

}  // namespace game
