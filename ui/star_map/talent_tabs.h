#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ui/base/text_dialog.h"

namespace game {

using EndlessRenameName = TextDialog;
using StarMapEndlessRenameName = TextDialog;

// A page of the star map, which nobles have more of.
class EndlessTagItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::string& name, int32_t tag_index, int32_t used_knowledge_index);
    void ClickInfo();

    int32_t tag_index = 0;

    Widget<Button> infoButton;
    Widget<SceneObject> selectTag, lockTag;
    Widget<Text> tag_name;
};

// Which page is in use, and what it's called.
class TalentTabs final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetTagData();
    void SetRename() { SetTagData(); }
    // Asks the server for the page; what it answers is drawn.
    void GetChoosePageData(int32_t tag_index, int32_t type);
    // Until it has answered, what is seen isn't the page that the player wants.
    bool IsTurning() const { return !btn_tag->Interactable(); }

    Widget<Button> btn_tag, btn_tag_bg, rename_button;
    Widget<Text> current_tag_text;
    Widget<SceneObject> panel_tag_gob;
    std::array<Widget<EndlessTagItem>, 3> tagItemList;
    Widget<TextDialog> renameName;

  private:
    void OnClickTag();
    void OnClicktagClose();
    void OpenRename();
};

}  // namespace game
