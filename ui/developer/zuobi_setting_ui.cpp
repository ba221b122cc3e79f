#include "ui/developer/zuobi_setting_ui.h"

#include <algorithm>
#include <utility>

#include "app/feature.h"
#include "app/states/current_state.h"
#include "app/trials/screen_preview.h"
#include "battle/loop/mode_rows.h"
#include "config/managers/battles/battle_config.h"
#include "engine/assets/assets.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/main_ui.h"

namespace game {

FIELDS(DeveloperItem, deed_button);
FIELDS(ZuoBiSettingUI, close_button, group_list, hint_text, argument_input, deed_list);
FIELDS(DeveloperCanvasUI, developer_button, zuobiSettingUI);

namespace {

constexpr std::string_view battles = "战斗", screens = "界面";

struct Deed {
    std::string group, label;
    std::function<void(const std::string& argument)> act;
    std::vector<int32_t> levels = {};  // of a battle
};
std::vector<Deed> AllDeeds() {
    std::vector<Deed> deeds;
    for (const Feature* feature : Features()) {
        for (const BattleRow& battle : feature->battles) {
            const ModeRow* mode = FindModeRow(battle.name);
            deeds.push_back({std::string(battles), std::string(battle.name),
                             [start = battle.start](const std::string& argument) {
                                 int32_t level = 0;
                                 engine::ParseNumber(argument, level);
                                 start(level);
                             },
                             mode ? mode->tables().Levels() : std::vector<int32_t>()});
        }
        for (const DeveloperRow& row : feature->developer)
            deeds.push_back({std::string(row.group), std::string(row.label), row.act});
    }
    for (const std::string& address : engine::Assets::Current().TemplateAddresses()) {
        if (address.find("ui/") == std::string::npos && !address.starts_with("test/")) continue;
        deeds.push_back(
            {std::string(screens), address, [address](const std::string&) { ShowScreen(address); }});
    }
    return deeds;
}

constexpr struct {
    std::string_view group, hint;
} hints[] = {{battles, "关卡，留空则逐一列出"}, {"物品", "编号 数量，如 100001 5"}, {screens, "不需要参数"}};

}  // namespace

void DeveloperItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(deed_button, Bind<&DeveloperItem::Act>(this));
}

void DeveloperItem::SetData(const std::string& label, bool is_chosen, const std::function<void()>& act) {
    deed_button->SetLabel(label);
    deed_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    act_ = act;
}

void ZuoBiSettingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&ZuoBiSettingUI::Close>(this));
}

void ZuoBiSettingUI::Open() {
    Object().SetActive(true);
    Choose(group_.empty() ? std::string(battles) : group_);
}

void ZuoBiSettingUI::Choose(const std::string& group) {
    group_ = group;
    battle_.clear();
    const auto hint =
        std::find_if(std::begin(hints), std::end(hints), [&](const auto& row) { return row.group == group; });
    hint_text->SetValue(hint == std::end(hints) ? "" : std::string(hint->hint));
    FillLater(deed_list, Bind<&ZuoBiSettingUI::FillLists>(this), Then::ToStart);
}

void ZuoBiSettingUI::ChooseLevel(const std::string& battle) {
    battle_ = battle;
    FillLater(deed_list, Bind<&ZuoBiSettingUI::FillLists>(this), Then::ToStart);
}

void ZuoBiSettingUI::FillLists() {
    std::vector<DeveloperDeed> groups, deeds;
    for (Deed& deed : AllDeeds()) {
        const auto has_name = [&](const DeveloperDeed& group) { return group.label == deed.group; };
        if (std::none_of(groups.begin(), groups.end(), has_name)) {
            groups.push_back(
                {deed.group, deed.group == group_, [this, group = deed.group] { Choose(group); }});
        }
        if (deed.group != group_) continue;
        // Closes the panel first, as it would cover what follows.
        const auto act = [this, act = std::move(deed.act)](const std::string& argument) {
            Close();
            act(argument);
        };
        if (deed.label == battle_) {
            deeds.push_back({"下一关", false, [act] { act(""); }});
            for (const int32_t level : deed.levels) {
                const std::string number = std::to_string(level);
                deeds.push_back(
                    {engine::Concat("第 ", number, " 关"), false, [act, number] { act(number); }});
            }
        } else if (battle_.empty()) {
            const bool has_choice = deed.levels.size() > 1;
            deeds.push_back({deed.label, false, [this, act, has_choice, label = deed.label] {
                                 const std::string argument = argument_input->Value();
                                 if (has_choice && argument.empty()) return ChooseLevel(label);
                                 act(argument);
                             }});
        }
    }
    group_list->SetData(std::move(groups));
    deed_list->SetData(std::move(deeds));
}

void DeveloperCanvasUI::OnShow() {
    View::OnShow();
    developer_button->clicked.Add(Bind<&DeveloperCanvasUI::Open>(this));
}
void DeveloperCanvasUI::OnHide() {
    developer_button->clicked.Remove(Bind<&DeveloperCanvasUI::Open>(this));
    View::OnHide();
}
void DeveloperCanvasUI::OnStep() {
    developer_button.SetActive(is_wanted && CurrentState::Is("GAME_STATE_MAIN") && !IsBehindPopUp());
}

bool DeveloperCanvasUI::IsBehindPopUp() const {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall) return false;
    const engine::Vec2 place = engine::Area::Of(developer_button->Object())->ScreenRect().Center();
    const std::vector<engine::SceneObject*> hits = engine::Pointer::HitsAt(place);
    const auto other = std::ranges::find_if_not(
        hits, [&](const engine::SceneObject* hit) { return hit->IsBelow(Object()); });
    return other != hits.end() && (*other)->IsBelow(hall->Object()) &&
           !(*other)->IsBelow(hall->mainUI->Object());
}

}  // namespace game
