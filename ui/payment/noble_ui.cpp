#include "ui/payment/noble_ui.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/services/sound_play_manager.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_lists.h"
#include "app/text/reward_look.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "app/text/unlock_conditions.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/hero_figure.h"
#include "ui/team_preparation/maps/map_skin_picture.h"
#include "ui/tips/item_tip_rows.h"

namespace game {

FIELDS(VipShopNoblePanel, badge, txt_level, exp_bar, txt_need_exp, txt_next_level, txt_lv_max,
       btn_noble_welfare, btn_score_system);
FIELDS(NobleRewardPreview, map_gob, hero_gob, pet_gob, item_icon, vip_level, showcase, txt_name, txt_desc);
FIELDS(NoblePrivilegeItem, privilegeUI, choose_gob, rewardItem, btn_click);
FIELDS(NoblePrivilegeUI, noblePanel, btn_left, btn_right, preview, txt_score, sv);
FIELDS(NobleScoreSystemItem, badge, txt_name);
FIELDS(NobleScoreSystemUI, btn_bg_close, btn_close, txt_tips, item_list);
FIELDS(NobleWelfareUI, btn_bg_close, btn_close, btn_left, btn_right, badge, txt_level, reward_list,
       welfare_list);

namespace {

std::string NameOf(int32_t lv) {
    return TextOf("NOBLE_LEVEL", {std::to_string(lv)});
}

// The nearest level that the player may see.
int32_t Shown(int32_t lv) {
    return std::max(1, std::min(lv, VipShopNoblePanel::Highest()));
}

}  // namespace

// ---- the player's level

int32_t VipShopNoblePanel::GetExp(int32_t lv) {
    for (const MoneyRewardVO& row : ShopConfigManager::Instance().GetMoneyRewards()) {
        if (row.level == lv) return row.vip_exp;
    }
    return 0;
}

int32_t VipShopNoblePanel::Highest() {
    const int32_t last = ShopConfigManager::Instance().GetNoblePrivilegeMax();
    return UnlockConditions::IsShowHighVip() ? last
                                             : std::min(last, Store<UserCurrentDBVO>().vip_defaultShow_level);
}

void VipShopNoblePanel::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_noble_welfare, [] { EVENT_DEFINE::NOBLE_SHOW_WELFARE.Raise(); });
    Listen(btn_score_system, [] { EVENT_DEFINE::NOBLE_SHOW_SCORE_SYSTEM.Raise(); });
}

void VipShopNoblePanel::UpdateInfo(int32_t lv, int32_t exp, bool preview) {
    const int32_t highest = Highest();
    const int32_t target = std::min(preview ? lv : lv + 1, highest);
    const int32_t need = GetExp(target);
    const bool is_at_top = !preview && lv >= highest;
    const bool is_reached = is_at_top || exp >= need;
    badge->Show(lv);
    txt_level->SetValue(NameOf(Store<UserCurrentDBVO>().noble_level));
    exp_bar->SetValue(is_reached ? 1 : static_cast<float>(exp) / static_cast<float>(need));
    txt_need_exp.SetActive(!is_reached);
    txt_need_exp->SetValue(TextOf("NOBLE_MISSING", {GameUtils::GetFullValue(need - exp)}));
    txt_next_level.SetActive(!is_at_top);
    txt_next_level->SetValue(NameOf(target));
    txt_lv_max.SetActive(is_at_top);
    txt_lv_max->SetValue(TextOf("SYSTEM_TIPS_589"));
}

// ---- what the levels bring

namespace {

// Whether the reward is the card of a certain level; one card is for all levels.
bool IsCardOfLevel(const ItemAnyInfo& reward) {
    constexpr int32_t card = 10, for_all_levels = 101886;
    if (reward.item_type != ITEM_TYPE::prop || reward.item_id == for_all_levels) return false;
    return FieldOf(ItemConfigManager::Instance().GetItemInfoByID(reward.item_id), &ItemInfo::show_type) ==
           card;
}

// The name of the skin, or of the hero if it has none.
std::string NameInSkin(int32_t skin) {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    if (!look) return {};
    const int32_t quality = HeroUtils::ColourOf(skin);
    const std::string own = SkinNameOf(*look);
    return QualityColors::GetColorStr(QualityColors::GetHeroColor(quality),
                                      own.empty() ? TextOf(look->name) : own);
}

}  // namespace

