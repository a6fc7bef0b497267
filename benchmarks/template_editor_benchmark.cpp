// One keystroke in a template of 50 KB, with all that follows at once: layout, highlights and painting. A screen that
// draws 60 pictures a second has 16 ms for it.
#include "core/theme/fonts.h"
#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_writer.h"
#include "features/shared/widgets/delta_edit.h"

#include <QApplication>
#include <QElapsedTimer>

namespace {

QString longTemplate(int sentencesInLine) {
    QString html;
    for (int i = 1; html.size() < 50'000; ++i) {
        html += "Hi <b>Contact Name</b>, we would love to play at Venue Name on Show Date. ";
        if (i % sentencesInLine == 0) html += "<br/>";
    }
    return html;
}

template<class Work> double milliseconds(int times, Work work) {
    QElapsedTimer timer;
    timer.start();
    for (int i = 0; i < times; ++i) work(i);
    return double(timer.nsecsElapsed()) / 1e6 / times;
}

void measure(const char *name, const QString &html) {
    const TemplateVariables variables({"Contact Name", "Venue Name", "Show Date", "Artist Name", "Booking Agent Name"});
    DeltaEdit edit(variables);
    edit.resize(700, 500);
    edit.show();
    const double loading = milliseconds(1, [&](int) {
        edit.setDelta(variables.withoutHighlights(readStored(html)));
        edit.grab();
    });
    QTextCursor middle(edit.document());
    middle.setPosition(edit.document()->characterCount() / 2);
    edit.setTextCursor(middle);
    QCoreApplication::processEvents();
    const double key = milliseconds(200, [&](int i) {
        const QString text(QChar('a' + i % 26));
        QKeyEvent press(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier, text);
        QCoreApplication::sendEvent(&edit, &press);
        QCoreApplication::processEvents();
    });
    const double writing = milliseconds(20, [&](int) { htmlOf(variables.highlightTagsInDelta(edit.delta())); });
    qInfo("%-28s loading %6.1f ms   one key %5.2f ms (of 16)   writing back %5.2f ms", name, loading, key, writing);
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    loadFonts();
    measure("50 KB in lines", longTemplate(1));
    measure("50 KB in long paragraphs", longTemplate(30));
}
