#include "ui/battle_pass/reward_page.h"

#include <algorithm>
#include <utility>

#include "app/states/state_events.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/text/game_clock.h"
#include "app/text/game_utils.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/lobby/pass_rules.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "engine/templates/picture_loader.h"
#include "engine/templates/view_template.h"
#include "net/messages/recharge.h"
#include "ui/base/number_text.h"
#include "ui/base/ui_utils.h"
#include "ui/battle_pass/battle_pass_events.h"
#include "ui/battle_pass/passes.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/heroes/hero_figure.h"

namespace game {

FIELDS(BattlePassRewardUI, hero_gob, showcase_picture, hero_name, hero_title, btn_showcase, season_title,
       season_text, season_days, gold_crown_text, today_text, btn_gold_crown_tip, btn_buy_gold_crown,
       btn_rule, btn_receive_all, In(waiting_gob, waiting_text), senior_note, highlights, left_text,
       btn_senior, senior_price, track_note, way_root, battlePassShopUI, goldCrownTipUI, selectHeroUI);

namespace {

std::string TextWith(std::string_view key, int64_t value) {
    return TextOf(key, {GameUtils::GetFullValue(value)});
}

// The hero who comes out of a gift box; 0 for any other thing.
int32_t HeroIn(const ItemInfo& item) {
    constexpr size_t contents = 2;  // of what it's used for
    if (item.knapsack_use.size() <= contents) return 0;
    for (const GiftBagInfo* bag :
         ItemConfigManager::Instance().GetGiftBagInfoById(item.knapsack_use[contents])) {
        for (const ItemAnyInfo& gift : GameUtils::GetAnyInfoList(bag->resource, bag->item_rewards)) {
            if (gift.item_type == ITEM_TYPE::hero) return gift.item_id;
        }
    }
    return 0;
}

// The first reward of a level for players who have paid.
struct SeniorReward {
    ItemAnyInfo reward;
    bool is_reached = false;
};
std::vector<SeniorReward> SeniorRewards() {
    std::vector<SeniorReward> all;
    for (const BattlePassInfo& level : PassOfSeason().battlepass) {
        const auto rewards =
            GameUtils::GetAnyInfoList(level.resource_battlepass, level.item_rewards_battlepass);
        if (!rewards.empty()) all.push_back({rewards.front(), level.exp_level_up <= PassOfPlayer().exp});
    }
    return all;
}

}  // namespace

void BattlePassRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    MakeWay();
    battlePassShopUI->Close();
    goldCrownTipUI->Close();
    selectHeroUI->Close();
    Listen(btn_senior, Bind<&BattlePassRewardUI::OpenBattlePassShop>(this));
    Listen(btn_rule, Bind<&BattlePassRewardUI::OpenBattlePassRule>(this));
    Listen(btn_gold_crown_tip, Bind<&BattlePassRewardUI::OpenGoldCrownTip>(this));
    Listen(btn_buy_gold_crown, Bind<&BattlePassRewardUI::OpenBuyTips_GoldCrown>(this));
    Listen(btn_receive_all, Bind<&BattlePassRewardUI::ReceiveAll>(this));
    Listen(btn_showcase, Bind<&BattlePassRewardUI::ShowBoxInfo>(this));
    Listen(EVENT_DEFINE::BATTLE_PASS_OPEN_SELECT_HERO, Bind<&BattlePassRewardUI::OpenSelectHeroUI>(this));
    Listen(EVENT_DEFINE::BATTLE_PASS_OPEN_BOXTIPS, Bind<&BattlePassRewardUI::OpenBoxUI>(this));
    Listen(EVENT_DEFINE::UPDATE_BATTLE_PASS_INFO, Bind<&BattlePassRewardUI::UpdateBattlePass>(this));
    // The answer to a purchase may have been lost.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS,
           Callback<void()>([] { Server::Send(C2S_MESSAGE_TYPE::BATTLEPASS_INFO); }));
    FillLater(way_, Bind<&BattlePassRewardUI::FillWay>(this));
}

