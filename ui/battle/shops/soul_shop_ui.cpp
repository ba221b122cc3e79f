#include "ui/battle/shops/soul_shop_ui.h"

#include <cmath>
#include <string>
#include <vector>

#include "app/services/sound_play_manager.h"
#include "base/string_data.h"
#include "battle/commands/soul_shop.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/buff_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/frame_countdown.h"

namespace game {

using engine::Concat;

FIELDS(SoulBuffItem, In(can_buy, buff_icon, level_text, desc, uninstall_soul_buff_button),
       Hidden(buy_finish));
FIELDS(SoulShopBuffItem, soulShopUI, button, In(can_buy, buff_icon, can_levelup, desc, cost),
       Hidden(buy_finish));
FIELDS(SoulShopUI, soulBuffItems, soulShopBuffItems, refresh_shop_text, buy_shop_button, chosed_cost,
       refresh_shop_button, refrsh_cost);

namespace {

constexpr int32_t sold = -1;
constexpr int32_t most_buffs = 3;
constexpr int32_t bought_sound = SOUND_DEFINE::function_goumaizengyi;

void ShowBuffIcon(const Widget<Picture>& picture, const BuffShopVO& buff) {
    DownloadSyncKeeper::SetAddressableRawImage(picture, Concat("buff/", buff.icon),
                                               {buff.icon, engine::Hex(0xd2a8ff)});
}

// Describes a buff at this strength. A percent has so many parts.
std::string DescriptionOf(const BuffShopVO& buff, int32_t strength, double parts) {
    const BuffConfigManager& table = BuffConfigManager::Instance();
    const BuffConfigVO* effects = table.GetBuffConfigVOById(buff.buff_id);
    std::vector<std::string> values;
    for (size_t i = 0; effects && i < std::min(effects->buff_type.size(), effects->buff_value.size()); ++i) {
        const int32_t are_numbers =
            FieldOf(table.GetBuffConfigArgByType(effects->buff_type[i]), &BuffArgs::is_number);
        int32_t place = 0;
        for (const engine::Fixed value : effects->buff_value[i]) {
            const bool is_number = BuffConfigManager::GetIsNumber(are_numbers, place++) == 1;
            const double shown = (value * strength).ToDouble();
            values.push_back(is_number ? Concat(std::nearbyint(shown * 100) / 100)
                                       : Concat(std::nearbyint(shown * 100 * parts) / parts, "%"));
        }
    }
    return tolvi::StringData::Instance().GetString(buff.desc, values);
}

int32_t OfferAt(const PlayerInGameVO& me, int index) {
    const auto offers = me.soul_buff_shop.GetReadOnlyArray();
    return index >= 0 && index < offers.Count() ? offers[index] : sold;
}

int32_t LevelOf(const PlayerInGameVO& me, int32_t buff) {
    for (const SoulBuffVO& owned : me.soul_buff.GetReadOnlyArray()) {
        if (owned.soul_buff_index == buff) return owned.soul_buff_level;
    }
    return 0;
}

// Whether the shop has nothing that isn't on offer already, so that new offers would be the same.
bool OffersAll(const PlayerInGameVO& me) {
    return !me.soul_buff_shop.Contains(sold) &&
           ShopConfigManager::Instance().GetBuffShopVOS().Count() <= PlayerInGameVO::soul_offers;
}

}  // namespace

// ---- what he has

void SoulBuffItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(uninstall_soul_buff_button, Bind<&SoulBuffItem::UninstallSoul>(this));
}

void SoulBuffItem::SetData(const SoulBuffVO* buff) {
    const BuffShopVO* row =
        buff ? ShopConfigManager::Instance().GetBuffShopVOByID(buff->soul_buff_index) : nullptr;
    can_buy.SetActive(row != nullptr);
    buy_finish.SetActive(!row);
    buff_ = row ? buff->soul_buff_index : -1;
    if (!row) return;
    ShowBuffIcon(buff_icon, *row);
    level_text->SetValue(std::to_string(buff->soul_buff_count));
    desc->SetValue(DescriptionOf(*row, buff->soul_buff_count, 100));
}

