#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/kept_component.h"

namespace engine {

// What a widget is called as long as nobody has given it a text, made of the words of its name.
struct Meaning {
    std::string text;  // empty when the name says nothing
    std::string icon;  // empty when none fits
};

// Knows the words that names are made of, from the files "words.txt": a line for each, with a caption and an
// icon. What a family of screens has in its own bundle counts there alone, and before the common words, which
// are in the bundle "base". A name with other words reads as it stands.
class Captions final : public Component {
  public:
    static Captions& Current() { return KeptComponent<Captions>(); }

    Meaning For(std::string_view name, std::string_view family = {}) const;

    void OnCreate() override;

  private:
    using Words = std::map<std::string, Meaning, std::less<>>;

    const Meaning* Find(std::string_view word, std::string_view family) const;

    std::map<std::string, Words, std::less<>> families_;
};

// "serverList_button2" has the words server, list and button.
std::vector<std::string> WordsOfName(std::string_view name);
// "button", "text"... say nothing of what the widget is for.
bool IsKindOfWidget(std::string_view word);

}  // namespace engine
