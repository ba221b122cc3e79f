#pragma once

#include <vector>

#include "ui/cosmetics/ornament_chooser_ui.h"

namespace game {

// A row of tabs, each with the ornaments of a kind. A new one marks its tab.
class OrnamentTabsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetPage(OrnamentType page);

  protected:
    struct Tab {
        OrnamentType page;
        Widget<Button> button;
        Widget<OrnamentChooserUI> chooser;
    };
    // The tabs; the first one is open at first.
    virtual std::vector<Tab> Tabs() const = 0;

  private:
    void UpdateUserIconRedDot();
};

// Ornaments for a player's face, and for his place in a room.
class UserRoomOranmentUI final : public OrnamentTabsUI {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Button> btn_icon_frame, btn_room, btn_show, btn_achieve, btn_border, btn_message;
    Widget<UserIconFrameUI> iconFrameUI;
    Widget<UserRoomUI> roomUI;
    Widget<UserRoomShowUI> showUI;
    Widget<UserAchieveUI> uesrAchieveUI;
    Widget<UserBorderUI> borderUI;
    Widget<UserMessageUI> messageUI;

  protected:
    std::vector<Tab> Tabs() const override;
};

// Ornaments behind the player on other screens.
class UserOtherOranmentUI final : public OrnamentTabsUI {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Button> btn_individual_bg, btn_main_bg, btn_visiting_card, btn_name, btn_chat_bg, btn_rank_bg,
        btn_battle_flag;
    Widget<UserIndividualBGUI> individualbgUI;
    Widget<UserMainBGUI> mainbgUI;
    Widget<UserVisitingCardUI> visitingCardUI;
    Widget<UserNameUI> nameUI;
    Widget<UserChatBGUI> chatbgUI;
    Widget<UserRankBGUI> rankbgUI;
    Widget<UserBattleFlagUI> battleFlagUI;

  protected:
    std::vector<Tab> Tabs() const override;
};

}  // namespace game
