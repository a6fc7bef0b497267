#pragma once
// Looks on public pages for the addresses of one venue: its page on the gig-listing site, its website, its page on the
// social network, and web searches that lead to them.
#include "core/platform/installation.h"
#include "features/research/data/read_page.h"
#include "features/research/domain/contact_pages.h"
#include "features/research/domain/venue_pages.h"

struct ContactSearchResult {
    QStringList allEmails; // in lower case
    QString text;          // of the pages that have them
    std::optional<QString> logoUrl, phone, website;
    bool operator==(const ContactSearchResult &) const = default;
};

class VenueContactSearch : public QObject {
public:
    // Reads the venue's page on the gig-listing site.
    using GigSitePage = std::function<Task<std::optional<VenueDetails>>()>;
    VenueContactSearch(std::shared_ptr<PageSource> pages, Installation installation, Shared<Venue> venue,
                       std::stop_token stop);

    Task<ContactSearchResult> findVenueContactFallback(GigSitePage gigSitePage);

private:
    Task<> readGigSite(GigSitePage gigSitePage);
    Task<> scrapeFacebookForContact();
    Task<std::optional<WebsitePage>> readHomePage();
    Task<QList<WebsitePage>> scrapeWebsiteForContactInfo(std::optional<WebsitePage> home);
    void learnFrom(const QList<WebsitePage> &website);
    Task<std::optional<QString>> searchDuckDuckGoForWebsite(QString query, bool preferSocial);
    Task<std::optional<WebsitePage>> readWebsite(QString address);

    enum class Force { No, Yes };
    void updatePhone(const std::optional<QString> &phone, Force force = Force::No);
    void add(const QStringList &emails);
    bool isStopped() const { return stop.stop_requested(); }

    const std::shared_ptr<PageSource> pages;
    const Installation installation;
    const Shared<Venue> venue;
    const std::stop_token stop;
    ContactSearchResult found;
    std::optional<QString> socialPage;
};
