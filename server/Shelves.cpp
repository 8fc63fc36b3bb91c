#include "server/Shelves.h"

namespace server::shelves {
namespace {

constexpr std::pair<const char*, const char*> SHIPPED_SETTINGS[] = {
    {"Promo_Gem_ReduceTimeAvailable", "1440"},  // minutes on show; with the game's own 0 nobody would see an offer
};

struct Place {
    enum Shelf { OfUser, Report, Design } shelf;
    std::string_view owner;
};

Place PlaceOf(std::string_view path) {
    if (path.starts_with(REPORTS) && IsFileName(path.substr(REPORTS.size()))) return {Place::Report, {}};
    const auto [top, below] = Split(path, '/');
    const auto [folder, name] = Split(below, '/');
    const bool isDesign = path.starts_with(DESIGNS);
    Require((isDesign || top == "USERS") && IsKey(folder) && IsFileName(name), Error::Malformed,
            "there is no such place");
    return {isDesign ? Place::Design : Place::OfUser, folder};
}

void MakeRoomForReport(Store& store, const Call& call, const wire::Pair& file) {
    Require(file.value().size() <= limits::REPORT_BYTES, Error::TooLarge, "this report is too large");
    call.Use(store, limits::REPORTS_OF_DEVICE, call.caller.device);
    call.UseOfOrigin(store, limits::REPORTS_OF_ORIGIN);
    call.PayForKeeping(store, limits::KEPT_OF_ORIGIN, int64_t(file.value().size()));
    store.Lock(file.key());
    Require(!store.File(file.key()), Error::Denied, "a report is never replaced");
}

void MakeRoomForUsersFile(Store& store, const Call& call, const wire::Pair& file) {
    Require(file.value().size() <= limits::FILE_BYTES, Error::TooLarge, "this file is too large");
    const std::string folder = "USERS/" + call.caller.user + "/";
    store.Lock(folder);
    const auto files = store.NewestFiles(folder, limits::FILES_OF_USER);
    const auto present = std::ranges::find(files, file.key(), &Store::FileFacts::path);
    Require(files.size() < limits::FILES_OF_USER || present != files.end(), Error::TooMany, "these are too many files");
    const int64_t presentBytes = present == files.end() ? 0 : present->size;
    call.PayForKeeping(store, limits::KEPT_OF_ORIGIN, int64_t(file.value().size()) - presentBytes);
}

}  // namespace

void Upload(Store& store, Call& call) {
    const wire::Pair& file = call.request.upload();
    const Place place = PlaceOf(file.key());
    if (place.shelf == Place::Report) {
        MakeRoomForReport(store, call, file);
    } else {
        Require(place.shelf == Place::OfUser && call.caller.IsUser(place.owner), Error::Denied,
                "this place is not yours");
        MakeRoomForUsersFile(store, call, file);
    }
    store.PutFile(file.key(), file.value(), call.now);
    call.reply.set_value("storage:" + file.key());
}

void Download(Store& store, Call& call) {
    const wire::Download& wanted = call.request.download();
    const Place place = PlaceOf(wanted.path());
    Require(place.shelf == Place::Design || call.caller.IsUser(place.owner), Error::Denied, "this place is not yours");
    std::optional<std::string> bytes = store.File(wanted.path());
    Require(bytes.has_value(), Error::NotFound, "there is no such file");
    Require(bytes->size() <= wanted.most_bytes(), Error::TooLarge, "the file is larger than was allowed");
    call.reply.set_value(*std::move(bytes));
}

std::map<std::string, std::string> Settings(Store& store) {
    std::map<std::string, std::string> settings(std::begin(SHIPPED_SETTINGS), std::end(SHIPPED_SETTINGS));
    for (auto& [key, value] : store.Settings()) settings[key] = std::move(value);
    return settings;
}

void FetchSettings(Store& store, Call& call) {
    const auto settings = Settings(store);
    call.AnswerWith({settings.begin(), settings.end()});
}

void AddEvents(Store& store, Call& call) {
    constexpr size_t TEXT = limits::EVENT_TEXT_BYTES;
    const std::string& encoded = call.request.events();
    Require(encoded.size() <= limits::EVENTS_AT_ONCE * 4 * TEXT, Error::TooLarge, "these are too many events");
    wire::Events list;
    Require(list.ParseFromString(encoded), Error::Malformed, "these are no events");
    Require(size_t(list.events_size()) <= limits::EVENTS_AT_ONCE, Error::TooLarge, "these are too many events");
    call.Use(store, limits::EVENTS_OF_DEVICE, call.caller.device, list.events_size());
    call.PayForKeeping(store, limits::EVENT_BYTES_OF_ORIGIN,
                       int64_t(encoded.size() + limits::EVENT_BYTES_MORE * size_t(list.events_size())));

    bool areAllText = true;
    for (const auto& event : list.events()) {
        if (IsText(event.name(), TEXT) && IsText(event.parameter(), TEXT) && IsText(event.value(), TEXT))
            store.AddEvent({call.now, call.caller.device, event.name(), event.parameter(), event.value()});
        else
            areAllText = false;
    }
    Require(areAllText, Error::Malformed, "an event that is no short text was left out");
}

}  // namespace server::shelves
