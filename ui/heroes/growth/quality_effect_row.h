#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Something that a quality opens or improves.
class QualityEffectRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        std::string name;
        std::string before, after;  // of what grows
        int32_t quality = 0;        // the quality that opens it
        int32_t reached = 0;        // the quality that the hero has, whoever he belongs to
        int32_t hero = 0;           // the hero who gets it
        bool is_chosen = false;
    };
    void SetData(const Shown& shown);

    // All that a hero's qualities open: for the player's own hero, or for one of this quality.
    static std::vector<Shown> EffectsOf(int32_t skin);
    static std::vector<Shown> EffectsOf(int32_t skin, int32_t quality);

    Widget<Picture> reached_icon;
    Widget<Text> name_text, before_text, after_text;
    Widget<Button> btn_click;  // tells all that it opens

  private:
    Shown shown_;
};
struct QualityEffectAdapter : ListOf<QualityEffectRow::Shown, QualityEffectRow> {};

}  // namespace game
