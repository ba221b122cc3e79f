#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

// How the widgets of a template look before anybody has said more about them than the names of their fields.
namespace engine {

struct WidgetClass;

using Words = std::vector<std::string>;
bool HasAny(const Words& words, std::span<const std::string_view> wanted);
inline bool HasAny(const Words& words, std::initializer_list<std::string_view> wanted) {
    return HasAny(words, std::span(wanted.begin(), wanted.size()));
}

// Gives it a caption, an icon, a place among its like. False for a class that has no look of its own. The
// family is that of the view: see Captions.
bool Dress(SceneObject& object, Component& widget, const WidgetClass& about, std::string_view family);
// Of an object that is only shown and hidden.
void DressMark(SceneObject& object, std::string_view family);

// Whether a widget says something about a button or an object, by their names, and is better seen on it:
// "buy_text" on "buy_button", "choose_hero_gob" and "hero_red_gob" on "hero_button".
enum class Badge { None, Caption, Chosen, Dot };
Badge BadgeOn(std::string_view holder, const WidgetClass& holder_class, std::string_view name,
              const WidgetClass& about);
// Makes the widget; null for a mere object.
Component* DressBadge(SceneObject& object, SceneObject& holder, Badge badge, std::string_view family);

// A button that closes the window it's on, or leads out of it: "btn_close", but not "sound_close_button".
bool Closes(const Words& words);

}  // namespace engine
