#include "ui/gve/reward_select_tip_ui.h"

#include <algorithm>

#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/constants/privileges.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "net/messages/gve.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/gve/gve_lobby_events.h"

namespace game {

FIELDS(RewardSelectItem, multiple_text, condition_text, energy_text, chosen_gob, choose_button);
FIELDS(RewardSelectTipUI, offline_text, offline_desc, offline_bar, item_template, close_button);
FIELDS(MultipleReward, activate_reward_btn, Hidden(offline_bar));

namespace {

std::string TextWith(std::string_view key, int32_t value) {
    return TextOf(key, {std::to_string(value)});
}
S2C_GVEInfo& Info() {
    return Store<CampaignProgress>().gveLevelInfo;
}
void ShowTip(const std::string& text) {
    if (const auto* hall = MainSceneCanvasUI::Instance()) hall->tipUI->ShowTipLabel(text);
}
int32_t Chosen() {
    return std::max(Info().multiple_reward_num, 1);
}
// The time that the player was away, as a part of the longest that counts.
float TimeAway() {
    const int64_t most = Store<EnergyAndLimits>().OfflineMax;
    return most > 0 ? static_cast<float>(Info().offline_time_sum) / static_cast<float>(most) : 0;
}
std::string TimeLeft() {
    const int64_t left = Info().offline_time_sum;  // ms
    return left < 1 ? TextOf("SYSTEM_TIPS_1035")
                    : GameUtils::GetTimeDownWithHMorMS(std::max<int64_t>(left / 1000, 1));
}
// What a victory costs that is rewarded once.
int32_t EnergyOf(int32_t level) {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
    const bool is_free = Is(info, GVELevelType::HALL) || Is(info, GVELevelType::WEEKCHALLENGE);
    return is_free ? 0 : FieldOf(info, &LevelInfo::energy);
}

}  // namespace

// ---- one of them

void RewardSelectItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&RewardSelectItem::OnChoose>(this));
    choose_button->SetTakesTwoTapsAsOne(true);
}

void RewardSelectItem::SetVipData(int32_t multiple_num, int32_t vip_num, int32_t current_level) {
    Fill(multiple_num, vip_num, current_level, true);
}
void RewardSelectItem::SetGodData(int32_t multiple_num, int32_t god_num, int32_t current_level) {
    Fill(multiple_num, god_num, current_level, false);
}

void RewardSelectItem::Fill(int32_t multiple_num, int32_t limit_level, int32_t current_level, bool is_vip) {
    multiple_num_ = multiple_num;
    limit_level_ = limit_level;
    current_level_ = current_level;
    is_vip_ = is_vip;
    multiple_text->SetValue(engine::Concat("x", multiple_num));
    condition_text->SetValue(Condition());
    energy_text->SetValue(TextWith("GVE_MULTIPLE_ENERGY", EnergyOf(current_level) * multiple_num));
    const bool is_chosen = multiple_num == Chosen();
    chosen_gob.SetActive(is_chosen);
    choose_button->SetLabel(TextOf(is_chosen ? "GVE_MULTIPLE_GIVE_UP" : "GVE_MULTIPLE_CHOOSE"));
}

std::string RewardSelectItem::Condition() const {
    return TextWith(is_vip_ ? "SYSTEM_TIPS_1474" : "SYSTEM_TIPS_1667", limit_level_);
}

// Pressed again, the chosen one is given up.
void RewardSelectItem::OnChoose() {
    constexpr int32_t plain = 1;
    const bool is_chosen = multiple_num_ == Chosen();
    const int32_t need = EnergyOf(current_level_) * multiple_num_;
    if (!is_chosen && Info().energy < need) return ShowTip(TextWith("SYSTEM_TIPS_1478", need));
    const UserCurrentDBVO& user = Store<UserCurrentDBVO>();
    if ((is_vip_ ? user.noble_level : user.god_level) < limit_level_) return ShowTip(Condition());
    Server::Send(C2S_MESSAGE_TYPE::GVE_MULTIPLE_REWARD_NUM_CHANGE,
                 {.int_value = is_chosen ? plain : multiple_num_});
}

// ---- all of them

void RewardSelectTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&RewardSelectTipUI::Close>(this));
    Listen(EVENT_DEFINE::GVE_MULTIPLE_NUM, Callback<void(int32_t)>([this](int32_t) { Refresh(); }));
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&RewardSelectTipUI::Refresh>(this));
    Listen(S2C_MESSAGE_TYPE::GVE_MULTIPLE_REWARD_NUM_CHANGE_ERROR, [this](const S2C_Lobby_Error& error) {
        UIUtils::ShowRefusal(error);
        Refresh();
    });
}

