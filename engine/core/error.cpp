/*
 * Turns kinds of errors into words for messages, and throws an Error from one place outside the
 * callers' code.
 */
#include "engine/core/error.h"

namespace engine {

std::string_view NameOf(ErrorKind kind) {
    switch (kind) {
        case ErrorKind::Argument:
            return "argument";
        case ErrorKind::OutOfRange:
            return "out of range";
        case ErrorKind::NullReference:
            return "null reference";
        case ErrorKind::InvalidOperation:
            return "invalid operation";
        case ErrorKind::TypeMismatch:
            return "type mismatch";
        case ErrorKind::KeyNotFound:
            return "key not found";
        case ErrorKind::Format:
            return "format";
        case ErrorKind::Overflow:
            return "overflow";
        case ErrorKind::EndOfData:
            return "end of data";
        case ErrorKind::Io:
            return "input/output";
        case ErrorKind::NotSupported:
            return "not supported";
    }
    // Reached only by a value that is none of the enumerators. Without a default case, compilers
    // can warn when a new kind has no name here.
    return "unknown";
}

// The place comes from the caller, so the Error tells of the failed check and not of this line.
void Throw(ErrorKind kind, std::string_view message, CodePlace place) {
    throw Error(kind, std::string(message), place);
}

}  // namespace engine
