#pragma once
// Finds media outlets around the places of a tour, and whom to write to there. What is found is stored at once and stays
// when the rest is stopped. Both are a LongWork: see below.
//     (void)scope.notifier(localMediaProvider(tourId)).findLocalMedia(searchFor(form, *tour));
#include "core/async/task.h"
#include "features/promotion/domain/media_search.h"
#include "features/work/providers/long_work.h"

class LocalMedia : public Notifier<MediaOutlets> { // that the latest search found
public:
    LocalMedia(Ref &ref, QString tourId);
    Task<> findLocalMedia(MediaSearch search);
    Task<> fetchEmailsForAllOutlets(); // in the campaign, where none is known

private:
    struct Search;
    Task<> searchPlaces(std::shared_ptr<Search> search);
    Task<> searchAround(std::shared_ptr<Search> search, MediaPlace place);
    Task<bool> findContact(Shared<MediaOutlet> outlet, std::stop_token stop); // false: nobody knows one
    Task<> store(std::function<Tour(Tour latest)> change);                    // throws why it can't

    const QString userId, tourId;
};

// By tour id.
inline constexpr NotifierFamily<LocalMedia> localMediaProvider;
inline constexpr NotifierFamily<LongWork> mediaSearchWorkProvider;
inline constexpr NotifierFamily<LongWork> mediaContactWorkProvider;
