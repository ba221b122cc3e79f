#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "ui/battle/equipment/equipment_face.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/heroes/bond_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

// What happens to a whole duel: rows of its table.
struct BattleEvent {
    std::string name, desc;  // keys of texts
    std::string icon;
    int32_t pad_event = -1;  // one that happens to pads
};

// A perk that the player has, or an event. Touched, it's told in full.
class HykesItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hykes_id);
    void SetData(const BattleEvent& event);

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Text> level_text;  // what the perk gives on each of its levels, or how far it has come
    Widget<Button> btn_tips;

  private:
    void OpenTips();

    int32_t hykes_id_ = -1, pad_event_ = -1;
    std::string icon_address_;
};

// An item that a perk has brought. It waits until the player has room for it.
class HykesEquipItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const Equipment& item);

    Widget<EquipmentFace> face;
    Widget<Text> name_text, desc_text;
    Widget<Button> receive_button;

  private:
    void Receive() const;

    int32_t smid_ = -1;
};

using DiTaiBuffItem = HykesItem;

// A bond. Touched, it tells what each of its heroes gets, and a hero who he is.
class GveFetterItem : public FetterItem {
  public:
    void OnShow() override;

    void SetData(const Bond& bond);

  protected:
    void OpenTips() override;

  private:
    static void OpenHeroInfo(int32_t hero);

    std::vector<int32_t> present_;  // of its heroes
};

struct GveFetterBasicListAdapter : MixedListOf<Kind<Equipment, HykesEquipItem>, Kind<BattleEvent, HykesItem>,
                                               Kind<int32_t, HykesItem>, Kind<Bond, GveFetterItem>> {};
using HykesEquipBasicListAdapter = GveFetterBasicListAdapter;

// What makes all heroes of the player stronger: his perks, and the bonds of those on the field.
class GveFetterUI : public OwnPlayerView {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void OpenFetterUI() { Object().SetActive(true); }
    void CloseFetterUI() { Object().SetActive(false); }

    Widget<SceneObject> window_gob;
    Widget<Button> close_button;
    Widget<Button> btn_open_recommond_battle_arrays;  // opens the player's line-up
    Widget<GveFetterBasicListAdapter> gveFetterBasicListAdapter;
    Widget<class NeedHeroesUI> obj_need;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    // As last shown.
    int32_t hero_of_card_ = -1;
    std::shared_ptr<const std::set<std::string>> fetter_list_;
    size_t perks_ = 0;  // and events
};
using EquipByHykesUI = GveFetterUI;

// The player's perks in a row; a touch opens the panel with all of them.
class HykesUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    static void OpenFetter();

    Widget<SceneObject> bg_gob;
    Widget<SceneObject> places_gob;  // for as many perks as fit in, where a battle brings them
    Widget<Button> fetter_button;
    std::vector<Widget<Picture>> hykes_icons{4};

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

}  // namespace game
