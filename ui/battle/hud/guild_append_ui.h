#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Members of one guild who fight side by side hit harder: shows by how much. Hidden without another member.
class GuildAppendUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> guild_append;
    Widget<SceneObject> guild_append_tip;
    Widget<Text> guild_append_tip_desc;
    Widget<Button> guild_append_top_close;

  private:
    void InitGuildAppend();
};

}  // namespace game
