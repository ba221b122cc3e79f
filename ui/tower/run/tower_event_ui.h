#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/tower/run/tower_bars.h"

namespace game {

class TowerEventUI;
class TowerMapUI;

// An option that the player can choose at a node.
struct TowerChoice {
    int32_t id = 0;         // of the option or of the game
    bool is_event = true;   // an option, else a game
    bool is_leave = false;  // of a game: to go
    bool can_pay = true;
    TowerResourceType cost = {};  // the first thing that it takes, if it takes any
    std::string title = {}, desc = {};
};

class TowerEventItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const TowerChoice& choice);
    void SetShowContent(bool is_shown) { content_gob.SetActive(is_shown); }
    const TowerChoice& Choice() const { return choice_; }

    Widget<SceneObject> content_gob;
    Widget<Picture> cost_icon;
    Widget<Text> title_text, desc_text;
    Widget<Button> choose_button;
    Widget<TowerEventUI> eventUI;

  private:
    void Choose();

    TowerChoice choice_;
};

// Asks the player to confirm the option that he has touched, in the same place.
class TowerEventChooseUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const TowerChoice& choice, const engine::Callback<void()>& closed);
    void Close();

    Widget<Text> title_text, desc_text;
    Widget<Button> choose_button, close_button;
    Widget<TowerEventUI> eventUI;

  private:
    void Confirm();

    TowerChoice choice_;
    engine::Callback<void()> close_callback_;
};

// The result of an option, which appears letter by letter.
class TowerEventResultUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open(const std::string& title, const std::string& desc, const std::string& background);
    void SetContinueCallBack(const engine::Callback<void()>& action) { continue_callback_ = action; }

    Widget<Picture> background;
    Widget<Text> title_text, desc_text;
    Widget<Button> continue_button, leave_button;
    Widget<TowerMapUI> mapUI;

  private:
    void Continue();

    static constexpr float desc_speed = 0.05f;  // seconds a character
    std::vector<size_t> ends_;                  // of the characters
    std::string desc_;
    float current_time_ = 0;
    size_t index_ = 0;
    engine::Callback<void()> continue_callback_;
};

// An event on a node without a battle: options to choose from, or a game of chance.
class TowerEventUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetEventData(const S2C_TowerOptionsEvent& event);
    void SetGambleData(const S2C_TowerGambleEvent& event);
    void UpateGambleList();

    void Choose(const TowerEventItem& item);
    void Send(const TowerChoice& choice, const Widget<Button>& button);

    Widget<Picture> background;
    Widget<TowerTopUI> topUI;  // shows the resources that options cost
    Widget<Text> event_title_text, event_desc_text;
    Widget<SceneObject> item_parent;
    engine::Template<TowerEventItem> item_template;
    Widget<TowerEventChooseUI> chooseUI;
    Widget<TowerEventResultUI> resultUI;
    Widget<TowerMapUI> mapUI;

  private:
    void ShowHeader(const std::string& name, const std::string& desc, const std::string& picture);
    void ShowAll();
    void TakeOption();
    void TakeGamble(const S2C_GambleResult& result);
    void TakeLeave();
    void AfterOption();
    // Opens the list of heroes who can join, or leaves the event if there are none.
    void RecruitOrLeave();
    void DoLeave();
    void Recruit(int32_t kind, int32_t hero);
    void GiveUpRecruit();

    RowPool<TowerEventItem> items_;
    S2C_TowerGambleEvent gambleEvent_;
    int32_t current_event_id_ = 0;  // of the last choice
};

}  // namespace game
