#include "ui/jskp/jskp_level_ui.h"

#include <utility>

#include "engine/ui/look.h"

namespace game {

FIELDS(JSKPLevelItem, Hidden(selectani_gob), unlock_name, unlockButton);

void JSKPLevelUI::ListFields(engine::FieldList& list) {
    HostedScreenUI::ListFields(list);
    list.Add(NAMED_FIELDS(land, level_template, pet_icon));
}

// ---- a level

void JSKPLevelItem::OnShow() {
    BasicUIScreen::OnShow();
    const auto choose = Bind<&JSKPLevelItem::OnClickDiffculty>(this);
    Listen(unlockButton, choose);
    SceneObject* pad = Object().Parent();
    if (auto* button = pad ? pad->Get<Button>() : nullptr) Listen(engine::Ref<Button>(*button), choose);
}

void JSKPLevelItem::SetData(const std::string& name, const std::function<void()>& choose) {
    choose_ = choose;
    unlock_name->SetValue(name);
}

void JSKPLevelItem::SetChoose(bool is_chosen) {
    selectani_gob.SetActive(is_chosen);
    unlock_name->SetColor(is_chosen ? engine::look::text_on_gold : engine::look::text);
}

// ---- all of them

void JSKPLevelUI::Open(const HostedPage& levels) {
    HostedScreenUI::Open(levels);
    levels_ = levels.rows;
    current_ = -1;
    ShowLand();
    ChooseLevel(levels.chosen);
}

void JSKPLevelUI::ShowLand() {
    pet_icon->Leave(Object());
    items_.clear();
    land->Show(FieldPlan::Winding(static_cast<int>(levels_.size())),
               {.left = 24, .top = 140, .right = 536, .bottom = 88});
    for (int place = 0; place < static_cast<int>(levels_.size()); ++place) {
        JSKPLevelItem& item = level_template.Copy(&land->Pad(static_cast<size_t>(place))->Object());
        engine::Area& area = *engine::Area::Of(item.Object());
        area.SetLayout(FieldView::SignAt(FieldView::Side::Under, area.Layout().size, 2));
        item.SetData(levels_[static_cast<size_t>(place)].name, [this, place] { ChooseLevel(place); });
        items_.emplace_back(item);
    }
}

void JSKPLevelUI::ChooseLevel(int chosen) {
    if (chosen < 0 || chosen >= static_cast<int>(items_.size())) return;
    for (int place = 0; place < static_cast<int>(items_.size()); ++place) {
        const bool is_chosen = place == chosen;
        const auto pad = static_cast<size_t>(place);
        items_[pad]->SetChoose(is_chosen);
        land->Put(pad, {.figure = levels_[pad].picture,
                        .ring = is_chosen ? engine::look::gold : engine::Hex(0xc8d4e4)});
    }
    if (const int before = std::exchange(current_, chosen); before != chosen) {
        SceneObject& pad = land->Pad(static_cast<size_t>(chosen))->Object();
        before == -1 ? pet_icon->StandOn(pad) : pet_icon->HopTo(pad);
        Choose(chosen);
    }
    EVENT_DEFINE::JSKP_LEVEL_SELECT.Raise();
}

}  // namespace game
