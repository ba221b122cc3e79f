#pragma once

#include <cstdint>
#include <vector>

#include "config/constants/game_mode.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_card.h"

namespace game {

class PetUseSkillUI;

class RoomPlayerSkillItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t player_skill_id);
    void SetChoose();

    Widget<PetUseSkillUI> playerSkillUI;  // around it
    Widget<ChosenRing> choose_gob;
    Widget<Picture> icon;
    Widget<Text> num_text;
    Widget<SceneObject> current_gob;  // marks the skill in use
    Widget<Button> choose_button;

  private:
    int32_t skill_id_ = 0;
};

// A window in a room where the player chooses his own skill.
class PetUseSkillUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(GameMode mode);
    void Close() { Object().SetActive(false); }
    // Opens if the player's skill costs cards, and the last battle has used up the last one.
    static void CheckSkillItemNum(GameMode mode);
    // Shows a skill. A button then brings it into use.
    void Choose(int32_t skill_id);

    int32_t open_skill_id = -1;  // the one in use
    int32_t choose_skill_id = -1;

    Widget<Text> name_text, desc, skill_left_time, gain_way_text;
    engine::Template<RoomPlayerSkillItem> item_template;
    Widget<Button> close_button;
    Widget<Button> choose_button, unload_skill_button;
    Widget<SceneObject> unlock_use_button;  // a mark: he hasn't got it

  private:
    void Refresh();
    void Change(int32_t skill_id);

    GameMode game_mode_ = GameMode::no_in_game;
    RowPool<RoomPlayerSkillItem> roomPlayerSkillItems_;
};
using PlayerSkillUI = PetUseSkillUI;

}  // namespace game
