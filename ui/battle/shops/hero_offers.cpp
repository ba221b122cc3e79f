#include "ui/battle/shops/hero_offers.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/commands/sharing.h"
#include "battle/commands/sharing_commands.h"
#include "battle/commands/tutorial_commands.h"
#include "battle/commands/vip_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/room_players.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/base/stands_for.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/heroes/hero_face.h"

namespace game {

FIELDS(HeroOfferRow,
       In(buy, color_icon, hero_icon, attribute_icon, hero_name, Hidden(player_icon), from_text, cost),
       btn_close);
FIELDS(HeroOffersUI, offers, gift_template, share_template);

namespace {

// The hero of a mate's shop that he shares with the others; -1 without one, or when no table knows him.
int32_t OfferedBy(const PlayerInGameVO& mate) {
    const auto shop = mate.hero_shop.GetReadOnlyArray();
    const int32_t place = mate.shop_share_index;
    const int32_t skin = place >= 0 && place < shop.Count() ? shop[place].hero_skin_id : -1;
    return skin != -1 && HeroConfigManager::Instance().GetHeroData(skin) ? skin : -1;
}

}  // namespace

// ---- a row

void HeroOfferRow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(buy, Bind<&HeroOfferRow::Take>(this));
}

void HeroOfferRow::Draw(int32_t skin_id) {
    StandsFor::On(this)->Set(skin_id);
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    const HeroDataVO* hero = heroes.GetHeroData(skin_id);
    const SkinDataVO* skin = heroes.GetSkinData(skin_id);
    const auto colour = static_cast<size_t>(FieldOf(hero, &HeroDataVO::colour));
    color_icon->SetColor(engine::look::quality[std::min(colour, engine::look::quality.size() - 1)]);
    hero_name->SetValue(TextOf(FieldOf(skin, &SkinDataVO::name)));
    hero_name->SetColor(QualityColors::GetHeroColorByIndex(static_cast<int32_t>(colour)));
    engine::ShowAsset(hero_icon, FieldOf(skin, &SkinDataVO::icon));
    HeroFace::ShowAttribute(attribute_icon, hero);
}

void HeroShopBuyShareItem::SetData(const PlayerInGameVO* mate) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    skin_id_ = OfferedBy(*mate);
    Object().SetActive(me && skin_id_ != -1);
    if (!me || skin_id_ == -1) return;
    session_id_ = mate->session_id;
    place_ = mate->shop_share_index;
    const int32_t own_skin = me->GetCurrentHeroIDBySkinID(skin_id_);
    Draw(own_skin);
    ShowPlayerName(from_text, mate->name);
    player_icon.SetActive(true);
    player_icon->SetIcon(mate->image);
    player_icon->SetIconFrame(mate->ornament_map);
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(own_skin);
    const InGameShopManager::SharedPrice price =
        hero ? InGameShopManager::PriceOfShared(*me, *mate, *hero) : InGameShopManager::SharedPrice();
    price_ = {BattleCurrencyType::gold, price.price + price.sellers_part};
    cost->Set(price_);
    cost.SetActive(price_.amount > 0);  // sieges know no gold
}

void HeroShopBuyShareItem::OnShow() {
    HeroOfferRow::OnShow();
    Listen(btn_close, [this] {
        if (const BattleHud* hud = BattleHud::Current()) hud->heroOffersUI->Refuse(session_id_, skin_id_);
    });
}

// Whoever lacks the gold asks all the same: the battle tells his mates how much he lacks. Raids don't.
void HeroShopBuyShareItem::Take() {
    const bool is_raid = BattleUserDBManager::Instance().userDB.is_raid();
    if ((is_raid && !OwnPlayer::CanBuy(price_)) || !Mates::CheckRedCardValidation(skin_id_)) return;
    Mates::Take(skin_id_, [session_id = session_id_, place = place_, skin_id = skin_id_, price = price_] {
        SendCommand(command::buy_share_shop_hero, session_id, place, skin_id);
        OwnPlayer::CanBuy(price);
    });
}

void HeroByVipItem::SetData(const GivenHero& hero) {
    hero_ = hero;
    Draw(hero.skin_id);
    from_text->SetValue(TextOf(hero.is_reward ? "HERO_IS_REWARD" : "HERO_IS_GIFT"));
    cost.SetActive(false);
    btn_close.SetActive(false);
}

void HeroByVipItem::ReceiveBtnClick() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    if (me->HeroBackpackIsFull()) return UIUtils::ShowTip("GVE_WARNING_06");
    SendCommand(hero_.is_reward ? command::guide_receive_task_hero(hero_.index)
                                : command::receive_vip_hero(hero_.index));
}

// ---- all of them

void HeroOffersUI::OnHide() {
    heard_.clear();
    OwnPlayerView::OnHide();
}

void HeroOffersUI::Refuse(int32_t session_id, int32_t skin_id) {
    refused_[session_id] = skin_id;
    has_news_ = true;
}

// The offers hide while the player looks for a pad, as they would cover the field.
void HeroOffersUI::OnStep() {
    OwnPlayerView::OnStep();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (me && std::exchange(has_news_, false)) Refresh(*me);
    offers.SetActive(!PlacingView::Instance().AsksForPad());
    constexpr float width = 112;  // of what would cover a panel at the side
    const BattleHud* hud = BattleHud::Current();
    const bool is_aside = hud && hud->HasSidePanel();
    if (std::exchange(is_aside_, is_aside) == is_aside) return;
    engine::Area& area = *engine::Area::Of(*offers);
    area.SetPosition(area.Position() + engine::Vec2{is_aside ? -width : width, 0});
}

void HeroOffersUI::Refresh(const PlayerInGameVO& me) {
    std::vector<GivenHero> given;
    const auto add = [&](const PlayerInGameVO::IntList& heroes, bool is_reward) {
        int32_t index = 0;
        for (const int32_t skin : heroes.GetReadOnlyArray()) given.push_back({skin, index++, is_reward});
    };
    add(me.vip_add_heros, false);
    if (const auto* pupil = dynamic_cast<const SingleProloguePlayerInGameVO*>(&me))
        add(pupil->guide_add_heros, true);
    gifts_.Show(gift_template, given, &HeroByVipItem::SetData);
    std::vector<const PlayerInGameVO*> mates;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (players && BattleUserDBManager::Instance().userDB.CanShare()) {
        for (const int32_t session_id : players->player_session_ids.GetReadOnlyArray()) {
            const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
            const bool is_mate = player && player != &me && player->is_blue_team == me.is_blue_team;
            if (!is_mate) continue;
            if (heard_.insert(session_id).second) {
                Listen(EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id),
                       Bind<&HeroOffersUI::HearMate>(this));
            }
            const int32_t offered = OfferedBy(*player);
            if (offered == -1) continue;
            if (const auto refused = refused_.find(session_id); refused != refused_.end()) {
                if (refused->second == offered) continue;
                refused_.erase(refused);  // the first one may come again
            }
            mates.push_back(player);
        }
    }
    shared_.Show(share_template, mates, &HeroShopBuyShareItem::SetData);
    if (offers) KeepAboveButtons();
}

// Further rows would lie on the button that draws heroes, so all of them move up.
void HeroOffersUI::KeepAboveButtons() {
    constexpr float row = 64;
    constexpr int32_t places = 3;
    const float raised = row * static_cast<float>(std::max(gifts_.Count() + shared_.Count() - places, 0));
    engine::Area& area = *engine::Area::Of(*offers);
    area.SetPosition(area.Position() + engine::Vec2{0, raised - std::exchange(raised_, raised)});
}

}  // namespace game
