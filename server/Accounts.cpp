/*
 * Decides who a caller is: it registers devices, checks credentials, makes users, ties identities
 * to them and gives out sessions. A request with a password passes CountPassword and
 * WorkOnPassword first, which leave a hash in call.passwordHash; its handler then goes on from
 * that hash. The handlers that change or confirm who is signed in end in BeginSession, which makes
 * a new token and fills in the reply.
 */
#include "server/Accounts.h"

#include "online/link/Link.h"
#include "server/Database.h"

namespace server::accounts {
namespace {

using wire::Credential;

constexpr std::string_view USER_PREFIX = "user-";  // no device's id begins so: notices are addressed to either
constexpr std::string_view WRONG_PASSWORD = "name or password is wrong", NAME_TAKEN = "this name is taken";

// The kind in front keeps an e-mail address and a social name apart. Only A to Z are folded, so
// "Anna" and "ANNA" are both "social:anna", while letters beyond ASCII keep their case.
std::string IdentityName(std::string_view kind, std::string name) {
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return std::string(kind) + ":" + name;
}

struct Login {
    std::string name, identity;
    // Points into the request, which must outlive the Login.
    std::string_view password;
    bool isNew;
};

// Nothing means that the request carries no password. Linking an e-mail address counts as new
// whichever of the two kinds it names; signing in does so with NEW_EMAIL alone.
std::optional<Login> LoginOf(const wire::ToServer& request) {
    if (request.has_log_in_social()) {
        const wire::SocialLogin& social = request.log_in_social();
        return Login{social.name(), IdentityName("social", social.name()), social.password(), social.is_new()};
    }
    const Credential& given = request.has_sign_in() ? request.sign_in() : request.link_credential();
    if (given.kind() != Credential::EMAIL && given.kind() != Credential::NEW_EMAIL) return std::nullopt;
    const bool isNew = given.kind() == Credential::NEW_EMAIL || request.has_link_credential();
    return Login{given.name(), IdentityName("email", given.name()), given.secret(), isNew};
}

// No stranger can use up the allowance of a device on which the password was right before. The first guess from a place
// counts apart, so that the owner gets in with a new device, too.
void CountGuess(Store& store, const Call& call, const Login& login, int64_t amount) {
    // CountPassword comes here with 1, and IdentityOfLogin with -1 to give the guess back.
    const std::string& device = call.caller.device;
    if (store.IsKnownDevice(login.identity, device))
        return void(call.Use(store, limits::GUESSES_OF_KNOWN_DEVICE, device + " " + login.identity, amount));
    call.UseOfOrigin(store, limits::PASSWORDS_OF_ORIGIN, amount);
    const std::string place = call.caller.origin + " " + login.identity;
    // Use returns the sum after the change. A first guess makes 1 and its return makes 0, so both
    // reach the counter of first guesses. After one wrong guess the next makes 2 and its return 1,
    // and both reach the other counter.
    const bool isFirst = call.Use(store, limits::GUESSES_FROM_ONE_PLACE, place, amount) == (amount > 0 ? 1 : 0);
    call.Use(store, isFirst ? limits::FIRST_GUESSES_AT_ACCOUNT : limits::GUESSES_AT_ACCOUNT, login.identity, amount);
}

// The identity whose password the call has just proved or chosen.
Store::Identity IdentityOfLogin(Store& store, const Call& call, const Login& login) {
    // Locked before it is looked up, so that two calls cannot both find the same name free.
    store.Lock(login.identity);
    const std::optional<Store::Identity> known = store.FindIdentity(login.identity);
    const bool isOwn = known && known->password == call.passwordHash;
    // A new login gets through when the name is free, or when the stored hash is the one that the
    // earlier steps have checked, as when the same request comes twice. Otherwise the name was
    // taken since CountPassword looked.
    if (login.isNew && !isOwn) {
        Require(!known, Error::NameTaken, NAME_TAKEN);
    } else {
        Require(known.has_value(), Error::WrongPassword, WRONG_PASSWORD);
        CountGuess(store, call, login, -1);
    }
    // Must come after the guess is given back: CountGuess chooses its counters by whether the
    // device is known, and would take the guess from one on which it was not counted.
    store.AddKnownDevice(login.identity, call.caller.device);
    // An identity seen for the first time has an empty user. The callers have to store it.
    return known.value_or(Store::Identity{login.identity, call.passwordHash, ""});
}

std::string DeviceIdentity(const Call& call) {
    return "device:" + call.caller.device;
}

// A user whom only this device can be would stand there twice, once he goes on as another.
void LeaveRankings(Store& store, const Call& call, const std::string& user, const std::string& next) {
    // Nothing is deleted if he stays the same user or if an identity other than this device still
    // leads to him.
    if (!user.empty() && user != next && !store.HasOtherIdentity(user, DeviceIdentity(call)))
        store.DeleteRecord(std::string(database::LEADERBOARDS) + user);
}

struct Proven {
    Store::Identity identity;
    std::string shownName;
};

// Finds the identity for which a credential stands; its user is empty while it leads to nobody. A
// password was checked in the steps before, a device by its greeting, and a social name is proved
// by the token that LogInSocial gave to this device.
Proven Prove(Store& store, const Call& call, const Credential& credential) {
    if (const std::optional<Login> login = LoginOf(call.request)) return {IdentityOfLogin(store, call, *login), ""};

    std::string name = DeviceIdentity(call), shownName;
    if (credential.kind() != Credential::DEVICE) {
        Require(credential.kind() == Credential::SOCIAL, Error::Malformed, "this is no credential");
        // The name comes from the store and not from the credential, so a token stands just for
        // the name it was made for.
        const auto social = store.NameOfSocialToken(call.caller.device, HashOfToken(credential.secret()), call.now);
        Require(social.has_value(), Error::Denied, "this token is not valid, or no longer");
        shownName = *social;
        name = IdentityName("social", shownName);
    }
    // Without the lock, two calls could each make a user for the same identity.
    store.Lock(name);
    return {store.FindIdentity(name).value_or(Store::Identity{name, "", ""}), shownName};
}

Store::User NewUser(Store& store, const Call& call, std::string name, bool isAnonymous) {
    // Counted first: a refusal here leaves no user behind.
    call.UseOfOrigin(store, limits::USERS_OF_ORIGIN);
    const Store::User user{std::string(USER_PREFIX) + RandomToken(12), std::move(name), isAnonymous};
    store.PutUser(user);
    return user;
}

// An empty or unknown id gives an empty user, with whom BeginSession makes a session of nobody.
Store::User UserOf(Store& store, std::string_view id) {
    return id.empty() ? Store::User{} : store.FindUser(id).value_or(Store::User{});
}

void BeginSession(Store& store, Call& call, const Store::User& user) {
    // A ban holds for each device on which he plays.
    if (database::IsBanned(store, user.id, call.now) && !database::IsBanned(store, call.caller.device, call.now))
        store.PutRecord(std::string(database::BANS) + call.caller.device,
                        store.Record(std::string(database::BANS) + user.id).value());
    const std::string session = RandomToken();
    // The store gets the hash alone, so the token can be told to the game just this once.
    store.SetSession(call.caller.device, HashOfToken(session), call.now + limits::SESSION_SECONDS, user.id);
    // The line takes over this caller when the call succeeds, and its next requests are made as
    // this user.
    call.caller.user = user.id;
    wire::Standing& standing = *call.reply.mutable_standing();
    standing.set_session(session);
    standing.set_user(user.id);
    standing.set_name(user.name);
    standing.set_is_anonymous(user.isAnonymous);
}

}  // namespace

// Registers a device on its first greeting and compares its secret on each one. A line for
// services then gets a session for the user stored with the device, or for nobody if the greeting
// signs out.
void Greet(Store& store, Call& call) {
    const wire::Hello& hello = call.request.hello();
    const std::string& id = hello.device();
    Require(hello.protocol() == wire::PROTOCOL, Error::Denied, "game and server are of different versions");
    Require(IsKey(id) && id.size() >= 8 && !id.starts_with(USER_PREFIX), Error::Malformed, "this is no device's id");
    Require(hello.secret().size() >= 32 && hello.secret().size() <= 64, Error::Malformed, "this is no device's secret");

    std::optional<Store::Device> device = store.FindDevice(id);
    if (!device) {
        call.UseOfOrigin(store, limits::DEVICES_OF_ORIGIN);
        store.AddDevice(id, HashOfToken(hello.secret()));
        // Read back, so that a new device passes the same check of its secret as a known one.
        device = store.FindDevice(id);
    }
    Require(IsTokenOf(device.value().secret, hello.secret()), Error::WrongPassword,
            "this device is known by another secret");
    call.caller.device = id;
    // A line for rooms has proved its device and needs no more: it gets no session, and its caller
    // has no user.
    if (!hello.rooms_version().empty()) return;
    hello.signs_out() ? SignOut(store, call) : BeginSession(store, call, UserOf(store, device->user));
}

void SignIn(Store& store, Call& call) {
    const Credential& credential = call.request.sign_in();
    if (credential.kind() == Credential::ANONYMOUS) {
        // Who is anonymous already keeps his user, so asking again does not make another.
        const Store::User present = UserOf(store, call.caller.user);
        return BeginSession(store, call, present.isAnonymous ? present : NewUser(store, call, "", true));
    }
    auto [identity, shownName] = Prove(store, call, credential);
    // The first use of an identity makes its user. Storing the identity also keeps the hash of a
    // password just chosen.
    if (identity.user.empty()) {
        identity.user = NewUser(store, call, shownName, false).id;
        store.PutIdentity(identity);
    }
    // Two users may be left behind here: the anonymous one signed in until now, and the one to
    // whom the device's own identity leads.
    const Store::User present = UserOf(store, call.caller.user);
    if (present.isAnonymous) LeaveRankings(store, call, present.id, identity.user);
    const auto own = store.FindIdentity(DeviceIdentity(call));
    if (own) LeaveRankings(store, call, own->user, identity.user);
    BeginSession(store, call, UserOf(store, identity.user));
}

void LinkCredential(Store& store, Call& call) {
    Store::User user = UserOf(store, call.caller.user);
    Require(!user.id.empty(), Error::Denied, "nobody is signed in");
    auto [identity, shownName] = Prove(store, call, call.request.link_credential());
    // Linking what already leads to the same user is allowed, so the request can be repeated.
    Require(identity.user.empty() || identity.user == user.id, Error::NameTaken, "this belongs to another user");
    identity.user = user.id;
    store.PutIdentity(identity);
    user.isAnonymous = false;
    // Prove gives a name for a social token alone. With other credentials this stays empty.
    if (user.name.empty()) user.name = shownName;
    store.PutUser(user);
    BeginSession(store, call, user);
}

// Proves or makes a social name but signs nobody in. The game gets a token for it, which it hands
// in as a SOCIAL credential to sign in or to link.
void LogInSocial(Store& store, Call& call) {
    const Login login = LoginOf(call.request).value();
    store.PutIdentity(IdentityOfLogin(store, call, login));
    const std::string token = RandomToken();
    store.SetSocialToken(call.caller.device, HashOfToken(token), call.now + limits::SOCIAL_TOKEN_SECONDS, login.name);
    call.reply.set_value(token);
}

void RefreshSession(Store& store, Call& call) {
    BeginSession(store, call, UserOf(store, call.caller.user));
}

void SignOut(Store& store, Call& call) {
    // Replaces the device's social token by one that has run out, so that signing in needs the
    // password again.
    store.SetSocialToken(call.caller.device, "", 0, "");
    BeginSession(store, call, {});
}

bool HasPassword(const wire::ToServer& request) {
    return LoginOf(request).has_value();
}

// A guess is counted before it is tried, and given back when it was right: many at once gain nothing.
void CountPassword(Store& store, Call& call) {
    // Throws for a request without a password, so HasPassword must be asked first.
    const Login login = LoginOf(call.request).value();
    const std::string& name = login.name;
    // Just a name about to be taken must be free of marks that turn text around.
    const auto isName = login.isNew ? IsName : IsText;
    // The size is tested first, as front() and back() are undefined on an empty name.
    Require(name.size() >= online::SHORTEST_NAME && isName(name, online::LONGEST_NAME) && name.front() != ' ' &&
                name.back() != ' ',
            Error::BadName, "a name has 3 to 64 letters");
    Require(call.request.has_log_in_social() || name.find('@') != std::string::npos, Error::BadName,
            "this is no e-mail address");
    Require(login.password.size() <= online::LONGEST_PASSWORD, Error::TooLarge, "this password is too long");

    // A player who has not heard that his new account was made asks again. By its password it is his.
    const std::optional<Store::Identity> known = store.FindIdentity(login.identity);
    // A new name leaves passwordHash empty, by which WorkOnPassword knows that it has to make a
    // hash. If the name is known and this device belongs to it, the request goes on below as a
    // guess.
    if (login.isNew && !(known && store.IsKnownDevice(login.identity, call.caller.device))) {
        call.UseOfOrigin(store, limits::PASSWORDS_OF_ORIGIN);
        Require(login.password.size() >= online::SHORTEST_PASSWORD, Error::WeakPassword, "this password is too short");
        Require(!known, Error::NameTaken, NAME_TAKEN);
        return;
    }
    CountGuess(store, call, login, 1);
    if (known) call.passwordHash = known->password;
}

void WorkOnPassword(Call& call, PasswordCost cost) {
    const Login login = LoginOf(call.request).value();
    // A copy, since the decision below needs what stood here before the next step overwrites it.
    const std::string known = call.passwordHash;
    // Also for an unknown name: it must not take less time than a wrong password.
    if (known.empty()) call.passwordHash = HashOfPassword(login.password, cost);
    // Without a stored hash a new login is right and any other is wrong. With one, the password
    // itself decides, also for a new login that is asked for again.
    const bool isRight = known.empty() ? login.isNew : IsPasswordOf(known, login.password);
    Require(isRight, login.isNew ? Error::NameTaken : Error::WrongPassword, login.isNew ? NAME_TAKEN : WRONG_PASSWORD);
}

std::string SetPassword(Store& store, const std::string& name, const std::string& password) {
    const auto [kind, rest] = Split(name, ':');
    std::vector<Store::Identity> found;
    // The name may come with or without its kind. For "email:NAME" the third entry is the one that
    // fits; for a plain NAME it is one of the first two. Identities without a password are passed
    // over.
    for (const std::string& identity :
         {IdentityName("email", name), IdentityName("social", name), IdentityName(kind, std::string(rest))})
        if (const auto known = store.FindIdentity(identity); known && !known->password.empty()) found.push_back(*known);
    Require(!found.empty(), Error::NotFound, "nobody signs in with this name");
    Require(found.size() == 1, Error::Malformed, "two accounts have this name: say email:NAME or social:NAME");
    found[0].password = HashOfPassword(password, PasswordCost::Full);
    store.PutIdentity(found[0]);
    return found[0].name;
}

Caller CallerOfSession(Store& store, std::string_view session, int64_t now) {
    const std::optional<Store::Device> device = store.DeviceOfSession(HashOfToken(session), now);
    Require(device.has_value(), Error::Denied, "this session has ended, or never was");
    return {"", device->id, device->user};
}

}  // namespace server::accounts
