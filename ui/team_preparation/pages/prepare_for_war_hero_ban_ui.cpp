#include "ui/team_preparation/pages/prepare_for_war_hero_ban_ui.h"

#include <algorithm>
#include <string>
#include <tuple>

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/line_ups.h"
#include "ui/team_preparation/editors.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

FIELDS(PrepareForWarHeroBanUI, prepareForWarEditUI, pool_name, heroBanListAdapter, Hidden(no_gob),
       Hidden(no_use_gob), edit_button);

void PrepareForWarHeroBanItem::SetData(int32_t skin_id) {
    Show(skin_id);
    Mark({.banned = true});
}

void PrepareForWarHeroBanUI::OnShow() {
    namespace answer = S2C_MESSAGE_TYPE;
    const auto take = [this](bool is_gve, int32_t mode) {
        return [this, is_gve, mode](const S2C_BanCardPoolList& pools) {
            if (Presets().is_gve == is_gve && (is_gve || pvp_mode == mode)) Take(pools);
        };
    };
    Listen(answer::GVE_BAN_CARD_POOL_INFO, take(true, 0));
    Listen(answer::PVP_BAN_CARD_POOL_INFO, take(false, 0));
    Listen(answer::PVP_FAIR_BAN_CARD_POOL, take(false, 1));
    Listen(edit_button,
           [this] { EVENT_DEFINE::EDIT_BAN_POOL.Raise(Presets().is_gve, pvp_mode, choose_pool_index); });
    PresetPage::OnShow();
}

void PrepareForWarHeroBanUI::ModeChange(int32_t value) {
    pvp_mode = value;
    AskForPools();
}

void PrepareForWarHeroBanUI::AskForPools() {
    const C2S_GetBanCardPoolInfo all;
    if (Presets().is_gve) {
        Server::Send(C2S_MESSAGE_TYPE::GVE_BAN_POOL_INFO, all);
    } else {
        Server::Send(
            pvp_mode == 1 ? C2S_MESSAGE_TYPE::PVP_FAIR_BAN_CARD_POOL : C2S_MESSAGE_TYPE::PVP_BAN_POOL_INFO,
            all);
    }
}

void PrepareForWarHeroBanUI::Take(const S2C_BanCardPoolList& pools) {
    pools_ = pools.pool_info;
    UpdateInfo();
}

std::vector<int32_t> PrepareForWarHeroBanUI::InOrder(std::vector<int32_t> heroes) {
    std::ranges::stable_sort(heroes, {}, [](int32_t id) {
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(id);
        return std::tuple(-FieldOf(hero, &HeroDataVO::colour), -FieldOf(hero, &HeroDataVO::hero_config_id));
    });
    return heroes;
}

void PrepareForWarHeroBanUI::UpdateInfo() {
    choose_pool_index = Presets().ValueOr(PRESET_TYPE::BAN_CARD, -1);
    if (pools_.empty()) return;  // the server hasn't told them yet
    const auto place = static_cast<size_t>(choose_pool_index);
    const S2C_BanCardPoolInfo pool = place < pools_.size() ? pools_[place] : S2C_BanCardPoolInfo();
    std::string name = pool.pool_name;
    if (choose_pool_index == -1) {
        name = TextOf("SYSTEM_TIPS_751");
    } else if (name.empty() || name == "empty") {
        name = TextOf("SYSTEM_TIPS_45") + std::to_string(choose_pool_index + 1);
    }
    const std::vector<int32_t> heroes = InOrder(pool.ban_card_config_ids);
    if (!heroes.empty()) name = TextOf("PRESET_POOL", {name, std::to_string(heroes.size())});
    pool_name->SetValue(name);
    no_use_gob.SetActive(choose_pool_index == -1);
    no_gob.SetActive(choose_pool_index != -1 && heroes.empty());
    edit_button.SetActive(EVENT_DEFINE::EDIT_BAN_POOL.IsHeard());
    FillLater(
        heroBanListAdapter, [this, heroes] { heroBanListAdapter->SetData(heroes); }, Then::ToStart);
}

}  // namespace game