void SoulBuffItem::UninstallSoul() const {
    if (buff_ != -1 && SendCommand(command::uninstall_soul_buff, buff_))
        Object().GetAbove<SoulShopUI>()->ChooseShopBuffItem(-1);
}

// ---- what is on offer

void SoulShopBuffItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button, Bind<&SoulShopBuffItem::Choose>(this));
}

void SoulShopBuffItem::SetData(int32_t buff, int index) {
    index_ = index;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BuffShopVO* row = buff == sold ? nullptr : ShopConfigManager::Instance().GetBuffShopVOByID(buff);
    can_buy.SetActive(me && row);
    buy_finish.SetActive(!row);
    button->SetInteractable(row != nullptr);
    button->SetStyle(row && soulShopUI->Chosen() == index ? Button::Style::Chosen : Button::Style::Row);
    if (!me || !row) return;
    const int32_t level = LevelOf(*me, buff);
    ShowBuffIcon(buff_icon, *row);
    can_levelup.SetActive(level > 0);
    desc->SetValue(DescriptionOf(*row, level + 1, 10));
    cost->Set({static_cast<BattleCurrencyType>(row->cost_type), InGameShopManager::SoulBuffPrice(*me, buff)});
}

void SoulShopBuffItem::Choose() {
    soulShopUI->ChooseShopBuffItem(index_);
}

// ---- all of them

void SoulShopUI::OnShow() {
    chosen_ = -1;
    OwnPlayerView::OnShow();
    Listen(buy_shop_button, Bind<&SoulShopUI::BuyTower>(this));
    Listen(refresh_shop_button, Bind<&SoulShopUI::RefreshShop>(this));
}

void SoulShopUI::ChooseShopBuffItem(int index) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    chosen_ = index;
    chosen_buff_ = OfferAt(*me, index);
    Refresh(*me);
}

void SoulShopUI::Refresh(const PlayerInGameVO& me) {
    const auto owned = me.soul_buff.GetReadOnlyArray();
    int32_t place = 0;
    for (const auto& item : soulBuffItems) {
        item->SetData(place < owned.Count() ? &owned[place] : nullptr);
        ++place;
    }
    // The chosen offer is gone when another buff has taken its place.
    if (OfferAt(me, chosen_) != chosen_buff_) chosen_ = -1;
    const int32_t buff = OfferAt(me, chosen_);
    int index = 0;
    for (const auto& item : soulShopBuffItems) {
        item->SetData(OfferAt(me, index), index);
        ++index;
    }
    const BuffShopVO* row = buff == sold ? nullptr : ShopConfigManager::Instance().GetBuffShopVOByID(buff);
    price_ = row ? Price{static_cast<BattleCurrencyType>(row->cost_type),
                         InGameShopManager::SoulBuffPrice(me, buff)}
                 : Price{BattleCurrencyType::soul};
    chosed_cost->is_on_gold = row != nullptr;  // else the button is dark
    chosed_cost->Set(price_);
    buy_shop_button->SetInteractable(row != nullptr);
    refresh_price_ = {BattleCurrencyType::soul, InGameShopManager::NewSoulBuffsPrice(me)};
    refresh_shop_button->SetInteractable(refrsh_cost->Set(refresh_price_));
    FrameCountdown::On(refresh_shop_text)->Until(me.next_refresh_soul_shop_index);
}

// The battle has no room for a fourth kind.
void SoulShopUI::BuyTower() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || chosen_ == -1 || OfferAt(*me, chosen_) != chosen_buff_) return;
    const bool is_new = LevelOf(*me, chosen_buff_) == 0;
    if (is_new && me->soul_buff.Count() >= most_buffs) return UIUtils::ShowTip("GVE_WARNING_05");
    if (!OwnPlayer::CanBuy(price_)) return;
    if (!SendCommand(command::buy_soul_buff, chosen_)) return;
    SoundPlayManager::Instance().PlayFunctionSound(bought_sound);
    ChooseShopBuffItem(-1);
}

void SoulShopUI::RefreshShop() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (me && OffersAll(*me)) return UIUtils::ShowTip("SOUL_SHOP_OFFERS_ALL");
    if (OwnPlayer::CanBuy(refresh_price_)) SendCommand(command::refresh_soul_shop);
}

}  // namespace game
