#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "config/constants/preset_type.h"
#include "net/messages/line_ups.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(UPDATE_PREPARE_FORWAR)                       // presets have changed, or another one is looked at
EVENT(UPDATE_PREPARE_FORWAR_ENDLESSBOOK, int32_t)  // the book, from 0
EVENT(MAY_TEAM_CLEAR)                              // whoever comes next begins anew
}  // namespace EVENT_DEFINE

struct PresetsInfo {
    std::string name;  // "empty": the player has given it none
    tolvi::OrderedMap<int32_t, int32_t> preset_map;

    // Or what it's called without one: its number counts from 0.
    std::string Name(int32_t number) const;
};

// The presets for one family of modes, as the server has them, and the one that the player looks at. A screen
// shares it with its pages.
struct PreparePresetsInfo {
    bool is_gve = false;  // else those for duels
    int32_t current_page = -1;
    int32_t used_presets_index = 0;
    std::vector<PresetsInfo> presets_list;

    // Asks for them.
    void Request() const;
    void UpdatePresets(const S2C_GetPresets& data);
    // False, and 0, when the preset says nothing of it.
    bool GetPresetValue(PRESET_TYPE type, int32_t& preset_value) const;
    int32_t ValueOr(PRESET_TYPE type, int32_t otherwise) const;

    // The server's next list shows what has come of these.
    void SetPresetsInfo(PRESET_TYPE type, int32_t set_value);
    void UsePresets() const;
    void Rename(int32_t page, const std::string& name) const;

  private:
    void Send(SET_TYPE type, int32_t page, const std::string& name,
              const tolvi::OrderedMap<int32_t, int32_t>& settings) const;
};

}  // namespace game
