#include "base/game_event_manager.h"

#include <algorithm>
#include <cstddef>
#include <cstring>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace tolvi {

using detail::EventSignature;

// What was raised, in one piece of memory: this object, the arguments, the characters of the name.
class alignas(std::max_align_t) GameEventManager::QueuedEvent final : public AsyncActionManager::Action {
  public:
    static std::unique_ptr<QueuedEvent> Make(GameEventManager& events, std::string_view key,
                                             const EventSignature& signature, const void* const* values) {
        const Room room{OffsetOf(signature, signature.count) + key.size()};
        std::unique_ptr<QueuedEvent> event(new (room) QueuedEvent(events, signature, key.size()));
        std::memcpy(event->At(signature.count), key.data(), key.size());
        for (int& i = event->kept_; i < signature.count; ++i) {
            signature.types[i]->copy(event->At(i), values[i]);
        }
        return event;
    }
    ~QueuedEvent() override {
        for (int i = 0; i < kept_; ++i) signature_.types[i]->end(At(i));
    }

    void DoAction() override {
        const void* values[EventSignature::most];
        for (int i = 0; i < kept_; ++i) values[i] = At(i);
        events_.CallHandlers({static_cast<const char*>(At(signature_.count)), key_size_}, signature_, values);
    }

    struct Room {
        size_t behind;
    };
    static void* operator new(size_t size, Room room) { return ::operator new(size + room.behind); }
    static void operator delete(void* memory, Room) { ::operator delete(memory); }
    static void operator delete(void* memory) { ::operator delete(memory); }

  private:
    QueuedEvent(GameEventManager& events, const EventSignature& signature, size_t key_size)
        : events_(events), signature_(signature), key_size_(key_size) {}

    // The place of an argument behind this object. The name follows the last one.
    static size_t OffsetOf(const EventSignature& signature, int index) {
        size_t offset = 0;
        for (int i = 0; i < index; ++i) offset += signature.types[i]->room;
        return offset;
    }
    void* At(int index) { return reinterpret_cast<std::byte*>(this + 1) + OffsetOf(signature_, index); }

    GameEventManager& events_;
    const EventSignature& signature_;
    const size_t key_size_;
    int kept_ = 0;
};

GameEventManager::GameEventManager() {
    queue_.Init();
}

void GameEventManager::Add(std::string_view key, const Handler& handler) {
    const std::lock_guard lock(registering_);
    Handlers changed = LivingHandlers(key, handler.type->signature);
    changed.push_back(handler);
    handlers_.TrySet(key, changed);
}

void GameEventManager::Remove(std::string_view key, const Handler& handler) {
    const std::lock_guard lock(registering_);
    Handlers changed = LivingHandlers(key, handler.type->signature);
    const auto latest = std::find_if(changed.rbegin(), changed.rend(), [&](const Handler& present) {
        return present.callback == handler.callback;
    });
    if (latest != changed.rend()) changed.erase(std::next(latest).base());
    if (changed.empty()) {
        handlers_.TryRemove(key);
    } else {
        handlers_.TrySet(key, changed);
    }
}

GameEventManager::Handlers GameEventManager::LivingHandlers(std::string_view key,
                                                            const EventSignature& signature) const {
    Handlers living;
    const Handlers* present = handlers_.TryGetRefValue(key);
    if (!present) return living;
    for (const Handler& handler : *present) {
        if (!handler.callback.Alive()) continue;
        const EventSignature& present_signature = handler.type->signature;
        if (&present_signature != &signature && present_signature.IsSameKind(signature)) {
            engine::Throw(engine::ErrorKind::TypeMismatch,
                          engine::Concat("the handlers of ", key, " take arguments of other types"));
        }
        living.push_back(handler);
    }
    return living;
}

void GameEventManager::CallHandlers(std::string_view key, const EventSignature& signature,
                                    const void* const* values) {
    const Handlers* handlers = handlers_.TryGetRefValue(key);
    if (!handlers) return;
    for (const Handler& handler : *handlers) {
        if (&handler.type->signature != &signature || !handler.callback.Alive()) continue;
        handler.type->call(handler.callback, values);
    }
}

void GameEventManager::Queue(std::string_view key, const EventSignature& signature,
                             const void* const* values) {
    queue_.DoAsyncAction(QueuedEvent::Make(*this, key, signature, values));
}

}  // namespace tolvi
