#pragma once

#include <memory>
#include <string>

#include "engine/core/ref.h"
#include "engine/scene/operation.h"

namespace engine {

class Assets;
class SceneObject;

// One load of an asset. What it gave stays until everyone who has loaded it has released it; dropping the
// pointer to this releases nothing.
class AssetLoad : public Operation {
  public:
    AssetLoad(Assets& assets, std::string address);

    const std::string& Address() const { return address_; }
    bool Valid() const { return !released_; }
    // Once it's done: there was no good file for it, and a maker has answered.
    bool StandsIn() const;
    // Gives the asset back; an instance disappears. Again, it does nothing. One that is still loading ends
    // as failed.
    void Release();

  protected:
    friend class Assets;

    // The asset, if it was loaded before.
    void* WhatIsThere() const;

    Ref<Assets> assets_;
    std::string address_;
    std::shared_ptr<struct AssetEntry> entry_;  // none for "empty"
    Ref<SceneObject> instance_;
    bool released_ = false;
};

// With its result, which is null until it has succeeded, and for the address "empty".
template <class T>
class Loaded : public AssetLoad {
  public:
    using AssetLoad::AssetLoad;
    Ref<T> Result() const { return result_; }
    // What somebody else has loaded before is there at once; null while it's still to come.
    Ref<T> Early() const { return static_cast<T*>(WhatIsThere()); }

  private:
    friend class Assets;
    Ref<T> result_;
};

}  // namespace engine
