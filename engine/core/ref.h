#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <typeinfo>

namespace engine {

// A place in the table of living objects. Slots are reused but never freed, so that a reference can
// always ask; the generation tells whether it still means the same object.
struct LifeSlot {
    std::atomic<uint32_t> generation{0};
    LifeSlot* next_free = nullptr;
};

// Names one object for as long as it lives, and nothing afterwards.
class LifeMark {
  public:
    LifeMark() = default;

    bool Alive() const { return slot_ && slot_->generation.load(std::memory_order_acquire) == generation_; }
    bool operator==(const LifeMark&) const = default;

    // As unique as the object, among those that live.
    size_t Hash() const { return std::hash<const void*>()(slot_); }

  private:
    friend class Referable;

    LifeSlot* slot_ = nullptr;
    // As wide as a pointer: without padding the compiler clears a row of references at once.
    uint64_t generation_ = 0;
};

// Base of everything that Ref can point at. A copy of an object is another object.
class Referable {
  public:
    Referable();
    Referable(const Referable&) : Referable() {}
    Referable& operator=(const Referable&) { return *this; }

    const LifeMark& Life() const { return life_; }

  protected:
    ~Referable() { EndLife(); }
    // From now on every reference to this object is null, though its memory may live on for a while.
    void EndLife() noexcept;

  private:
    LifeMark life_;
};

[[noreturn]] void ThrowNullReference(const std::type_info& type);

// A Ref for those who know what it points at without the compiler's help.
class AnyRef {
  public:
    AnyRef() = default;
    AnyRef(const void* object, const LifeMark& life) : object_(const_cast<void*>(object)), life_(life) {}

    void* Address() const { return object_; }
    const LifeMark& Life() const { return life_; }
    explicit operator bool() const { return life_.Alive(); }

  private:
    void* object_ = nullptr;
    LifeMark life_;
};

// A weak reference: null as soon as the object is destroyed. Using a null one throws, it never crashes.
// T may be incomplete where a Ref is only declared or copied.
template <class T>
class Ref : public AnyRef {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : AnyRef(object, object ? object->Life() : LifeMark()) {}
    Ref(T& object) : AnyRef(&object, object.Life()) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : AnyRef(static_cast<T*>(static_cast<U*>(other.Address())), other.Life()) {}

    T* Get() const { return *this ? static_cast<T*>(Address()) : nullptr; }
    T* operator->() const {
        if (!*this) ThrowNullReference(typeid(T));
        return static_cast<T*>(Address());
    }
    T& operator*() const { return *operator->(); }

    // References to destroyed objects equal null and each other.
    template <class U>
    bool operator==(const Ref<U>& other) const {
        return Get() == other.Get();
    }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !*this; }
};

// Shared ownership with the same promise: using an empty one throws.
template <class T>
class Shared {
  public:
    Shared() = default;
    Shared(std::nullptr_t) {}
    Shared(std::shared_ptr<T> object) : object_(std::move(object)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Shared(const Shared<U>& other) : object_(other.Pointer()) {}

    T* Get() const { return object_.get(); }
    const std::shared_ptr<T>& Pointer() const { return object_; }
    explicit operator bool() const { return object_ != nullptr; }
    T* operator->() const {
        if (!object_) ThrowNullReference(typeid(T));
        return object_.get();
    }
    T& operator*() const { return *operator->(); }
    void Reset() { object_.reset(); }

    bool operator==(const Shared&) const = default;
    bool operator==(std::nullptr_t) const { return object_ == nullptr; }

  private:
    std::shared_ptr<T> object_;
};

template <class T, class... Args>
Shared<T> MakeShared(Args&&... args) {
    return Shared<T>(std::make_shared<T>(std::forward<Args>(args)...));
}

}  // namespace engine
