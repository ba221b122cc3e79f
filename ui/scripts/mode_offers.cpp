#include "ui/scripts/mode_offers.h"

#include <algorithm>
#include <cstddef>
#include <string>
#include <vector>

#include "app/scripts/script_records.h"
#include "base/serialization/own_records.h"
#include "ui/main/mode_card.h"

namespace game {

namespace {

struct ScriptMode {
    std::string id;
    std::string name, note;
    std::string landscape, icon;  // addresses
    int32_t kind = 0;             // fought alone, with others, against them
    bool is_open = false;
    bool is_new = false;

    static const tolvi::RecordType Type;
};

RECORD(ScriptMode, id, name, note, landscape, icon, kind, is_open, is_new);

std::vector<ScriptMode> HallModes() {
    std::vector<ScriptMode> modes;
    const auto add = [&](const HallMode* mode, bool is_open) {
        modes.push_back({.id = std::string(mode->name),
                         .name = mode->Name(),
                         .note = is_open ? mode->Progress() : mode->WhenItOpens(),
                         .landscape = std::string(mode->landscape),
                         .icon = std::string(mode->icon),
                         .kind = static_cast<int32_t>(mode->kind),
                         .is_open = is_open,
                         .is_new = mode->IsNew()});
    };
    for (const HallMode* mode : HallMode::Open()) add(mode, true);
    for (const HallMode* mode : HallMode::Closed()) add(mode, false);
    return modes;
}

void EnterMode(const std::string& id) {
    const std::vector<const HallMode*> open = HallMode::Open();
    const auto mode = std::ranges::find(open, id, &HallMode::name);
    if (mode != open.end()) ModeCard::Enter(**mode, {});
}

constexpr engine::ScriptOffer mode_functions[] = {{"", "HallModes", engine::Bound<&HallModes>},
                                                  {"", "EnterMode", engine::Bound<&EnterMode>}};

}  // namespace

const std::span<const engine::ScriptOffer> mode_offers = mode_functions;

}  // namespace game
