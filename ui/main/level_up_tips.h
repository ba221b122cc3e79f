#pragma once

#include <array>
#include <cstdint>

#include "engine/ui/scroll_view.h"
#include "net/messages/account_records.h"
#include "ui/rewards/reward_icons.h"
#include "ui/tutorial/pointing_hand.h"

namespace game {

struct AnyUpPopData;

// Shows the next message about the player's growth: a new level, or something that has opened. The next one
// comes when this one is closed, and all wait while rewards are shown. Returns whether there was one.
bool ShowPopTips();
// Called after a battle, which may have opened the hard variant of a chapter.
void CheckAnyUpPop();

// Base of the pop-ups about the player's growth.
class GrowthTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr bool outlives_pages = true;

    enum class Goal : int32_t { Hall = 0, Ranks = 1 };  // of LEVELUP_GOTO

    void OnShow() override;

    // Closes the pop-up and opens the next one, unless the player goes somewhere else.
    virtual void OnClose();
    virtual void Close() { Object().SetActive(false); }

    Widget<Button> close_button, goto_button;
    Widget<PointingHand> finger;  // points to the latter

  protected:
    // Opens the pop-up, with a button that leads to the new thing if `has_way`.
    void ShowWay(bool has_way, Goal goal = Goal::Hall);

  private:
    void OnGoto();
    void ToJump();

    Goal goal_ = Goal::Hall;
};

class LevelUpTipUI : public GrowthTipUI {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const S2C_UserLevelInfo& info);
    void Close() override;

    Widget<Text> oldlevelText, newlevelText;
    Widget<engine::ScrollView> scroll;
    Widget<Text> function_tip;  // what opens at the level
    Widget<RewardIcons> rewardIcons;

  private:
    int32_t curlevel_ = 0;
};

class PvpLevelUpTipUI : public GrowthTipUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void Open(int32_t level);

    Widget<Text> title_text;
};

// Tells that a mode has opened, and what it's about. Shown once for each mode.
class ModeOpenTipUI : public GrowthTipUI {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Picture> bg;
    Widget<Text> chaptername;
    std::array<Widget<Text>, 3> tips;

  protected:
    struct Row;
    static const Row hall, endless;
    void Show(const Row& row, int32_t value);
};
class HallOpenTipUI : public ModeOpenTipUI {
  public:
    void Open(int32_t chapter);
};
class EndlessOpenTipUI : public ModeOpenTipUI {
  public:
    void Open(int32_t level) { Show(endless, level); }
    void OnClose() override;
};

// A function that a level has opened, with a button for it. During the main tutorial, which goes on in the
// hall, that leads there.
class FunctionOpenItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void SetData(int32_t level);

    Widget<Text> functionName;
    Widget<Button> jumpbutton;

  private:
    void OnJump();
    void CloseJump(bool is_leaving) { jumpbutton->SetInteractable(!is_leaving); }
};

// Lists all that the player's level has opened. It isn't one of the queued messages, so none follows it.
class LevelUpFuncOpenTipUI : public GrowthTipUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void Open();
    void OnClose() override { Close(); }

    Widget<Text> functionText;
    std::array<Widget<FunctionOpenItem>, 4> functions;
};

}  // namespace game
