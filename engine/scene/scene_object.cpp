/*
 * Keeps a tree of objects and works out which are visible, where they stand in the world and when
 * their components' hooks run. Creating, moving or hiding an object first sets links and flags;
 * Refresh then collects the components whose visibility changed and calls them. The list it uses
 * belongs to the frame loop and is shared by nested calls, so a hook may change the tree again.
 * World matrices and late content are made on demand. Destroying hides the object, runs the
 * destroy hooks, unlinks it and hands it to the frame loop.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>
#include <cassert>
#include <climits>

#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene.h"

namespace engine {

namespace {

// Counts down: the first calls give -1, -2, -3. At INT_MIN it starts again at -1, because one less
// would overflow.
int32_t NextId() {
    static int32_t last = 0;
    return last = last == INT_MIN ? -1 : last - 1;
}

// The scale below `above` that gives `world`, where there is one.
Vec3 ScaleBelow(Vec3 above, Vec3 world) {
    // A zero scale above can't be undone, so the world value stays as it is: 6 below 2 gives 3, 6
    // below 0 gives 6.
    const auto divide = [](float a, float b) { return b == 0 ? a : a / b; };
    return {divide(world.x, above.x), divide(world.y, above.y), divide(world.z, above.z)};
}

}  // namespace

// The new object knows its scene but has no place in a list yet, so UpdateVisible takes it for
// hidden until Link has run.
SceneObject::SceneObject(std::string name, Scene& scene)
    : name_(std::move(name)), id_(NextId()), scene_(&scene) {}

SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Make(std::string name) {
    Scene& scene = Runtime::Current().ActiveScene();
    auto* object = new SceneObject(std::move(name), scene);
    object->Link(nullptr, scene);
    object->Refresh();
    return *object;
}

SceneObject& SceneObject::Make(std::string name, SceneObject& parent) {
    // Checked before the allocation: a throw after it would leak an object that nobody owns yet.
    parent.RefuseWhenLeaving("take a child");
    auto* object = new SceneObject(std::move(name), parent.Home());
    object->Link(&parent, parent.Home());
    object->Refresh();
    return *object;
}

SceneObject& SceneObject::Copy(const SceneObject& original, SceneObject* parent) {
    if (parent) parent->RefuseWhenLeaving("take a child");
    CopyMap map;
    SceneObject& copy = original.CopyTree(parent ? parent->Home() : Runtime::Current().ActiveScene(), map);
    copy.name_ += "(Clone)";
    // Waits until the whole tree is copied, so that Follow also finds twins that were made later
    // than the component asking. One that throws is logged, and the rest still get their turn.
    for (Component* component : map.copied_) {
        try {
            component->OnCopied(map);
        } catch (...) {
            component->LogFailure("OnCopied");
        }
    }
    // OnCopied may have destroyed the copy. It then stays out of the hierarchy, and Refresh finds
    // nothing to show.
    if (copy.stage_ != Stage::Leaving) copy.Link(parent, copy.Home());
    copy.Refresh();
    return copy;
}

// Reads children_ instead of Children(), so that copying doesn't fill a template that is still
// waiting. The twins start hidden and with matrices yet to be computed, whatever the original's
// state.
SceneObject& SceneObject::CopyTree(Scene& scene, CopyMap& map) const {
    auto* copy = new SceneObject(name_, scene);
    map.Add(*this, *copy);
    copy->tag_ = tag_;
    copy->layer_ = layer_;
    copy->active_ = active_;
    copy->position_ = position_;
    copy->rotation_ = rotation_;
    copy->scale_ = scale_;
    for (const auto& component : components_) {
        std::unique_ptr<Component> twin = component->MakeCopy();
        if (!twin) continue;
        map.Add(*component, *twin);
        map.copied_.push_back(twin.get());
        twin->object_ = copy;
        // The twin becomes the owner, so that asking the copy for that component fills the copy
        // and not the template.
        if (late_ && late_->owner == component.get()) copy->late_.reset(new Late{twin.get(), late_->fill});
        copy->components_.push_back(std::move(twin));
    }
    for (const SceneObject* child : children_.All()) {
        SceneObject& twin = child->CopyTree(scene, map);
        twin.parent_ = copy;
        copy->children_.Add(twin);
    }
    return *copy;
}

void CopyMap::Add(const Referable& original, const Referable& copy) {
    twins_.emplace(original.Life(), Twins{&original, &copy});
}

void CopyMap::Follow(AnyRef& reference) const {
    const auto found = twins_.find(reference.Life());
    if (found == twins_.end()) return;
    // Whatever part of the original it points at lies at the same place in the copy.
    const auto& [original, copy] = found->second;
    // A reference may point at a base or member that doesn't start where the Referable does: 16
    // bytes into the original becomes 16 bytes into the copy.
    const auto place =
        static_cast<const char*>(reference.Address()) - reinterpret_cast<const char*>(original);
    reference = AnyRef(reinterpret_cast<const char*>(copy) + place, copy->Life());
}

// ---- visibility

void SceneObject::SetActive(bool active) {
    active_ = active;
    Refresh();
}

// Sets the flags of the whole subtree before the first hook runs, so hooks see a consistent tree.
// The shared list works as a stack: with entries 0 to 2 pending here, a nested call appends from 3
// and cuts back to 3. Entries are reached by index because such a call may reallocate the list.
void SceneObject::Refresh() {
    assert(MainThread::IsCurrent());
    std::vector<Component*>& changed = scene_->loop_.changed;
    const size_t begin = changed.size();
    const bool was_visible = visible_;
    UpdateVisible(changed);
    if (visible_ != was_visible) NoteChange();
    const size_t end = changed.size();
    if (visible_) {
        // Shows from the top down and hides in exactly the reverse order, so a parent's components
        // are there before and after those of its children.
        for (size_t i = begin; i < end; ++i) changed[i]->FollowObject();
    } else {
        for (size_t i = end; i > begin; --i) changed[i - 1]->FollowObject();
    }
    changed.resize(begin);
}

void SceneObject::UpdateVisible(std::vector<Component*>& changed) {
    const bool above = parent_ ? parent_->visible_ : scene_->shown_ && place_ != nowhere;
    const bool visible = above && active_ && stage_ != Stage::Leaving;
    if (visible == visible_) return;
    if (visible) Fill();  // while nothing in it has hooks that are due
    // Turns after filling, so that what Fill adds is still hidden when it arrives and is collected
    // by the loops below, once, with the rest.
    visible_ = visible;
    for (const auto& component : components_) changed.push_back(component.get());
    for (SceneObject* child : children_.All()) child->UpdateVisible(changed);
}

Component& SceneObject::Attach(Component* component, const ComponentType& type) {
    // Takes ownership before the check, so that a refusal also frees the component.
    std::unique_ptr<Component> owned(component);
    RefuseWhenLeaving("take a component");
    component->object_ = this;
    component->type_ = &type;
    components_.push_back(std::move(owned));
    NoteChange();
    component->FollowObject();
    return *component;
}

// Remembers in `others` the classes whose cast failed, and Get keeps one such set for each T. A
// class that failed once is skipped on later searches, on other objects too.
void* SceneObject::FindComponent(void* (*cast)(Component&), ComponentTypes& others) const {
    for (const auto& component : components_) {
        const ComponentType& type = component->Type();
        if (others.Contains(type)) continue;
        if (void* found = cast(*component)) {
            // Filling may add components and reallocate the vector under the loop, so the search
            // ends right after it. The found component itself stays where it is.
            if (late_ && component.get() == late_->owner) Fill();
            return found;
        }
        others.Add(type);
    }
    return nullptr;
}

// ---- hierarchy

SceneObject::Siblings& SceneObject::OwnSiblings() const {
    return parent_ ? parent_->children_ : scene_->roots_;
}

// OwnSiblings depends on parent_ and scene_, so the object leaves its old list before they change
// and enters the new one after. NoteChange runs on both sides to reach the old ancestors as well
// as the new.
void SceneObject::Link(SceneObject* parent, Scene& scene) {
    if (parent) parent->Fill();  // what is in it comes first
    NoteChange();
    OwnSiblings().Remove(*this);
    parent_ = parent;
    SetScene(scene);
    OwnSiblings().Add(*this);
    NoteChange();
    MarkMoved();
}

void SceneObject::SetScene(Scene& scene) {
    if (scene_ == &scene) return;
    scene_ = &scene;
    for (SceneObject* child : children_.All()) child->SetScene(scene);
}

SceneObject& SceneObject::Root() {
    SceneObject* root = this;
    while (root->parent_) root = root->parent_;
    return *root;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == parent_) return;
    RefuseWhenLeaving("move");
    if (parent) {
        parent->RefuseWhenLeaving("take a child");
        // IsBelow counts the object itself, so this refuses that too. A loop of parents would keep
        // Root and Path from ever ending.
        if (parent->IsBelow(*this)) Throw(ErrorKind::Argument, Concat(Path(), " cannot go below itself"));
    }
    // Computed while parent_ is still the old one, since the world values are read through it.
    // Below an unturned, unscaled parent at x = 10, a world x of 12 becomes a local 2.
    if (keep == Keep::WorldPlacement) {
        position_ = parent ? parent->ToLocal(Position()) : Position();
        rotation_ = parent ? parent->Rotation().Inverse() * Rotation() : Rotation();
        scale_ = parent ? ScaleBelow(parent->Scale(), Scale()) : Scale();
    }
    Link(parent, parent ? parent->Home() : Home());
    Refresh();
}

void SceneObject::KeepAcrossScenes() {
    SceneObject& root = Root();
    Scene& kept = Runtime::Current().KeptScene();
    if (root.scene_ == &kept) return;
    root.RefuseWhenLeaving("move");
    root.Link(nullptr, kept);
    root.Refresh();
}

SceneObject& SceneObject::Child(int index) const {
    const auto children = Children();
    if (index < 0 || static_cast<size_t>(index) >= children.size()) {
        Throw(ErrorKind::OutOfRange,
              Concat(Path(), " has ", children.size(), " children, no number ", index));
    }
    return *children[static_cast<size_t>(index)];
}

int SceneObject::SiblingIndex() const {
    return OwnSiblings().IndexOf(*this);
}

void SceneObject::SetSiblingIndex(int index) {
    OwnSiblings().Move(*this, index);
    NoteChange();
}

void SceneObject::MoveToFront() {
    SetSiblingIndex(INT_MAX);
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
    const SceneObject* object = this;
    while (object && object != &ancestor) object = object->parent_;
    return object != nullptr;
}

SceneObject* SceneObject::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (SceneObject* child : Children()) {
        if (child->name_ != name) continue;
        return slash == std::string_view::npos ? child : child->Find(path.substr(slash + 1));
    }
    return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view name, bool hidden_too,
                                    const std::function<bool(SceneObject&)>& fits) {
    const auto search = [&](auto& self, SceneObject& object, bool fill) -> SceneObject* {
        if (object.name_ == name && (!fits || fits(object))) return &object;
        // The first pass passes over unfilled objects, so a match that already exists is found
        // without making anything. The second pass fills as it goes, and runs only if hidden
        // objects are wanted.
        if (!fill && !object.Filled()) return nullptr;
        for (SceneObject* child : object.Children()) {
            if (!hidden_too && !child->active_) continue;
            if (SceneObject* found = self(self, *child, fill)) return found;
        }
        return nullptr;
    };
    // What is still to be filled is so only for what is nowhere else.
    SceneObject* found = search(search, *this, false);
    return found || !hidden_too ? found : search(search, *this, true);
}

std::string SceneObject::Path() const {
    return parent_ ? Concat(parent_->Path(), '/', name_) : name_;
}

void SceneObject::SetLayerRecursively(const std::string& layer) {
    layer_ = layer;
    for (SceneObject* child : Children()) child->SetLayerRecursively(layer);
}

void SceneObject::NoteChange() {
    for (SceneObject* object = this; object; object = object->parent_) ++object->changes_;
}

// ---- what is made when it's needed

void SceneObject::FillLater(const Component& owner, Filler fill) {
    late_.reset(new Late{&owner, std::move(fill)});
    if (visible_) Fill();
}

void SceneObject::OnceFilled(Filler change) {
    if (!late_) return change(*this);
    // Wraps the waiting filler, so changes run after it in the order they were asked for: fill,
    // first change, second change.
    late_->fill = [fill = std::move(late_->fill), change = std::move(change)](SceneObject& object) {
        fill(object);
        change(object);
    };
}

void SceneObject::Fill() const {
    if (!late_) return;
    // Taken out before it runs: the filler may call Children() on this object, which would
    // otherwise start filling again without end.
    const std::unique_ptr<Late> late = std::move(late_);
    auto& self = const_cast<SceneObject&>(*this);  // as if all had been there before
    Guard(name_, [&] { late->fill(self); });
}

// ---- placement

void SceneObject::MarkMoved() {
    // A stale object has only stale ones below it, so the walk can stop here. LocalToWorld keeps
    // this true by refreshing the parents before it clears its own mark.
    if (moved_) return;
    moved_ = true;
    for (SceneObject* child : children_.All()) child->MarkMoved();
}

void SceneObject::SetLocalPosition(Vec3 position) {
    position_ = position;
    NoteChange();
    MarkMoved();
}

void SceneObject::SetLocalRotation(const Quaternion& rotation) {
    rotation_ = rotation;
    NoteChange();
    MarkMoved();
}

void SceneObject::SetLocalScale(Vec3 scale) {
    scale_ = scale;
    NoteChange();
    MarkMoved();
}

const Matrix& SceneObject::LocalToWorld() const {
    if (moved_) {
        const Matrix local = Matrix::Placement(position_, rotation_, scale_);
        local_to_world_ = parent_ ? parent_->LocalToWorld() * local : local;
        moved_ = false;
    }
    return local_to_world_;
}

Vec3 SceneObject::ToLocal(Vec3 world) const {
    return LocalToWorld().Inverse().Point(world);
}

Vec3 SceneObject::Position() const {
    return parent_ ? parent_->ToWorld(position_) : position_;
}

Quaternion SceneObject::Rotation() const {
    return parent_ ? parent_->Rotation() * rotation_ : rotation_;
}

// Multiplies the scales up the chain and leaves rotations out of account; ScaleBelow reverses this
// for SetParent.
Vec3 SceneObject::Scale() const {
    return parent_ ? parent_->Scale() * scale_ : scale_;
}

void SceneObject::SetPosition(Vec3 position) {
    SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}

void SceneObject::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}

void SceneObject::SetForward(Vec3 direction) {
    if (direction != Vec3()) SetRotation(Quaternion::Look(direction));
}

// ---- end

void SceneObject::Destroy() {
    // Queues the object once. It stays visible and in its list, as UpdateVisible hides only what
    // is Leaving.
    if (stage_ != Stage::Living) return;
    stage_ = Stage::Doomed;
    scene_->loop_.DestroyLater(*this);
}

void SceneObject::DestroyNow() {
    if (stage_ == Stage::Leaving) return;
    // Set before Refresh, which hides the object because of it, and before the hooks, so that a
    // second call from one of them returns at once. Children become Leaving later, in ListAll, so
    // OnHide can still move them out.
    stage_ = Stage::Leaving;
    Refresh();
    // OnHide may have moved things out of here; from now on nothing comes or goes.
    std::vector<Component*>& changed = scene_->loop_.changed;
    const size_t begin = changed.size();
    ListAll(changed);
    for (size_t i = changed.size(); i > begin; --i) changed[i - 1]->RunDestroyHook();
    changed.resize(begin);
    // A hook may have destroyed an object further up, and this one with it.
    if (!Life().Alive()) return;
    OwnSiblings().Remove(*this);
    Bury();
}

// All components here and below. Their objects can't change any more.
void SceneObject::ListAll(std::vector<Component*>& components) {
    stage_ = Stage::Leaving;
    // Dropped before Children() is called, which would otherwise fill an object that is on its way
    // out.
    late_.reset();
    for (const auto& component : components_) components.push_back(component.get());
    for (SceneObject* child : Children()) child->ListAll(components);
}

// Goes from the bottom up and ends the lives of components before that of their object. The
// objects stay linked to each other; the frame loop takes them one by one.
void SceneObject::Bury() {
    for (SceneObject* child : Children()) child->Bury();
    for (const auto& component : components_) component->Bury();
    EndLife();
    scene_->loop_.Retire(*this);
}

void SceneObject::DestroyChildren() {
    const auto children = Children();
    for (size_t i = children.size(); i > 0; --i) children[i - 1]->Destroy();
}

void SceneObject::RefuseWhenLeaving(std::string_view what) const {
    // A Doomed object passes: until the end of the frame it can still be moved or take children
    // and components.
    if (stage_ != Stage::Leaving) return;
    Throw(ErrorKind::InvalidOperation, Concat(Path(), " is being destroyed and cannot ", what));
}

}  // namespace engine
