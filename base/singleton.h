#pragma once

#include "engine/core/world.h"

namespace tolvi {

// One for the whole run, made on first use and never destroyed:
//
//     class MailManager : public Singleton<MailManager> { ... };
//     MailManager::Instance().Refresh();
//
// Its source file ends with a line that makes it, so that nobody else has to compile how:
//
//     INSTANCE(game::MailManager)
template <class T>
class Singleton {
  public:
    static T& Instance() {
        static T& one = *Make();
        return one;
    }

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

  protected:
    Singleton() = default;
    ~Singleton() = default;

  private:
    static T* Make() {
        // Whichever battle asks first, it belongs to none.
        const engine::WorldScope process(nullptr);
        return static_cast<T*>(MakeOne(engine::InstanceOf<T>()));
    }
};

// One for each world: what belongs to a battle, and ends with it. Instance() answers for the world of the
// calling thread (engine/core/world.h), which is the same one for the whole client. It has the same line in
// its source file.
template <class T>
class WorldSingleton {
  public:
    static T& Instance() { return engine::World::Own<T, engine::InstanceOf<T>>(); }

    WorldSingleton(const WorldSingleton&) = delete;
    WorldSingleton& operator=(const WorldSingleton&) = delete;

  protected:
    WorldSingleton() = default;
    ~WorldSingleton() = default;
};

}  // namespace tolvi
