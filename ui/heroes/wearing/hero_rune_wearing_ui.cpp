#include "ui/heroes/wearing/hero_rune_wearing_ui.h"

#include <algorithm>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/items.h"
#include "net/messages/wearing.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(HeroRuneProperty, property);
FIELDS(HeroRuneCell, Hidden(choose_gob), colour, icon, level, name, tempProperty, In(lockedGo, limitDesc),
       cell_button);
FIELDS(HeroRuneWearingUI, runeCells, bag, soulBuffDetailUI);

namespace {

constexpr int32_t sites = 2;

bool IsOpen(int32_t site) {
    return Store<UserCurrentDBVO>().level >= HeroRuneWearingUI::LevelThatOpens(site);
}

// The name of a rune: for the player's own that of its place, for another player's that of its kind.
std::string NameOf(const HeroRuneInfo& rune) {
    const PetRuneGridVO* place = PetConfigManager::Instance().GetPetRuneGridVO(rune.id);
    return TextOf(place ? place->name : FieldOf(rune.GetBaseRuneVo(), &PetRuneVO::name));
}
// The text of a buff at this level of the rune; empty for a buff that runes can't have.
std::string DescOf(const PetRuneVO& level, int32_t buff) {
    const std::string& key =
        ItemAt(level.trigger_desc, PetConfigManager::Instance().GetPetRunePropertyIndex(buff));
    return key.empty() ? key : TextOf(key);
}
engine::Color ColorOf(const PetRuneVO* level) {
    return QualityColors::GetEquipmentColorByLevel(FieldOf(level, &PetRuneVO::colour));
}

}  // namespace

// ---- a place

void HeroRuneProperty::SetUnknown() {
    SetDesc(TextOf("SYSTEM_TIPS_994"));
}

void HeroRuneCell::OnShow() {
    BasicUIScreen::OnShow();
    Listen(cell_button, [this] {
        if (const Callback<void()> then = tapped) then();
    });
}

void HeroRuneCell::SetData(const HeroRuneInfo* rune, int32_t idx, bool is_open) {
    const PetRuneVO* base = rune ? rune->GetBaseRuneVo() : nullptr;
    const int32_t needed = HeroRuneWearingUI::LevelThatOpens(idx + 1);
    lockedGo.SetActive(!base);
    limitDesc->SetValue(is_open ? TextOf("RUNE_NONE") : TextOf("SYSTEM_TIPS_602", {std::to_string(needed)}));
    icon.SetActive(base != nullptr);
    colour->SetColor(base ? ColorOf(base) : engine::look::line);
    if (base) SetAddressableRawImage(icon, base->icon, {"rune-stone", engine::look::gold});
    level->SetValue(base && base->star > 0 ? engine::Concat('+', base->star) : "");
    name->SetValue(base ? NameOf(*rune) : "");
    for (size_t i = 0; i < tempProperty.size(); ++i) {
        const bool is_there = base && i < rune->buffs.size();
        tempProperty[i].SetActive(is_there);
        if (!is_there) continue;
        const std::string desc = DescOf(*base, rune->buffs[i]);
        if (desc.empty()) {
            tempProperty[i]->SetUnknown();
        } else {
            tempProperty[i]->SetDesc(desc);
        }
    }
}

// ---- the page

int32_t HeroRuneWearingUI::LevelThatOpens(int32_t site) {
    return ItemAt(SettingList(SYSTEMCONFIG_ID::PET_RUNE_UNBLOCK), site - 1);
}

int32_t HeroRuneWearingUI::GetMaxRuneSiteNum() {
    return IsOpen(1) + IsOpen(2);
}

void HeroRuneWearingUI::OnShow() {
    HeroPage::OnShow();
    for (int32_t site = 1; site <= sites; ++site) {
        const auto& cell = runeCells[static_cast<size_t>(site - 1)];
        if (cell) cell->tapped = Callback<void()>([this, site] { Choose(site); });
    }
    if (bag) bag->wear = Bind<&HeroRuneWearingUI::Wear>(this);
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&HeroRuneWearingUI::OnRefreshPackage>(this));
    Listen(S2C_MESSAGE_TYPE::HERO_WEAR_ERROR, &UIUtils::ShowRefusal);
}

void HeroRuneWearingUI::Open(int32_t skin) {
    HeroPage::Open(skin);
    if (Store<HeroCollection>().HasGveHero(skin) && IsNeedRefresh())
        Server::Send(C2S_MESSAGE_TYPE::PACKAGE_RUNE_SYNC);
}

// An open place without a rune counts as out of date, too: scripts may have filled it meanwhile.
bool HeroRuneWearingUI::IsNeedRefresh() const {
    const auto is_missing = [&](int32_t site) {
        return IsOpen(site) && !Store<Backpack>().GetHeroRuneInfo(WornRune(site));
    };
    return is_missing(1) || (IsOpen(1) && is_missing(2));
}

int32_t HeroRuneWearingUI::WornRune(int32_t site) const {
    const HeroRuneWearInfo* worn = Store<Backpack>().GetHeroRuneWearInfo(hero_);
    const int32_t* rune = worn ? worn->site_map.Find(site) : nullptr;
    return rune ? *rune : 0;
}

void HeroRuneWearingUI::UpdateInfo(int32_t skin) {
    hero_ = HeroUtils::GetHeroOriginalId(skin);
    for (int32_t site = 1; site <= sites; ++site)
        runeCells[static_cast<size_t>(site - 1)]->SetData(Store<Backpack>().GetHeroRuneInfo(WornRune(site)),
                                                          site - 1, IsOpen(site));
    Choose(site_);
    soulBuffDetailUI->SetData(hero_, HeroSoulBuffDetailUI::runes);
}

void HeroRuneWearingUI::Choose(int32_t site) {
    site_ = site;
    for (int32_t other = 1; other <= sites; ++other)
        runeCells[static_cast<size_t>(other - 1)]->Mark(other == site && IsOpen(site));
    ShowBag();
}

void HeroRuneWearingUI::ShowBag() {
    const PackageHeroRune& owned = Store<Backpack>().GetPackageHeroRune();
    std::vector<WearableThing> things;
    for (const HeroRuneInfo& rune : owned.rune_map.Values()) {
        const PetRuneVO* level = rune.GetBaseRuneVo();
        if (!level) continue;
        WearableThing& thing = things.emplace_back(
            WearableThing{.id = rune.id, .icon = level->icon, .name = NameOf(rune), .color = ColorOf(level)});
        if (level->star > 0) thing.name += engine::Concat(" +", level->star);
        for (const int32_t buff : rune.buffs) {
            if (!thing.desc.empty()) thing.desc += "  ";
            thing.desc += DescOf(*level, buff);
        }
        for (const auto& [hero, worn] : owned.hero_rune_map) {
            for (const int32_t one : worn.site_map.Values()) {
                if (one == rune.id) thing.wearer = hero;
            }
        }
    }
    bag->Show(things, {.hero = hero_,
                       .site = site_,
                       .worn = WornRune(site_),
                       .is_open = IsOpen(site_) && Store<HeroCollection>().HasGveHero(hero_)});
}

void HeroRuneWearingUI::Wear(int32_t rune) {
    if (Serves("OpenHeroRune")) return YVKBridgeManager::Instance().OpenHeroRune(hero_);
    LockUntilAnswer(bag->btnChoose, {S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC, S2C_MESSAGE_TYPE::HERO_WEAR_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::HERO_RUNE_WEAR, {.hero_id = hero_, .site = site_, .thing = rune});
}

}  // namespace game