void BattlePassRewardUI::Open() {
    Object().SetActive(true);
    SetData();
}

// ---- above the way

void BattlePassRewardUI::SetData() {
    ShowShowcase();
    ShowSeason();
    senior_price->SetProduct(PassOfSeason().buy_battlepass_cost);
    UpdateData();
}

void BattlePassRewardUI::ShowShowcase() {
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(PassOfSeason().hero_show);
    const int32_t hero = item ? HeroIn(*item) : 0;
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero);
    // A picture for the season, which is a file, comes before the hero's figure.
    const bool has_figure = hero != 0 && item->icon.find('.') == std::string::npos;
    hero_gob.SetActive(has_figure);
    showcase_picture.SetActive(item && !has_figure);
    btn_showcase.SetActive(item != nullptr);
    if (has_figure && hero_gob) HeroFigure::On(*hero_gob).Show(hero);
    if (item && !has_figure) ShowAsset(showcase_picture, GameUtils::GetInsertPath(item->icon, "_big"));
    const std::string name = skin ? TextOf(skin->name) : item ? TextOf(item->item_name) : "";
    hero_name->SetValue(name);
    hero_title->SetValue(skin ? SkinNameOf(*skin) : "");
    season_title->SetValue(TextOf("PASS_SEASON", {name}));
}

void BattlePassRewardUI::ShowSeason() {
    const auto [season, left] = GameClock::PresentSeason();
    season_text->SetValue(season ? engine::Concat(GameUtils::GetSeasonTime(season->start_time), '-',
                                                  GameUtils::GetSeasonTime(season->end_time))
                                 : "");
    const int64_t days = GameClock::DaysIn(left);
    season_days->SetValue(days > 0 ? TextWith("SYSTEM_TIPS_984", days) : "");
}

void BattlePassRewardUI::UpdateBattlePass() {
    ShowSeason();  // midnight brings another day, or season
    UpdateData();
}

void BattlePassRewardUI::UpdateData() {
    const BattlePassSimpleInfo& own = PassOfPlayer();
    const BattlePassConfigVO& pass = PassOfSeason();
    ShowNumber(gold_crown_text, own.exp);
    today_text->SetValue(
        TextOf("PASS_TODAY", {std::to_string(own.every_day_exp), std::to_string(pass.every_day_exp_limit)}));
    const int32_t waiting = PassRules::Waiting(pass, own);
    waiting_gob.SetActive(waiting > 0);
    waiting_text->SetValue(std::to_string(waiting));
    btn_receive_all->SetStyle(waiting > 0 ? Button::Style::Main : Button::Style::Plain);
    btn_senior.SetActive(!own.is_senior);
    senior_price.SetActive(!own.is_senior);
    track_note->SetValue(TextOf(own.is_senior ? "PASS_OPEN" : "PASS_LOCKED"));
    ShowSenior();
    if (own.is_senior) battlePassShopUI->Close();
}

// Shows what the player would get at once if he paid: first what comes with the pass itself, then the rewards
// of the levels that he has reached. If he has paid already, it shows what is still to come.
void BattlePassRewardUI::ShowSenior() {
    const BattlePassConfigVO& pass = PassOfSeason();
    const std::vector<SeniorReward> all = SeniorRewards();
    const auto reached = std::ranges::count(all, true, &SeniorReward::is_reached);
    RewardLists::AnyInfos shown;
    const auto add = [&](bool is_reached) {
        for (const SeniorReward& one : all) {
            if (one.is_reached == is_reached) shown.push_back(one.reward);
        }
    };
    if (PassOfPlayer().is_senior) {
        add(false);
        senior_note->SetValue(TextOf(shown.empty() ? "PASS_DONE" : "PASS_NEXT"));
    } else {
        shown = GameUtils::GetAnyInfoList(pass.battlepass_resources_reward, pass.battlepass_item_reward);
        add(true);
        senior_note->SetValue(TextWith("PASS_AT_ONCE", std::ssize(shown)));
    }
    GameUtils::ListMapSkinToMapSkinSmall(shown);
    left_text.SetActive(std::ssize(all) > reached);
    left_text->SetValue(TextWith("PASS_ON_THE_WAY", std::ssize(all) - reached));
    for (size_t i = 0; i < highlights.size(); ++i) {
        highlights[i].SetActive(i < shown.size());
        if (i >= shown.size()) continue;
        highlights[i]->SetData(shown[i]);
        highlights[i]->ShowName(false);
    }
}

