#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_face.h"
#include "ui/team_preparation/presets/prepare_presets_info.h"

namespace game {

class PresetFace final : public HeroFace {};

// A button for one of the player's presets.
class PresetSlot : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct State {
        bool is_seen = false, is_used = false, can_be_renamed = false;
        bool is_empty = false;  // the preset has no team yet
    };
    // A null preset is one that the server hasn't sent.
    void SetData(const PresetsInfo* preset, int32_t number, const std::vector<int32_t>& team, State state);

    Widget<ChosenRing> choose_gob;
    Widget<Text> name_text, state_text;
    engine::Template<PresetFace> face_template;
    Widget<Button> set_button, rename_button;

  private:
    RowPool<PresetFace> faces_;
};

}  // namespace game
