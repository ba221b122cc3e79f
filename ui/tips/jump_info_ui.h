#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

struct JumpInfo;

// A way to where something is to be had.
class JumpInfoItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const JumpInfo* jump);

    Widget<Text> desc;
    Widget<Button> btn_jump;

  private:
    void Jump();

    int32_t type_ = 0;
    std::string state_;  // of the game
};

// All of them, below what tells of the thing. Those that lead to something that isn't there aren't shown.
class JumpInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::vector<int32_t>& jump_ids);

    engine::Template<JumpInfoItem> item_template;

  private:
    RowPool<JumpInfoItem> items_;
};

}  // namespace game
