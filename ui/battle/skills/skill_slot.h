#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct BoardPoint;

// The round edge of a skill: golden as long as it can be used, red while it works on.
class SkillRing final : public engine::Graphic {
  public:
    enum class State : uint8_t { Waits, Ready, WorksOn };

    void SetState(State state) {
        if (std::exchange(state_, state) != state) Repaint();
    }
    void SetReady(bool is_ready) { SetState(is_ready ? State::Ready : State::Waits); }
    State Current() const { return state_; }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    State state_ = State::Waits;
};

// A skill that the player uses himself. He touches it, or pulls it onto the field to aim; holding it shows
// its description. While it rests, a dark sector covers it.
class SkillSlot : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> cancel_button;  // lies in its place while it's pulled: nothing is cast there
    Widget<SceneObject> face_gob;
    Widget<SkillRing> ring;
    Widget<Picture> icon, cd_bar;
    Widget<Text> skill_cd_text;
    Widget<Button> skill_button;

  protected:
    // Shows a rest that ends in the frame `until` and has the whole length `length`.
    void ShowRest(int32_t until, int32_t length);
    // Shows which part of the mana or energy for the skill is there.
    void ShowShare(float share);
    // Shows a counter: `left` of `whole` are still missing.
    void ShowCount(int32_t left, int32_t whole);
    // Shows that what was cast works on.
    void ShowWorking();

    virtual bool IsAimed() const { return true; }  // else each pull is a touch
    virtual void Use() = 0;
    virtual void Explain() = 0;
    // What a pull at this point aims at: nothing behind buttons.
    virtual BoardPoint AimedAt(engine::Vec2 point) const;
    // Called while the slot is pulled over the field, and when it's dropped. On the field the target is shown
    // in place of the slot.
    virtual void Over(const BoardPoint& board) = 0;
    virtual void Drop(const BoardPoint& board) = 0;
    virtual void EndDrag() {}
    void CancelDrag() const;

  private:
    void Follow(engine::Vec2 point);
    void Release(engine::Vec2 point);
    void GoHome();
    void HideFace(bool is_hidden) const;
};

}  // namespace game
