#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "battle/players/endless_players.h"
#include "battle/players/wearing.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/battle/making/alchemy_synthesis_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/endless/endless_key_room_buff_ui.h"

// What only endless battles have on their screen.
namespace game {

// The burdens of this battle, where the hud has its other panels.
class EndlessBattleKeysUI final : public EndlessKeyRoomBuffUI {
  public:
    static constexpr bool starts_hidden = true;

    static void Toggle();
};

void EndlessBattleKeysUI::Toggle() {
    BattleHud* hud = BattleHud::Current();
    const SceneObject* part = hud ? hud->BattleSceneFind("EndlessBattleKeysUI") : nullptr;
    if (!part) return;
    auto& panel = *part->Get<EndlessBattleKeysUI>();
    if (panel.Object().Active()) return panel.Close();
    hud->OpenSidePanel(panel);
    panel.Open();
    panel.InitData();
}

// Opens the panel of burdens, when somebody has brought a key.
class EndlessKeyButton final : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> btn_key_info;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};
FIELDS(EndlessKeyButton, Hidden(btn_key_info));

void EndlessKeyButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btn_key_info, Bind<&EndlessBattleKeysUI::Toggle>());
}

void EndlessKeyButton::Refresh(const PlayerInGameVO& me) {
    const auto* player = dynamic_cast<const EndlessPlayerInGameVO*>(&me);
    btn_key_info.SetActive(player && player->HasKey());
}

// Opens the panel of alchemy.
class AlchemyEquipButton final : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> btn_choose_alchemy_equip_ui;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};
FIELDS(AlchemyEquipButton, Hidden(btn_choose_alchemy_equip_ui));

void AlchemyEquipButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btn_choose_alchemy_equip_ui, [] {
        BattleHud* hud = BattleHud::Current();
        if (!hud) return;
        const EndlessEquipUI& alchemy = *hud->equipSynthesisMainUI->alchemySynthesisUI;
        if (alchemy.Visible()) return hud->CloseLeftPanel();
        hud->OpenEquipment(Wearing::Sort::alchemy);
    });
}

void AlchemyEquipButton::Refresh(const PlayerInGameVO& me) {
    btn_choose_alchemy_equip_ui.SetActive(me.alchemy != nullptr);
}

namespace {

constexpr HudPartRow hud_parts[] = {HudPart<EndlessKeyButton>(ModeFamily::endless, "finds"),
                                    HudPart<AlchemyEquipButton>(ModeFamily::endless, "finds"),
                                    HudPart<EndlessBattleKeysUI>(ModeFamily::endless)};

}  // namespace

namespace features {
extern const Feature endless_battle{.hud_parts = hud_parts};
}

}  // namespace game
