#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/ref.h"
#include "engine/math/matrix.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"
#include "engine/scene/member_list.h"

namespace engine {

class FrameLoop;
class Scene;

// Whether a new parent leaves the placement as it is relative to the parent, or where it is in the world.
enum class Keep { LocalPlacement, WorldPlacement };

// A named thing in a scene: a place, children, components. Its scene owns it; everyone else holds a Ref.
// Main thread only.
class SceneObject final : public Referable {
  public:
    // A new, active object without a parent, in the scene that is active now, or below a parent.
    static SceneObject& Make(std::string name);
    static SceneObject& Make(std::string name, SceneObject& parent);
    // A copy of the object with all below it, named "...(Clone)". It keeps the template's local placement.
    // Parent it first, show it then: hooks run in here when the copy is visible.
    static SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);

    SceneObject(const SceneObject&) = delete;
    ~SceneObject();

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    // Unique among living objects, and negative, so that it never meets a hero's number.
    int32_t Id() const { return id_; }

    // Shows or hides the object and what is below it. All hooks run inside the call; only a change counts.
    void SetActive(bool active);
    bool Active() const { return active_; }    // its own flag
    bool Visible() const { return visible_; }  // active, and so are all above it

    // ---- hierarchy. The order of children is the order of layout, drawing and hits: the last is in front.
    SceneObject* Parent() const { return parent_; }
    SceneObject& Root();
    void SetParent(SceneObject* parent, Keep keep = Keep::LocalPlacement);
    int ChildCount() const { return static_cast<int>(Children().size()); }
    SceneObject& Child(int index) const;
    // Valid until a child comes or goes: copy it for a loop that may cause that.
    std::span<SceneObject* const> Children() const {
        if (late_) Fill();
        return children_.All();
    }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // clamped
    void MoveToBack() { SetSiblingIndex(0); }
    void MoveToFront();
    bool IsBelow(const SceneObject& ancestor) const;  // an object is below itself

    // "a/b/c", one name for each level, hidden ones included; null when there is none.
    SceneObject* Find(std::string_view path) const;
    // Here or below, depth first, the first of this name that fits; hidden objects only when asked for.
    SceneObject* FindBelow(std::string_view name, bool hidden_too = false,
                           const std::function<bool(SceneObject&)>& fits = {});
    // The names from the topmost object down, joined by "/".
    std::string Path() const;

    // ---- components
    template <std::derived_from<Component> T, class... Args>
    T& Add(Args&&... args) {
        const ComponentType& type = ComponentType::Of<T>();
        if constexpr (sizeof...(Args) == 0 && std::default_initializable<T>) {
            return static_cast<T&>(Attach(type.make(), type));
        } else {
            return static_cast<T&>(Attach(new T(std::forward<Args>(args)...), type));
        }
    }
    // The first that is a T, or null. T may be any base class or interface.
    template <class T>
    T* Get() const {
        static constinit ComponentTypes others;
        return static_cast<T*>(FindComponent(&detail::CastComponent<T>, others));
    }
    template <std::derived_from<Component> T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    // Here or below, depth first; hidden objects only when asked for.
    template <class T>
    T* GetBelow(bool hidden_too = false) const {
        if (T* found = Get<T>()) return found;
        for (const SceneObject* child : Children()) {
            if (!hidden_too && !child->active_) continue;
            if (T* found = child->GetBelow<T>(hidden_too)) return found;
        }
        return nullptr;
    }
    // Here or the nearest above.
    template <class T>
    T* GetAbove() const {
        for (const SceneObject* object = this; object; object = object->parent_) {
            if (T* found = object->Get<T>()) return found;
        }
        return nullptr;
    }
    std::span<const std::unique_ptr<Component>> Components() const { return components_; }

    // ---- what is made when it's needed. Most players never open most screens.
    // Makes what is below a hidden object, and more components on it: when it's first to be seen, or somebody
    // asks for its children or for the component that they belong to. A copy that is made before fills
    // itself.
    using Filler = std::function<void(SceneObject& object)>;
    void FillLater(const Component& owner, Filler fill);
    // What is to be changed in it then; at once where nothing is to come.
    void OnceFilled(Filler change);
    void Fill() const;  // now
    bool Filled() const { return !late_; }

