#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ui/base/text_dialog.h"

namespace game {

using EndlessRenameName = TextDialog;
using StarMapEndlessRenameName = TextDialog;

// A tab for a page of the star map. Nobles have more pages.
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

// Shows the page in use and its name, and lets the player turn to another one.
class TalentTabs final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetTagData();
    void SetRename() { SetTagData(); }
    // Asks the server for a page; it's shown when the answer is there.
    void GetChoosePageData(int32_t tag_index, int32_t type);
    // Whether the answer about a new page is awaited. Until then the old one is still shown.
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
