#pragma once

#include <array>
#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A scale of one of the dragons: its owner can hurt that dragon.
class RaidAuthenticatingObjectItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // The colour is a RaidPlayerColor; hides for 0.
    void SetData(int32_t color);

    Widget<Picture> icon;
};

// A scale that a player offers, or an empty place.
class RaidAuthenticatingObjectSwapItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t session_id, int32_t color);

    Widget<RaidAuthenticatingObjectItem> object_item;
    Widget<Text> name_text, player_name_text;
};

// Players of all rooms change scales with each other: a black one for a white one.
class RaidAuthenticatingObjectSwapUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> window_gob;
    Widget<Button> close_button;
    std::array<Widget<RaidAuthenticatingObjectSwapItem>, 2> items;  // the black one and the white one
    Widget<RaidAuthenticatingObjectItem> current_item;              // the own one
    Widget<Text> desc_text, note_text;
    Widget<Button> put_button, take_button;
    Widget<SceneObject> change_effect_gob;

  private:
    void UpdateList();
    void SwapEffect(int32_t black, int32_t white);
    void Send(int32_t offer);

    double shows_swap_until_ = 0;  // seconds of the runtime
};

}  // namespace game
