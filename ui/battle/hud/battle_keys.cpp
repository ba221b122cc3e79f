#include "ui/battle/hud/battle_keys.h"

#include "engine/ui/area.h"
#include "engine/ui/keyboard_focus.h"
#include "engine/ui/pointer.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/shop_ui.h"

namespace game {

namespace {

void Touch(const SceneObject& part) {
    const engine::Vec2 place = engine::Area::Of(part)->ScreenRect().Center();
    if (SceneObject* hit = engine::Pointer::HitOf(part, place))
        engine::Pointer::Send(*hit, {.step = engine::PointerStep::Click, .position = place});
}

const SceneObject* CloserOf(SceneObject* vote) {
    for (const std::string_view name : {"close_button", "hide_button"}) {
        if (const SceneObject* button = vote ? vote->FindBelow(name) : nullptr) return button;
    }
    return nullptr;
}

void TouchCard(const BattleHud& hud, int number) {
    for (const Widget<ShopItem>& card : hud.shop_new_ui->shopItems) {
        if (card && card->Visible() && --number == 0) return Touch(card->Object());
    }
}

}  // namespace

void BattleKeys::OnCreate() {
    Component::OnCreate();
    const auto take = engine::Bind<&BattleKeys::Take>(this);
    engine::KeyboardFocus& keyboard = engine::KeyboardFocus::Current();
    keyboard.unused.Add(take);
    WhenItEnds([take, keyboard = engine::Ref(keyboard)] {
        if (keyboard) keyboard->unused.Remove(take);
    });
}

void BattleKeys::Take(const engine::KeyPress& press) {
    BattleHud* hud = BattleHud::Current();
    if (!hud || press.repeated) return;
    const auto code = static_cast<uint32_t>(press.key);
    if (press.key == engine::Key::Escape) {
        const bool has_left = hud->HasLeftPanel(), has_side = hud->HasSidePanel();
        if (const SceneObject* close = has_side ? nullptr : CloserOf(hud->LatestVote())) return Touch(*close);
        has_left && !has_side ? hud->CloseLeftPanel() : hud->CloseOpenUI();
        if (!has_left && !has_side && hud->setting_button) Touch(hud->setting_button->Object());
    } else if (press.key == engine::Key::Space && hud->shopRefreshButton) {
        Touch(hud->shopRefreshButton->Object());
    } else if (code >= '1' && code <= '9' && hud->shop_new_ui) {
        TouchCard(*hud, static_cast<int>(code - '0'));
    }
}

}  // namespace game
