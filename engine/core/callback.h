#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/core/error.h"
#include "engine/core/ref.h"

namespace engine {

template <auto Method>
inline constexpr char method_tag = 0;

// Whom a callback calls, whatever the arguments.
class AnyCallback {
  public:
    AnyCallback() = default;
    AnyCallback(const AnyCallback& other);
    AnyCallback(AnyCallback&& other) noexcept;
    AnyCallback& operator=(const AnyCallback& other);
    AnyCallback& operator=(AnyCallback&& other) noexcept;
    ~AnyCallback();

    explicit operator bool() const { return call_ != nullptr; }

    // False once the object it calls is destroyed.
    bool Alive() const { return call_ && (life_ == LifeMark() || life_.Alive()); }
    // The same, for somebody who calls it then: throws for an empty one.
    bool Ready() const;

    bool operator==(const AnyCallback& other) const {
        return tag_ == other.tag_ && target_ == other.target_ && life_ == other.life_;
    }

    // Calls a living one for somebody who knows what it takes: exactly these types.
    template <class R, class... Args, class... Given>
    R CallAs(Given&&... args) const {
        return reinterpret_cast<R (*)(void*, Args...)>(call_)(target_.get(), std::forward<Given>(args)...);
    }

    void Track(const LifeMark& life) { life_ = life; }
    void Own(std::shared_ptr<void> owner);

  protected:
    AnyCallback(void (*call)(), const void* tag, void* target);
    // Owns its target.
    AnyCallback(void (*call)(), const void* tag, void* target, void (*destroy)(void* target));

    void (*call_)() = nullptr;
    const void* tag_ = nullptr;
    std::shared_ptr<void> target_;  // without an owner, unless somebody asked for it
    LifeMark life_;                 // of a Referable
};

template <class Signature>
class Callback;

// Something to call later that knows what it is: two callbacks are equal when they call the same method of
// the same object, so that a freshly made one removes its twin. Closures equal only their own copies.
// A callback into a destroyed Referable object does nothing.
template <class R, class... Args>
class Callback<R(Args...)> : public AnyCallback {
  public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class Closure>
    requires(!std::derived_from<std::remove_cvref_t<Closure>, AnyCallback> &&
             std::is_invocable_r_v<R, std::remove_cvref_t<Closure>&, Args...>) Callback(Closure&& closure)
        : Callback(new std::remove_cvref_t<Closure>(std::forward<Closure>(closure)), OwnsIt()) {}

    R operator()(Args... args) const {
        if (!Ready()) {
            if constexpr (std::is_void_v<R> || std::is_default_constructible_v<R>) {
                return R();
            } else {
                Throw(ErrorKind::NullReference, "called back into a destroyed object");
            }
        }
        return CallAs<R, Args...>(std::forward<Args>(args)...);
    }

    // Bind() makes these; nobody else needs to.
    using Call = R (*)(void* target, Args... args);
    Callback(Call call, const void* tag, void* target)
        : AnyCallback(reinterpret_cast<void (*)()>(call), tag, target) {}

  private:
    struct OwnsIt {};
    template <class Closure>
    Callback(Closure* closure, OwnsIt)
        : AnyCallback(reinterpret_cast<void (*)()>(&CallClosure<Closure>),
                      &method_tag<&Callback::CallClosure<Closure>>, closure,
                      [](void* target) { delete static_cast<Closure*>(target); }) {}

    template <class Closure>
    static R CallClosure(void* target, Args... args) {
        return (*static_cast<Closure*>(target))(std::forward<Args>(args)...);
    }
};

namespace detail {

template <auto Method, class Type>
struct MethodCall;

template <auto Method, class Class, class R, class... Args>
struct MethodCall<Method, R (Class::*)(Args...)> {
    using Target = Class;
    using Result = Callback<R(Args...)>;
    static R Call(void* target, Args... args) {
        return (static_cast<Class*>(target)->*Method)(std::forward<Args>(args)...);
    }
};

template <auto Method, class Class, class R, class... Args>
struct MethodCall<Method, R (Class::*)(Args...) const> {
    using Target = const Class;
    using Result = Callback<R(Args...)>;
    static R Call(void* target, Args... args) {
        return (static_cast<const Class*>(target)->*Method)(std::forward<Args>(args)...);
    }
};

template <auto Function, class R, class... Args>
struct MethodCall<Function, R (*)(Args...)> {
    using Result = Callback<R(Args...)>;
    static R Call(void*, Args... args) { return Function(std::forward<Args>(args)...); }
};

}  // namespace detail

// Bind<&MailUI::Refresh>(this): a method of an object, which is held weakly when it is a Referable.
// Name the method through the same class when binding and when removing.
template <auto Method, class T>
auto Bind(T* target) {
    using Info = detail::MethodCall<Method, decltype(Method)>;
    typename Info::Target* object = target;
    typename Info::Result callback(&Info::Call, &method_tag<Method>,
                                   const_cast<void*>(static_cast<const void*>(object)));
    if constexpr (std::derived_from<T, Referable>) callback.Track(target->Life());
    return callback;
}

// The same, keeping the object alive.
template <auto Method, class T>
auto Bind(const std::shared_ptr<T>& target) {
    auto callback = Bind<Method>(target.get());
    callback.Own(std::const_pointer_cast<std::remove_const_t<T>>(target));
    return callback;
}

// Bind<&Refresh>(): a free function.
template <auto Function>
auto Bind() {
    using Info = detail::MethodCall<Function, decltype(Function)>;
    return typename Info::Result(&Info::Call, &method_tag<Function>, nullptr);
}

}  // namespace engine
