#pragma once

#include "app/stores/user_db_manager.h"
#include "net/messages/envelopes.h"

namespace game {

// Hands the message's record to a method of the store, and answers what that answers.
template <class Result, class Family, class Record>
Result PassToStore(Result (Family::*method)(const Record&), const S2C_MessageVO& message) {
    Family& family = UserDBManager::Instance();
    return (family.*method)(message.GetData<Record>());
}

// The same as a handler:
//
//     {S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, IntoStore<&UserDBManager::UpdatePackageBase>}
template <auto Method>
void IntoStore(const S2C_MessageVO& message) {
    PassToStore(Method, message);
}

// One that copies the record into a field of the store.
template <auto Field>
void KeepInStore(const S2C_MessageVO& message) {
    const auto keep = [&]<class Family, class Record>(Record Family::*field) {
        Family& family = UserDBManager::Instance();
        family.*field = message.GetData<Record>();
    };
    keep(Field);
}

}  // namespace game
