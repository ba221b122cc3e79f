#pragma once

#include <cstdint>
#include <string>

#include "ui/heroes/soul_rows.h"

namespace game {

// A place of a soul of the player's own hero: he can keep its buff, or pay to open it before its time.
class HeroSoulBuffItem : public SoulBuffRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        SoulBuffRow::Shown place;
        bool is_kept = false;
        bool can_be_bought = false;
        std::string adds;  // to what the soul gives by itself, as soon as it's open
        Callback<void(bool is_kept)> keep;
        Callback<void()> open;
    };
    void SetData(const Shown& shown);
    // Plays when a good buff has come.
    void ShowRuneEffect();

    Widget<ProgressBar> score_bar;
    Widget<Button> btn_lock, btn_unlock;  // an open lock closes, a closed one opens
    Widget<SceneObject> unlock_buff_gob;
    Widget<Text> extra_buff_desc_text;
    Widget<Button> btn_unlock_buff;
    Widget<ChosenRing> rune_effect;

  private:
    Shown shown_;
};

}  // namespace game
