#pragma once
// A card whose content opens and closes below its title. Its page remembers whether it is open.
#include "core/widgets/card.h"

#include <QPointer>

class AppTapArea;
class IconLabel;
class TextLabel;
class ExpandableSection;

// Opens and closes the section that was made last with it.
class ExpandableSectionController {
public:
    void expand() const;
    void collapse() const;

private:
    friend class ExpandableSection;
    QPointer<ExpandableSection> section;
};

struct ExpandableSectionSpec {
    QString title;
    QString subtitle;
    QWidget *child = nullptr;
    bool initiallyExpanded = false;
    QString storageKey; // the title when empty
    ExpandableSectionController *controller = nullptr;
};

class ExpandableSection : public Card {
    Q_OBJECT
public:
    explicit ExpandableSection(ExpandableSectionSpec spec, QWidget *parent = nullptr);

    void setSubtitle(const QString &text);
    bool isExpanded() const { return expanded; }
    void expand();
    void collapse();
    void beginExpanded(bool on); // unless the user has opened or closed it

    // Of the section with this key on the page of `part`, also before it is made.
    static bool wasExpanded(const QWidget *part, const QString &storageKey);
    static void rememberExpanded(const QWidget *part, const QString &storageKey, bool on);

protected:
    bool event(QEvent *event) override;

private:
    void toggleExpansion();
    void react();

    QString key;
    AppTapArea *header;
    TextLabel *subtitle;
    IconLabel *chevron;
    QWidget *body;
    bool expanded;
};
