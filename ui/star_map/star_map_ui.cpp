#include "ui/star_map/star_map_ui.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/constants/system_config_id.h"
#include "config/managers/lookup.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "net/messages/endless.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/star_map/star_map_events.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

using engine::Area;
using engine::Concat;
using engine::Vec2;

FIELDS(StarMapUI, sky,
       In(map_gob, rings, figure,
          In(atar_map_trans, endlessBookUI, resourceLeftUI, resourceRightUI, resourceDownUI, heroBattleUI,
             heroAttributeUI)),
       page_text, middle_to_small_button, big_to_middle_button,
       In(total_num_obj, endless_book_num, resource_num, hero_battle_num, hero_attribute_num),
       In(buttons_ui_obj, show_button,
          In(buttons_obj, middle_button, resource_left_button, resource_right_button, resource_down_button,
             hero_battle_button, hero_attribute_button)),
       In(reset_node, reset_button, icon_button, reset_desc, reset_point_num), tabs, endlessInfoUI,
       close_button, taskListUI, endlessTipUI);

// A part of the sky: its page and button, and how far the sky is moved to show it.
struct StarMapUI::Part {
    StarMapType type;
    std::string_view icon;
    Widget<TalentPage> StarMapUI::*page;
    Widget<Button> StarMapUI::*button;
    Vec2 position;
};
constexpr StarMapUI::Part StarMapUI::parts[] = {
    {StarMapType::EndlessBook, "open-book", &StarMapUI::endlessBookUI, &StarMapUI::middle_button, {0, 0}},
    {StarMapType::ResourceLeft,
     "gold-nuggets",
     &StarMapUI::resourceLeftUI,
     &StarMapUI::resource_left_button,
     {444, -344}},
    {StarMapType::ResourceRight,
     "cut-diamond",
     &StarMapUI::resourceRightUI,
     &StarMapUI::resource_right_button,
     {-355, -300}},
    {StarMapType::ResourceDown,
     "wheat",
     &StarMapUI::resourceDownUI,
     &StarMapUI::resource_down_button,
     {0, 550}},
    {StarMapType::HeroBattle,
     "crossed-swords",
     &StarMapUI::heroBattleUI,
     &StarMapUI::hero_battle_button,
     {-360, 360}},
    {StarMapType::HeroAttribute,
     "strong",
     &StarMapUI::heroAttributeUI,
     &StarMapUI::hero_attribute_button,
     {533, 360}},
};

namespace {

// What it costs to take all points back. The price is the same for all pages and parts.
const ItemRewardConfigVO* ResetPrice() {
    const SystemVO* setting = Setting(SYSTEMCONFIG_ID::ENDLESS_POINT);
    return setting ? RowAt(setting->item_rewards, 0) : nullptr;
}
int32_t Held(const ItemRewardConfigVO* item) {
    return item ? Store<Backpack>().GetItemNumByConfigyID(item->id) : 0;
}

}  // namespace

std::string_view StarMapUI::IconOf(StarMapType type) {
    const auto part = std::ranges::find(parts, type, &Part::type);
    return part == std::end(parts) ? "" : part->icon;
}

const Widget<TalentPage>& StarMapUI::Page() const {
    const auto part = std::ranges::find(parts, currentStarMapType, &Part::type);
    static const Widget<TalentPage> none;
    return part == std::end(parts) ? none : this->*part->page;
}

// ---- opening

void StarMapUI::OpenFor(int32_t jump_index) {
    HallScreens::Open<StarMapUI>([jump_index](StarMapUI& screen) { screen.Open(jump_index); });
}

namespace {
void AskForPages() {
    Server::Send(C2S_MESSAGE_TYPE::GET_ENDLESS_ESOTERICA_INFO);
    Server::Send(C2S_MESSAGE_TYPE::STAR_MAP_ACTIVATE_LIST);  // what the stars make cheaper
}
}  // namespace

void StarMapUI::EndLessBookOnClick() {
    std::string why_not;
    if (!Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::star_map, why_not))
        return UIUtils::ShowTip(why_not);
    YVKBridgeManager::Instance().OpenStarMapUI(-1);
}

