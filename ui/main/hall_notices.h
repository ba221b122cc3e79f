#pragma once

#include <cstddef>
#include <optional>

#include "net/messages/friends_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_icon_item.h"

namespace game {

// Tells how much is new on the player's page, with a button that leads there. It stays until the player has
// looked at it or closed it.
class NewsTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the notice if there is news, else closes it.
    void Follow();
    void Close();
    // Looks anew: meanwhile the player may have seen what was told, and as much may have come again.
    void Renew() { told_.reset(); }

    Widget<Text> tips;
    Widget<Button> btn_open, btn_close;

  protected:
    struct News;
    static const News messages, visitors, fans;
    explicit NewsTipUI(const News& news) : news_(news) {}

  private:
    void OpenPage();

    const News& news_;
    std::optional<size_t> told_;
};

// New messages on the player's board.
class MessageTipUI : public NewsTipUI {
  public:
    MessageTipUI() : NewsTipUI(messages) {}
};
// New visitors of the player's page.
class VisitorTipUI : public NewsTipUI {
  public:
    VisitorTipUI() : NewsTipUI(visitors) {}
};

// New players who follow this one.
class FansTipUI : public NewsTipUI {
  public:
    FansTipUI() : NewsTipUI(fans) {}
};

// Tells for some seconds that a friend has come online.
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

// Holds the notices about other players in the hall.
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
