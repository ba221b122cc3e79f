#include "ui/heroes/skins/hero_skin_ui.h"

#include <algorithm>

#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/constants/game_mode.h"
#include "config/constants/hero_colour.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/gve_shop_config_manager.h"
#include "config/managers/levels/stone_config_manager.h"
#include "config/managers/lobby/annal_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/items.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/skins/hero_show_ui.h"
#include "ui/heroes/skins/hero_video_pop_ui.h"
#include "ui/heroes/wearing/hero_wing_ui.h"
#include "ui/lists/card_row.h"
#include "ui/main/hall_mode.h"

namespace game {

FIELDS(HeroSkinUI, skin_gob, state_text, skin_icon, skin_desc_text, btn_use, btn_get, get_hero_button,
       video_button, show_hero_button, hero_annal_button, In(hero_stone_button, hero_stone_icon), wing_button,
       btn_to_recommend);

namespace {

// Where each hero fights for his stone, unless scripts have a screen for it.
constexpr std::string_view stone_trials = "GAME_STATE_STONE_PREPARE";

bool HasFunction(int32_t function) {
    const FunctionOpening& functions = Store<FunctionOpening>();
    return functions.IsFunctionOpen(function) && !functions.IsFunctionOff(function);
}
const std::string& FilmOf(int32_t skin) {
    return FieldOf(HeroConfigManager::Instance().GetSkinData(skin), &SkinDataVO::hero_preview_video);
}

}  // namespace

SkinWays SkinWays::To(int32_t skin) {
    // Ids of screens, and of activities, where skins can be got.
    enum { summon = 10, hero_shop = 43, hero_gala = 44, hero_book = 45, new_player = 46, activity = 47 };
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const NewHeroStateInfo& state = Store<HeroCollection>().heroStateInfo;
    SkinWays ways;
    if (GveShopConfigManager::Instance().GetSkinShopById(skin)) {
        ways.is_sold = true;
        return ways;
    }
    const auto add = [&](int32_t jump) {
        if (!Has(ways.jumps, jump)) ways.jumps.push_back(jump);
    };
    const auto offer = [&](int32_t jump) {
        if (Has(SettingList(SYSTEMCONFIG_ID::HERO_GET_JUMP), jump)) add(jump);
    };
    const bool is_orange = FieldOf(config.GetHeroData(skin), &HeroDataVO::colour) == HeroColour::orange;
    if (Has(state.activity_hero_list, skin)) {
        ways.is_in_activity = !Has(state.up_hero_list, skin);
        if (!ways.is_in_activity) offer(activity);
    } else if (const int32_t* opens = state.next_hero_dict.Find(skin)) {
        constexpr int64_t day = 86'400;
        ways.days = static_cast<int32_t>((*opens - Server::Now() / 1000) / day);
    } else {
        if (Has(state.ordinary_hero_list, skin)) {
            if (is_orange) offer(summon);
            offer(hero_shop);
        }
        if (Has(state.up_hero_list, skin)) offer(is_orange ? hero_gala : hero_shop);
        if (Has(state.super_hero_list, skin)) offer(is_orange ? hero_book : hero_shop);
        if (Has(state.new_player_hero_list, skin)) offer(new_player);
        if (Has(state.shop_hero_list, skin)) offer(hero_shop);
    }
    const SkinAccessVO* access = config.TryGetSkinAccess(skin);
    if (access && !Store<HeroCollection>().HasHeroSkin(skin)) add(access->jump);
    return ways;
}

void HeroSkinUI::OnShow() {
    BasicUIScreen::OnShow();
    if (!skinListAdapter && skin_gob)
        skinListAdapter = MakeCardRow<HeroSkinBasicListAdapter>(*skin_gob, HeroSkinBasicListAdapter::width);
    Listen(btn_use, Bind<&HeroSkinUI::Use>(this));
    Listen(btn_get, Bind<&HeroSkinUI::Get>(this));
    Listen(get_hero_button, Bind<&HeroSkinUI::ShowWays>(this));
    Listen(video_button, Bind<&HeroSkinUI::ShowFilm>(this));
    Listen(show_hero_button, Bind<&HeroSkinUI::ShowHero>(this));
    Listen(hero_annal_button, Bind<&HeroSkinUI::ShowAnnals>(this));
    Listen(hero_stone_button, Bind<&HeroSkinUI::ShowStone>(this));
    Listen(btn_to_recommend, Bind<&HeroSkinUI::ShowRecommended>(this));
    Listen(wing_button, Bind<&HeroSkinUI::ShowWings>(this));
    Listen(EVENT_DEFINE::UPDATE_CHOOSE_SKIN, Bind<&HeroSkinUI::SkinChange>(this));
    Listen(EVENT_DEFINE::CHANGE_HERO_UPDATE_SKIN,
           Callback<void(int32_t)>([this](int32_t form) { form_ = form; }));
    Listen(S2C_MESSAGE_TYPE::SKIN_WEAR_ERROR, &UIUtils::ShowRefusal);
    for (const auto& changed :
         {EVENT_DEFINE::REFRESH_USER_HERO_SKIN, EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK})
        Listen(changed, Bind<&HeroSkinUI::OnChanged>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&HeroSkinUI::SetShowInfoButton>(this));
}

void HeroSkinUI::OnChanged() {
    EVENT_DEFINE::UPDATE_HERO_SHOW_ICON.Raise(select_hero_id_);
    SetShowInfoButton();
}

void HeroSkinUI::Show(int32_t skin) {
    select_hero_id_ = skin;
    FillLater(skinListAdapter, Bind<&HeroSkinUI::UpdateSkinList>(this));
    SetShowInfoButton();
}

void HeroSkinUI::UpdateSkinList() {
    std::vector<SkinItem::Shown> skins;
    for (const int32_t skin : HeroConfigManager::Instance().GetShowSkins(select_hero_id_))
        skins.push_back({static_cast<int32_t>(skins.size()), skin, skin == select_hero_id_});
    skinListAdapter->SetItems(skins);
    const auto chosen = std::ranges::find(skins, true, &SkinItem::Shown::is_chosen);
    if (chosen != skins.end())
        skinListAdapter->ScrollTo(static_cast<int>(chosen - skins.begin()), engine::centred);
}

void HeroSkinUI::SkinChange(int32_t index) {
    const int32_t skin = HeroConfigManager::Instance().GetShowSkin(select_hero_id_, index);
    if (skin == 0) return;
    skinListAdapter->SmoothScrollTo(index, 0.5f, engine::centred);
    if (std::exchange(select_hero_id_, skin) != skin) {
        SetShowInfoButton();
        if (chosen) chosen(int32_t{skin});
    }
    EVENT_DEFINE::UPDATE_MIDDLE_SKIN.Raise(select_hero_id_);
}

void HeroSkinUI::SetShowInfoButton() {
    if (select_hero_id_ == -1) return;
    const int32_t skin = select_hero_id_;
    const HeroCollection& heroes = Store<HeroCollection>();
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    const bool is_worn = heroes.SkinIsUsed(skin), is_there = heroes.HasSkin(skin);
    const int32_t trials = is_there ? 0 : heroes.GetExpericeHeroCardNum(skin);
    const SkinWays ways = is_there || trials > 0 ? SkinWays() : SkinWays::To(skin);
    btn_use.SetActive(!is_worn && (is_there || trials > 0));
    // The player may have a skin of a hero whom he hasn't got yet.
    const bool is_in_bag =
        !is_there && trials == 0 && !ways.is_sold && HeroUtils::IsSkinHero(skin) && heroes.HasHeroSkin(skin);
    btn_get.SetActive(ways.is_sold);
    get_hero_button.SetActive(!ways.jumps.empty());
    std::string state;
    if (is_worn) state = TextOf("SKIN_WORN");
    if (trials > 0) {
        state =
            engine::Concat(state, is_worn ? " · " : "", TextOf("SKIN_ON_TRIAL", {std::to_string(trials)}));
    }
    if (is_in_bag) state = TextOf("SKIN_IN_BAG");
    if (ways.is_in_activity) state = TextOf("SKIN_IN_ACTIVITY");
    if (ways.days >= 0)
        state = TextOf("SYSTEM_TIPS_1069", {engine::Concat(ways.days, TextOf("SYSTEM_TIPS_50"))});
    state_text->SetValue(state);
    const SkinBuffVO* bonus =
        HeroConfigManager::Instance().TryGetSkinBuff(FieldOf(look, &SkinDataVO::skin_trigger_id));
    skin_icon.SetActive(bonus != nullptr);
    if (bonus) SetAddressableRawImage(skin_icon, bonus->icon, {"upgrade", engine::look::gold});
    skin_desc_text->SetValue(bonus ? TextOf(bonus->desc) : "");
    video_button.SetActive(FilmOf(skin) != "empty");
    ShowScriptButtons();
}

// Buttons for pages that scripts have.
void HeroSkinUI::ShowScriptButtons() const {
    const int32_t hero = HeroUtils::GetHeroOriginalId(select_hero_id_);
    const int32_t colour = HeroUtils::ColourOf(select_hero_id_);
    wing_button.SetActive(colour >= HeroColour::orange && HasFunction(GameFunction::wings));
    hero_annal_button.SetActive(HasFunction(GameFunction::annals) &&
                                AnnalConfigManager::Instance().TryGetAnnalHero(hero));
    constexpr int32_t marks_of_a_hero = 100;
    const auto news =
        RedDotManager::Instance().GetRedDotBySubIdList(static_cast<int32_t>(RedDotType::HERO_ANNAL));
    const bool has_news =
        std::ranges::any_of(news, [&](int32_t mark) { return mark / marks_of_a_hero == hero; });
    if (hero_annal_button) RedDotManager::ShowRedDot(hero_annal_button->Object(), has_news, {-4, -4});
    btn_to_recommend.SetActive(colour >= HeroColour::orange &&
                               HasFunction(GameFunction::recommended_battles));
    const Stone* stone = StoneConfigManager::Instance().TryGetStoneVOByHeroId(hero);
    const bool can_open = Serves("OpenHeroStoneUI") || !HallMode::IsClosed(stone_trials);
    hero_stone_button.SetActive(stone && can_open && Store<UserCurrentDBVO>().stone_switch &&
                                !Store<FunctionOpening>().IsFunctionOff(GameFunction::hero_stones));
    if (stone) SetAddressableRawImage(hero_stone_icon, stone->icon);
}

void HeroSkinUI::Use() {
    LockUntilAnswer(btn_use, {S2C_MESSAGE_TYPE::SKIN_WEAR, S2C_MESSAGE_TYPE::SKIN_WEAR_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::SKIN_WEAR, {.skin_id = select_hero_id_});
}

void HeroSkinUI::Get() {
    EVENT_DEFINE::HERO_BOOK_TO_UPGACHA.Raise();
}

void HeroSkinUI::ShowWays() {
    HallScreens::Open<HeroGetTipsUI>(
        [jumps = SkinWays::To(select_hero_id_).jumps](HeroGetTipsUI& tips) { tips.Open(jumps); });
}

void HeroSkinUI::ShowFilm() {
    HallScreens::Open<HeroVideoPopUI>([skin = select_hero_id_](HeroVideoPopUI& film) { film.Open(skin, 0); });
}

void HeroSkinUI::ShowHero() {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(select_hero_id_);
    const bool is_of_skin = Has(FieldOf(look, &SkinDataVO::change_heros), form_);
    HallScreens::Open<HeroShowUI>(
        [skin = is_of_skin ? form_ : select_hero_id_](HeroShowUI& show) { show.Open(skin); });
}

void HeroSkinUI::ShowRecommended() const {
    constexpr auto levels = LevelKinds::WithoutHallAndWeek;
    EVENT_DEFINE::TO_RECOMMENDBATTLE.Raise({.level = Store<CampaignProgress>().GetGveMaxOpenLevel(levels),
                                            .hero_id = HeroUtils::GetHeroConfigId(select_hero_id_),
                                            .game_mode = static_cast<int32_t>(GameMode::gve)});
}

void HeroSkinUI::ShowWings() {
    if (Serves("OpenWingConfigUI")) return YVKBridgeManager::Instance().OpenWingConfigUI(select_hero_id_);
    HallScreens::Open<HeroWingUI>([skin = select_hero_id_](HeroWingUI& wings) { wings.Open(skin); });
}

void HeroSkinUI::ShowAnnals() const {
    if (!Store<HeroCollection>().HasGveHero(select_hero_id_)) return UIUtils::ShowTip("KEY_ERROR_9307");
    YVKBridgeManager::Instance().OpenHeroAnnalUI(HeroUtils::GetHeroOriginalId(select_hero_id_));
}

void HeroSkinUI::ShowStone() const {
    if (!Store<HeroCollection>().HasGveHero(select_hero_id_)) return UIUtils::ShowTip("KEY_ERROR_9307");
    if (Serves("OpenHeroStoneUI"))
        return YVKBridgeManager::Instance().OpenHeroStoneUI(HeroUtils::GetHeroOriginalId(select_hero_id_));
    BattleReadyManager::Instance().stone_hero_id = HeroUtils::GetHeroConfigId(select_hero_id_);
    EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(stone_trials));
}

}  // namespace game
