#pragma once
// What the Contracts and the Invoices tab show of their papers. PapersPage lays it out.
#include "features/papers/domain/tour_papers.h"

struct PaperEntry {
    PaperKey key;
    QString title;       // searched, like the client
    QString client;      // under whom it is listed
    QString clientType;  // see Recipient
    QStringList filters; // keys of those that find it, beside "all"
    double amount = 0;   // of an invoice
    QString email = {};  // of one that is to be mailed
    bool operator==(const PaperEntry &) const = default;
};
using PaperEntries = QList<PaperEntry>; // newest first

struct PaperGroup { // of one client, whose papers keep their order
    QString client;
    QString clientType; // of the first
    PaperEntries papers;
    bool operator==(const PaperGroup &) const = default;
};
QList<PaperGroup> groupsOf(const PaperEntries &papers, const QString &filter, const QString &search);

struct GroupHeading {
    QString title, badge;
    bool operator==(const GroupHeading &) const = default;
};
GroupHeading headingOf(const PaperGroup &group, DocumentKind kind); // "Hall", "2 documents"; "Hall (2)", "$120.50"

// What may keep the user from mailing papers. Each is empty when there is nothing to say.
QString tellUnplanned(const PaperEntries &papers, const Tour &tour); // whose show or interview fell through since
QString tellClients(const QString &what, QStringList clients);       // "Written for a former date: Hall and Barn."
QString gapsToFill(const QStringList &gaps);                         // "[FEE] and [Your Name]"

// Which parts of the page are there.
struct PapersPageState {
    int view = 0; // the first one lists the papers
    bool hasPapers = false, hasMailable = false, isReadOnly = false, isCreatorOpen = false;
};
struct PapersPageParts {
    bool figures = false, mailAll = false, newPaper = false, creator = false, list = false;
    bool operator==(const PapersPageParts &) const = default;
};
PapersPageParts partsOf(const PapersPageState &state, DocumentKind kind);
