#include "app/services/red_dot_manager.h"

#include <algorithm>

#include "app/stores/belongings/accessories.h"
#include "app/stores/lookups.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "config/constants/game_function.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"
#include "engine/ui/look.h"
#include "engine/ui/widget.h"

namespace game {

using engine::SceneObject;

namespace {

constexpr std::string_view dot_name = "_yvk_red_dot";

class RedDot final : public engine::Graphic {
  public:
    RedDot() { SetBlocksTouches(false); }

  protected:
    void Paint(const engine::Sheet& sheet) override {
        const float radius = sheet.area.Size().x / 2;
        sheet.list.Box(sheet.area,
                       {engine::look::bad, engine::look::bad, radius, engine::look::text, sheet.Line(1.5f)});
    }
};

// Some kinds belong to a function of the game, which may not be open yet.
bool CheckFunctionOpen(int32_t kind) {
    constexpr int32_t backpack = 3;
    constexpr int32_t activities = 9;
    const FunctionOpening& store = Store<FunctionOpening>();
    if (kind == backpack) return store.IsFunctionOpen(GameFunction::backpack);
    if (kind == activities) return store.IsFunctionOpen(GameFunction::activities);
    return true;
}
int32_t KindOf(int32_t id) {
    return id / 10'000;
}

// Null unless it is red.
const S2C_RedDotSpecific* RedOne(const tolvi::OrderedMap<int32_t, S2C_RedDotSpecific>& dots, int32_t id) {
    const S2C_RedDotSpecific* dot = dots.Find(id);
    return dot && dot->has_red == 1 ? dot : nullptr;
}

std::string VisitedKey() {
    return engine::Concat(DEFINE::RED_DOT_DB, Store<UserCurrentDBVO>().session_id);
}

constexpr std::string_view new_pet_item = "__key_has_new_pet_item";
constexpr std::string_view new_pet_skin = "__key_has_new_pet_skin";

std::string NewPetKey(std::string_view what) {
    return engine::Concat(Store<UserCurrentDBVO>().user_id, what);
}
bool HasNewPet(std::string_view what) {
    return Store<FunctionOpening>().IsFunctionOpen(GameFunction::pets) &&
           engine::Preferences::Shared().Has(NewPetKey(what));
}
void SetNewPet(std::string_view what, bool is_new) {
    if (is_new) {
        engine::Preferences::Shared().SetInt(NewPetKey(what), 1);
    } else {
        engine::Preferences::Shared().Delete(NewPetKey(what));
    }
}

}  // namespace

void RedDotManager::Register(int32_t id, SceneObject& element, engine::Vec2 offset) {
    Register({element, id, {}, offset});
}

void RedDotManager::RegisterSub(int32_t id, int32_t sub_id, SceneObject& element, engine::Vec2 offset) {
    Register({element, id, sub_id, offset});
}

void RedDotManager::Register(const Node& node) {
    ShowRedDot(*node.element, IsRed(node.id, node.sub_id), node.offset);
    const bool is_known = std::any_of(nodes_.begin(), nodes_.end(),
                                      [&](const Node& known) { return known.element == node.element; });
    if (!is_known) nodes_.push_back(node);
}

void RedDotManager::ShowRedDot(SceneObject& element, bool show, engine::Vec2 offset) {
    constexpr engine::Vec2 corner = {1, 1};
    SceneObject* dot = element.Find(dot_name);
    if (!dot && show) {
        const engine::AreaLayout layout{
            .anchor_min = corner, .anchor_max = corner, .position = offset, .size = {14, 14}};
        dot = &engine::AddWidget<RedDot>(element, std::string(dot_name), layout).Object();
    }
    if (dot) dot->SetActive(show);
}

bool RedDotManager::IsRed(int32_t id, SubId sub_id) const {
    if (!CheckFunctionOpen(KindOf(id))) return false;
    const auto is_meant = [&](const S2C_RedDotSpecific* dot) {
        return dot && (!sub_id || Has(dot->lower_dot_info, *sub_id));
    };
    if (!sub_id && Has(marked_, id)) return true;
    return is_meant(RedOne(operate_reddot_map_, id)) ||
           (!IsVisited(id) && is_meant(RedOne(visit_reddot_map_, id)));
}

bool RedDotManager::CheckRedDotByType(int32_t type) const {
    const auto has_any = [&](const Dots& dots) {
        const std::vector<int32_t>& ids = dots.Keys();
        return std::any_of(ids.begin(), ids.end(),
                           [&](int32_t id) { return KindOf(id) == type && CheckRedDot(id); });
    };
    return has_any(operate_reddot_map_) || has_any(visit_reddot_map_);
}

std::vector<int32_t> RedDotManager::GetRedDotBySubIdList(int32_t id) const {
    const S2C_RedDotSpecific* dot = RedOne(operate_reddot_map_, id);
    if ((!dot || dot->lower_dot_info.empty()) && !IsVisited(id)) dot = RedOne(visit_reddot_map_, id);
    return dot ? dot->lower_dot_info : std::vector<int32_t>();
}

void RedDotManager::Mark(RedDotType id, bool is_red) {
    const auto number = static_cast<int32_t>(id);
    if (Has(marked_, number) == is_red) return;
    if (is_red) {
        marked_.push_back(number);
    } else {
        std::erase(marked_, number);
    }
    UpdateShowInfo();
}

void RedDotManager::VisitNode(int32_t id) {
    if (IsVisited(id)) return;
    visited_.push_back(id);
    engine::Preferences::Shared().SetText(VisitedKey(), tolvi::JsonManager::JsonVoToString(visited_));
    UpdateShowInfo();
}

bool RedDotManager::IsVisited(int32_t id) const {
    return Has(visited_, id);
}

bool RedDotManager::IsHaveFreeDrawCount() {
    constexpr int32_t free_type = 1;
    return Store<FunctionOpening>().IsFunctionOpen(GameFunction::pet_accessories) &&
           ValueOf(Store<Accessories>().petAccessory.type_to_drawn, free_type) == 0;
}
bool RedDotManager::IsHasNewPetItemReddot() {
    return HasNewPet(new_pet_item);
}
bool RedDotManager::IsHasNewPetSkinReddot() {
    return HasNewPet(new_pet_skin);
}
void RedDotManager::SetHasNewPetItemReddot(bool is_new) {
    SetNewPet(new_pet_item, is_new);
}
void RedDotManager::SetHasNewPetSkinReddot(bool is_new) {
    SetNewPet(new_pet_skin, is_new);
}

void RedDotManager::Update(const S2C_GetRedDotInfo& info) {
    for (const auto& [id, dot] : info.operate_reddot_map) operate_reddot_map_[id] = dot;
    for (const auto& [id, dot] : info.visit_reddot_map) visit_reddot_map_[id] = dot;
    UpdateShowInfo();
}

void RedDotManager::UpdateShowInfo() {
    std::erase_if(nodes_, [](const Node& node) { return !node.element; });
    for (const Node& node : nodes_) ShowRedDot(*node.element, IsRed(node.id, node.sub_id), node.offset);
    EVENT_DEFINE::UPDATE_REDDOT.Raise();
}

void RedDotManager::Clear() {
    operate_reddot_map_ = {};
    visit_reddot_map_ = {};
    marked_.clear();
    for (const Node& node : nodes_) {
        if (node.element) ShowRedDot(*node.element, false);
    }
}

void RedDotManager::Init() {
    visited_ = tolvi::JsonManager::ReadVO<std::vector<int32_t>>(
                   "visited red dots", engine::Preferences::Shared().GetText(VisitedKey()))
                   .value_or(std::vector<int32_t>());
}

}  // namespace game

INSTANCE(game::RedDotManager)
