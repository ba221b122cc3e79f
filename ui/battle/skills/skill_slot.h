#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct BoardPoint;

// The round edge of a skill, golden as long as it can be used.
class SkillRing final : public engine::Graphic {
  public:
    void SetReady(bool is_ready) {
        if (std::exchange(is_ready_, is_ready) != is_ready) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    bool is_ready_ = false;
};

// A skill that the player uses himself. He touches it, or pulls it onto the field to aim; held, it tells what
// it does. As long as it rests a dark sector covers it.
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
    // Until this frame, of so many.
    void ShowRest(int32_t until, int32_t length);
    // Nothing but a part of what it needs is there.
    void ShowShare(float share);
    // It waits for something that is counted: so much is left of the whole.
    void ShowCount(int32_t left, int32_t whole);

    virtual void Use() = 0;
    virtual void Explain() = 0;
    // It's pulled over this point, and then let go there. On the field something else than the slot shows
    // where it would strike.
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
