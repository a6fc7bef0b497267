#include "features/guests/presentation/tour_access_card.h"

#include "core/utils/text_direction.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/check_row.h"
#include "features/shared/widgets/switch_row.h"

#include <QCheckBox>
#include <QKeyEvent>
#include <QStyleOption>

namespace {

using OnTour = GuestRights<std::optional<bool>>;

struct Permission {
    QString title, description;
    TourRight right;
};

struct PermissionSpec : Permission {
    AppIcon icon;
    QList<Permission> parts; // they count while the whole is allowed
};

const QList<PermissionSpec> &permissionSpecs() {
    static const QList<PermissionSpec> specs{
        {{"View Plan Tab", "Core itinerary and show details.", &OnTour::allowPlan},
         AppIcon::route,
         {{"Manage Venues", "Search for and save venues.", &OnTour::allowVenueManagement},
          {"Email Templates", "Use/configure booking templates.", &OnTour::allowEmailTemplates},
          {"Tour Itinerary", "View the full tour schedule.", &OnTour::allowTourItinerary}}},
        {{"View Promote Tab", "Media outreach and press releases.", &OnTour::allowPromote},
         AppIcon::press,
         {{"Manage Local Media", "Search for and save media outlets.", &OnTour::allowMediaManagement}}},
        {{"View Contracts", "Legal documents and e-signatures.", &OnTour::allowContracts}, AppIcon::contract, {}},
        {{"View Financials", "Incomes, expenses, and invoices.", &OnTour::allowFinancials}, AppIcon::invoice, {}},
    };
    return specs;
}

// All switches of a card stand below each other, whether there are details beside them or not.
QLayout *besideDetails(SwitchRow *whole, Button *details) {
    QSizePolicy policy = details->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    details->setSizePolicy(policy);
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::xs);
    row->addWidget(whole, 1);
    row->addWidget(details);
    return row;
}

Button *makeDetailsButton(const QString &name) {
    return new IconButton(AppIcon::chevronDown, name, {.foreground = &AppTheme::hint});
}

} // namespace

// While its request runs it keeps the focus: else the next key would press what comes after it.
class RequestBox : public QCheckBox {
public:
    void setBusy(bool on) {
        isBusy = on;
        update();
    }

protected:
    void keyPressEvent(QKeyEvent *event) override {
        if (isBusy && event->key() == Qt::Key_Space) return event->accept();
        QCheckBox::keyPressEvent(event);
    }
    void mousePressEvent(QMouseEvent *event) override {
        if (isBusy) return event->accept();
        QCheckBox::mousePressEvent(event);
    }
    void initStyleOption(QStyleOptionButton *option) const override {
        QCheckBox::initStyleOption(option);
        if (isBusy) option->state &= ~QStyle::State_Enabled;
    }

private:
    bool isBusy = false;
};

class PermissionGroup : public QWidget {
public:
    using SetRight = std::function<void(TourRight right, bool isAllowed)>;

    PermissionGroup(PermissionSpec given, const SetRight &setRight) : spec(std::move(given)) {
        whole = new SwitchRow({.title = spec.title, .description = spec.description, .icon = spec.icon});
        more = makeDetailsButton("Show details of " + spec.title);
        auto *column = columnIn(this);
        column->addLayout(besideDetails(whole, more));
        column->addWidget(details = makeDetails(setRight));
        connect(whole, &SwitchRow::wanted, this, [this, setRight](bool on) { setRight(spec.right, on); });
        connect(more, &Button::clicked, this, [this] {
            isExpanded = !isExpanded;
            arrange();
        });
    }

