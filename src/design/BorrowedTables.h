// The tables of an earlier day, in place of today's while it lives: a replay shows the battle that was fought.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "design/Tables.h"

namespace design {

class BorrowedTables {
public:
    static std::unique_ptr<BorrowedTables> Take(std::string bundle);  // none: this release cannot read them
    ~BorrowedTables();
    static bool AreInUse() { return count > 0; }  // what the player gains must wait

private:
    explicit BorrowedTables(std::string_view before) : before_(before) { ++count; }
    static inline int count = 0;
    const std::string_view before_;
    const KeepTables keep_;
};

}  // namespace design
