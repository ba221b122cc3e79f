#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/fixed.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/heroes/hero_card.h"

namespace game {

// Souls make a hero stronger: each has a buff of its own, and places for others, which are drawn.

// What a player has done with a soul. The caller knows whose record it is.
struct SoulState {
    static constexpr int32_t best_score = 1000;

    struct Buff {
        int32_t id = 0;
        int32_t value = 0;  // in ten-thousandths
        int32_t score = 0;
    };

    int32_t open = 0, locked = 0;  // places, as bits
    std::vector<Buff> buffs;       // by place

    int32_t Score() const;
    // What the open places add to the soul's own buff.
    int32_t Adds(int32_t soul) const;

    // Reads a HeroSoulInfoItem, or another record with the same fields; null means that nothing has been done
    // yet.
    template <class Item>
    static SoulState Of(const Item* item) {
        SoulState state;
        if (!item) return state;
        state.open = item->unlock;
        state.locked = item->lock_info;
        for (const auto& buff : item->soul_buff_list)
            state.buffs.push_back({buff.buff_id, buff.buff_value, buff.score});
        return state;
    }
};

// The souls of a hero, in the order of their slots.
const std::vector<int32_t>& SoulsOf(int32_t hero);

// Texts about buffs of souls, by their ids.
struct SoulTexts {
    // What a soul gives by itself, with all that its open places add.
    static std::string DescribeSoul(int32_t soul, const SoulState& state);
    // Describes a buff with the drawn value, and perhaps the range of possible ones.
    static std::string DescribeDrawn(int32_t buff, int32_t value, bool tells_range);
    // What this place of a soul adds when it's open; empty for nothing.
    static std::string DescribePlace(int32_t soul, int32_t place);
    // "12" or "0.5%"; a duration in frames becomes seconds.
    static std::string Value(int32_t buff, int32_t value);
    // At most two decimals.
    static std::string Decimal(const engine::Fixed& value);
    static std::string Whole(const engine::Fixed& value);
    // Whether the value is a duration in frames.
    static bool IsTime(int32_t trigger_type);
    static std::string_view Unit(bool is_number) { return is_number ? "" : "%"; }
};

// A soul in its slot.
class SoulRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        int32_t soul = 0;
        int32_t hero_level = 0;  // from 1: slots open by it
        bool is_open = false;    // whatever the level
        SoulState state;
    };
    void SetData(const Shown& shown);
    void Mark(bool is_chosen) { choose_gob.SetActive(is_chosen); }

    Callback<void()> tapped;

    Widget<ChosenRing> choose_gob;
    Widget<Picture> icon;
    Widget<Text> name_text, score_text, base_buff_text;
    Widget<SceneObject> lock_gob;
    Widget<Text> unlock_text;
    Widget<Button> btn_choose;

  private:
    void Tap() {
        if (const Callback<void()> then = tapped) then();
    }
};

// A place of a soul with its buff, or what opens it.
class SoulBuffRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Shown {
        SoulState::Buff buff;  // id 0: none
        bool is_open = false;
        int32_t unlock_score = 0;  // of the whole soul
        int32_t score = 0;
        std::string adds;         // told of one that's closed
        bool tells_range = true;  // of what could have been drawn
    };
    static std::vector<Shown> Of(int32_t soul, const SoulState& state);
    void SetData(const Shown& shown);

    Widget<QualityFrame> colour_frame;
    Widget<Text> buff_desc_text, score_text, unlock_text;
    Widget<Picture> lock_icon, full_icon;  // full: none is better

  protected:
    // Shines for a moment.
    static engine::Routine Flash(Widget<ChosenRing> ring);
};

}  // namespace game