// ---- the way

void BattlePassRewardUI::MakeWay() {
    if (way_ || !way_root) return;
    auto& list = engine::AddWidget<engine::ListView>(*way_root, "levels", engine::AreaLayout::Fill(),
                                                     engine::ScrollView::Axes::Horizontal);
    list.spacing = 0;
    // Room for the marker at both ends, and for three more levels behind the last one.
    list.padding = {.left = 44, .right = 44 + 3 * 124};
    engine::MakeBlock(list.AddTemplate("level", engine::AreaLayout()),
                      engine::WidgetClass::Of<BattlePassRewardItem>());
    way_ = list.Object().Add<BattlePassRewardBasicListAdapter>();
}

void BattlePassRewardUI::FillWay() {
    std::vector<BattlePassInfo> levels;
    for (const BattlePassInfo& level : PassOfSeason().battlepass) levels.push_back(level);
    way_->SetData(std::move(levels));
    EVENT_DEFINE::BATTLE_PASS_REWARD_SELECT.Raise();
    constexpr engine::ItemSpot behind_marker = {0.04f, 0};
    way_->ScrollTo(PassRules::LevelAt(BattlePassConfigManager::Instance().GetParts(), PassOfPlayer().exp),
                   behind_marker);
}

void BattlePassRewardUI::ReceiveAll() {
    Server::Send(C2S_MESSAGE_TYPE::BATTLEPASS_ONE_KEY_RECEIVE);
    LockUntilAnswer(btn_receive_all, {S2C_MESSAGE_TYPE::BATTLEPASS_ONE_KEY_RECEIVE});
}

void BattlePassRewardUI::OpenBoxUI(const ItemAnyInfo& reward) {
    const std::vector<ItemAnyInfo> contents = AllInBag(reward.item_id);
    if (contents.empty()) return;
    HallScreens::OpenAnywhere<BattlePassBoxTipUI>([reward, contents](BattlePassBoxTipUI& tip) {
        tip.Open(reward);
        tip.prop_items.SetActive(true);
        tip.prop_items->SetListed(contents);
    });
}
void BattlePassRewardUI::ShowBoxInfo() {
    OpenItemTip({PassOfSeason().hero_show, ITEM_TYPE::prop, 0});
}

// ---- crowns

void BattlePassRewardUI::OpenBuyTips_GoldCrown() {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    const ResourceCountVO* price = RowAt(PassOfSeason().buy_exp_cost_resources, 0);
    if (!hall || !price) return;
    const std::string name = UIUtils::GetName(ItemAnyInfo::OfResource(price->type, price->count));
    hall->confirmUI->ShowConfirm(
        TextOf("PASS_BUY_CROWNS", {GameUtils::GetFullValue(price->count), TextOf(name),
                                   GameUtils::GetFullValue(PassOfSeason().battlepass_exp)}),
        Bind<&BattlePassRewardUI::BuyGoldCrown>(this), TextOf("SYSTEM_TIPS_1"));
}

void BattlePassRewardUI::BuyGoldCrown() {
    Server::Send(C2S_MESSAGE_TYPE::BATTLEPASS_LEVEL_BUY);
    LockUntilAnswer(btn_buy_gold_crown, {S2C_MESSAGE_TYPE::BATTLEPASS_LEVEL_BUY});
}

void BattlePassRewardUI::OpenGoldCrownTip() {
    goldCrownTipUI->Open(PassOfPlayer().every_day_exp);
}
void BattlePassRewardUI::OpenBattlePassRule() {
    BattlePassRuleUI::ShowHelpTip("SYSTEM_TIPS_467");
}

}  // namespace game
