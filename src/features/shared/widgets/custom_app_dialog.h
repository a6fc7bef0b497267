#pragma once
// The frame of every dialog: it lies over its window and keeps pointer, keyboard and focus until it is closed. The
// content closes it with an answer; the close button, Escape and a click beside it close it without one.
//
//     const AppDialogOptions options{.badge = AppIcon::add, .title = "New Tour", .maxWidth = 480};
//     const auto name = co_await CustomAppDialog::show<QString>(this, options, [](auto close) {
//         auto *field = new TextField({.label = "Name"});
//         QObject::connect(field, &TextField::submitted, [=] { close(field->text()); });
//         return field;
//     });
//     if (name) rename(*name);
#include "core/async/task.h"
#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "features/shared/widgets/dialog_head.h"
#include "features/shared/widgets/dialog_size.h"

#include <QPointer>
#include <QWidget>

class Card;
class QBoxLayout;

struct AppDialogOptions {
    std::optional<AppIcon> badge; // whatever has a title has one, except pages
    QString title;
    QString subtitle = {};          // whom or what it is about
    QWidget *titleView = nullptr;   // in the place of an absent title
    QWidget *leading = nullptr;     // before all of them
    QList<QWidget *> headerActions; // after them
    std::optional<int> maxWidth;
    std::optional<int> maxHeight;
    std::optional<int> minHeight; // with one it is as high as it may be
    bool showCloseButton = true;
    QString closeToolTip = "Close dialog";
    std::optional<QMargins> insetPadding; // see DialogSizeWishes
    std::optional<QMargins> contentPadding;
    std::optional<QMargins> titlePadding;
    ThemeColor background = &AppTheme::surface;
    int radius = Radius::card;
    bool fullScreen = false;
    bool isPage = false;            // of the application, see open_page.h
    bool atBottom = false;          // a sheet at the lower edge, for short choices in a narrow window
    bool barrierDismissible = true; // by a click beside it, and by Escape
    bool contentScrolls = true;     // false: the content fits itself to a low window
};

class CustomAppDialog : public QWidget {
    Q_OBJECT
public:
    template<class T> class Closer; // close(answer) or close()

    template<class T, class MakeContent>
    static Task<std::optional<T>> show(QWidget *context, AppDialogOptions options, MakeContent makeContent) {
        const Answer<std::optional<T>> answer;
        auto *dialog = new CustomAppDialog(context, std::move(options));
        const Closer<T> close{dialog, answer};
        dialog->open(makeContent(close), [close] { close(); });
        return answer.task();
    }

    static CustomAppDialog *around(const QWidget *widget); // the dialog that it is in, or none
    static void closeAll(const QWidget *window);           // at once, without answers
    // The same for those that this screen has opened, and those that they have opened. Pages may stay. Gives whether
    // something was entered in one of them.
    enum class Pages { Close, Stay };
    static bool closeOpenedFrom(const QWidget *screen, Pages pages = Pages::Close);
    static bool holdsInput(const QWidget *window);         // that closeAll() would drop
    static void discardInput(const QWidget *window);       // as the user has confirmed
    void dismiss();                                        // as its close button does
    void setMaxSize(QSize size);
    void addNotice(QWidget *notice); // above the content, until it is deleted

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    CustomAppDialog(QWidget *context, AppDialogOptions options);
    void open(QWidget *content, std::function<void()> closeWithoutAnswer);
    void leave();  // gives the focus back and goes
    void goBack(); // to the page before, or out of the dialog
    Task<> leaveBy(std::function<void()> way);
    void makeHeader();
    void setHead(const DialogHead &head);
    void arrange();
    void takeFocus();
    void keepFocus(QWidget *now);
    bool isTopmost() const;

    AppDialogOptions options;
    std::function<void()> closeWithoutAnswer, onDismiss, onBack;
    std::function<bool()> hasInput = [] { return false; };
    std::function<void(bool isDone)> onLeave;
    bool isOver = false;
    bool isInterrupted = false;             // by the end of the session, of the program, or of a right
    QList<QPointer<const QWidget>> openers; // what it was opened in: a control, its page, the dialogs below
    Card *frame;
    bool isNamed = false;                       // by a head with a title
    QWidget *header = nullptr, *head = nullptr; // the one with the buttons, the other with the title
    QWidget *body = nullptr;                    // the content with its padding
    QPointer<QWidget> focusBefore, focusInside;
};

template<class T> class CustomAppDialog::Closer {
public:
    Closer(CustomAppDialog *dialog, Answer<std::optional<T>> answer) : dialog(dialog), answer(std::move(answer)) {}
    void operator()(std::optional<T> value = std::nullopt) const {
        if (!dialog) return;
        const auto kept = answer; // the content, and this with it, may go meanwhile
        dialog->leave();
        kept.give(std::move(value));
    }
    // With an answer that drops what was entered: the user is asked first, as he is by the close button.
    void leaveWith(T value) const {
        if (dialog) (void)dialog->leaveBy([close = *this, value] { close(value); });
    }
    // Another title, for a content that has turned to another page.
    void setHead(const DialogHead &head) const {
        if (dialog) dialog->setHead(head);
    }
    // What the close button, Escape and a click beside the dialog do in place of closing it.
    void onDismiss(std::function<void()> action) const { dialog->onDismiss = std::move(action); }
    // Whether the content holds what the user entered and has not saved. He is then asked before it is dropped.
    void holdsInput(std::function<bool()> test) const { dialog->hasInput = std::move(test); }
    // Called when it goes, before its content does: whether the user is done with it, or closeAll() has ended it.
    void onLeave(std::function<void(bool isDone)> action) const { dialog->onLeave = std::move(action); }

private:
    QPointer<CustomAppDialog> dialog;
    Answer<std::optional<T>> answer;
};