bool StarMapUI::HasNews() {
    return Store<FunctionOpening>().IsFunctionOpen(GameFunction::star_map) &&
           RedDotManager::HasDot<RedDotType::STAR_MAP>();
}

void StarMapUI::Open(int32_t jump_index) {
    StarPages::LookAt(jump_index);
    Object().SetActive(true);
    AskForPages();
}

void StarMapUI::Close() {
    EVENT_DEFINE::REFRESH_ENDLESS_DOT.Raise();
    Object().SetActive(false);
}

void StarMapUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    PageWindow::On(endlessTipUI);
    Listen(close_button, Bind<&StarMapUI::Close>(this));
    Listen(middle_to_small_button, Bind<&StarMapUI::OnClickMiddleToSmall>(this));
    Listen(big_to_middle_button, Bind<&StarMapUI::OnClickBigToMiddle>(this));
    Listen(icon_button, Bind<&StarMapUI::OnClickIconOnClick>(this));
    Listen(reset_button, Bind<&StarMapUI::OnClickResetAllSkill>(this));
    Listen(show_button, Bind<&StarMapUI::OnClickShowButtonUI>(this));
    for (const Part& part : parts) {
        const auto go = Callback<void()>([this, type = part.type] {
            if (!tabs->IsTurning()) ChangePage(type);
        });
        Listen(this->*part.button, go);
        if (const Widget<TalentPage>& page = this->*part.page) Listen(page->region_button, go);
    }
    // StarPages has already stored these answers when the functions are called.
    Listen(S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_UPLEVEL, Bind<&StarMapUI::UpgradeLv>(this));
    Listen(S2C_MESSAGE_TYPE::GET_ENDLESS_ESOTERICA_INFO, Bind<&StarMapUI::GetInfo>(this));
    Listen(S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_RESET, Bind<&StarMapUI::ResetAllInfo>(this));
    for (const int32_t refused : {S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_UPLEVEL_ERROR.id,
                                  S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_RESET_ERROR.id})
        Listen(refused, Bind<&StarMapUI::CommonErrorUI>(this));
    Listen(EVENT_DEFINE::ENDLESS_BOOK_SKILL_INFO, Bind<&StarMapUI::SetAnimationMiddleToBig>(this));
    // The answer about a star that was lit may be lost, too.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&AskForPages>());

    const auto pull = [this](const engine::PointerEvent& event) {
        const Widget<TalentPage>& page = Page();
        if (!page || taskListUI.Active()) return;  // the list lies over the map
        if (event.step == engine::PointerStep::BeginDrag) page->BeginDrag();
        page->Drag(event.position - event.pressed_at);
    };
    auto& touches = Object().GetOrAdd<engine::PointerListener>();
    for (const engine::PointerStep step : {engine::PointerStep::BeginDrag, engine::PointerStep::Drag}) {
        const Callback<void(const engine::PointerEvent&)> handler(pull);
        touches.On(step).Add(handler);
        WhenItEnds([&touches, step, handler] { touches.On(step).Remove(handler); });
    }

    // These areas stretch with the screen by default; a fixed size keeps them around its middle.
    for (Area* area : {Area::Of(*map_gob), Area::Of(*atar_map_trans), Area::Of(rings->Object()),
                       Area::Of(figure->Object())})
        area->SetLayout({.size = area->Size()});
    for (const Part& part : parts) (this->*part.page)->Begin(part.type, -part.position);
    buttons_obj.SetActive(false);
    OnClickMiddleToSmall();
    MoveMap({}, 0.5f, true);
}

void StarMapUI::OnHide() {
    BasicUIScreen::OnHide();
    current_skill_id = -1;
    currentStarMapType = StarMapType::Null;
}

// ---- what the server tells

void StarMapUI::GetInfo() {
    SetResetIconInfo();
    SetTopTotalInfo();
    SetAllSkillAttribute();
    tabs->SetTagData();
    for (const Part& part : parts)
        if ((this->*part.page).Active()) (this->*part.page)->SetData();
    if (currentAniState == StarMapAniState::Big)
        endlessInfoUI->SetCurrentInfo(current_skill_id, currentStarMapType);
}

