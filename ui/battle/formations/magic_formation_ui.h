#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game::EVENT_DEFINE {

EVENT(UPDATE_MAGIC_FORMATION_CHOOSE)                  // another formation is being filled
EVENT(UPDATE_ANIMA_SYNTHESIS_STATE)                   // other stones are chosen
EVENT_FAMILY(GVE_SHOW_OR_HIDE_SMALL_FORMATION, bool)  // of a player: he holds one
EVENT(MAGIC_FORMATION_CHOOSE_ITEM)                    // something of their handbook is read

}  // namespace game::EVENT_DEFINE

namespace game {

class BasicHero;
class MagicFormationUI;
class MainConfirmUI;
using SynthesisAnimaTipsUI = MainConfirmUI;

// A formation or a stone: a touch chooses it, and it can be pulled to where it belongs.
class FormationPiece : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<MagicFormationUI> formationUI;  // around it
    Widget<EquipmentFace> face;

  protected:
    virtual void Choose() = 0;
    virtual void Over(engine::Vec2 point) = 0;
    virtual void Drop(engine::Vec2 point) = 0;
    virtual void EndDrag() = 0;
};

// A formation of the player. A full one is pulled onto a hero.
class BattleMagicFormationItem : public FormationPiece {
  public:
    void SetData(const MagicFormation& formation);

  protected:
    void Choose() override;
    void Over(engine::Vec2 point) override;
    void Drop(engine::Vec2 point) override;
    void EndDrag() override;

  private:
    int32_t formation_id_ = -1;
};
using BattleMagicFormationShowItem = BattleMagicFormationItem;

struct BattleMagicFormationListAdapter : GridOf<MagicFormation, BattleMagicFormationItem> {};
using BattleMagicFormationShowListAdapter = BattleMagicFormationListAdapter;

// A place of a formation: the stone that lies there, or the kind that it asks for, once the player knows
// that.
class FormationAnimaItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const PlayerInBattleMagicFormationVO& formation, int32_t place);
    void SetTipsEffect(bool is_show) { effect_gob.SetActive(is_show); }

    Widget<MagicFormationUI> formationUI;  // around it
    Widget<EquipmentFace> face;
    Widget<Picture> center_gob;     // where the hero stands
    Widget<ChosenRing> effect_gob;  // a stone that is dropped now lies there

  private:
    void Explain() const;

    int32_t place_ = -1;
};
using BattleFormationSynthesisAnimaItem = FormationAnimaItem;
using MagicFormationTipsAnimaItem = FormationAnimaItem;

// A stone that lies in no formation yet. The player pulls it onto a place, or merges it with others.
class BattleAnimaItem : public FormationPiece {
  public:
    void SetData(const Anima& anima);

  protected:
    void Choose() override;
    void Over(engine::Vec2 point) override;
    void Drop(engine::Vec2 point) override;
    void EndDrag() override;

  private:
    int32_t sm_id_ = -1;
};

struct BattleAnimaGridAdapter : GridOf<Anima, BattleAnimaItem> {};

// Magic formations: the player fills their places with anima stones, then a hero wears one, and whoever
// stands on its pads is stronger. Two stones of one quality become a better one.
class MagicFormationUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Whether this battle has formations: they need stones, which fall in challenges.
    static bool AreThere(const PlayerInGameVO& me);
    // Whether the server has turned them off everywhere.
    static bool AreOff();

    void Open(const Callback<void()>& back);
    void Close();
    void OpenHandbook();
    void OpenMagicFormation(int32_t formation_id);
    bool IsShown(int32_t formation_id) const { return formation_id == shown_; }
    void ChooseAnima(int32_t sm_id);
    bool IsChosen(int32_t sm_id) const;
    // Tells the player about the stone that lies in this place.
    void Explain(int32_t place) const;

    // While the player holds a stone, LightPlace lights the place where it would lie; DropStone puts it
    // there.
    void LightPlace(engine::Vec2 point);
    void DropStone(int32_t sm_id, engine::Vec2 point);
    void LightNoPlace();
    // While the player holds a formation: the pads that it would cover, and who wears one already.
    void LightPads(int32_t formation_id, engine::Vec2 point);
    void DropFormation(int32_t formation_id, engine::Vec2 point) const;
    void LightNoPads();

    Widget<SceneObject> window_gob;
    Widget<Button> btn_open_handbook, close_button;
    Widget<BattleMagicFormationListAdapter> battleMagicFormationListAdapter;
    Widget<Text> desc_text, state_text;
    std::array<Widget<FormationAnimaItem>, 16> formation_animas;
    Widget<BattleAnimaGridAdapter> battleAnimaGridAdapter;
    Widget<Text> no_anima_text, anima_text;
    Widget<Button> btn_select_all_anima, btn_cancle_synthesis_anima, btn_synthesis;
    Widget<SynthesisAnimaTipsUI> synthesisAnimaTipsUI;  // before stones are merged

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Draw();
    void ShowFormation(const PlayerInGameVO& me);
    void ShowStones(const PlayerInGameVO& me);
    MagicFormation Shown(const PlayerInGameVO& me) const;
    static void LoadOnto(int32_t hero_smid, int32_t formation_id);
    void AskToMerge();
    void SynthesisAnima();
    void SelectAllAnima();
    void CancleSynthesisAnima();
    void ShowChosen();
    void SendStone(int32_t sm_id, int32_t place);
    int32_t PlaceAt(engine::Vec2 point) const;
    void ShowAnimaActivateEffect(int32_t effect_type);

    int32_t shown_ = -1;           // formation
    std::vector<int32_t> chosen_;  // stones
    bool is_stale_ = false;
};
using MagicFormationSynthesisUI = MagicFormationUI;
using MagicFormationTipsUI = MagicFormationUI;

}  // namespace game
