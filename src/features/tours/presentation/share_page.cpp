#include "features/tours/presentation/share_page.h"

#include "core/platform/installation.h"
#include "core/platform/opener.h"
#include "core/platform/platform_error.h"
#include "core/platform/sharing.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/page_storage.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/expandable_section.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/tour_landing_page.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_repository_provider.h"

#include <QBoxLayout>
#include <QClipboard>
#include <QFontDatabase>
#include <QGuiApplication>
#include <QPainter>

namespace {

// In letters of the same width, and as many lines as it is given.
class CodeText : public QWidget {
public:
    explicit CodeText(int lines) : lines(lines) { setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); }
    QSize sizeHint() const override { return {0, int(std::ceil(lines * QFontMetricsF(style()).height()))}; }
    const QString &text() const { return content; }
    void setText(const QString &text) {
        content = text;
        setAccessibleName(text);
        update();
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setFont(style());
        painter.setPen(textStyle(TextRole::bodySmall).color);
        const QFontMetricsF metrics(style());
        const auto inLine = qsizetype(width() / metrics.horizontalAdvance('0'));
        for (int line = 0; line < lines; ++line) {
            const QString rest = content.mid(line * inLine);
            const QString shown =
                line + 1 < lines ? rest.left(inLine) : metrics.elidedText(rest, Qt::ElideRight, width());
            painter.drawText(QPointF(0, line * metrics.height() + metrics.ascent()), shown);
        }
    }

private:
    static QFont style() {
        QFont font = QFontDatabase::systemFont(QFontDatabase::FixedFont);
        font.setPointSizeF(textStyle(TextRole::bodySmall).font().pointSizeF());
        return font;
    }

    const int lines;
    QString content;
};

// A text to be copied: as it stands, with a button at its end.
class CopyRow : public QWidget {
public:
    CopyRow(const QString &toolTip, const QString &toast, int lines)
        : text(new CodeText(lines)), row(new QHBoxLayout(this)) {
        auto *copy = new IconButton(AppIcon::copy, toolTip, {.iconSize = 18});
        row->setSpacing(Space::s);
        row->addWidget(text, 1);
        row->addWidget(copy);
        connect(copy, &Button::clicked, this, [this, toast] {
            QGuiApplication::clipboard()->setText(text->text());
            showOverlayToast(this, toast);
        });
    }
    void setText(const QString &content) { text->setText(content); }
    void add(QWidget *widget) { row->addWidget(widget); }

private:
    CodeText *const text;
    QHBoxLayout *const row;
};

class SharePage : public QWidget {
public:
    SharePage(Scope &scope, const SharedPage &shared)
        : scope(scope), page(shared.address), invitation("Check out this upcoming " + shared.kind) {
        const QString kind = shared.kind.left(1).toUpper() + shared.kind.mid(1);
        markAsPage(this); // so that the colours are folded away each time
        auto *column = new QVBoxLayout(this);
        column->setSpacing(Space::s); // it fits into the window as it first opens
        column->addWidget(new IconLabel(AppIcon::share, {.color = &AppTheme::primary, .size = 48}), 0,
                          Qt::AlignHCenter);
        column->addWidget(
            new TextLabel("Your " + kind + " is Live!", {.role = TextRole::titleLarge, .alignment = Qt::AlignCenter}));
        column->addWidget(new TextLabel("Share your " + shared.kind + " landing page or embed it on your own website.",
                                        {.color = &AppTheme::hint, .alignment = Qt::AlignCenter}));
        addSection("Velquarin Landing Page", {makeDescription(shared), makeLink()});
        addSection("Embed on your website", {makeEmbedCode(), makeStyling()});
        column->addSpacing(Space::xs);
        column->addWidget(makeShareRow());
    }

protected:
    void showEvent(QShowEvent *) override { sendChanges(); }

private:
    void addSection(const QString &title, const QList<QWidget *> &parts) {
        auto *box = new Card({.background = AppColors::elevatedCardBackground, .radius = Radius::large});
        auto *inside = new QVBoxLayout(box);
        inside->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
        inside->setSpacing(Space::s);
        for (QWidget *part : parts) inside->addWidget(part);
        layout()->addWidget(new TextLabel(title, {.role = TextRole::titleSmall}));
        layout()->addWidget(box);
    }

