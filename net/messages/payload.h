#pragma once

#include <string>
#include <utility>

#include "base/serialization/record.h"
#include "base/serialization/row.h"

namespace game {

// The record that a message carries, of any type. It never changes, and copies share it.
class Payload {
  public:
    // None.
    Payload() = default;
    template <class T>
    requires requires { T::Type; }
    Payload(T record) : type_(&T::Type) {
        *static_cast<T*>(record_.Create(tolvi::RowOf<T>::type)) = std::move(record);
    }
    // Reads one, from the byte that tells whether it is there. One that is not is a default record.
    static Payload Read(const tolvi::RecordType& type, tolvi::ByteBuf& buffer);

    explicit operator bool() const { return type_ != nullptr; }
    // Of which type it is; null for none.
    const tolvi::RecordType* RecordType() const { return type_; }
    template <class T>
    bool Is() const {
        return type_ == &T::Type;
    }
    // Throws when it is no T.
    template <class T>
    const T& Get() const {
        if (!Is<T>()) ThrowNo(T::Type);
        return *static_cast<const T*>(record_.Find());
    }

    // As JSON for the log: secrets are hidden.
    std::string ForLog() const;

    // Writes its fields. None has no fields.
    void write(tolvi::ByteBuf& buffer) const;
    int32_t bit_length() const;

  private:
    [[noreturn]] void ThrowNo(const tolvi::RecordType& wanted) const;

    const tolvi::RecordType* type_ = nullptr;
    tolvi::AnyRow record_;
};

}  // namespace game
