#pragma once
// The files of one tour: tour.json, and beside it the lists of plans, documents and invoices, which count when they
// differ from it. Nothing here waits or shares anything: call it on a worker.
#include "features/tours/domain/tour.h"

class TourFiles {
public:
    explicit TourFiles(QString folder) : folder(std::move(folder)) {}

    QString path(const QString &name) const { return folder + "/" + name; }
    QString id() const; // the folder's name; what the file says doesn't count
    bool isTour() const;

    struct LostList { // can't be read and is nowhere else on this machine
        QString key, file;
    };
    struct Found {
        Shared<Tour> tour; // none when there is no tour or none that can be read
        QList<LostList> lost;
    };
    Found read() const; // what is damaged stays where it is

    // Writes what differs from the state before. A list goes before the tour that holds it too, so that after a crash
    // nothing older hides something newer. Throws FileError.
    void write(const Tour &before, const Tour &now) const;
    void setAside(const QList<LostList> &lost) const; // once there are others in their place

    // The tour goes first: what is left after a crash is no tour any more.
    bool remove() const;

private:
    template<class T> bool readList(Records<T> &list, const char *file, const char *what) const;
    template<class T> void writeList(const Records<T> &before, const Records<T> &now, const char *file) const;
    QString folder;
};
