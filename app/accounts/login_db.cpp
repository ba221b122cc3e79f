#include "app/accounts/login_db.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "app/accounts/login_events.h"
#include "app/platform/sdk_manager.h"
#include "base/serialization/own_records.h"
#include "base/storage/file_system.h"
#include "base/storage/json_manager.h"
#include "base/utils.h"
#include "config/constants/define.h"
#include "engine/core/text.h"

namespace game {

RECORD(LoginDBUserData, id, account, pwd, token, type, time);
RECORD(LoginDB::Document, last_account_id, version, inc_id, account_list);

std::optional<LoginDB::Document> LoginDB::Read() {
    const auto text = tolvi::FileSystem::ReadEncryptionDB(std::string(DEFINE::LOGIN_DB));
    // A parser's complaint may hold a part of the text.
    try {
        auto document = text ? tolvi::JsonManager::StringToVO<Document>(*text) : std::nullopt;
        if (document && document->version == DEFINE::LOGIN_DB_VERSION) return document;
    } catch (const std::exception&) {
    }
    return std::nullopt;
}

LoginDB::LoginDB()
    : file_({.path = [] { return tolvi::FileSystem::PathOfRecord(std::string(DEFINE::LOGIN_DB)); },
             .read = &Read,
             .write =
                 [](const Document& document) {
                     return tolvi::FileSystem::SaveEncryptionDB(std::string(DEFINE::LOGIN_DB),
                                                                tolvi::JsonManager::JsonVoToString(document));
                 }}) {
    const int32_t version = file_.Own([](const Document& own) { return own.version; });
    if (version != DEFINE::LOGIN_DB_VERSION)
        Change([](Document& all) { all.version = DEFINE::LOGIN_DB_VERSION; });
}

LoginDBUserData& LoginDB::Document::Add(LoginDBUserData account) {
    account.id = ++inc_id;
    return account_list.emplace_back(std::move(account));
}

LoginDBUserData* LoginDB::Document::Find(const LoginDBUserData& wanted) {
    LoginDBUserData* found = nullptr;
    for (LoginDBUserData& account : account_list) {
        if (account.account != wanted.account || account.type != wanted.type) continue;
        if (account.id == wanted.id) return &account;
        if (!found) found = &account;
    }
    return found;
}

void LoginDB::Change(engine::SharedFile<Document>::ChangeOf change) {
    file_.Change(std::move(change));
    file_.Save();
}

void LoginDB::Login(const std::string& account, const std::string& pwd, const std::string& token,
                    int32_t type) {
    const LoginDBUserData used{.account = account,
                               .pwd = pwd,
                               .token = token,
                               .type = type,
                               .time = tolvi::Utils::GetCurrentSecond()};
    Change([used](Document& all) {
        LoginDBUserData* known = all.Find(used);
        if (!known) known = &all.Add(used);
        const int32_t id = known->id;
        *known = used;
        all.last_account_id = known->id = id;
    });
    SDKManager::OnEventObject("eventID_7", engine::Concat("{\"login_type\":", type, "}"));
}

void LoginDB::AddAccount(const std::string& account, const std::string& pwd) {
    const LoginDBUserData made{.account = account,
                               .pwd = pwd,
                               .type = static_cast<int32_t>(E_LOGIN_TYPE::ACCOUNT),
                               .time = tolvi::Utils::GetCurrentSecond()};
    Change([made](Document& all) { all.last_account_id = all.Add(made).id; });
}

void LoginDB::DeleteAccount(int32_t id) {
    const LoginDBUserData* account = FindOwn(id);
    if (!account) return;
    const bool was_last = account == GetLastAccount();
    Change([gone = *account](Document& all) {
        const LoginDBUserData* there = all.Find(gone);
        if (!there) return;
        const int32_t id = there->id;
        std::erase_if(all.account_list, [id](const LoginDBUserData& account) { return account.id == id; });
        if (all.last_account_id != id) return;
        const auto latest = std::ranges::max_element(all.account_list, {}, &LoginDBUserData::time);
        all.last_account_id = latest == all.account_list.end() ? -1 : latest->id;
    });
    if (was_last) EVENT_DEFINE::GAME_LOGIN_CHANGE_ACCOUNT.Raise();
}

void LoginDB::ChangeAccount(int32_t id) {
    if (const LoginDBUserData* account = FindOwn(id)) {
        file_.Change([last = *account](Document& all) {
            if (const LoginDBUserData* there = all.Find(last)) all.last_account_id = there->id;
        });
    }
    EVENT_DEFINE::GAME_LOGIN_CHANGE_ACCOUNT.Raise();
}

const LoginDBUserData* LoginDB::FindOwn(int32_t id) const {
    return file_.Own([id](const Document& own) {
        const auto found = std::ranges::find(own.account_list, id, &LoginDBUserData::id);
        return found == own.account_list.end() ? nullptr : &*found;
    });
}

const LoginDBUserData* LoginDB::GetLastAccount() const {
    return FindOwn(file_.Own([](const Document& own) { return own.last_account_id; }));
}

const std::vector<LoginDBUserData>& LoginDB::GetAccountRecords() {
    return *file_.Own([](Document& own) {
        std::ranges::stable_sort(own.account_list, std::greater(), &LoginDBUserData::time);
        return &own.account_list;
    });
}

void LoginDB::UpdateTime() {
    const LoginDBUserData* account = GetLastAccount();
    if (!account) return;
    Change([last = *account, now = tolvi::Utils::GetCurrentSecond()](Document& all) {
        LoginDBUserData* there = all.Find(last);
        if (!there) return;
        there->time = now;
        all.last_account_id = there->id;
    });
}

}  // namespace game

INSTANCE(game::LoginDB)
