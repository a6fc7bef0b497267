// The tour setup wizard in a large window turns to a page that it has to make first: how long the event loop stands
// still at most, for the turn itself and for each picture on the way.
#include "standstill.h"

#include "core/theme/apply_theme.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/slide_view.h"
#include "features/tour_setup/presentation/step_logistics.h"
#include "features/tour_setup/presentation/step_venue_instructions.h"
#include "features/tour_setup/presentation/step_venue_size.h"
#include "support/fake_platform.h"

#include <QApplication>
#include <QStackedWidget>

namespace {

QWidget *makePage(int number, const WizardPageSpec &spec) {
    if (number % 3 == 0) return new StepVenueSize(spec);
    if (number % 3 == 1) return new StepVenueInstructions(spec);
    return new StepLogistics(spec);
}

double turn(QStackedWidget &views, int number, const WizardPageSpec &spec) {
    const Standstill standstill;
    slideView(&views, 1, [&] {
        views.addWidget(new ScrollView(makePage(number, spec)));
        views.setCurrentIndex(views.count() - 1);
    });
    QElapsedTimer time;
    for (time.start(); time.elapsed() < 350;) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return standstill.milliseconds();
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyTheme(AppTheme::dark());
    Scope scope;
    FakePlatform machine(scope);
    WizardTourData data;
    const WizardPageSpec spec{scope, data, [] {}, [] {}};

    QWidget window;
    auto *views = new QStackedWidget;
    (new QVBoxLayout(&window))->addWidget(views);
    window.resize(1920, 1080);
    window.show();
    (void)turn(*views, 0, spec); // fonts and icons are loaded

    QList<double> longest;
    for (int number = 0; number < 30; ++number) longest << turn(*views, number, spec);
    std::ranges::sort(longest);
    qInfo("turning a page   median %.1f ms   slowest %.1f ms   (of 16)", longest[longest.size() / 2], longest.last());
}