    void show(const GuestTourPermissions &permissions) {
        whole->setChecked((permissions.*spec.right).value_or(false));
        for (qsizetype i = 0; i < parts.size(); ++i)
            parts[i]->setChecked((permissions.*spec.parts[i].right).value_or(false));
        arrange();
    }

private:
    QWidget *makeDetails(const SetRight &setRight) {
        auto *place = new QWidget;
        auto *row = new QHBoxLayout(place);
        row->setContentsMargins(Space::l, 0, 0, 0);
        row->setSpacing(Space::m);
        row->addWidget(new Divider(Qt::Vertical));
        auto *column = new QVBoxLayout;
        row->addLayout(column, 1);
        for (const Permission &part : spec.parts) {
            auto *check = new CheckRow(part.title, part.description);
            column->addWidget(check);
            parts << check;
            connect(check, &CheckRow::changed, this, [right = part.right, setRight](bool on) { setRight(right, on); });
        }
        return place;
    }
    void arrange() {
        const bool hasDetails = !parts.isEmpty() && whole->isChecked();
        more->setVisible(hasDetails);
        more->setIcon(isExpanded ? AppIcon::chevronUp : AppIcon::chevronDown);
        details->setVisible(hasDetails && isExpanded);
    }

    const PermissionSpec spec;
    SwitchRow *whole;
    Button *more;
    QWidget *details;
    QList<CheckRow *> parts;
    bool isExpanded = false;
};

TourAccessCard::TourAccessCard(TourAccessActions wanted)
    : Card({.radius = Radius::control}), actions(std::move(wanted)) {
    auto *column = columnIn(this);
    column->addWidget(makeHeader());
}

QWidget *TourAccessCard::makeHeader() {
    box = new RequestBox;
    name = new TextLabel({}, {.weight = 600, .maxLines = 1});
    summary = new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText, .maxLines = 1});
    chevron = new IconLabel(AppIcon::chevronDown, {.color = &AppTheme::hint});
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(name);
    texts->addWidget(summary);
    auto *content = new QWidget;
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    row->setSpacing(Space::m);
    row->addWidget(box);
    row->addLayout(texts, 1);
    row->addWidget(chevron);
    header = new AppTapArea(content, {.borderRadius = Radius::control});
    connect(header, &AppTapArea::clicked, this, &TourAccessCard::open);
    connect(box, &QCheckBox::clicked, this, [this](bool on) { actions.assign(on); });
    return header;
}

void TourAccessCard::show(const TourAccess &shown) {
    access = shown;
    box->setChecked(access.isAssigned);
    box->setBusy(access.isBeingAssigned);
    box->setAccessibleName("Assign " + access.name);
    name->setText(access.name);
    name->setLook(
        {.color = access.isAssigned ? &AppTheme::selectedTab : &AppTheme::text, .weight = 600, .maxLines = 1});
    QStringList line;
    if (!access.artist.isEmpty()) line << inLine(access.artist);
    if (access.isAssigned)
        line << QString("%1/%2 permissions allowed").arg(openTabs(access.permissions)).arg(closableTabs);
    summary->setText(line.join(" • "));
    summary->setVisible(!line.isEmpty());
    header->setAccessibleName("Rights on " + access.name);
    if (rights) showRights();
}

void TourAccessCard::open() {
    if (!rights) {
        rights = new QWidget;
        auto *column = new QVBoxLayout(rights);
        column->setContentsMargins(Space::l, 0, Space::m, Space::m);
        column->setSpacing(Space::xs);
        column->addWidget(new Divider);
        readOnly = new SwitchRow({.title = "Read Only for this Tour",
                                  .description = "Prevent changes specific to this tour.",
                                  .icon = AppIcon::lock});
        connect(readOnly, &SwitchRow::wanted, this, [this](bool on) { actions.setReadOnly(on); });
        auto *noDetails = makeDetailsButton({});
        column->addLayout(besideDetails(readOnly, noDetails));
        noDetails->hide();
        for (const PermissionSpec &spec : permissionSpecs()) {
            groups << new PermissionGroup(spec, actions.setRight);
            column->addWidget(groups.last());
        }
        rights->hide();
        layout()->addWidget(rights);
        continueTabOrder(lastTabStop(header), rights);
        showRights();
    }
    rights->setVisible(rights->isHidden());
    chevron->setIcon(rights->isHidden() ? AppIcon::chevronDown : AppIcon::chevronUp);
    header->setAccessibleDescription(rights->isHidden() ? "collapsed" : "expanded");
}

void TourAccessCard::showRights() {
    readOnly->setVisible(!access.isReadOnlyEverywhere);
    readOnly->setChecked(access.permissions.isReadOnly);
    for (PermissionGroup *group : std::as_const(groups)) group->show(access.permissions);
}
