#include "ui/team_preparation/presets/preset_slot.h"

#include <algorithm>
#include <span>

#include "app/text/text_of.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(PresetSlot, Hidden(choose_gob), name_text, state_text, face_template, set_button, rename_button);

void PresetSlot::SetData(const PresetsInfo* preset, int32_t number, const std::vector<int32_t>& team,
                         State state) {
    constexpr size_t room = 6;  // for faces
    choose_gob.SetActive(state.is_seen);
    name_text->SetValue(preset ? preset->Name(number) : "");
    rename_button.SetActive(state.can_be_renamed);
    faces_.Show(face_template, std::span(team).first(std::min(team.size(), room)),
                [](PresetFace& face, int32_t hero) { face.Show(hero); });
    const auto note = [&]() -> std::string_view {
        if (state.is_used) return "PRESET_IN_USE";
        if (state.is_seen) return "PRESET_IS_SEEN";
        return state.is_empty ? "PRESET_WITHOUT_TEAM" : "";
    };
    state_text->SetValue(note().empty() ? "" : TextOf(note()));
    state_text->SetColor(state.is_used ? engine::look::good : engine::look::note);
}

}  // namespace game
