#include "ui/battle/prologue/first_sight_ui.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/stores/user_db_manager.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/io/preferences.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "ui/base/target_follower.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/soul_level_button.h"
#include "ui/battle/shops/wish_list_ui.h"

namespace game {

FIELDS(FirstSightUI, Hidden(In(note_gob, note_text, note_button)));

namespace {

using Part = engine::Ref<SceneObject>;

template <class Field>
Part PartOf(const Widget<Field>& field) {
    return field ? Part(field->Object()) : Part();
}

constexpr struct Row {
    std::string_view text;
    Part (*part)(const BattleHud& hud);
    engine::Vec2 offset;  // from its middle
    engine::Vec2 size = {290, 44};
} rows[] = {
    {"FIRST_SOULS", [](const BattleHud& hud) { return Part(hud.economy->soul_gob.Get()); }, {30, -50}},
    {"FIRST_SOUL_INCOME",
     [](const BattleHud& hud) { return PartOf(hud.soulLevelButton->soul_shop_level_up_button); },
     {110, 80}},
    // Between the shop and the bench.
    {"FIRST_SHOP",
     [](const BattleHud& hud) { return PartOf(hud.shopButton->soulshop_button); },
     {115, 0},
     {150, 66}},
    {"FIRST_WISHES",
     [](const BattleHud& hud) { return PartOf(hud.wishListButton->btn_open_wish_list); },
     {-20, -54}},
    // Beside what a new level of the population tells above the button that draws cards.
    {"FIRST_CHALLENGES",
     [](const BattleHud& hud) { return PartOf(hud.challengesUI->soul_challenge->challenge_button); },
     {20, 95},
     {160, 66}},
    {"FIRST_PERKS",
     [](const BattleHud& hud) { return PartOf(hud.hykesSelectUI->close_button); },
     {-512, -10}},
};

std::string KeyOf(const Row& row) {
    return UserDBManager::Instance().CetUserPlayerPrefsKey(row.text);
}

bool IsNew(const Row& row) {
    return !engine::Preferences::Shared().Has(KeyOf(row));
}

// The player reads a panel, and not the one that is explained.
bool IsCovered(const BattleHud& hud, const Row& row) {
    const bool explains_perks = row.part(hud).Get() == PartOf(hud.hykesSelectUI->close_button).Get();
    return hud.HasSidePanel() || hud.HasLeftPanel() || (hud.hykesSelectUI.Active() && !explains_perks);
}

}  // namespace

void FirstSightUI::OnShow() {
    constexpr int32_t full_level = 2;
    BasicUIScreen::OnShow();
    Listen(note_button, Bind<&FirstSightUI::EndNote>(this));
    Object().MoveToFront();
    is_over_ = BattleUserDBManager::Instance().userDB.battle_level != full_level;
}

void FirstSightUI::OnStep() {
    if (is_over_) return;
    const double now = engine::Runtime::Current().Clock().total;
    const BattleHud* hud = BattleHud::Current();
    if (told_ == none) {
        if (now >= until_ && hud) TellNext();
        return;
    }
    const Part part = hud ? rows[told_].part(*hud) : Part();
    if (now >= until_ || !part || !part->Visible() || IsCovered(*hud, rows[told_])) EndNote();
}

void FirstSightUI::TellNext() {
    constexpr double reading_time = 5, pause = 0.5;  // seconds
    const double now = engine::Runtime::Current().Clock().total;
    until_ = now + pause;
    const BattleHud& hud = *BattleHud::Current();
    if (std::ranges::none_of(rows, IsNew)) {
        is_over_ = true;
        return;
    }
    const auto* row = std::ranges::find_if(rows, [&](const Row& known) {
        const Part part = known.part(hud);
        return part && part->Visible() && IsNew(known) && !IsCovered(hud, known);
    });
    if (row == std::end(rows)) return;
    engine::Preferences::Shared().SetInt(KeyOf(*row), 1);
    told_ = static_cast<size_t>(row - rows);
    until_ = now + reading_time;
    note_text->SetValue(tolvi::StringData::Instance().GetString(row->text));
    engine::Area::Of(*note_gob)->SetSize(row->size);
    note_gob.SetActive(true);
    TargetFollower::On(note_gob)->Follow(row->part(hud), row->offset);
}

void FirstSightUI::EndNote() {
    constexpr double pause = 1;  // seconds
    told_ = none;
    until_ = engine::Runtime::Current().Clock().total + pause;
    note_gob.SetActive(false);
}

}  // namespace game
