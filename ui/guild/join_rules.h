#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/ui/drop_down.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The rules for joining a guild: in which way, and from which level on of the player's heroes and of himself.
// They are ids of the table, in this order; a guild without rules has the first one of each kind.
struct JoinRules {
    static std::vector<int32_t> IdsOf(const std::vector<int32_t>& own);

    // The rule in words; empty for an id that the table doesn't know.
    static std::string Way(int32_t join_condition);
    static std::string HeroLevel(const std::vector<int32_t>& own);
    static std::string PlayerLevel(const std::vector<int32_t>& own);
    static std::string All(int32_t join_condition, const std::vector<int32_t>& own);  // each on a line
};

// The form with which a leader chooses the rules.
class JoinRulesForm : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void SetData(int32_t join_condition, const std::vector<int32_t>& rules);
    int32_t JoinCondition() const { return player_dropdown->Value() + 1; }
    std::vector<int32_t> Rules() const;

    Widget<engine::DropDown> player_dropdown, herolevel_dropdown, playlevel_dropdown;

  private:
    std::vector<int32_t> herolevel_id_list_, playlevel_id_list_;  // ids in the order of the options
};

}  // namespace game
