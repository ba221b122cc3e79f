#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "config/constants/game_mode.h"
#include "ui/start/loading_screens.h"

namespace game {

// Something that may happen to a duel.
class RandomEventItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t event_id);
    void SetChosen(bool is_chosen) { chosen_gob.SetActive(is_chosen); }

    Widget<SceneObject> chosen_gob;
    Widget<Picture> icon;
    Widget<Text> event_text;
};

// What happens to this one: a light runs over all events and stops at it. On the way into the battle the same
// screen tells how much of it is there.
class PvpRandomEventUI : public GlidingProgressUI {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr double seconds = 5;  // that the hall shows it

    // Whether a server draws events for these duels.
    static bool IsFor(GameMode mode);
    // That of the coming battle.
    static void RollInHall();
    static void CloseInHall();

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // `is_result`: at once.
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

// Where it lies between the hall and the battle.
class PvpEventCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<PvpRandomEventUI> pvpRandomEventUI;
};

}  // namespace game
