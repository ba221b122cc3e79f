#pragma once

#include <string>
#include <vector>

#include "base/event.h"
#include "ui/base/text_dialog.h"
#include "ui/lists/list_adapter.h"

namespace game {

struct TrainHeroBattleVO;

namespace EVENT_DEFINE {

EVENT(CHOSED_BATTLE_HERO)  // another line-up is chosen

}  // namespace EVENT_DEFINE

class TrainLineUpsUI;

class TrainBattleHeroItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::string& name);

    Widget<TrainLineUpsUI> trainUI;  // around it
    Widget<Button> btn_choose;

  private:
    void Choose();

    std::string battle_name_;
};
struct TrainBattleHeroListAdapter : ListOf<std::string, TrainBattleHeroItem> {};

// The heroes on the field of a training battle, kept under a name on this device with all that they wear, and
// put back in one go.
class TrainLineUpsUI : public BasicUIScreen {
  public:
    // Files with the lists of names. Endless training and the training of sieges share one, all other modes
    // the other.
    static constexpr std::string_view HERO_TRAIN_LABEL_LIST_KEY = "HERO_TRAIN_LABEL_LIST_KEY";
    static constexpr std::string_view HERO_ENDLESS_TRAIN_LABEL_LIST_KEY = "HERO_ENDLESS_TRAIN_LABEL_LIST_KEY";

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // False when the name isn't allowed, or belongs to another kind of file.
    bool SaveBattleHeros(const std::string& name);
    void PutSaveHerosToBattle();
    void Choose(const std::string& name);
    const std::string& Chosen() const { return battle_array_name_; }

    Widget<SceneObject> window_gob;
    Widget<Button> close_button;
    Widget<TrainBattleHeroListAdapter> trainBattleHeroListAdapter;
    Widget<Button> btn_save_battle_heros, btn_put_save_battle_heros_to_battle;
    Widget<TextDialog> name_dialog;

  private:
    void OpenSaveBattleArray();
    void ShowNames();

    std::string battle_array_name_ = "empty";
};

}  // namespace game
