#pragma once

#include "ui/notices/game_notice_ui.h"

namespace game {

// A notice with its title.
class GameUpdateNoticeItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const GameNoteMenuCustomConfigVO& entry);

    Widget<Text> title_text;
    Widget<GameNoticeInfo> noteInfo;

  private:
    void OnNotice(int32_t id);

    int32_t id_ = -1;
};
struct NoticePageViewAdapter : ListOf<GameNoteMenuCustomConfigVO, GameUpdateNoticeItem> {};

// Pages about what is new in the game, to read while the start downloads.
class GameUpdateNoticeUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStart() override;
    void OnShow() override;

    // Opens as soon as there is something to read.
    void Open();
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> card_gob, pages_gob;
    Widget<Button> left_button, right_button;

  private:
    void OnMenu();
    void Fill();
    void TurnTo(int page);
    void NoticeChange(int page);

    Widget<NoticePageViewAdapter> notice_page_view_adapter_;
    std::vector<GameNoteMenuCustomConfigVO> notelist_;
    int index_ = 0;
};

}  // namespace game
