#pragma once

#include <deque>

#include "app/chat/chat_lists.h"
#include "battle/loop/mode_family.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

// A line with its speaker, and to whom it's said: a friend, the team, or all of a raid; of the system the
// text alone.
class ChatBattleItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ChatLine& line);

    Widget<Text> room_mark_name, player_message;
};

// What is said to the player while he fights, by others and by the system: it passes over the battle, three
// lines at a time, each for ten seconds.
class ChatBattleBGUI : public BasicUIScreen {
  public:
    static constexpr uint32_t modes = ModeFamily::coop;
    static constexpr bool starts_hidden = false;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void AddMessage(const ChatLine& line);
    // Shows the lines again. They hide while the damage to a golden boss is shown in their place.
    void Open() { lines_gob.SetActive(true); }
    void Close();

    Widget<SceneObject> lines_gob;
    engine::Template<ChatBattleItem> item_template;

  private:
    struct Shown {
        ChatLine line;
        double end = 0;  // by the clock's real time
    };
    void ShowLines();

    std::deque<Shown> show_queue_;
    RowPool<ChatBattleItem> rows_;
};

}  // namespace game
