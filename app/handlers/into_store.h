#pragma once

#include "app/stores/user_db_manager.h"
#include "net/messages/envelopes.h"

namespace game {

namespace detail {

template <class Method>
struct StoreMethod;
template <class Result, class Family, class Record>
struct StoreMethod<Result (Family::*)(const Record&)> {
    using Taken = Record;
};

}  // namespace detail

// A handler that hands the message's record to a method of the store:
//
//     {S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, IntoStore<&UserDBManager::UpdatePackageBase>}
template <auto Method>
void IntoStore(const S2C_MessageVO& message) {
    using Record = typename detail::StoreMethod<decltype(Method)>::Taken;
    (UserDBManager::Instance().*Method)(message.GetData<Record>());
}

// One that copies the record into a field of the store.
template <auto Field>
void KeepInStore(const S2C_MessageVO& message) {
    auto& field = UserDBManager::Instance().*Field;
    field = message.GetData<std::remove_cvref_t<decltype(field)>>();
}

}  // namespace game
