#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/ref.h"
#include "engine/math/matrix.h"
#include "engine/math/vector.h"
#include "engine/render/texture.h"

namespace engine {

// The number of a shader property: the same for the same name, as long as the process runs. Main thread only.
using PropertyId = int32_t;
PropertyId PropertyIdOf(std::string_view name);

// Values for the properties of a shader. One that the shader does not know is kept, and changes nothing.
class PropertySet {
  public:
    void Set(PropertyId id, float value) { Put(vectors_, id, Vec4{value, 0, 0, 0}); }
    void Set(PropertyId id, const Vec4& value) { Put(vectors_, id, value); }
    void Set(PropertyId id, const Color& value) {
        Put(vectors_, id, Vec4{value.r, value.g, value.b, value.a});
    }
    void Set(PropertyId id, const Matrix& value) { Put(matrices_, id, value); }
    void Set(PropertyId id, const Ref<Texture>& value) { Put(textures_, id, value); }
    void Clear() { *this = {}; }

    bool Has(PropertyId id) const { return FindVector(id) || Find(matrices_, id) || Find(textures_, id); }
    float Float(PropertyId id, float otherwise = 0) const {
        const Vec4* found = FindVector(id);
        return found ? found->x : otherwise;
    }
    // Null when it was never set. Floats are the first of four, colours all of them.
    const Vec4* FindVector(PropertyId id) const { return Find(vectors_, id); }
    Texture* FindTexture(PropertyId id) const {
        const Ref<Texture>* found = Find(textures_, id);
        return found ? found->Get() : nullptr;
    }

  private:
    template <class T>
    using Values = std::vector<std::pair<PropertyId, T>>;  // a handful, so the order does not matter

    template <class T>
    static const T* Find(const Values<T>& values, PropertyId id) {
        for (const auto& [present, value] : values) {
            if (present == id) return &value;
        }
        return nullptr;
    }
    template <class T>
    static void Put(Values<T>& values, PropertyId id, const T& value) {
        if (const T* present = Find(values, id)) {
            *const_cast<T*>(present) = value;
        } else {
            values.emplace_back(id, value);
        }
    }

    Values<Vec4> vectors_;
    Values<Matrix> matrices_;
    Values<Ref<Texture>> textures_;
};

}  // namespace engine
