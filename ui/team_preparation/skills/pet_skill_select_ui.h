#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "config/constants/game_mode.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(OPEN_PET_SKILL_INFO, int32_t)  // the player looks at this skill
}

// The icon of the skill that a player brings into a battle.
class PetSkillItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Hides the icon of a player without a skill. Levels count from 0.
    void SetData(int32_t skill_id, int32_t skill_level, bool is_break);

    Widget<Picture> icon;
};

struct ListedSkill {
    int32_t id = 0;
    GameMode mode = GameMode::no_in_game;
    bool is_chosen = false;
};
class PetSkillSelectItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ListedSkill& skill);

    Widget<ChosenRing> choose_gob;
    Widget<Picture> icon;
    Widget<Text> name_text, own_num_txt, lv_num;  // cards, or its level
    Widget<SceneObject> lock_gob, use_gob;
    Widget<Button> choose_button;

  private:
    int32_t pet_skill_id_ = 0;
};
struct PetSkillListAdapter : GridOf<ListedSkill, PetSkillSelectItem> {};

// The player chooses the skill that he himself uses in battles.
class PetSkillSelectUI final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(GameMode mode);
    void Close() { Object().SetActive(false); }
    void UpdateSkillInfo(int32_t skill_id);
    int32_t GetCurrentChooseSkillId() const { return choose_skill_id; }

    int32_t choose_skill_id = 0;
    GameMode game_mode = GameMode::no_in_game;

    Widget<PetSkillListAdapter> skill_list;
    Widget<PetSkillItem> skill_item;
    Widget<Text> skill_item_name, skill_name, skill_desc, level_text, cd_time_text, gain_way_text;
    Widget<SceneObject> lv_gob, img_lvlFull;
    Widget<Button> btn_use, btn_down;

  private:
    void Refresh() { UpdateSkillInfo(choose_skill_id); }
    void FillList();
    void Change(int32_t skill_id);

    std::vector<int32_t> all_skill_ids_;
};

}  // namespace game
