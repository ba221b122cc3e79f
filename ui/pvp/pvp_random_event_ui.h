#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "config/constants/game_mode.h"
#include "ui/start/loading_screens.h"

namespace game {

// An event that a duel may have.
class RandomEventItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t event_id);
    void SetChosen(bool is_chosen) { chosen_gob.SetActive(is_chosen); }

    Widget<SceneObject> chosen_gob;
    Widget<Picture> icon;
    Widget<Text> event_text;
};

// Shows the event of the coming duel: a light runs over all events and stops at one. On the way into the
// battle the same screen also shows how far that is loaded.
class PvpRandomEventUI : public GlidingProgressUI {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr bool outlives_pages = true;
    static constexpr double seconds = 5;  // how long the hall shows the result

    // Whether a server draws events for these duels.
    static bool IsFor(GameMode mode);
    // Shows the event of the coming battle over the hall.
    static void RollInHall();
    static void CloseInHall();

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // With `is_result`, the light stands at the event at once.
    void Open(int32_t pvp_random_event, bool is_result);

    std::array<Widget<RandomEventItem>, 7> events;
    Widget<SceneObject> result_gob;
    Widget<Text> name_text, desc_text;

  private:
    void Light(size_t place);

    size_t event_ = 0;
    double rolled_ = 0;  // seconds
    bool is_rolling_ = false;
};

// The canvas for this screen in the scene between hall and battle.
class PvpEventCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<PvpRandomEventUI> pvpRandomEventUI;
};

}  // namespace game
