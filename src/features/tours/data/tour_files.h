#pragma once
// The files of one tour. tour.json holds all of it; beside it lie the lists of plans, documents and invoices, for other
// programs, and count when one of those has changed them. So a change is there when tour.json is, and not before.
// Nothing here waits or shares anything: call it on a worker.
#include "features/tours/domain/tour.h"
#include "features/tours/domain/tour_lineage.h"

class TourFiles {
public:
    explicit TourFiles(QString folder) : folder(std::move(folder)) {}

    QString path(const QString &name) const { return folder + "/" + name; }
    QString id() const; // the folder's name; what the file says doesn't count
    bool isTour() const;

    struct Found {
        Shared<Tour> tour;                   // none when there is no tour or none that can be read
        QStringList lostLists;               // keys of lists that can't be read and are nowhere else on this machine
        std::optional<TourLineage> included; // none when an earlier version wrote the tour
        bool isEdited = false;               // by another program
        QString problem;                     // why the tour can't be read that lies there
    };
    Found read() const; // what is damaged stays where it is
    // Throws FileError, and then the tour on disk is the one before.
    void write(const Tour &tour, const std::optional<TourLineage> &included = {}) const;

    // The tour goes first: what is left after a crash is no tour any more.
    bool remove() const;
    bool moveTo(const TourFiles &other) const; // in place of what is there

private:
    struct ListFile {
        const char *key, *name;
    };
    static const std::array<ListFile, 3> listFiles;
    enum class ListState { Known, Edited, Lost };
    template<class T> ListState readList(Records<T> &list, const ListFile &file, const JsonObject &marks) const;
    void writeList(const ListFile &file, const Json &list) const;
    QString folder;
};
