#include "ui/battle/shops/wish_list_ui.h"

#include <algorithm>
#include <vector>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/shop_ui.h"

namespace game {

FIELDS(WishHeroItem, clour, hero_icon, name_text, Hidden(has_obj), Hidden(choose_wish_obj),
       Hidden(delete_obj), btn_choose);
FIELDS(WishFetterItem, fetter_name, wishFetterHeroItem);
FIELDS(WishListUI,
       In(window_gob, btn_close, wishItem, dropdown, wishFetterBasicGridAdapter, wishHeroBasicGridAdapter));
FIELDS(WishListButton, btn_open_wish_list);

namespace {

constexpr int bonds = 0, all_heroes = 1;  // further ones are colours, the best first
constexpr std::string_view filters[] = {"WISH_BONDS",  "WISH_ALL",    "WISH_RED",
                                        "WISH_ORANGE", "WISH_PURPLE", "WISH_BLUE"};
constexpr int32_t ColourOf(int filter) {
    return static_cast<int32_t>(std::size(filters)) - 1 - filter;
}

}  // namespace

// ---- a hero

void WishHeroItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&WishHeroItem::ChooseWish>(this));
}

void WishHeroItem::SetData(int32_t skin_id, bool is_wish) {
    skin_id_ = skin_id;
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    // Bonds name heroes, who may wear something else.
    const int32_t worn = me && skin_id != -1 ? me->GetCurrentHeroIDBySkinID(skin_id) : -1;
    const HeroDataVO* hero = worn == -1 ? nullptr : heroes.GetHeroData(worn);
    const SkinDataVO* skin = worn == -1 ? nullptr : heroes.GetSkinData(worn);
    hero_icon.SetActive(hero != nullptr);
    // A second command would undo the first.
    btn_choose->SetInteractable(hero && !OwnPlayer::Current().IsOnItsWay(command::update_need_hero(skin_id)));
    const auto colour = static_cast<size_t>(FieldOf(hero, &HeroDataVO::colour));
    clour->SetColor(hero ? engine::look::quality[std::min(colour, engine::look::quality.size() - 1)]
                         : engine::look::line);
    name_text->SetValue(hero ? TextOf(FieldOf(skin, &SkinDataVO::name)) : "");
    name_text->SetColor(QualityColors::GetHeroColorByIndex(static_cast<int32_t>(colour)));
    has_obj.SetActive(hero && !is_wish && me && !me->HasHeroInBattleFiled(skin_id));
    choose_wish_obj.SetActive(hero && !is_wish && me && me->IsNeedHero(skin_id));
    delete_obj.SetActive(hero && is_wish);
    if (hero) engine::ShowAsset(hero_icon, FieldOf(skin, &SkinDataVO::icon));
}

void WishHeroItem::ChooseWish() {
    if (!choose_wish_obj.Active()) SendCommand(command::update_need_hero, skin_id_);
}

void WishHeroItem::ShowWishes(const PlayerInGameVO& me, const std::array<Widget<WishHeroItem>, 5>& places) {
    const auto wishes = me.need_heros.Get();
    auto wish = wishes->begin();
    for (const auto& place : places) place->SetData(wish == wishes->end() ? -1 : *wish++, true);
}

void WishFetterItem::SetData(const std::string& fetter_id) {
    const FettersDataVO* bond = HeroConfigManager::Instance().GetFettersData(fetter_id);
    const std::vector<int32_t>& heroes = FieldOf(bond, &FettersDataVO::hero_compose);
    fetter_name->SetValue(TextOf(FieldOf(bond, &FettersDataVO::name)));
    for (size_t i = 0; i < wishFetterHeroItem.size(); ++i) {
        wishFetterHeroItem[i].SetActive(i < heroes.size());
        if (i < heroes.size()) wishFetterHeroItem[i]->SetData(heroes[i]);
    }
}

// ---- the list

void WishListUI::OnCreate() {
    OwnPlayerView::OnCreate();
    std::vector<std::string> options;
    for (int filter = 0; const std::string_view key : filters) {
        std::string text = TextOf(key);
        if (filter > all_heroes)
            text = QualityColors::GetColorStr(QualityColors::GetHeroColorByIndex(ColourOf(filter)), text);
        options.push_back(std::move(text));
        ++filter;
    }
    dropdown->SetOptions(std::move(options));
}

void WishListUI::OnShow() {
    Listen(btn_close, Bind<&WishListUI::Close>(this));
    wishHeroBasicGridAdapter->SetNormalizedPosition(1);
    wishFetterBasicGridAdapter->SetNormalizedPosition(1);
    Listen(dropdown, Bind<&WishListUI::DropDwonChange>(this));
    OwnPlayerView::OnShow();
}

void WishListUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
}

void WishListUI::Refresh(const PlayerInGameVO& me) {
    WishHeroItem::ShowWishes(me, wishItem);
    RefreshScreenList(me);
}

void WishListUI::DropDwonChange(int) {
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) RefreshScreenList(*me, Then::ToStart);
}

void WishListUI::RefreshScreenList(const PlayerInGameVO& me, Then then) {
    const int filter = dropdown->Value();
    wishFetterBasicGridAdapter.SetActive(filter == bonds);
    wishHeroBasicGridAdapter.SetActive(filter != bonds);
    if (filter == bonds) {
        const auto possible = me.has_compose_fetter_list.Get();
        const std::vector<std::string> ids(possible->begin(), possible->end());
        FillLater(
            wishFetterBasicGridAdapter, [this, ids] { wishFetterBasicGridAdapter->SetData(ids); }, then);
        return;
    }
    OwnPlayer::AskForCards([self = engine::Ref(this), then](const OwnPlayer::Cards& cards) {
        if (self) self->ShowHeroes(cards, then);
    });
}

void WishListUI::ShowHeroes(const std::vector<std::vector<int32_t>>& cards, Then then) {
    const int filter = dropdown->Value();
    std::vector<int32_t> heroes;
    for (size_t colour = cards.size(); colour-- > 0;) {
        const bool is_wanted = filter == all_heroes || ColourOf(filter) == static_cast<int32_t>(colour);
        if (is_wanted) heroes.insert(heroes.end(), cards[colour].begin(), cards[colour].end());
    }
    FillLater(
        wishHeroBasicGridAdapter, [this, heroes] { wishHeroBasicGridAdapter->SetData(heroes); }, then);
}

// ---- the way there

// Ranked duels have no wish lists, so that nobody's draws are better than others'.
bool WishListUI::IsOffered() {
    const BattleHud* hud = BattleHud::Current();
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    const bool is_duel = IsMode(db.userDB.current_game_mode, ModeFamily::versus) && !db.userDB.CanShare();
    return hud && hud->wishListUI && !is_duel && db.HasFunction(ButtonFunctionType::WISH);
}

void WishListButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open_wish_list, Bind<&WishListButton::OpenWishList>());
    btn_open_wish_list.SetActive(WishListUI::IsOffered());
}

void WishListButton::OpenWishList() {
    if (const BattleHud* hud = BattleHud::Current()) hud->wishListUI->Open();
}

}  // namespace game
