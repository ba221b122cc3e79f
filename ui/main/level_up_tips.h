#pragma once

#include <array>
#include <cstdint>

#include "engine/ui/scroll_view.h"
#include "net/messages/account.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct AnyUpPopData;

// Shows what the player should hear of next: that he has grown, or that something has opened. Each comes when
// the one before is closed, and all wait while rewards are shown. Answers whether there was one.
bool ShowPopTips();
// After a battle: the chapter may have opened its hall.
void CheckAnyUpPop();

// Base of those pop-ups.
class GrowthTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    enum class Goal : int32_t { Hall = 0, Ranks = 1 };  // of LEVELUP_GOTO

    void OnShow() override;

    // The next one follows, but not after a jump.
    virtual void OnClose();
    virtual void Close() { Object().SetActive(false); }

    Widget<Button> close_button, goto_button;

  protected:
    // Opens it; with a way to where the new thing is, or none.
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
    Widget<Text> function_tip;  // what opens with the level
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

// A mode has opened: its name, and what it's about. Each is shown once.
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

// A function that a level has opened. As long as the main tutorial runs, which goes on there, it leads to the
// hall.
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

// All that the player's level has opened. It's in no queue, so nothing follows it.
class LevelUpFuncOpenTipUI : public GrowthTipUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void Open();
    void OnClose() override { Close(); }

    Widget<Text> functionText;
    std::array<Widget<FunctionOpenItem>, 4> functions;
};

}  // namespace game
