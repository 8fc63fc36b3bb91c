#include "menu/rules/BattleAge.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "foundation/TextOf.h"
#include "foundation/TimeService.h"

namespace {

constexpr int DATE_FROM_DAYS = 8;

// In all of them {0} is a count and {1} its unit. In the wholes {2} is the word for ago, and {3} and {4} are the parts
// of the hours and of the minutes, each empty when it counts 0.
struct Form {
    std::string_view whole, hours, minutes;
};
struct Forms {
    std::string_view language;
    Form days, hours;
    std::string_view seconds;
};
constexpr Form COMMON_HOURS = {"{3}{4} {2}", " {0}{1}", " {0} {1}"};
constexpr Forms COMMON = {"", {"{0} {1}{3}{4} {2}", " {0} {1} ", " {0} {1}"}, COMMON_HOURS, "{0} {1} {2}"};
constexpr Forms OWN_FORMS[] = {
    {"fr",
     {"Il y a {0} {1}{3}{4}", " {0} {1}", " {0} {1}"},
     {"Il y a{3}{4}", " {0} {1}", " {0} {1}"},
     "Il y a {0} {1}"},
    {"de", {"{2} {0} {1}{3}{4}", " {0} {1}", " {0} {1}"}, {"{2} {3}{4}", " {0}{1}", " {0} {1}"}, "{2} {0} {1}"},
    {"kr", {"{0}{1}{3}{4}{2}", "{0}{1}", "{0}{1}"}, {"{3}{4}{2}", "{0}{1}", "{0}{1}"}, "{0}{1}{2}"},
    {"fa", {"{2}{4}{3}{1}{0}", "{1}{0}", "{1}{0}"}, {"{2}{4}{3}", "{1}{0}", "{1}{0}"}, "{2} {1} {0}"},
};

std::string Part(std::string_view form, int64_t count, std::string_view unitKey) {
    return count < 1 ? "" : Text::Fill(form, {std::to_string(count), TextOf(unitKey)});
}

}  // namespace

std::string GetDatetimeString(int foughtAt, int now) {
    const int64_t age = std::max<int64_t>(0, int64_t{now} - foughtAt);
    const int64_t days = age / TimeService::DAY_SECONDS;
    if (days >= DATE_FROM_DAYS) {
        const DateTime date = TimeService::ToDateTime(foughtAt);
        return std::to_string(date.month) + "/" + std::to_string(date.day) + "/" + std::to_string(date.year);
    }

    const auto own =
        std::ranges::find(OWN_FORMS, LocalizeService::Instance->GetCurrentGameLanguage(), &Forms::language);
    const Forms& forms = own == std::end(OWN_FORMS) ? COMMON : *own;
    if (age <= TimeService::MINUTE_SECONDS)
        return Text::Fill(forms.seconds, {std::to_string(age % 60), TextOf("SECONDS"), TextOf("AGO")});

    const Form& form = days > 0 ? forms.days : forms.hours;
    return Text::Fill(form.whole, {std::to_string(days), TextOf("DAY"), TextOf("AGO"),
                                   Part(form.hours, age / TimeService::HOUR_SECONDS % 24, days > 0 ? "HOUR" : "H"),
                                   Part(form.minutes, age / TimeService::MINUTE_SECONDS % 60, "MINS")});
}
