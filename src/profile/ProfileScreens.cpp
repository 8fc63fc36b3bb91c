#include "profile/ProfileScreens.h"

namespace {
template <class Listener>
struct Place {
    static inline Listener nobody;
    static inline Listener* current = &nobody;
    static void Set(Listener* listener) { current = listener != nullptr ? listener : &nobody; }
};
}  // namespace

ProfileScreens& ProfileScreens::Get() {
    return *Place<ProfileScreens>::current;
}
void ProfileScreens::Set(ProfileScreens* screens) {
    Place<ProfileScreens>::Set(screens);
}
ProgressReports& ProgressReports::Get() {
    return *Place<ProgressReports>::current;
}
void ProgressReports::Set(ProgressReports* reports) {
    Place<ProgressReports>::Set(reports);
}
