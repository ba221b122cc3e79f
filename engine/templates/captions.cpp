/*
 * Makes a readable caption and an icon for a widget from the words of its name. The word lists of
 * the bundles are read on creation. Later a name is split into words, those for kinds of widgets
 * are dropped, and the rest is looked up in the family's list first, then in the common one.
 */
#include "engine/templates/captions.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <sstream>

#include "engine/assets/assets.h"
#include "engine/io/files.h"

namespace engine {

bool IsKindOfWidget(std::string_view word) {
    static constexpr std::string_view kinds[] = {
        "button", "btn",  "text",   "txt",    "label",    "gob",     "obj",      "go",        "object",
        "image",  "img",  "raw",    "sprite", "icon",     "ui",      "rect",     "transform", "root",
        "panel",  "node", "parent", "input",  "dropdown", "adapter", "template", "prefab",    "view",
        "scroll", "grid", "toggle", "slider", "content",  "cell",    "buttons",  "texts",     "images",
        "btns",   "gobs", "tab",    "spine",  "silder",
    };
    return std::find(std::begin(kinds), std::end(kinds), word) != std::end(kinds);
}

std::vector<std::string> WordsOfName(std::string_view name) {
    // False past the end, so looking ahead from the last letter needs no check.
    const auto is = [&](size_t place, int (*kind)(int)) {
        return place < name.size() && kind(static_cast<unsigned char>(name[place])) != 0;
    };
    std::vector<std::string> words;
    for (size_t i = 0; i < name.size(); ++i) {
        // What isn't a letter is dropped and ends the word before it. In "GVEMain" the M begins a
        // word because a small letter follows, which gives gve and main.
        if (!is(i, std::isalpha)) continue;
        // The last capital of "GVEMain" belongs to the next word.
        const bool begins = i == 0 || !is(i - 1, std::isalpha) ||
                            (is(i, std::isupper) && (is(i - 1, std::islower) || is(i + 1, std::islower)));
        if (begins) words.emplace_back();
        words.back() += static_cast<char>(std::tolower(static_cast<unsigned char>(name[i])));
    }
    return words;
}

void Captions::OnCreate() {
    const Catalogue& files = Assets::Current().Files();
    for (const std::string& bundle : files.Bundles()) {
        const AssetFile* file = files.FindIn(bundle, "words.txt");
        std::istringstream lines(file ? ReadTextFile(file->path).value_or("") : "");
        for (std::string line; std::getline(lines, line);) {
            std::istringstream parts(line);
            std::string word;
            Meaning caption;
            // A line needs a word and a caption, else it is skipped. Parts are split at spaces, so
            // a caption can't hold one. A "-" makes the word known but silent, and a missing icon
            // stays empty.
            if (!(parts >> word >> caption.text) || word.starts_with('#')) continue;
            if (caption.text == "-") caption.text.clear();
            parts >> caption.icon;
            // If a bundle lists a word twice, the first line counts.
            families_[bundle].emplace(std::move(word), std::move(caption));
        }
    }
}

const Meaning* Captions::Find(std::string_view word, std::string_view family) const {
    for (const std::string_view bundle : {family, std::string_view("base")}) {
        const auto words = families_.find(bundle);
        if (words == families_.end()) continue;
        const auto known = words->second.find(word);
        if (known != words->second.end()) return &known->second;
    }
    return nullptr;
}

Meaning Captions::For(std::string_view name, std::string_view family) const {
    Meaning caption;
    std::string as_it_stands;
    bool all_known = true;
    for (const std::string& word : WordsOfName(name)) {
        if (IsKindOfWidget(word)) continue;
        const Meaning* const known = Find(word, family);
        // One unknown word is enough to give up the captions for the whole name, but not the icon.
        if (!known) all_known = false;
        if (known && caption.icon.empty()) caption.icon = known->icon;
        if (known && known->text.empty()) continue;
        if (!as_it_stands.empty()) as_it_stands += ' ';
        as_it_stands += word;
        if (known) caption.text += known->text;
    }
    if (!all_known) {
        // Not empty here, since the unknown word itself was added.
        as_it_stands[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(as_it_stands[0])));
        caption.text = as_it_stands;
    }
    // One of several: "chapters_3".
    const size_t number = name.find_last_not_of("0123456789") + 1;
    // A name of digits alone gives 0, so nothing before it is read. "chapters_3" adds a 3,
    // "button2" adds nothing for want of the underscore.
    if (number < name.size() && number > 0 && name[number - 1] == '_') {
        if (!caption.text.empty()) caption.text += ' ';
        caption.text += name.substr(number);
    }
    return caption;
}

}  // namespace engine
