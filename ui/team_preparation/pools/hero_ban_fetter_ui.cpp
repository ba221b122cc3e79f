#include "ui/team_preparation/pools/hero_ban_fetter_ui.h"

#include <algorithm>
#include <set>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/team_preparation/pools/hero_ban_pool_ui.h"

namespace game {

FIELDS(HeroBanFetterItem, bond, btn_check, check_gob, heroBanPoolUI);
FIELDS(HeroBanFetterUI, heroBanFetterListAdapter, btn_save, btn_close, heroBanPoolUI);

// ---- a bond

void HeroBanFetterItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_check, Bind<&HeroBanFetterItem::BtnClickCheck>(this));
    bond->hero_touched = [this](int32_t member) {
        heroBanPoolUI->Toggle(HeroUtils::GetHeroConfigId(member));
        Draw();
    };
}

void HeroBanFetterItem::SetData(const std::string& fetter) {
    fetter_id_ = fetter;
    Draw();
}

void HeroBanFetterItem::Draw() {
    bond->SetData(Bond::Of(fetter_id_, [this](int32_t member) {
        return !heroBanPoolUI->IsInBanPool(HeroUtils::GetHeroConfigId(member));
    }));
    const bool is_chosen = heroBanPoolUI->IsChooseFetter(fetter_id_);
    check_gob.SetActive(is_chosen);
    btn_check->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
}

bool HeroBanFetterItem::IsTooMuch() const {
    return std::ranges::any_of(Bond::Of(fetter_id_).Members(), [this](int32_t member) {
        const int32_t hero = HeroUtils::GetHeroConfigId(member);
        return !heroBanPoolUI->IsInBanPool(hero) && heroBanPoolUI->IsBanFetterPoolLimit(hero);
    });
}

void HeroBanFetterItem::BtnClickCheck() {
    heroBanPoolUI->ChooseFetter(fetter_id_);
    if (heroBanPoolUI->IsChooseFetter(fetter_id_) && IsTooMuch()) {
        heroBanPoolUI->ChooseFetter(fetter_id_);
        return UIUtils::ShowTip("SYSTEM_TIPS_254");
    }
    Draw();
}

// ---- all of them

void HeroBanFetterUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(btn_save, Bind<&HeroBanFetterUI::Save>(this));
    Listen(btn_close, Bind<&HeroBanFetterUI::Close>(this));
}

void HeroBanFetterUI::Open(const std::vector<int32_t>& ban_card_pool) {
    Object().SetActive(true);
    const std::vector<std::string> fetters = CanComposeFetterList(ban_card_pool);
    FillLater(
        heroBanFetterListAdapter, [this, fetters] { heroBanFetterListAdapter->SetData(fetters); },
        Then::ToStart);
}

std::vector<std::string> HeroBanFetterUI::CanComposeFetterList(const std::vector<int32_t>& ban_card_pool) {
    const HeroCollection& own = Store<HeroCollection>();
    const auto is_owned = [&](int32_t member) { return own.HasGveSkinHero(member); };
    const auto comes = [&](int32_t member) {
        return !Has(ban_card_pool, HeroUtils::GetHeroConfigId(member));
    };
    std::set<std::string> fetters;
    for (const int32_t hero : ban_card_pool) {
        const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(own.WornSkin(hero));
        for (const std::string& id : FieldOf(data, &HeroDataVO::fetters_id)) {
            const std::vector<int32_t>& members = Bond::Of(id).Members();
            if (std::ranges::all_of(members, is_owned) && std::ranges::any_of(members, comes))
                fetters.insert(id);
        }
    }
    return {fetters.begin(), fetters.end()};
}

void HeroBanFetterUI::Save() {
    Object().SetActive(false);
    heroBanPoolUI->Save();
}

void HeroBanFetterUI::Close() {
    Object().SetActive(false);
    heroBanPoolUI->ClearFetter();
}

}  // namespace game
