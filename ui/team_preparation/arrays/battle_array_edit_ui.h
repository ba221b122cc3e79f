#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "base/event.h"
#include "engine/ui/look.h"
#include "net/messages/line_ups_records.h"
#include "ui/base/ui_drop_down.h"
#include "ui/battle/field/field_view.h"
#include "ui/team_preparation/arrays/battle_array_hero_operation_ui.h"
#include "ui/team_preparation/arrays/battle_array_heroes.h"
#include "ui/team_preparation/arrays/battle_array_introduction_ui.h"

namespace game::EVENT_DEFINE {

EVENT(BATTLE_ARRAY_ADD_HERO, int32_t, int32_t)  // a hero has been pulled onto this pad
EVENT(BATTLE_ARRAY_CHOOSE_CHAPTER)              // another field is seen
EVENT(BATTLE_ARRAY_PRELOAD_MAP)                 // it closes: teams may have changed, and the map is free

}  // namespace game::EVENT_DEFINE

namespace game {

// A field in the list of those that line-ups can be made for.
class BattleArrayChatperItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Chapter {
        int32_t chapter = 0;
        std::string name;
        bool is_lock = false;
    };
    void SetData(const Chapter& chapter);

    Widget<Button> choose_button;
    Widget<Text> name_text;
    Widget<Picture> choose_gob, lock_gob;
    Widget<BattleArrayEditUI> editUI;

  private:
    void SetChoose();
    void ChooseClick();

    Chapter chapter_;
};

// A bond of heroes on the field. If only one of its heroes is missing, the item tells what he would add.
class BattleArrayBondItem : public FetterItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const Bond& bond);

    Widget<engine::look::Panel> row;
};

// Edits a team for battles in which players stand side by side: its heroes, and for each chapter who stands
// on which pad. In battles the team is only advice: the player is told whom to wait for, and sees the planned
// pads.
class BattleArrayEditUI : public TeamEditor {
  public:
    enum Mode : int32_t { nothing = -1, gve = 1, endless = 2 };

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Opens a team. Heroes of the ban pool can't join it; -1 for no pool.
    void Open(int32_t array_index, int32_t ban_card_index, int32_t mode);
    // Loads the field in advance, so that the editor opens without a delay.
    static void PreloadBattleMap(int32_t mode);
    void ShowField(FieldPlan plan);
    void Save() override;

    int32_t GetChooseChapter() const { return choose_chapter_; }
    int32_t ChooseMode() const { return choose_mode_; }
    void ChapterChange(int32_t chapter, const std::string& name);

    // Whether the hero stands on the field. Heroes of the team without a pad don't count.
    bool IsBattleArry(int32_t hero) const { return FindHero(hero) != nullptr; }
    BattleArrayState GetBattleArrayState(int32_t hero) const;
    void GoToCardPool(int32_t hero) override;
    void CancelBanPool(int32_t hero) override;

    // Called while a hero is dragged over the field, and when he's dropped.
    void HoldHero(int32_t hero, engine::Vec2 point);
    void DropHero(int32_t hero, engine::Vec2 point);
    void LetGo();

    std::vector<int32_t> hero_list;  // heroes of the team without a pad
    std::vector<BattleArrayHeroInfo> battle_array_dict;

    Widget<FieldView> field;
    Widget<Button> chapter_button, introduction_button;
    Widget<UIDropDown> mode_dropdown;
    Widget<Text> population_text, no_hero_text;
    Widget<Button> open_hero_list_button;
    Widget<SceneObject> cards_gob;  // those in hero_list
    struct BondList : ListOf<Bond, BattleArrayBondItem> {};
    Widget<BondList> bond_list;
    Widget<SceneObject> chapter_list_gob;
    engine::Template<BattleArrayChatperItem> chapter_item;
    Widget<Button> close_chapter_button;
    Widget<BattleArrayPoolUI> cardPoolUI;
    Widget<BattleArrayHeroOperationUI> heroOperationUI;
    Widget<BattleArrayIntroductionUI> introductionUI;

  protected:
    bool IsChanged() const override;
    void Cancel() override;
    void Rename(const std::string& name) override;

  private:
    // What is drawn on a pad besides its hero.
    struct PadSigns {
        Widget<engine::look::Panel> pill;
        Widget<Text> name, plus;
    };
    struct Saved {
        std::vector<int32_t> pool;
        std::vector<BattleArrayHeroInfo> heroes;
    };

    void ModeChange(int32_t value);
    void SetMode(int32_t mode);
    void SetGveChapters();
    void SetEndlessLevel();
    void SetChapter(int32_t chapter, const std::string& name);

    void GetBanCardInfo(const S2C_BanCardPoolList& pools);
    void GetedGveRecommondTeamInfo(const S2C_RecommondBattleArrays& teams);
    void GetedBattleArray(const S2C_GveRecommondBattleArrays& heroes);
    void SetBattleArray();
    void SetBattleArrayName(const S2C_GVEBattleArrayInfo& info);

    void AddHero(int32_t hero, int32_t pad);
    void RmoveHero(int32_t hero);
    void LoadEquipToHero(int32_t hero, int32_t equip);
    void UnloadEqupToHero(int32_t hero, int32_t equip);
    void OpenHeroOperation(int32_t hero);
    const BattleArrayHeroInfo* FindHero(int32_t hero) const;
    const BattleArrayHeroInfo* HeroOn(int32_t pad) const;
    std::vector<int32_t> HeroesOnField() const;

    void MakePads();
    void Arrive();
    // Light around whoever has just come onto this pad.
    void PlayInBattleEffect(int32_t pad);
    void UpdateBattleMap();
    size_t FirstFreePad() const;
    void ShowPad(size_t pad);
    void UpdateHeroList();
    void ShowHeroes();
    void ShowBonds();

    Saved saved_, sent_;
    std::vector<PadSigns> pads_;
    Widget<BattleArrayHeroListAdapter> cards_;
    RowPool<BattleArrayChatperItem> chapter_items_;
    size_t arrived_ = 0;  // of the heroes, who come onto the field one after the other
    int32_t choose_mode_ = nothing;
    int32_t choose_chapter_ = -1;
    int32_t held_ = -1;
    Question banned_, team_, places_;
};

}  // namespace game