void NobleRewardPreview::Show(const ItemAnyInfo& reward, int32_t vip) {
    constexpr int32_t first_figure = 900021, last_figure = 900024;  // other pets have a picture
    const ITEM_TYPE kind = reward.item_type;
    const bool is_hero = kind == ITEM_TYPE::hero, is_pet = kind == ITEM_TYPE::pet,
               is_map = kind == ITEM_TYPE::map_skin;
    const bool has_pet_figure = is_pet && reward.item_id >= first_figure && reward.item_id <= last_figure;
    txt_name->SetValue(is_hero ? NameInSkin(reward.item_id) : TextOf(RewardLook::GetName(reward)));
    txt_desc->SetValue(TellOf(reward).value_or(ItemTip()).text);
    vip_level.SetActive(IsCardOfLevel(reward));
    vip_level->SetValue(std::to_string(vip));
    showcase->SetData(reward);
    hero_gob.SetActive(is_hero);
    if (is_hero && hero_gob) HeroFigure::On(*hero_gob).Show(reward.item_id);
    pet_gob.SetActive(has_pet_figure);
    if (has_pet_figure) SetSpineAnim(reward.item_id);
    map_gob.SetActive(is_map);
    if (is_map) PlayMapPreviewVideo(map_gob, reward.item_id);
    item_icon.SetActive(!is_hero && !has_pet_figure && !is_map && !showcase.Active());
    const std::string icon = RewardLook::GetIconPath(reward);
    const bool has_large = !is_pet && !vip_level.Active();
    if (item_icon.Active())
        SetAddressableRawImage(item_icon, has_large ? GameUtils::GetInsertPath(icon, "_big") : icon);
}

void NobleRewardPreview::SetSpineAnim(int32_t id) {
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(id);
    if (pet && pet_gob)
        UIUtils::SetSpineUrl(*pet_gob, GameUtils::GetPetPrefabPath(pet->prefab_ui_preview, pet->pet_org_id));
}

void NoblePrivilegeItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, [this] { EVENT_DEFINE::NOBLE_REWARD_CHOOSED.Raise(cur_idx_); });
    Listen(EVENT_DEFINE::NOBLE_REWARD_CHOOSED, Bind<&NoblePrivilegeItem::OnChooseItem>(this));
}

void NoblePrivilegeItem::SetData(const RewardData& shown) {
    cur_idx_ = shown.index;
    OnChooseItem(privilegeUI->Chosen());
    rewardItem->SetData(shown.reward);
    rewardItem->SetGeted(shown.is_finished);
    rewardItem->item_button.SetActive(false);
}

void NoblePrivilegeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_left, Bind<&NoblePrivilegeUI::OnBtnLeft>(this));
    Listen(btn_right, Bind<&NoblePrivilegeUI::OnBtnRight>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&NoblePrivilegeUI::TakePlayer>(this));
    Listen(EVENT_DEFINE::NOBLE_REWARD_CHOOSED, Bind<&NoblePrivilegeUI::OnChooseReward>(this));
    Open();
}

void NoblePrivilegeUI::Open() {
    UpdateRewards(Store<UserCurrentDBVO>().noble_level + 1);
}

// The player's data changes often: only a new noble level makes the screen open anew.
void NoblePrivilegeUI::TakePlayer() {
    Store<UserCurrentDBVO>().noble_level == own_level_ ? ShowScore() : Open();
}

void NoblePrivilegeUI::ShowScore() {
    const int32_t score = Store<UserCurrentDBVO>().noble_exp;
    txt_score->SetValue(TextOf("NOBLE_SCORE", {GameUtils::GetFullValue(score)}));
    noblePanel->UpdateInfo(cur_preview_level_, score, true);
}

