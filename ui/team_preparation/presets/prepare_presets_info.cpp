#include "ui/team_preparation/presets/prepare_presets_info.h"

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "engine/core/log.h"
#include "net/messages/line_ups.h"

namespace game {

std::string PresetsInfo::Name(int32_t number) const {
    if (name != "empty") return name;
    return TextOf("SYSTEM_TIPS_740") + std::to_string(number + 1);
}

void PreparePresetsInfo::Request() const {
    Server::Send(is_gve ? C2S_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS
                        : C2S_MESSAGE_TYPE::PVP_GET_PREPARE_PRESETS);
}

void PreparePresetsInfo::UpdatePresets(const S2C_GetPresets& data) {
    used_presets_index = data.used_presets_index;
    presets_list.clear();
    for (const S2C_PresetsInfo& preset : data.presets_info_array)
        presets_list.push_back({preset.name, preset.set_map});
    EVENT_DEFINE::UPDATE_PREPARE_FORWAR.Raise();
}

bool PreparePresetsInfo::GetPresetValue(PRESET_TYPE type, int32_t& preset_value) const {
    preset_value = 0;
    const auto page = static_cast<size_t>(current_page);  // huge for none
    const int32_t* value =
        page < presets_list.size() ? presets_list[page].preset_map.Find(static_cast<int32_t>(type)) : nullptr;
    if (value) preset_value = *value;
    return value != nullptr;
}

int32_t PreparePresetsInfo::ValueOr(PRESET_TYPE type, int32_t otherwise) const {
    int32_t value = 0;
    return GetPresetValue(type, value) ? value : otherwise;
}

void PreparePresetsInfo::SetPresetsInfo(PRESET_TYPE type, int32_t set_value) {
    const auto page = static_cast<size_t>(current_page);
    if (page >= presets_list.size()) return;
    if (int32_t* value = presets_list[page].preset_map.Find(static_cast<int32_t>(type))) *value = set_value;
    engine::LogInfo("set preset");
    Send(SET_TYPE::PRESET, current_page, "", {{static_cast<int32_t>(type), set_value}});
}

void PreparePresetsInfo::UsePresets() const {
    Send(SET_TYPE::SET_PAGE, current_page, "", {});
}

void PreparePresetsInfo::Rename(int32_t page, const std::string& name) const {
    Send(SET_TYPE::RENAME, page, name, {});
}

void PreparePresetsInfo::Send(SET_TYPE type, int32_t page, const std::string& name,
                              const tolvi::OrderedMap<int32_t, int32_t>& settings) const {
    if (page < 0) return;
    Server::Send(
        is_gve ? C2S_MESSAGE_TYPE::GVE_SET_PREPARE_PRESETS : C2S_MESSAGE_TYPE::PVP_SET_PREPARE_PRESETS,
        {.current_presets_index = page,
         .name = name,
         .set_map = settings,
         .set_type = static_cast<int32_t>(type)});
}

}  // namespace game