void StarMapUI::UpgradeLv() {
    GetInfo();
    UIUtils::ShowTip("SYSTEM_TIPS_240");
}

void StarMapUI::ResetAllInfo() {
    if (const Widget<TalentPage>& page = Page(); page && currentAniState != StarMapAniState::Big)
        page->ForgetChosen();
    GetInfo();
}

int32_t StarMapUI::GetTalentSkillDataBySkillid(int32_t skill_id) const {
    const int32_t* level = StarPages::LevelsOf(currentStarMapType).Find(skill_id);
    return level ? *level : 0;
}

// ---- the sky

void StarMapUI::MoveMap(Vec2 position, float scale, bool at_once) {
    constexpr float seconds = 0.3f;
    // The middle of the view: beside the panel when a part is seen, and a little higher when the whole sky
    // is, as its lowest part needs room.
    const bool is_far = scale < 1;
    const Vec2 middle = is_far ? Vec2{0, 46} : Vec2{-208, 10};
    // The whole sky is as high as the screen.
    constexpr float designed_height = 720;
    const float size = is_far ? Area::Of(Object())->Size().y / designed_height : 1;
    Area& frame = *Area::Of(*map_gob);
    Area& sky = *Area::Of(*atar_map_trans);
    for (const Area* area : {&frame, &sky}) engine::StopTweensOf(*area);
    engine::StopTweensOf(*atar_map_trans);
    engine::StopTweensOf(*map_gob);
    if (at_once) {
        frame.SetPosition(middle);
        sky.SetPosition(position);
        atar_map_trans->SetLocalScale({scale, scale, 1});
        map_gob->SetLocalScale({size, size, 1});
        return;
    }
    const auto move = [&](Area& area, Vec2 to) {
        return engine::ChangeTo<&Area::Position, &Area::SetPosition>(area, to, seconds)
            .Ease(engine::easing::OutCubic);
    };
    engine::PlayTween(engine::Together(
        {move(frame, middle), move(sky, position),
         engine::ScaleTo(*atar_map_trans, {scale, scale, 1}, seconds).Ease(engine::easing::OutCubic),
         engine::ScaleTo(*map_gob, {size, size, 1}, seconds).Ease(engine::easing::OutCubic)}));
}

void StarMapUI::ShowParts() {
    const bool is_far = currentStarMapType == StarMapType::Null;
    for (const Part& part : parts) {
        const Widget<TalentPage>& page = this->*part.page;
        if (page) {
            page->Stand(is_far                            ? TalentPage::Distance::Far
                        : part.type == currentStarMapType ? TalentPage::Distance::Near
                                                          : TalentPage::Distance::Away);
        }
    }
    page_text->SetValue(is_far ? "" : TextOf(Concat("STAR_MAP_", static_cast<int32_t>(currentStarMapType))));
    tabs.SetActive(currentStarMapType == StarMapType::EndlessBook);
}

void StarMapUI::SetChooseButton() {
    for (const Part& part : parts) {
        const bool is_chosen = part.type == currentStarMapType;
        (this->*part.button)->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
    }
    SetTopTotalInfo();
}

void StarMapUI::ChangePage(StarMapType page) {
    const auto part = std::ranges::find(parts, page, &Part::type);
    if (part == std::end(parts)) return OnClickMiddleToSmall();
    currentStarMapType = page;
    currentAniState = StarMapAniState::Middle;
    current_skill_id = -1;
    endlessInfoUI->Open();
    reset_node.SetActive(true);
    MoveMap(part->position, 1);
    SetChooseButton();
    ShowParts();
    big_to_middle_button.SetActive(false);
    SetMiddleStateUI();
    SetAllSkillAttribute();
    SetResetIconInfo();
}

void StarMapUI::SetMiddleStateUI() {
    endlessInfoUI->SetProgressUI();
    endlessInfoUI->RefreshProgress();
    middle_to_small_button.SetActive(true);
}

