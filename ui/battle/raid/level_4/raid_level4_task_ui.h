#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

class RaidTaskBase;

// The task that is offered: the player takes it, or pays souls for another one.
class RaidLevel4TaskInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Text> task_desc_text, reward_text, punish_text;
    Widget<Button> refresh_btn, accept_btn;
    Widget<SceneObject> refresh_effect_gob;  // before another task is seen

  private:
    void RefreshDisplay();
    void ShowPrice();
    void OnRefreshEffect();
    void AcceptTaskSuccess();
    void OnRefreshClick();
    void OnAcceptClick();
};

// A task that the player has taken: how far it is, and the time that is left.
class RaidLevel4TaskItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::shared_ptr<const RaidTaskBase>& task);

    Widget<Text> desc_text, time_text;
};

class RaidLevel4TaskUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    Widget<Text> task_num_text, no_task_text;
    engine::Template<RaidLevel4TaskItem> task_item;

  private:
    void SetData();

    double next_ = 0;  // seconds of the runtime
    RowPool<RaidLevel4TaskItem> task_item_list_;
};

// One of the effects, good or bad, that tasks have had.
class RaidLevel4BuffItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::pair<int32_t, bool>& ended);  // task, whether it was done

    Widget<Text> desc_text;
};

class RaidLevel4TaskBuffUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> reward_title, no_reward_text, penalty_title, no_penalty_text;
    engine::Template<RaidLevel4BuffItem> reward_item, penalty_item;

  private:
    void SetData();

    RowPool<RaidLevel4BuffItem> reward_buff_item_list_, penalty_buff_item_list_;
};

// The player's tasks, beside the field.
class RaidLevel4TaskMainUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // No more tasks are given: only their effects are left to see.
    void SetButtonState();

    Widget<SceneObject> window_gob;
    Widget<Text> title_text;
    Widget<Button> close_button;
    Widget<SceneObject> button_gob;
    Widget<Button> task_accept_button, task_list_button, task_buff_button;
    Widget<RaidLevel4TaskInfoUI> infoUI;
    Widget<RaidLevel4TaskUI> taskUI;
    Widget<RaidLevel4TaskBuffUI> buffUI;

  private:
    void SetPage(int32_t page);
};

// Tells that a task has ended.
class RaidLevel4TaskResultUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void Open(int32_t task_id, bool is_success);

    Widget<Text> title_text, result_text;

  private:
    double closes_at_ = 0;  // seconds of the runtime
};

}  // namespace game
