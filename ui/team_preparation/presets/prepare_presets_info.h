#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "config/constants/preset_type.h"
#include "net/messages/line_ups_records.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(UPDATE_PREPARE_FORWAR)                       // presets have changed, or another one is looked at
EVENT(UPDATE_PREPARE_FORWAR_ENDLESSBOOK, int32_t)  // the book, from 0
}  // namespace EVENT_DEFINE

struct PresetsInfo {
    std::string name;  // "empty": the player has given it none
    tolvi::OrderedMap<int32_t, int32_t> preset_map;

    // The player's name for the preset, or else one made of its number, which counts from 0.
    std::string Name(int32_t number) const;
};

// The presets for one family of modes, as the server has stored them, and which one is open. A screen shares
// this with its pages.
struct PreparePresetsInfo {
    bool is_gve = false;  // else those for duels
    int32_t current_page = -1;
    int32_t used_presets_index = 0;
    std::vector<PresetsInfo> presets_list;

    // Asks the server for the presets.
    void Request() const;
    void UpdatePresets(const S2C_GetPresets& data);
    // Returns false and sets 0 if the preset has no value of this type.
    bool GetPresetValue(PRESET_TYPE type, int32_t& preset_value) const;
    int32_t ValueOr(PRESET_TYPE type, int32_t otherwise) const;

    // These ask the server for a change. Its next list of presets contains the result.
    void SetPresetsInfo(PRESET_TYPE type, int32_t set_value);
    void UsePresets() const;
    void Rename(int32_t page, const std::string& name) const;

  private:
    void Send(SET_TYPE type, int32_t page, const std::string& name,
              const tolvi::OrderedMap<int32_t, int32_t>& settings) const;
};

}  // namespace game
