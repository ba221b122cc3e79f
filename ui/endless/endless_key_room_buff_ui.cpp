#include "ui/endless/endless_key_room_buff_ui.h"

#include <utility>

#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/endless_players.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(EndlessKeyBurdenItem, name_text, desc_text);
FIELDS(EndlessKeyRoomBuffUI, In(window_gob, text_key_info_name, close_button, burden_list, close_big_button));

namespace {

void AddBurdens(const S2C_EndlessGVERoomKeyInfo& key, std::vector<int32_t>& burdens) {
    const EndlessLevelCampaignConfigManager& table = EndlessLevelCampaignConfigManager::Instance();
    if (!table.TryGetEndlessKeyVO(key.goods_id)) return;
    for (const int32_t id : key.burden_entry_ids) {
        if (table.TryGetEndlessKeyDeBuffVO(id)) burdens.push_back(id);
    }
}

}  // namespace

void EndlessKeyBurdenItem::SetData(int32_t burden_id) {
    const EndlessKeyDebuffPool* burden =
        EndlessLevelCampaignConfigManager::Instance().TryGetEndlessKeyDeBuffVO(burden_id);
    name_text->SetValue(TextOf(FieldOf(burden, &EndlessKeyDebuffPool::debuff_name)));
    desc_text->SetValue(TextOf(FieldOf(burden, &EndlessKeyDebuffPool::debuff_desc)));
}

void EndlessKeyRoomBuffUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&EndlessKeyRoomBuffUI::Close>(this));
    Listen(close_big_button, Bind<&EndlessKeyRoomBuffUI::Close>(this));
    Draw();
}

void EndlessKeyRoomBuffUI::Open(const S2C_EndlessGVERoomKeyInfo& key) {
    Open();
    UpdateInfo(key);
}

void EndlessKeyRoomBuffUI::UpdateInfo(const S2C_EndlessGVERoomKeyInfo& key) {
    const EndlessKeyInfo* known =
        EndlessLevelCampaignConfigManager::Instance().TryGetEndlessKeyVO(key.goods_id);
    if (!known) return;
    std::vector<int32_t> burdens;
    AddBurdens(key, burdens);
    Show(known->name, std::move(burdens));
}

void EndlessKeyRoomBuffUI::InitData() {
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    const auto* me =
        dynamic_cast<const EndlessPlayerInGameVO*>(PlayerInGameManager::GetPlayer(db.current_session_id));
    if (!me) return;
    std::vector<int32_t> burdens;
    for (const int32_t index : me->endless_key_info_dict.Keys())
        AddBurdens(me->endless_key_info_dict.At(index), burdens);
    Show(EndlessBattleConfigManager::Instance().GetKeyName(db.userDB.battle_level), std::move(burdens));
}

void EndlessKeyRoomBuffUI::Show(const std::string& name, std::vector<int32_t> burdens) {
    name_ = name;
    burdens_ = std::move(burdens);
    Draw();
}

void EndlessKeyRoomBuffUI::Draw() {
    const std::string_view name = name_.empty() ? "ENDLESS_KEY_BURDENS" : std::string_view(name_);
    text_key_info_name->SetValue(TextOf(name));
    FillLater(
        burden_list, [this] { burden_list->SetItems(burdens_); }, Then::ToStart);
}

}  // namespace game
