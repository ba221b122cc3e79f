#pragma once

#include <cstdint>

#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

class HeroHandbookUI;

// A hero of the handbook: how far he is from the next quality, and marks for what can be done now.
class HeroHandbookItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnClickAction() override;

    struct Shown {
        int32_t hero = 0;
        bool is_chosen = false;
    };
    void SetData(const Shown& shown);

    Widget<SceneObject> lvup_gob, break_gob, star_gob;  // a level, a break, a better quality
    Widget<ProgressBar> lvup_bar;                       // cards for the next quality
    Widget<Text> lvup_pro;
    Widget<Text> experice_text;            // on trial
    Widget<Text> open_get_text;            // when he comes
    Widget<Picture> skin_icon;             // he has one on sale
    Widget<SceneObject> activity_get_gob;  // by an activity alone
    Widget<SceneObject> battle_array_gob;  // in the line-up that is looked at
    Widget<HeroResonanceLevelItem> resonance_gob;
    Widget<HeroHandbookUI> handbookUI;

  private:
    int32_t hero_id_ = 0;
};
struct HeroHandbookGridAdapter : GridOf<HeroHandbookItem::Shown, HeroHandbookItem> {};

}  // namespace game
