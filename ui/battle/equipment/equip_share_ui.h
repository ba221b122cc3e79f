#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/heroes/card_marks.h"
#include "ui/battle/heroes/hero_card_desc_ui.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/players/player_icon_item.h"

namespace game {

class EquipShareUI;

// Something that a mate has left: an item, or a hero of his bench.
class EquipShareItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowItem(const SharePlayerInBattleEquipmentVO& share);
    void ShowHero(const ShareHeroVO& share);
    void Clear();
    int32_t Id() const { return id_; }

    Widget<EquipShareUI> equipShareUI;  // around it
    Widget<EquipmentFace> face;
    Widget<CardMarks> marks;             // of a hero
    Widget<PlayerIconItem> player_icon;  // from whom
    Widget<Text> name_text;

  private:
    void Show(int32_t id, int32_t session_id, bool raises = false);
    void Choose();

    int32_t id_ = -1;
};
using HeroShareItem = EquipShareItem;

// What the players of a side leave to each other. Whoever comes first gets it.
class EquipShareUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void Choose(int32_t id);
    bool IsChosen(int32_t id) const { return id == chosen_; }

    Widget<SceneObject> window_gob;
    Widget<Button> close_button, receive_button;
    std::array<Widget<EquipShareItem>, 4> equipShareItems;
    std::array<Widget<HeroShareItem>, 4> heroShareItems;
    Widget<Text> hint_text;
    Widget<EquipmentDescUI> descUI;
    Widget<HeroCardDescUI> heroCardDescUI;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Draw();
    void ReceiveEquipmentOrHeroCard();

    int32_t chosen_ = -1;
};

// There as long as mates have left something, and while an item is pulled: dropped here, it's left to them.
class ShareButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Button> share_equip_button;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Draw();

    bool is_target_ = false;  // now
};

}  // namespace game