void RewardSelectTipUI::Open(int32_t level) {
    current_level_ = level;
    Object().SetActive(true);
    Refresh();
}

void RewardSelectTipUI::ShowTimeAway() {
    offline_text->SetValue(TimeLeft());
    offline_desc->SetValue(TextOf("SYSTEM_TIPS_1475"));
    offline_bar->SetValue(TimeAway());
}

void RewardSelectTipUI::Refresh() {
    ShowTimeAway();
    struct Option {
        int32_t multiple, limit;
        bool is_vip;
    };
    std::vector<Option> options;
    const std::vector<int32_t>& levels = SettingList(SYSTEMCONFIG_ID::MULTIPLE_REWARD_LEVEL);
    const std::vector<int32_t>& multiples = SettingList(SYSTEMCONFIG_ID::MULTIPLE_REWARD_NUM);
    for (size_t i = 0; i < std::min(levels.size(), multiples.size()); ++i)
        options.push_back({multiples[i], levels[i], true});
    const FunctionOpening& functions = Store<FunctionOpening>();
    const ShopConfigManager& shop = ShopConfigManager::Instance();
    const int32_t god_level = shop.GetGodLevelByPrivilegeType(ForGods::reward_multiple);
    if (god_level != -1 && !functions.IsFunctionOff(GameFunction::gods) &&
        functions.IsFunctionOpen(GameFunction::gods))
        options.push_back({shop.GetHeroPrivilege(god_level, ForGods::reward_multiple), god_level, false});
    item_list_.Show(item_template, options, [this](RewardSelectItem& item, const Option& option) {
        option.is_vip ? item.SetVipData(option.multiple, option.limit, current_level_)
                      : item.SetGodData(option.multiple, option.limit, current_level_);
    });
}

void RewardSelectTipUI::Take(const S2C_IntHolder& multiple) {
    Info().multiple_reward_num = multiple.int_value;
    EVENT_DEFINE::GVE_MULTIPLE_NUM.Raise(multiple.int_value);
}

// ---- the way there

int32_t MultipleReward::Of(int32_t level) {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
    return Is(info, GVELevelType::NORMAL) || Is(info, GVELevelType::PROLOGUE) ? Chosen() : 1;
}

bool MultipleReward::TellCost(const Widget<Text>& text, int32_t level) {
    const int32_t price = EnergyOf(level);
    text->SetValue("");
    if (price <= 0) return false;
    const int32_t wanted = Of(level), paid = std::min(Info().energy / price, wanted);
    const std::string_view told = paid == wanted ? "GVE_COST"
                                  : paid > 0     ? "GVE_COST_OF_LESS"
                                                 : "GVE_NO_ENERGY";
    text->SetValue(TextOf(told, {std::to_string(price * std::max(paid, 1)), std::to_string(paid)}));
    text->SetColor(paid == wanted ? engine::look::note : engine::look::bad);
    return true;
}

void MultipleReward::OnShow() {
    BasicUIScreen::OnShow();
    Listen(activate_reward_btn, [this] {
        HallScreens::Open<RewardSelectTipUI>(
            [level = level_](RewardSelectTipUI& choice) { choice.Open(level); });
    });
    Listen(EVENT_DEFINE::GVE_MULTIPLE_NUM,
           Callback<void(int32_t)>([this](int32_t) { RefreshMultipleReward(); }));
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&MultipleReward::RefreshMultipleReward>(this));
    RefreshMultipleReward();
}

void MultipleReward::SetLevel(int32_t level) {
    level_ = level;
    RefreshMultipleReward();
}

void MultipleReward::RefreshMultipleReward() {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level_);
    const bool is_normal = Is(info, GVELevelType::NORMAL) || Is(info, GVELevelType::PROLOGUE);
    activate_reward_btn.SetActive(is_normal);
    offline_bar.SetActive(is_normal && Info().offline_time_sum > 0);
    offline_bar->SetValue(TimeAway());
    const int32_t multiple = Of(level_);
    activate_reward_btn->SetLabel(multiple > 1
                                      ? TextOf("GVE_MULTIPLE", {std::to_string(multiple), TimeLeft()})
                                      : TextOf("GVE_TIME_AWAY", {TimeLeft()}));
    activate_reward_btn->SetStyle(multiple > 1 ? Button::Style::Main : Button::Style::Plain);
}

}  // namespace game
