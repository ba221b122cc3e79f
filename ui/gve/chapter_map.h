#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/field/field_view.h"
#include "ui/gve/level_choice.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/face_ring.h"

namespace game {

// The name of a level, below its pad on the map. Both can be touched.
class GveDifficultyItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void SetData(int32_t level, int32_t curselect);
    void RefreshSelect(int32_t level);
    // The ring and the enemy on the pad, which show the same state as this label.
    FieldView::Standing Standing() const;

    Widget<SceneObject> select_gob;
    Widget<Text> select_name;
    Widget<SceneObject> lock_gob;
    Widget<Button> lockButton;
    Widget<Picture> lock_sign;
    Widget<Text> lock_name, lock_playernum;
    Widget<SceneObject> unlock_gob;
    Widget<Button> unlockButton;
    Widget<SceneObject> pass_gob;
    Widget<Text> unlock_name, unlock_playernum;

  private:
    void Select();

    int32_t level_ = -1;
    int32_t cur_selectlevel_ = -1;
    bool is_open_ = false, is_pass_ = false;
};

// The player's companion beside the chosen level. He hops from one level to the next.
class GvePetIcon : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    // Shows the player's present companion.
    void SetPetIcon();
    // StandOn puts him there at once, HopTo lets him hop.
    void StandOn(SceneObject& pad);
    void HopTo(SceneObject& pad);
    // Takes the companion off a page that is about to be destroyed.
    void Leave(SceneObject& page);

    Widget<FaceRing> ring;
    Widget<Picture> selectPointPetIcon;

  private:
    void Join(SceneObject& pad);
    void PlayAniUp(const Callback<void()>& done);
    void PlayAniDown();
    void PlayAniNormal();

    int32_t pet_id_ = -1;
};

// The map of a chapter: the way through it, with a pad for each level, on which its strongest enemy stands.
class GveChapterItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const GveChapterModel& model);
    // Makes the land of a chapter. It can be kept as long as the chapter has the same number of levels.
    static std::shared_ptr<Landscape> LandOf(const GveChapterModel& model);
    int32_t Chapter() const { return model_.chapter_id; }
    Widget<GveDifficultyItem> Cell(int32_t level) const;

    Widget<FieldView> field;
    engine::Template<GveDifficultyItem> level_template;
    Widget<GvePetIcon> pet_icon;

  private:
    void ShowField();
    void SetLevel();
    void SetInitPet();
    void RefreshSelect(int32_t level);
    void InitSelectSet(int32_t chapter, int32_t level);
    int IndexOf(int32_t level) const;  // -1: it's another chapter's

    GveChapterModel model_;
    std::vector<Widget<GveDifficultyItem>> cells_;  // by pad
    int at_ = -1;                                   // pad of the companion
};
// Other name of the class: its map needs no page around it.
using GveChapterRootItem = GveChapterItem;
struct GveChapterListAdapter : ListOf<GveChapterModel, GveChapterRootItem> {};

}  // namespace game
