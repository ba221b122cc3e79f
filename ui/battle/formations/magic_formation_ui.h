#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game {

class BasicHero;
class MagicFormationUI;

// A place of a formation: the stone that lies there, or the kind that it asks for.
class FormationAnimaItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const PlayerInBattleMagicFormationVO& formation, int32_t place);

    Widget<MagicFormationUI> formationUI;  // around it
    Widget<EquipmentFace> face;
    Widget<Picture> center_gob;  // where the hero stands

  private:
    void Put() const;

    int32_t place_ = -1;
};

// A stone that lies nowhere yet.
class BattleAnimaItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const Anima& anima);

    Widget<MagicFormationUI> formationUI;  // around it
    Widget<EquipmentFace> face;

  private:
    void Choose();

    int32_t sm_id_ = -1;
};

struct BattleAnimaGridAdapter : GridOf<Anima, BattleAnimaItem> {};

// Magic formations: the player fills their places with anima stones, then a hero wears one, and whoever stands
// on its pads is stronger. Two stones of one quality become a better one.
class MagicFormationUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const Callback<void()>& closed);
    void Close();
    void ChooseAnima(int32_t sm_id);
    bool IsChosen(int32_t sm_id) const;
    // The chosen stone lies there from now on.
    void PutInto(int32_t place);

    Widget<SceneObject> window_gob;
    Widget<Button> btn_open_handbook, close_button;
    std::array<Widget<Button>, 3> formation_buttons;
    Widget<Text> desc_text, state_text;
    std::array<Widget<FormationAnimaItem>, 9> formation_animas;
    Widget<BattleAnimaGridAdapter> battleAnimaGridAdapter;
    Widget<Text> no_anima_text, anima_text;
    Widget<Button> btn_synthesis, btn_load;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    struct Wearer {
        int32_t hero_smid = -1;
        int32_t reached = 0;  // heroes on its pads
    };
    void Draw();
    void ShowFormation(const PlayerInGameVO& me);
    void SelectFormation(size_t tab);
    static Wearer BestWearer(const PlayerInGameVO& me, const PlayerInBattleMagicFormationVO& formation);
    void Load();
    void PutOrMerge();
    void OpenHandbook();

    std::vector<MagicFormation> formations_;  // of the player, as shown
    size_t shown_ = 0;
    std::vector<int32_t> chosen_;  // stones
    Callback<void()> closed_;
};

}  // namespace game