    // ---- placement
    Vec3 LocalPosition() const { return position_; }
    Quaternion LocalRotation() const { return rotation_; }
    Vec3 LocalScale() const { return scale_; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(Vec3 scale);
    Vec3 Position() const;  // in the world
    Quaternion Rotation() const;
    void SetPosition(Vec3 position);
    void SetRotation(const Quaternion& rotation);
    Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }
    void SetForward(Vec3 direction);  // a zero direction changes nothing
    const Matrix& LocalToWorld() const;
    Vec3 ToWorld(Vec3 local) const { return LocalToWorld().Point(local); }
    Vec3 ToLocal(Vec3 world) const;

    // ---- marks
    const std::string& Tag() const { return tag_; }
    void SetTag(std::string tag) { tag_ = std::move(tag); }
    const std::string& Layer() const { return layer_; }
    void SetLayerRecursively(const std::string& layer);  // this and everything below

    // Grows whenever this or something below it moves, appears, disappears or changes its place among its
    // siblings: who has looked at all of it need not look again until then.
    uint64_t Changes() const { return changes_; }
    // For components with something of their own to tell, such as another size.
    void NoteChange();

    // ---- end
    // At the end of the frame. Until then the object exists and counts as a child; asking twice is harmless.
    void Destroy();
    // Now: hooks run inside the call, references are null after it. Its memory stays until the frame ends.
    void DestroyNow();
    void DestroyChildren();
    bool Dying() const { return stage_ != Stage::Living; }
    // Moves the topmost object into the scene that is never unloaded.
    void KeepAcrossScenes();
    Scene& Home() const { return *scene_; }

  private:
    friend class Component;
    friend class FrameLoop;
    friend class Scene;

    enum class Stage : uint8_t {
        Living,
        Doomed,   // goes at the end of the frame
        Leaving,  // being destroyed, or gone: nothing can be added to it or moved any more
    };

    SceneObject(std::string name, Scene& scene);

    // Owns it from now on.
    Component& Attach(Component* component, const ComponentType& type);
    // The first for which a cast isn't null; `others` are classes for which it is, since that takes it long.
    void* FindComponent(void* (*cast)(Component&), ComponentTypes& others) const;

    SceneObject& CopyTree(Scene& scene, CopyMap& map) const;
    // Moves below a parent or among the roots of the scene, without hooks. An object that has no place yet is
    // not visible.
    void Link(SceneObject* parent, Scene& scene);
    void SetScene(Scene& scene);

    // Brings this and all below in line with the flags, then runs the hooks that are due.
    void Refresh();
    void UpdateVisible(std::vector<Component*>& changed);
    void ListAll(std::vector<Component*>& components);
    void Bury();
    void RefuseWhenLeaving(std::string_view what) const;

    void MarkMoved();
    Vec3 Scale() const;

    ListPlace place_ = nowhere;
    using Siblings = MemberList<SceneObject, &SceneObject::place_>;
    Siblings& OwnSiblings() const;

    std::string name_;
    std::string tag_;
    std::string layer_ = "Default";
    int32_t id_;
    Scene* scene_;
    SceneObject* parent_ = nullptr;
    Siblings children_;
    std::vector<std::unique_ptr<Component>> components_;
    struct Late {
        const Component* owner;
        Filler fill;
    };
    mutable std::unique_ptr<Late> late_;  // until it's filled
    uint64_t changes_ = 0;
    bool active_ = true;
    bool visible_ = false;
    Stage stage_ = Stage::Living;

    Vec3 position_;
    Quaternion rotation_;
    Vec3 scale_ = {1, 1, 1};
    mutable Matrix local_to_world_;
    mutable bool moved_ = true;  // since local_to_world_ was computed; then all below have moved too
};

// From the parts of a template to the parts of its copy.
class CopyMap {
  public:
    // A reference to something inside the template becomes one to its twin; others stay as they are.
    void Follow(AnyRef& reference) const;

  private:
    friend class SceneObject;

    struct Twins {
        const Referable* original;
        const Referable* copy;
    };
    struct ByLife {
        size_t operator()(const LifeMark& life) const { return life.Hash(); }
    };
    void Add(const Referable& original, const Referable& copy);

    std::unordered_map<LifeMark, Twins, ByLife> twins_;  // objects and components, by their originals
    std::vector<Component*> copied_;                     // in the order of the tree
};

}  // namespace engine
