#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

struct JumpInfo;

// A way to a place where the item can be had.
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
    std::string state_;            // of the game
    std::optional<int32_t> page_;  // there
};

// The ways to an item, below its description. Those whose state doesn't exist aren't shown.
class JumpInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::vector<int32_t>& jump_ids);

    engine::Template<JumpInfoItem> item_template;

  private:
    RowPool<JumpInfoItem> items_;
};

}  // namespace game
