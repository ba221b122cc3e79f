#include "ui/team_preparation/pages/prepare_for_war_endless_ui.h"

#include <string>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/base/ui_utils.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

FIELDS(PrepareForWarEndlessItem, icon);
FIELDS(PrepareForWarEndlessUI, prepareForWarEditUI, level_text, endlessListAdapter, Hidden(no_gob),
       Hidden(no_edit_gob), buff_button, edit_button, dropdown);

void PrepareForWarEndlessItem::SetData(int32_t endless_id) {
    const SecretDictionTalentUp* talent =
        LevelCampaignConfigManager::Instance().GetEndlessBookInfoById(endless_id);
    icon.SetActive(talent != nullptr);
    if (talent) ShowTalentIcon(icon, talent->icon);
}

void PrepareForWarEndlessUI::OnShow() {
    Listen(S2C_MESSAGE_TYPE::GET_ENDLESS_ESOTERICA_INFO, Bind<&PrepareForWarEndlessUI::UpdateInfo>(this));
    Listen(EVENT_DEFINE::UPDATE_PREPARE_FORWAR_ENDLESSBOOK,
           Callback<void(int32_t)>([this](int32_t) { AskForBooks(); }));
    Listen(edit_button, Bind<&PrepareForWarEndlessUI::Edit>(this));
    Listen(buff_button, Bind<&PrepareForWarEndlessUI::ShowBonus>(this));
    Listen(dropdown,
           Callback<void(int)>([this](int book) { Presets().SetPresetsInfo(PRESET_TYPE::ENDDLESS, book); }));
    PresetPage::OnShow();
    AskForBooks();
}

void PrepareForWarEndlessUI::AskForBooks() {
    Server::Send(C2S_MESSAGE_TYPE::GET_ENDLESS_ESOTERICA_INFO);
}

S2C_EndlessEsotericaInfo PrepareForWarEndlessUI::Book() const {
    const auto& books = StarPages::All().knowledge_info_array;
    const auto place = static_cast<size_t>(endless_index);
    return place < books.size() ? books[place] : S2C_EndlessEsotericaInfo();
}

void PrepareForWarEndlessUI::UpdateInfo() {
    const int32_t chosen = Presets().ValueOr(PRESET_TYPE::ENDDLESS, -1);
    if (chosen != -1) endless_index = chosen;
    if (StarPages::All().knowledge_info_array.empty()) return;  // the server hasn't told them yet
    std::vector<std::string> names;
    for (size_t book = 0; book < StarPages::All().knowledge_info_array.size(); ++book)
        names.push_back(StarPages::NameOf(static_cast<int32_t>(book)));
    dropdown->SetOptions(names);
    dropdown->SetValueSilently(endless_index);
    std::vector<int32_t> learned;
    for (const auto& [talent, level] : Book().talent_info_map) {
        if (level > 0) learned.push_back(talent);
    }
    level_text->SetValue(TextOf("PRESET_TALENTS", {std::to_string(learned.size())}));
    const bool is_locked = StarPages::IsLocked(endless_index);
    no_gob.SetActive(is_locked);
    no_edit_gob.SetActive(learned.empty() && !is_locked);
    FillLater(
        endlessListAdapter, [this, learned] { endlessListAdapter->SetData(learned); }, Then::ToStart);
}

void PrepareForWarEndlessUI::Edit() {
    std::string tip;
    const FunctionOpening& functions = Store<FunctionOpening>();
    if (!functions.IsFunctionTipsOpen(GameFunction::star_map, tip)) return UIUtils::ShowTip(tip);
    if (functions.IsFunctionOff(GameFunction::star_map)) return UIUtils::ShowTip("KEY_ERROR_9768");
    if (!StarPages::TellLocked(endless_index)) YVKBridgeManager::Instance().OpenStarMapUI(endless_index);
}

void PrepareForWarEndlessUI::ShowBonus() {
    if (!StarPages::TellLocked(endless_index))
        prepareForWarEditUI->endlessBuffInfoUI->Open(Book().talent_info_map);
}

}  // namespace game
