/*
 * Keeps the list of news that wait in the player's profile to be told. Entries are added by kind,
 * looked up by kind, and removed by identity once told.
 */
#include <algorithm>

#include "profile/PlayerData.h"

using userdata::News;

bool PlayerData::HasNews(News::Kind kind) const {
    return std::ranges::count(PlayerDataFile->waitingnews(), kind, &News::what) > 0;
}

// Rank and arena are told as they are by then: once is enough.
News& PlayerData::AddNews(News::Kind kind) {
    auto& waiting = *Change().mutable_waitingnews();
    if (kind == News::RANK_UP || kind == News::NEW_ARENA)
        if (const auto earlier = std::ranges::find(waiting, kind, &News::what); earlier != waiting.end())
            return *earlier;
    News& news = *waiting.Add();
    news.set_what(kind);
    return news;
}

void PlayerData::ForgetNews(const News* told) {
    for (int i = 0; i < PlayerDataFile->waitingnews_size(); ++i) {
        // Compared by address, since several entries of one kind may wait. A pointer from
        // elsewhere matches nothing, and then nothing is changed or saved.
        if (&PlayerDataFile->waitingnews(i) != told) continue;
        Change().mutable_waitingnews()->DeleteSubrange(i, 1);
        return SaveAtEndOfFrame();
    }
}