void StarMapUI::OnClickMiddleToSmall() {
    currentStarMapType = StarMapType::Null;
    currentAniState = StarMapAniState::Small;
    current_skill_id = -1;
    MoveMap({}, 0.5f);
    SetChooseButton();
    ShowParts();
    middle_to_small_button.SetActive(false);
    big_to_middle_button.SetActive(false);
    endlessInfoUI->Close();
    reset_node.SetActive(false);
    buttons_ui_obj.SetActive(true);
}

void StarMapUI::SetTopTotalInfo() {
    total_num_obj.SetActive(currentAniState != StarMapAniState::Big);
    const std::string points = std::to_string(StarPages::Shown().talent_skill_point);
    for (const Widget<Text>& total : {endless_book_num, resource_num, hero_battle_num, hero_attribute_num})
        total->SetValue(points);
}

void StarMapUI::SetAllSkillAttribute() {
    endlessInfoUI->RefreshProgress();
    endlessInfoUI->SetData(StarPages::LevelsOf(currentStarMapType));
}

// ---- a star

void StarMapUI::SetAnimationMiddleToBig(int32_t skill_id) {
    if (skill_id == -1 || currentAniState == StarMapAniState::Small || tabs->IsTurning()) return;
    const Widget<TalentPage>& page = Page();
    if (!page || !page->Find(skill_id)) return;
    page->SetAnimationMiddleToBig(skill_id, [this, skill_id] { ShowStar(skill_id); });
    if (!page->is_big || currentAniState == StarMapAniState::Big) return;
    currentAniState = StarMapAniState::Big;
    buttons_ui_obj.SetActive(false);
    reset_node.SetActive(false);
    tabs.SetActive(false);
    SetTopTotalInfo();
}

void StarMapUI::ShowStar(int32_t skill_id) {
    current_skill_id = skill_id;
    endlessInfoUI->Open();
    middle_to_small_button.SetActive(false);
    big_to_middle_button.SetActive(true);
    endlessInfoUI->SetCurrentInfo(skill_id, currentStarMapType);
}

void StarMapUI::OnClickBigToMiddle() {
    buttons_ui_obj.SetActive(true);
    Page()->SetAnimationBigToMiddle(Bind<&StarMapUI::SetBigToMiddleEnd>(this));
}

void StarMapUI::SetBigToMiddleEnd() {
    currentAniState = StarMapAniState::Middle;
    current_skill_id = -1;
    big_to_middle_button.SetActive(false);
    reset_node.SetActive(true);
    tabs.SetActive(currentStarMapType == StarMapType::EndlessBook);
    SetMiddleStateUI();
    SetAllSkillAttribute();
    SetResetIconInfo();
    SetTopTotalInfo();
}

// ---- another way to play

void StarMapUI::SetResetIconInfo() {
    const ItemRewardConfigVO* price = ResetPrice();
    reset_point_num->SetValue(Concat(Held(price), '/', FieldOf(price, &ItemRewardConfigVO::count)));
    if (currentStarMapType == StarMapType::Null) return;
    reset_desc->SetValue(currentStarMapType == StarMapType::EndlessBook ? "重置学识" : "重置回响");
}

void StarMapUI::OnClickResetAllSkill() {
    if (tabs->IsTurning()) return;
    const ItemRewardConfigVO* price = ResetPrice();
    const int32_t cost = FieldOf(price, &ItemRewardConfigVO::count);
    SetResetIconInfo();
    if (Held(price) < cost) return UIUtils::ShowTip("SYSTEM_TIPS_558");
    const auto reset = [this] {
        Server::Send(C2S_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_RESET,
                     {.int_value = StarPages::ShownIndex()});
        LockUntilAnswer(reset_button, {S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_RESET});
    };
    endlessTipUI->ShowConfirm(TextOf("SYSTEM_TIPS_557", {std::to_string(cost)}), Callback<void()>(reset),
                              TextOf("SYSTEM_TIPS_1"));
}

void StarMapUI::OnClickIconOnClick() {
    if (const ItemRewardConfigVO* price = ResetPrice())
        OpenItemTip({price->id, ITEM_TYPE::prop, Held(price)});
}

void StarMapUI::OnClickShowButtonUI() {
    buttons_obj.SetActive(!buttons_obj.Active());
}

}  // namespace game
