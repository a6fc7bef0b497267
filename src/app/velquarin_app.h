#pragma once
// The application's one window. Its first picture waits for nothing but the chosen theme; all that a start needs beside
// it follows. It closes when everything that was typed is on disk.
#include "core/async/task.h"

#include <QWidget>

class Scope;

class VelquarinApp : public QWidget {
public:
    explicit VelquarinApp(Scope &scope);
    void closeUnasked(); // nobody may be there to answer whether input may be dropped

protected:
    bool event(QEvent *event) override;
    bool focusNextPrevChild(bool next) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void goOn(); // after the first picture
    Task<> closeWhenSaved();
    Task<bool> mayLeave();
    Task<bool> mayStopGeneration();
    Task<bool> mayLeaveWork();
    Task<bool> mayStopMails();
    Task<bool> saved(); // or given up by the user

    Scope &scope;
    QWidget *screen;
    bool isShown = false, isSaved = false, mayAsk = true;
    std::optional<Task<>> closing; // the latest attempt
};
