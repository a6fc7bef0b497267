#pragma once
// For tests that play random histories: which ones is chosen in the environment, HISTORY=417 STEPS=60.
#include "core/platform/atomic_file.h"
#include "local_service/state.h"

#include <QDateTime>
#include <QDirIterator>
#include <QRandomGenerator>

inline int chosenNumber(const char *name, int otherwise) {
    bool isNumber = false;
    const int number = qEnvironmentVariableIntValue(name, &isNumber);
    return isNumber ? number : otherwise;
}

inline void beQuiet(bool isQuiet) { // thousands of lines of the application's log would hide what matters
    static const QtMessageHandler loud = qInstallMessageHandler(nullptr);
    qInstallMessageHandler(isQuiet ? [](QtMsgType, const QMessageLogContext &, const QString &) {} : loud);
}

// A cloud drive that brings the files of one computer to another: one by one, in any order, hours apart. They lie there
// with the time that they had or with that of their arrival.
class SlowDrive {
public:
    void take(const QString &folder) {
        left.clear();
        QDirIterator files(folder, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext()) {
            QFile file(files.next());
            if (!file.open(QIODevice::ReadOnly)) continue;
            left.append({QDir(folder).relativeFilePath(file.fileName()), file.readAll(),
                         file.fileTime(QFile::FileModificationTime)});
        }
    }
    bool isUnderWay() const { return !left.isEmpty(); }
    void bringSome(const QString &folder, QRandomGenerator &random) {
        const bool keepsTimes = random.bounded(2);
        left.removeIf([&](const File &file) {
            if (random.bounded(2)) return false;
            writeFileAtomically(folder + "/" + file.path, file.content);
            QFile brought(folder + "/" + file.path);
            if (keepsTimes && brought.open(QIODevice::ReadWrite))
                brought.setFileTime(file.time, QFile::FileModificationTime);
            return true;
        });
    }

private:
    struct File {
        QString path;
        QByteArray content;
        QDateTime time;
    };
    QList<File> left;
};

// Lists of the tours that a web service keeps from a guest, and what it makes of his uploads.
struct HiddenLists {
    enum Told { Missing, Null, Empty };                         // in their place
    enum Uploads { Replace, KeepWhatTheyLack, LeaveThemAlone }; // all of the tour, or these lists

    QStringList keys{"invoices", "documents"};
    Told told = Missing;
    Uploads uploads = Replace;
    bool areHidden = true;

    // While it lives.
    void applyTo(local_service::State &state, const QString &guestToken) {
        const auto isGuest = [token = guestToken.toUtf8()](const QByteArray &sender) { return sender.endsWith(token); };
        state.uploading = [=, this, &state, next = state.uploading](const QByteArray &sender, JsonObject &tour) {
            next(sender, tour);
            const auto *stored = state.tour(tour[u"id"].toString());
            if (stored) keepStored(stored->document, tour, isGuest(sender) && areHidden);
        };
        state.reading = [=, this, next = state.reading](const QByteArray &sender, JsonObject &tour) {
            next(sender, tour);
            if (!isGuest(sender) || !areHidden) return;
            for (const QString &key : keys)
                if (told == Missing)
                    tour.remove(key);
                else
                    tour.set(key, told == Null ? Json() : Json(Json::List()));
        };
    }

private:
    void keepStored(const JsonObject &stored, JsonObject &tour, bool isGuest) const {
        for (const auto &[key, value] : stored) {
            const bool isLacking = uploads == KeepWhatTheyLack && !tour.contains(key);
            if (isLacking || (uploads == LeaveThemAlone && isGuest && keys.contains(key))) tour.set(key, value);
        }
    }
};
