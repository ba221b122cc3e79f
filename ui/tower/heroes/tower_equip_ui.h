#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "ui/base/message_dialogs.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/tower/tower_screen.h"

namespace game {

class TowerWarHeroBackPackUI;
using TowerAutoSynthesisEquipUI = MainConfirmUI;

// A piece of equipment in a climb, in the bag or worn by a hero.
struct TowerEquipItemModel {
    static constexpr int32_t nobody = -1;

    int32_t equip_config_id = 0;  // 0: an empty place
    int32_t hero_id = nobody;     // the hero who wears it
    int32_t pos = -1;             // the hero's place for it
    int32_t smid = -1;            // its place in the list of all pieces

    bool operator==(const TowerEquipItemModel&) const = default;
};

// A piece in its square. A touch chooses it. Dragged onto the hero it's put on, and dragged out of
// one of them it's taken off.
class TowerEquipBackItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        TowerEquipItemModel piece;
        bool is_chosen = false;
        bool is_locked = false;  // a place that the hero has only later
        engine::Widget<TowerWarHeroBackPackUI> backpack = {};
    };
    void SetData(const Shown& shown);
    const TowerEquipItemModel& Piece() const { return shown_.piece; }

    Widget<SceneObject> drag_gob;  // follows the pointer while the piece is dragged
    Widget<EquipmentFace> face;
    Widget<SceneObject> merge_active_gob;      // a touch chooses it to be melted
    Widget<Picture> choosed_gob;               // and has done so
    Widget<Picture> jiantou, replace_jiantou;  // let go here, it's put on, or takes the place of another
    Widget<Text> hero_name;                    // the hero for whom it is dragged
    Widget<Picture> hero_icon;                 // the hero who wears it, in the list of all pieces

  private:
    void Tap();
    void ShowTarget(engine::Vec2 point);
    void HideTarget();
    void Drop(engine::Vec2 point);

    Shown shown_;
};
using TowerWarHeroEquipItem = TowerEquipBackItem;
struct TowerEquipmentGridAdapter : GridOf<TowerEquipBackItem::Shown, TowerEquipBackItem> {};

// The equipment of a hero in a climb, and the pieces that he could wear. Three pieces of one level can be
// melted into one of the next.
class TowerWarHeroBackPackUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero);
    void Close() { Object().SetActive(false); }

    void Choose(const TowerEquipItemModel& piece);
    // Called when a piece is dropped. The point is in pixels of the screen.
    void Drop(const TowerEquipItemModel& piece, engine::Vec2 point);
    bool IsOnHero(engine::Vec2 point) const;
    // What the hero wears at this point of the screen.
    TowerEquipItemModel WornAt(engine::Vec2 point) const;
    int32_t Hero() const { return hero_id_; }
    // Whether the screen around it shows the hero at this point.
    engine::Callback<bool(engine::Vec2 point)> shows_hero;
    bool IsSynthesisActive() const { return is_synthesis_; }
    // How many of these pieces can be melted, as they make threes of one level.
    int32_t CanAutoSynthesisAllEquipment(const std::vector<int32_t>& smids) const;

    Widget<SceneObject> slots_gob;
    std::array<Widget<TowerWarHeroEquipItem>, 6> operationEquipItems;
    Widget<Text> equip_name, equip_desc;
    Widget<TowerEquipmentGridAdapter> equipmentGridAdapter;
    Widget<Text> empty_text;
    Widget<Button> btn_open_synthesis, btn_close_synthesis, synthesis_button;
    Widget<Button> hero_tips_button, btn_open_tips;  // all about the hero, and how pieces are melted
    Widget<TowerAutoSynthesisEquipUI> autoSynthesisEquipmentUI;

  private:
    void Refresh();
    void Fill();
    void ShowChosen();
    std::string ChangeByChosen() const;
    // Why he can't put a piece on in place of `replaced`, or else in a free place: the key of a text. Empty
    // when he can.
    std::string_view WhyNot(const TowerEquipItemModel& piece, const TowerEquipItemModel& replaced) const;
    TowerEquipItemModel WornLike(const TowerEquipItemModel& piece) const;
    // Puts a piece on: in place of `replaced`, or else in a free place.
    void Wear(const TowerEquipItemModel& piece, const TowerEquipItemModel& replaced);
    void UnLoadEquip(const TowerEquipItemModel& piece);
    void SetSynthesis(bool is_on);
    void SynthesisOnClick();
    void Synthesise();

    int32_t hero_id_ = -1;
    std::vector<TowerEquipItemModel> pieces_;  // of the grid
    TowerEquipItemModel chosen_;
    bool is_synthesis_ = false;
    std::vector<int32_t> synthesis_equip_list_;  // smids
};

}  // namespace game
