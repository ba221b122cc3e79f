#pragma once

#include <cstddef>

#include "net/messages/friends.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_icon_item.h"

namespace game {

// Something new waits on the player's page: how much, and the way there. It's there until the player has
// looked at it or sent it away.
class NewsTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens or closes it, as there is news or not.
    void Follow();
    void Close();

    Widget<Text> tips;
    Widget<Button> btn_open, btn_close;

  protected:
    struct News;
    static const News messages, visitors, fans;
    explicit NewsTipUI(const News& news) : news_(news) {}

  private:
    void OpenPage();

    const News& news_;
    size_t told_ = 0;
};

// On the player's message board.
class MessageTipUI : public NewsTipUI {
  public:
    MessageTipUI() : NewsTipUI(messages) {}
};
// Players who have looked at the page.
class VisitorTipUI : public NewsTipUI {
  public:
    VisitorTipUI() : NewsTipUI(visitors) {}
};

// Players who follow him.
class FansTipUI : public NewsTipUI {
  public:
    FansTipUI() : NewsTipUI(fans) {}
};

// A friend has come online, for some seconds.
class OnlineRemindUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open(const S2C_OnlineRemind& remind);
    void Close();

    Widget<PlayerIconItem> iconItem;
    Widget<Text> player_name;
    Widget<Button> chat_button, close_button;

  private:
    PlayerCard card_;
    float close_time_ = 0;  // seconds
};

// What others have to do with the player while he stands in the hall.
class MainBattleUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<MessageTipUI> messageTipUI;
    Widget<VisitorTipUI> visitorTipUI;
    Widget<FansTipUI> fansTipUI;
    Widget<OnlineRemindUI> online_remind_ui;
};

}  // namespace game
