// The tour setup wizard in a large window turns to a page that it has to make first: how long the event loop stands
// still at most, for the turn itself and for each picture on the way.
#include "standstill.h"

#include "core/theme/apply_theme.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/slide_view.h"
#include "features/tour_setup/domain/wizard_steps.h"
#include "features/tour_setup/presentation/step_country.h"
#include "features/tour_setup/presentation/step_dates.h"
#include "features/tour_setup/presentation/step_logistics.h"
#include "features/tour_setup/presentation/step_name_and_artist.h"
#include "features/tour_setup/presentation/step_pacing.h"
#include "features/tour_setup/presentation/step_venue_discovery.h"
#include "features/tour_setup/presentation/step_venue_instructions.h"
#include "features/tour_setup/presentation/step_venue_size.h"
#include "features/tour_setup/presentation/step_venue_type.h"
#include "support/fake_platform.h"

#include <QApplication>
#include <QStackedWidget>

namespace {

template<class Page> QWidget *make(const WizardPageSpec &spec) { return new Page(spec); }

const QList<std::pair<WizardStep, QWidget *(*)(const WizardPageSpec &)>> pages{
    {WizardStep::NameAndArtist, &make<StepNameAndArtist>},
    {WizardStep::Dates, &make<StepDates>},
    {WizardStep::Country, &make<StepCountry>},
    {WizardStep::VenueDiscovery, &make<StepVenueDiscovery>},
    {WizardStep::Logistics, &make<StepLogistics>},
    {WizardStep::VenueSize, &make<StepVenueSize>},
    {WizardStep::VenueType, &make<StepVenueType>},
    {WizardStep::Pacing, &make<StepPacing>},
    {WizardStep::VenueInstructions, &make<StepVenueInstructions>},
};

double turn(QStackedWidget &views, QWidget *(*makePage)(const WizardPageSpec &), const WizardPageSpec &spec) {
    const Standstill standstill;
    slideView(&views, 1, [&] {
        views.addWidget(new ScrollView(makePage(spec)));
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
    machine.connectivity->change({});
    WizardTourData data{.locations = {{"Norway"}, {"Sweden"}}};
    const WizardPageSpec spec{scope, data, [] {}, [] {}};

    QWidget window;
    auto *views = new QStackedWidget;
    (new QVBoxLayout(&window))->addWidget(views);
    window.resize(1920, 1080);
    window.show();
    for (const auto &[step, makePage] : pages) {
        QList<double> longest;
        for (int i = 0; i < 7; ++i) longest << turn(*views, makePage, spec);
        const double first = longest.takeFirst(); // loads fonts and icons
        std::ranges::sort(longest);
        qInfo("%-28s first %5.1f ms   median %5.1f ms   slowest %5.1f ms   (of 16)", qUtf8Printable(titleOf(step)),
              first, longest[longest.size() / 2], longest.last());
    }
}