    QWidget *makeDescription(const SharedPage &shared) {
        const TextFieldSpec spec{
            .label = "Public Description", .hint = "Enter a public-facing description...", .lines = 3};
        return guarded(scope, shared.tourId, new TourTextField(scope, shared.tourId, shared.description, spec));
    }

    QWidget *makeLink() {
        auto *link = new CopyRow("Copy link", "Link copied to clipboard!", 1);
        link->setText(page.toString(QUrl::FullyEncoded));
        auto *view = new Button("View Page", {.kind = ButtonKind::text});
        connect(view, &Button::clicked, this, [this] { open(page); });
        link->add(view);
        return link;
    }

    QWidget *makeEmbedCode() {
        code = new CopyRow("Copy embed code", "Embed code copied!", 2);
        showEmbedCode();
        return code;
    }

    QWidget *makeStyling() {
        auto *fields = new QWidget;
        auto *grid = new QGridLayout(fields);
        grid->setSpacing(Space::m);
        const struct {
            const char *label, *hint;
            QString LandingPageColors::*color;
        } parts[] = {{"Background", "#18181C", &LandingPageColors::background},
                     {"Text", "#FFFFFF", &LandingPageColors::text},
                     {"Artist Name", "#FFFFFF", &LandingPageColors::artist},
                     {"Tiles/Accent", "#6CC590", &LandingPageColors::accent}};
        for (const auto &part : parts) {
            auto *field = new TextField({.label = part.label, .hint = part.hint});
            connect(field, &TextField::textChanged, this, [this, color = part.color](const QString &text) {
                colors.*color = text;
                showEmbedCode();
            });
            grid->addWidget(field, grid->count() / 2, grid->count() % 2);
        }
        return new ExpandableSection({.title = "Styling Options", .child = fields});
    }

    QWidget *makeShareRow() {
        auto *buttons = new QWidget;
        auto *row = new QHBoxLayout(buttons);
        auto *share = new Button("Share...", {.kind = ButtonKind::outlined, .icon = AppIcon::share});
        connect(share, &Button::clicked, this, [this, share] { (void)share->busyWhile(shareByMail()); });
        row->addWidget(share);
        row->addStretch();
        const Installation places = scope.read(installationProvider);
        const std::tuple<AppIcon, const char *, QUrl> networks[] = {
            {AppIcon::postShort, "Share on Twitter", twitterPost(places.twitter, page, invitation + "!")},
            {AppIcon::postToFriends, "Share on Facebook", facebookPost(places.facebook, page)}};
        for (const auto &[icon, name, address] : networks) {
            auto *button = new IconButton(icon, name);
            connect(button, &Button::clicked, this, [this, address = address] { open(address); });
            row->addWidget(button);
        }
        return buttons;
    }

    Task<> shareByMail() {
        try {
            co_await scope.read(sharingProvider)
                ->share({.text = invitation + ": " + page.toString(QUrl::FullyEncoded)});
        } catch (const PlatformError &) {
            ToastHelper::showErrorToast(this, "No mail program could be opened. Copy the link instead.");
        }
    }

    void showEmbedCode() { code->setText(embedCode(page, colors)); }
    void open(const QUrl &address) {
        sendChanges();
        followLink(scope, address);
    }
    void sendChanges() { (void)scope.read(tourRepositoryProvider)->sendChanges(); } // for those who look at the page

    Scope &scope;
    const QUrl page;
    const QString invitation;
    LandingPageColors colors;
    CopyRow *code = nullptr;
};

} // namespace

QWidget *makeSharePage(Scope &scope, const SharedPage &page) { return new SharePage(scope, page); }
