#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/glyph_atlas.h"

namespace engine {

// One-coloured pictures by name, as sharp as text in every size. Main thread only.
class Icons {
  public:
    Icons();
    // The process's own.
    static Icons& Shared();

    // From a file with a line for each icon: its name, a space, and its SVG path in a square of 512 units.
    // False when there is no such file; then every name gives a plain shape, always the same one.
    bool Load(const std::string& file);

    bool Has(std::string_view name) const { return paths_.contains(name); }
    const std::map<std::string_view, std::string_view>& Paths() const { return paths_; }

    const GlyphPicture& Find(std::string_view name, int size);
    // How much of its height lies empty below it, for those that stand on something: 0 to 1.
    float EmptyBelow(std::string_view name) const;

  private:
    std::vector<uint8_t> Fill(std::string_view name, int size) const;

    std::string text_;
    std::map<std::string_view, std::string_view> paths_;  // into the text
    std::map<std::pair<int, std::string>, GlyphPicture, std::less<>> pictures_;
};

}  // namespace engine
