#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/stores/player/user_current_db_vo.h"
#include "engine/templates/fields.h"
#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

// The conditions for the levels of one chapter.
class ChapterHelpItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const ChapterInfo& chapter);

    Widget<Text> chapterName, leveltext;
};

// The conditions for the levels of all chapters.
class LevelLockHelpUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Text> all_level;
    Widget<engine::ScrollView> info_parent;
    engine::Template<ChapterHelpItem> chapter_template;

  private:
    RowPool<ChapterHelpItem> chapters_;
};

// What is missing for a closed level: conditions that are met are green, others red.
class LevelUnLockInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    // Shows the conditions for a level of the abyss.
    void OpenEndless(int32_t level);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Text> titletext, unlock, all_level;

  private:
    void Show(std::string_view title, const std::string& conditions);
};

}  // namespace game
