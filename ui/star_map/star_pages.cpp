#include "ui/star_map/star_pages.h"

#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/privileges.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/log.h"
#include "ui/base/ui_utils.h"
#include "ui/team_preparation/presets/prepare_presets_info.h"

namespace game {

const S2C_UserKnowledgeInfo& StarPages::All() {
    return Store<HeldRecords>().talent_info_map;
}

int32_t StarPages::ShownIndex() {
    const bool is_there = static_cast<size_t>(looked_at_) < All().knowledge_info_array.size();
    return is_there ? looked_at_ : All().used_knowledge_index;
}

const S2C_EndlessEsotericaInfo& StarPages::Shown() {
    static const S2C_EndlessEsotericaInfo none;
    const auto page = static_cast<size_t>(ShownIndex());
    return page < All().knowledge_info_array.size() ? All().knowledge_info_array[page] : none;
}

const StarPages::Levels& StarPages::LevelsOf(StarMapType type) {
    const S2C_PlayerTalentInfo* own = All().type_to_talent_info_map.Find(static_cast<int32_t>(type));
    return own ? own->talent_map : Shown().talent_info_map;
}

std::string StarPages::NameOf(int32_t page) {
    const auto& pages = All().knowledge_info_array;
    const auto place = static_cast<size_t>(page);
    if (place < pages.size() && pages[place].name != "empty") return pages[place].name;
    return TextOf("SYSTEM_TIPS_742") + std::to_string(page + 1);
}

bool StarPages::IsLocked(int32_t page) {
    const int32_t pages = ShopConfigManager::Instance().GetNoblePrivilege(
        Store<UserCurrentDBVO>().noble_level, ForNobles::star_map_pages);
    return (page == 1 || page == 2) && pages <= page;
}

bool StarPages::TellLocked(int32_t page) {
    if (!IsLocked(page)) return false;
    UIUtils::ShowError(TextOf(page == 1 ? "SYSTEM_TIPS_737" : "SYSTEM_TIPS_738"));
    return true;
}

void StarPages::Take(const S2C_UserKnowledgeInfo& told) {
    const auto page = static_cast<size_t>(told.used_knowledge_index);
    if (page < told.knowledge_info_array.size()) {
        Store<HeldRecords>().talent_info_map = told;
    } else {
        engine::LogError("the star map has no page ", told.used_knowledge_index);
    }
}

void StarPages::TakeChange(const S2C_UserKnowledgeInfo& told) {
    Take(told);
    EVENT_DEFINE::UPDATE_PREPARE_FORWAR.Raise();
}

}  // namespace game
