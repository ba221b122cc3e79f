#include "ui/team_preparation/pools/hero_ban_pool_ui.h"

#include <algorithm>
#include <set>
#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/lobby/system_config_manager.h"
#include "net/messages/line_ups.h"
#include "ui/base/ui_utils.h"

namespace game {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

void HeroBanPoolUI::ListFields(engine::FieldList& list) {
    SlotEditor::ListFields(list);
    list.Add(NAMED_FIELDS(colour_list, ban_count_text, left_count_text, left_shares, least_text,
                          ban_fetter_button, heroBanFetterUI));
}

namespace {

// The messages of each family of modes.
struct PoolFamily {
    Request<C2S_GetBanCardPoolInfo> load;
    Reply<S2C_BanCardPoolList> pools;
    Request<C2S_SetBanCardInfo> save;
    Reply<> saved;
    Reply<S2C_Lobby_Error> refused;
};
constexpr PoolFamily coop{ask::GVE_BAN_POOL_INFO, answer::GVE_BAN_CARD_POOL_INFO, ask::GVE_SET_BAN_POOL,
                          answer::GVE_SET_CARD_POOL_SUCCESS, answer::GVE_SET_BAN_CARD_POOL_ERROR};
constexpr PoolFamily duels{ask::PVP_BAN_POOL_INFO, answer::PVP_BAN_CARD_POOL_INFO, ask::PVP_SET_BAN_POOL,
                           answer::PVP_SET_CARD_POOL_SUCCESS, answer::PVP_SET_BAN_CARD_POOL_ERROR};
constexpr PoolFamily fair_duels{ask::PVP_FAIR_BAN_CARD_POOL, answer::PVP_FAIR_BAN_CARD_POOL,
                                ask::SET_PVP_FAIR_BAN_CARD_POOL, answer::SET_PVP_FAIR_BAN_CARD_POOL,
                                answer::SET_PVP_FAIR_BAN_CARD_POOL_ERROR};

const PoolFamily& FamilyOf(bool is_gve, int32_t pvp_mode) {
    if (is_gve) return coop;
    return pvp_mode == 0 ? duels : fair_duels;
}

int32_t Setting(int32_t index) {
    return FieldOf(SystemConfigManager::Instance().GetSystemVOByIndex(index), &SystemVO::intvalue);
}
int32_t ColourOf(int32_t hero) {
    return FieldOr(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::colour, -1);
}
int32_t Owned() {
    return static_cast<int32_t>(Store<HeroCollection>().gve_card_package.Count());
}

}  // namespace

void HeroBanPoolUI::OnShow() {
    SlotEditor::OnShow();
    constexpr int32_t needed = 10020, least = 10021;
    ban_card_need_num_ = Setting(needed);
    ban_card_min_num_ = Setting(least);
    Listen(ban_fetter_button, [this] {
        ClearFetter();
        heroBanFetterUI->Open(ban_card_pool_map);
    });
}

void HeroBanPoolUI::Open(bool is_gve, int32_t pvp_mode, int32_t ban_card_index) {
    Close();  // it begins anew
    is_gve_ = is_gve;
    pvp_mode_ = pvp_mode;
    ClearFetter();
    ban_card_pool_map.clear();
    current_ban_card_pool_map_.clear();
    Object().SetActive(true);
    colour_list->SetNormalizedPosition(1);
    SetSlot(ban_card_index);
    SetName("");
    const PoolFamily& family = FamilyOf(is_gve, pvp_mode);
    CollectHeroes();
    Refresh();
    pools_.Ask(*this, family.load, {}, family.pools, Bind<&HeroBanPoolUI::ShowPool>(this));
}

// Sorts the heroes by the colour that they have in battles, where some differ from their own. Blue ones are
// sorted by their own colour.
void HeroBanPoolUI::CollectHeroes() {
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const HeroCollection& own = Store<HeroCollection>();
    heroes_ = {};
    for (const int32_t hero : own.all_hero_list) {
        if (!own.HasGveHero(hero)) continue;
        const HeroColorTransformate* changed = config.TryGetHeroColorTransformate(hero);
        const int32_t colour = changed ? changed->color : ColourOf(hero);
        if (config.IsSpecialHero(hero)) {
            heroes_[special].push_back(hero);
        } else if (colour >= 0 && colour <= static_cast<int32_t>(red)) {
            heroes_[static_cast<size_t>(colour)].push_back(hero);
        }
    }
    std::ranges::stable_sort(heroes_[0], std::greater(),
                             [](int32_t hero) { return std::pair(ColourOf(hero), hero); });
}

void HeroBanPoolUI::ShowPool(const S2C_BanCardPoolList& pools) {
    const S2C_BanCardPoolInfo& pool = ItemAt(pools.pool_info, static_cast<int32_t>(Slot()));
    ban_card_pool_map = current_ban_card_pool_map_ = pool.ban_card_config_ids;
    SetName(pool.pool_name.empty() ? "empty" : pool.pool_name);
    Refresh();
}

// ---- what is seen

void HeroBanPoolUI::Refresh() {
    std::vector<BanColour> rows;
    for (const size_t colour : {red, size_t{2}, size_t{1}, size_t{0}, special}) {
        if (colour == special && heroes_[special].empty()) continue;
        const auto number = static_cast<int32_t>(colour);
        BanColour row{.colour = number, .heroes = heroes_[colour]};
        std::ranges::copy_if(row.heroes, std::back_inserter(row.banned),
                             [this](int32_t hero) { return IsInBanPool(hero); });
        const auto others = static_cast<int32_t>(row.heroes.size() - row.banned.size());
        row.left = std::min(colour < red ? MoreOfColour(number) : others, MoreOfAll());
        rows.push_back(std::move(row));
    }
    FillLater(colour_list, [this, rows] { colour_list->SetItems(rows); });
    ShowShares();
    cancel_button.SetActive(!ban_card_pool_map.empty());
    ban_fetter_button.SetActive(!ban_card_pool_map.empty());
}

void HeroBanPoolUI::ShowShares() {
    std::array<int32_t, 4> left = {};
    int32_t all = 0;
    for (size_t colour = 0; colour < heroes_.size(); ++colour) {
        for (const int32_t hero : heroes_[colour]) {
            if (IsInBanPool(hero)) continue;
            ++all;
            ++left[static_cast<size_t>(std::clamp(ColourOf(hero), 0, 3))];
        }
    }
    ban_count_text->SetValue(std::to_string(ban_card_pool_map.size()));
    left_count_text->SetValue(TextOf("BAN_HEROES", {std::to_string(all)}));
    left_shares->SetCounts(left);
    least_text->SetValue(Owned() <= ban_card_need_num_
                             ? TextOf("BAN_NEEDED", {std::to_string(ban_card_need_num_ + 1)})
                             : TextOf("BAN_LEAST", {std::to_string(ban_card_min_num_)}));
}

// ---- how many may be left out

int32_t HeroBanPoolUI::GetBanPoolColour(int32_t hero) const {
    for (size_t colour = 0; colour < red; ++colour) {
        if (Has(heroes_[colour], hero)) return static_cast<int32_t>(colour);
    }
    return -1;
}

int32_t HeroBanPoolUI::GetHeroCountByColor(int32_t colour) const {
    const bool is_one = colour >= 0 && colour <= static_cast<int32_t>(red);
    return is_one ? static_cast<int32_t>(heroes_[static_cast<size_t>(colour)].size()) : 0;
}

int32_t HeroBanPoolUI::BannedOf(int32_t colour) const {
    return static_cast<int32_t>(std::ranges::count_if(
        ban_card_pool_map, [&](int32_t hero) { return GetBanPoolColour(hero) == colour; }));
}

int32_t HeroBanPoolUI::MoreOfColour(int32_t colour) const {
    const int32_t limit = CardConfigManager::Instance().GetBanCardPoolLimit(colour);
    return std::max(GetHeroCountByColor(colour) - limit - BannedOf(colour), 0);
}

int32_t HeroBanPoolUI::MoreOfAll() const {
    if (Owned() <= ban_card_need_num_) return 0;
    return std::max(Owned() - static_cast<int32_t>(ban_card_pool_map.size()) - ban_card_min_num_, 0);
}

bool HeroBanPoolUI::IsBanPoolLimit(int32_t hero) const {
    const int32_t colour = GetBanPoolColour(hero);
    return colour != -1 && GetBanFetterHeroCount(colour) >= MoreOfColour(colour);
}

void HeroBanPoolUI::GoToBanPool(int32_t hero) {
    if (Owned() <= ban_card_need_num_) return UIUtils::ShowTip("SYSTEM_TIPS_253");
    if (IsBanPoolLimit(hero)) return UIUtils::ShowTip("SYSTEM_TIPS_521");
    if (MoreOfAll() == 0) return UIUtils::ShowTip("SYSTEM_TIPS_456");
    if (!IsInBanPool(hero)) ban_card_pool_map.push_back(hero);
    Refresh();
}

void HeroBanPoolUI::CancelBanPool(int32_t hero) {
    std::erase(ban_card_pool_map, hero);
    Refresh();
}

void HeroBanPoolUI::Toggle(int32_t hero) {
    if (IsInBanPool(hero)) {
        CancelBanPool(hero);
    } else {
        GoToBanPool(hero);
    }
}

// ---- whole bonds

void HeroBanPoolUI::ChooseFetter(const std::string& fetter) {
    if (std::erase(ban_hero_fetter_list, fetter) == 0) ban_hero_fetter_list.push_back(fetter);
}

int32_t HeroBanPoolUI::GetBanFetterHeroCount(int32_t colour) const {
    const HeroCollection& own = Store<HeroCollection>();
    std::set<int32_t> heroes;
    for (const std::string& fetter : ban_hero_fetter_list) {
        for (const int32_t member : Bond::Of(fetter).Members()) {
            const int32_t hero = HeroUtils::GetHeroConfigId(member);
            if (ColourOf(member) == colour && own.HasGveHero(hero) && !IsInBanPool(hero)) heroes.insert(hero);
        }
    }
    return static_cast<int32_t>(heroes.size());
}

// Whether one more hero would be too many. The heroes of the chosen bonds are counted already.
bool HeroBanPoolUI::IsBanFetterPoolLimit(int32_t hero) const {
    if (Owned() - static_cast<int32_t>(ban_card_pool_map.size()) < ban_card_min_num_) {
        UIUtils::ShowTip("SYSTEM_TIPS_456");
        return true;
    }
    const int32_t colour = GetBanPoolColour(hero);
    return colour != -1 && GetBanFetterHeroCount(colour) > MoreOfColour(colour);
}

// ---- saving

bool HeroBanPoolUI::IsChanged() const {
    return IsRenamed() || !AreSame(ban_card_pool_map, current_ban_card_pool_map_);
}

void HeroBanPoolUI::Save() {
    const HeroCollection& own = Store<HeroCollection>();
    for (const std::string& fetter : std::exchange(ban_hero_fetter_list, {})) {
        for (const int32_t member : Bond::Of(fetter).Members()) {
            const int32_t hero = HeroUtils::GetHeroConfigId(member);
            if (own.HasGveHero(hero) && !IsInBanPool(hero)) ban_card_pool_map.push_back(hero);
        }
    }
    Refresh();
    Send(Name(), Tell::Player);
}

void HeroBanPoolUI::Send(const std::string& name, Tell tell) {
    // It would take the place of what isn't there yet.
    if (pools_.IsOpen()) return UIUtils::ShowTip("KEY_ERROR_1");
    const PoolFamily& family = FamilyOf(is_gve_, pvp_mode_);
    sent_ = ban_card_pool_map;
    AwaitSaved(name, {family.saved, family.refused}, tell);
    saving.Ask(
        *this, family.save,
        {.card_pool_name = name, .pool_index = static_cast<int32_t>(Slot()), .ban_card_config_ids = sent_},
        family.saved, Bind<&HeroBanPoolUI::SetBanCardSuccess>(this), {family.refused, &UIUtils::ShowRefusal});
}

void HeroBanPoolUI::SetBanCardSuccess() {
    current_ban_card_pool_map_ = sent_;
    TakeSaved();
}

// Empties the pool and saves that at once.
void HeroBanPoolUI::Cancel() {
    ban_card_pool_map.clear();
    Refresh();
    Send(SavedName(), Tell::Nobody);
}

}  // namespace game
