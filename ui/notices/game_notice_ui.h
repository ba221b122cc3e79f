#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "config/records/downloads.h"
#include "engine/templates/fields.h"
#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"

namespace game {

// The tabs of the announcements.
enum class GameNoticePage : int32_t { NONE = -1, SYSTEM = 1, ACTIVITY = 2, UPDATE = 3, GAMEINFO = 4 };

class GameNoticeUI;

class GameNoticeMenuItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void SetData(const GameNoteMenuCustomConfigVO& entry);

    Widget<GameNoticeUI> noticeUI;
    Widget<Text> txt_menu_name;
    std::array<Widget<Picture>, 2> type_gob;  // a mark for each kind; the first are pinned
    Widget<SceneObject> redpoint_gob;
    Widget<Button> btn_menu;

  private:
    void OnSelect(int32_t id, const std::string& url);
    void OnRead(int32_t id);

    GameNoteMenuCustomConfigVO menu_data_;
};
struct GameNoticeMenuListAdapter : ListOf<GameNoteMenuCustomConfigVO, GameNoticeMenuItem> {};

// A picture of a notice; a touch may open a web page.
class GameNoticeBanner : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Sets the address of that page; does nothing for an invalid one.
    void JumpUrl(const std::string& url);

    Widget<Picture> raw_image;
    Widget<Button> btn_jump;

  private:
    std::string goto_url_;
};
using GameNoticeListAdapter = RowPool<GameNoticeBanner>;

// An open notice: its pictures, or its text if it has none.
class GameNoticeInfo : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnHide() override;

    void SetData(const GameNoteCustomConfigVO& notice);
    void SetNull();

    Widget<Text> title_text;
    Widget<engine::ScrollView> scrollRect;
    Widget<Text> content_text;
    engine::Template<GameNoticeBanner> raw_template;

  private:
    void ShowBanner(GameNoticeBanner& banner, const std::string& address, const std::string& goto_url);
    void TakeAnswer(int64_t notice);

    RowPool<GameNoticeBanner> rawimg_list_;
    size_t awaited_ = 0;  // pictures
    int64_t shown_ = 0;   // pictures of an earlier notice don't count
};

// The window with all announcements.
class GameNoticeUI : public BasicUIScreen {
  public:
    static constexpr int32_t pinned = 1;  // the type of entries that stand above the others

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void Close();
    int32_t CurrentId() const { return current_id_; }  // of the notice that is read

    Widget<Button> btn_close, btn_type_system, btn_type_activity, btn_type_update, btn_type_gameinfo;
    std::array<Widget<SceneObject>, 4> redpoint_gob;  // on each tab
    Widget<GameNoticeMenuListAdapter> menulistAdapter;
    Widget<SceneObject> none_gob;
    Widget<Text> none_text, missing_text;  // why there is nothing to read
    Widget<GameNoticeInfo> noteInfo;
    Widget<SceneObject> load_gob;

  private:
    void OnMenu();
    void ShowRedPoints();
    void OnRead(int32_t) { ShowRedPoints(); }
    void SetPage(GameNoticePage page);
    void UpdateMenu();
    void ShowNone(bool is_shown, bool is_missing);
    void SetNoteInfo(int32_t id, const std::string& url);
    void OnNotice(int32_t id);
    void Read(const GameNoteCustomConfigVO& notice);
    void OnLoaded();

    GameNoticePage current_page_ = GameNoticePage::NONE;
    int32_t current_id_ = -1;
};

}  // namespace game