void NoblePrivilegeUI::UpdateRewards(int32_t cur_lv) {
    own_level_ = Store<UserCurrentDBVO>().noble_level;
    cur_preview_level_ = Shown(cur_lv);
    btn_left.SetActive(cur_preview_level_ > 1);
    btn_right.SetActive(cur_preview_level_ < VipShopNoblePanel::Highest());
    ShowScore();

    struct Reward {
        ItemAnyInfo item;
        int32_t level;
    };
    std::vector<Reward> rewards;
    for (const MoneyRewardVO& row : ShopConfigManager::Instance().GetMoneyRewards()) {
        if (row.level > cur_preview_level_) break;
        for (const ItemRewardConfigVO& reward : row.item_rewards)
            rewards.push_back({ItemAnyInfo::OfItem(reward.id, reward.count), row.level});
    }
    // First the rewards that are still to come, then the others, each from the highest level down.
    const auto order = [&](const Reward& reward) {
        return reward.level > own_level_ ? reward.level : reward.level - 1000;
    };
    std::stable_sort(rewards.begin(), rewards.end(),
                     [&](const Reward& a, const Reward& b) { return order(a) > order(b); });
    data_list_.clear();
    for (const Reward& reward : rewards) data_list_.push_back(reward.item);
    RewardLists::AnyInfos listed = data_list_;  // only the preview shows map skins large
    RewardLists::ListMapSkinToMapSkinSmall(listed);
    std::vector<NoblePrivilegeItem::RewardData> cells;
    for (size_t i = 0; i < listed.size(); ++i)
        cells.push_back({listed[i], rewards[i].level <= own_level_, static_cast<int32_t>(i)});
    OnChooseReward(0);
    FillLater(
        sv, [this, cells = std::move(cells)] { sv->SetData(cells); }, Then::ToStart);
}

void NoblePrivilegeUI::OnChooseReward(int32_t index) {
    chosen_ = index;
    const auto place = static_cast<size_t>(index);
    preview.SetActive(place < data_list_.size());
    if (place < data_list_.size()) preview->Show(data_list_[place], cur_preview_level_);
}

// ---- all levels

void NobleScoreSystemItem::InitData(int32_t lv, int32_t score) {
    badge->Show(lv);
    txt_name->SetValue(TextOf("NOBLE_SCORE", {GameUtils::GetFullValue(score)}));
}

void NobleScoreListAdapter::Draw(NobleScoreSystemItem& row, const MoneyRewardVO& level, int) {
    row.InitData(level.level, level.vip_exp);
}

void NobleScoreSystemUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    for (const Widget<Button>& button : {btn_bg_close, btn_close})
        Listen(button, Bind<&NobleScoreSystemUI::Close>(this));
    txt_tips->SetValue(TextOf(UnlockConditions::IsShowHighVip() ? "SYSTEM_TIPS_672" : "SYSTEM_TIPS_586"));
    FillLater(item_list, Bind<&NobleScoreSystemUI::UpdateBadgeList>(this));
}

void NobleScoreSystemUI::UpdateBadgeList() {
    std::vector<MoneyRewardVO> levels;
    for (const MoneyRewardVO& level : ShopConfigManager::Instance().GetMoneyRewards())
        levels.push_back(level);
    item_list->SetData(std::move(levels));
    // Only players who are near the highest levels can pull the list there; for them it begins there.
    const bool is_high = UnlockConditions::IsShowHighVip();
    item_list->Object().GetBelow<engine::ListView>()->SetMovable(is_high);
    item_list->SetNormalizedPosition(is_high ? 0 : 1);
}

void NobleWelfareUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    for (const Widget<Button>& button : {btn_bg_close, btn_close})
        Listen(button, Bind<&NobleWelfareUI::Close>(this));
    Listen(btn_left, Bind<&NobleWelfareUI::OnButtonLeft>(this));
    Listen(btn_right, Bind<&NobleWelfareUI::OnButtonRight>(this));
    ShowLevelReward(Store<UserCurrentDBVO>().noble_level);
}

void NobleWelfareUI::ShowLevelReward(int32_t lvl) {
    showLvl_ = Shown(lvl);
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_yingxiongshengji);
    btn_left->SetInteractable(showLvl_ > 1);
    btn_right->SetInteractable(showLvl_ < VipShopNoblePanel::Highest());
    badge->Show(showLvl_);
    txt_level->SetValue(NameOf(showLvl_));
    const auto levels = ShopConfigManager::Instance().GetMoneyRewardList(showLvl_, showLvl_);
    const MoneyRewardVO none, &level = levels.empty() ? none : *levels.front();
    reward_list->SetListed(level.resource, level.item_rewards);
    welfare_list->SetListed(level.week_resource, level.week_item_rewards);
}

}  // namespace game
