#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/core/code_place.h"

namespace engine {

// What went wrong, for callers that tell one failure from another. Expected failures are return values;
// these are for broken input and for mistakes of the caller.
enum class ErrorKind {
    Argument,          // an argument that the operation never accepts
    OutOfRange,        // an index or a number outside its range
    NullReference,     // something absent or destroyed was used
    InvalidOperation,  // the right call at the wrong time
    TypeMismatch,      // the value is there, but of another type
    KeyNotFound,
    Format,  // text or bytes that do not mean anything
    Overflow,
    EndOfData,  // the bytes ran out
    Io,
    NotSupported,
};

std::string_view NameOf(ErrorKind kind);

class Error : public std::runtime_error {
  public:
    Error(ErrorKind kind, const std::string& message, CodePlace place = CodePlace::Here())
        : std::runtime_error(message), kind_(kind), place_(place) {}

    ErrorKind Kind() const { return kind_; }
    CodePlace Place() const { return place_; }  // where it was thrown

  private:
    ErrorKind kind_;
    CodePlace place_;
};

// Out of line, so that a check costs its caller a compare and a jump.
[[noreturn]] void Throw(ErrorKind kind, std::string_view message, CodePlace place = CodePlace::Here());

}  // namespace engine
