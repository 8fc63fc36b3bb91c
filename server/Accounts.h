// Devices, users and their sessions. A user is reached through identities: a device, an e-mail address, a social name.
#pragma once

#include "server/Call.h"
#include "server/Secrets.h"

namespace server::accounts {

void Greet(Store& store, Call& call);
void SignIn(Store& store, Call& call);
void LinkCredential(Store& store, Call& call);
void LogInSocial(Store& store, Call& call);
void RefreshSession(Store& store, Call& call);
void SignOut(Store& store, Call& call);

// A request with a password takes these two steps before its own. The second is slow, and needs no store.
bool HasPassword(const wire::ToServer& request);
void CountPassword(Store& store, Call& call);
void WorkOnPassword(Call& call, PasswordCost cost);

// For who has forgotten his. `name` is what he signs in with; says which account that is.
std::string SetPassword(Store& store, const std::string& name, const std::string& password);

Caller CallerOfSession(Store& store, std::string_view session, int64_t now);

}  // namespace server::accounts
