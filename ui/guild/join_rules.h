#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/ui/drop_down.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Who may join a guild: in which way, and from which levels on of his heroes and of himself. The rules are
// ids of the table, in this order; a guild that has named none has the first of each kind.
struct JoinRules {
    static std::vector<int32_t> IdsOf(const std::vector<int32_t>& own);

    // Nothing for what the table doesn't know.
    static std::string Way(int32_t join_condition);
    static std::string HeroLevel(const std::vector<int32_t>& own);
    static std::string PlayerLevel(const std::vector<int32_t>& own);
    static std::string All(int32_t join_condition, const std::vector<int32_t>& own);  // each on a line
};

// Lets a leader choose them.
class JoinRulesForm : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void SetData(int32_t join_condition, const std::vector<int32_t>& rules);
    int32_t JoinCondition() const { return player_dropdown->Value() + 1; }
    std::vector<int32_t> Rules() const;

    Widget<engine::DropDown> player_dropdown, herolevel_dropdown, playlevel_dropdown;

  private:
    std::vector<int32_t> herolevel_id_list_, playlevel_id_list_;  // as the options stand
};

}  // namespace game
