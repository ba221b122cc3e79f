#pragma once

#include <cstdint>
#include <string_view>

#include "ui/base/message_dialogs.h"
#include "ui/star_map/star_map_endless_info_ui.h"
#include "ui/star_map/start_map_task_list_ui.h"
#include "ui/star_map/talent_page.h"
#include "ui/star_map/talent_tabs.h"

namespace game {

using EndlessTipUI = MainConfirmUI;
// The book was a screen of its own, and is a part of the star map now.
using EndlessBookUI = class StarMapUI;

enum class StarMapAniState : int32_t {
    Small,   // the whole sky
    Middle,  // a part of it
    Big,     // a star
};

// The star map, whose stars are talents that a player lights with points. He looks at the whole sky, at a
// part of it, or at a star.
class StarMapUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Opens one of the player's pages; -1 opens the one in use.
    void Open(int32_t jump_index);
    void Close();
    static void OpenFor(int32_t jump_index);
    // Opens the star map, or tells why it's still locked.
    static void EndLessBookOnClick();
    // Whether there is a star that the player could light now.
    static bool HasNews();

    void ChangePage(StarMapType page);
    // Opens the list of tasks that earn points. The panel beside the map calls it.
    void ShowTaskUI() { taskListUI->Open(); }
    static std::string_view IconOf(StarMapType type);

    int32_t GetTalentSkillDataBySkillid(int32_t skill_id) const;
    const S2C_EndlessEsotericaInfo& GetTalentSkillData() const { return StarPages::Shown(); }

    StarMapType currentStarMapType = StarMapType::Null;
    StarMapAniState currentAniState = StarMapAniState::Small;
    int32_t current_skill_id = -1;

    Widget<NightSky> sky;
    Widget<SkyRings> rings;
    Widget<Picture> figure;                       // holds the sky
    Widget<SceneObject> map_gob, atar_map_trans;  // in which it moves, and the whole sky
    Widget<TalentPage> endlessBookUI, resourceLeftUI, resourceRightUI, resourceDownUI, heroBattleUI,
        heroAttributeUI;
    Widget<Button> close_button, middle_to_small_button, big_to_middle_button;
    Widget<Text> page_text;
    Widget<SceneObject> total_num_obj;
    Widget<Text> endless_book_num, resource_num, hero_battle_num, hero_attribute_num;
    // Buttons that lead from one part to another.
    Widget<SceneObject> buttons_ui_obj, buttons_obj;
    Widget<Button> show_button, middle_button, resource_left_button, resource_right_button,
        resource_down_button, hero_battle_button, hero_attribute_button;
    Widget<SceneObject> reset_node;
    Widget<Button> reset_button, icon_button;
    Widget<Text> reset_desc, reset_point_num;
    Widget<TalentTabs> tabs;
    Widget<StarMapEndlessInfoUI> endlessInfoUI;
    Widget<StartMapTaskListUI> taskListUI;
    Widget<EndlessTipUI> endlessTipUI;

  private:
    struct Part;
    static const Part parts[];
    const Widget<TalentPage>& Page() const;

    void GetInfo();
    void UpgradeLv();
    void ResetAllInfo();

    // Moves the sky by `position`, from the middle of the screen, and scales it.
    void MoveMap(engine::Vec2 position, float scale, bool at_once = false);
    void ShowParts();
    void SetChooseButton();
    void SetMiddleStateUI();
    void SetTopTotalInfo();
    void SetAllSkillAttribute();
    void SetResetIconInfo();

    void SetAnimationMiddleToBig(int32_t skill_id);
    void ShowStar(int32_t skill_id);
    void OnClickBigToMiddle();
    void SetBigToMiddleEnd();
    void OnClickMiddleToSmall();
    void OnClickResetAllSkill();
    void OnClickIconOnClick();
    void OnClickShowButtonUI();
};

}  // namespace game
