#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// "game::MailUI", as written in the source.
std::string TypeName(const std::type_info& type);

// "MailUI", without its namespaces.
std::string ShortTypeName(const std::type_info& type);

}  // namespace engine
