#pragma once
// A web page as a browser sees it, however untidy it is written:
//
//     const HtmlDocument page(html);
//     for (const HtmlElement &link : page.select("ul.events a[href*=\"/venues/\"]"))
//         names.append(link.text().trimmed());
//
// It belongs to the thread that made it. A page of 1 MB takes a while: read it on a worker. A page that is larger than 5
// MB, nested too deep or made to keep its parser busy is read as an empty one, and one that keeps busy whoever looks
// through it has no more to say after some seconds.
#include <QList>
#include <QString>

#include <memory>

class HtmlTree;

// One element, or none: then all that is asked of it is empty. It keeps its page in memory.
class HtmlElement {
public:
    HtmlElement() = default;
    explicit operator bool() const { return tree != nullptr; }
    bool operator==(const HtmlElement &other) const = default;

    QString name() const;                      // in lower case
    QString attribute(const char *name) const; // null when it is absent, empty when it is blank
    QString text() const;                      // of everything inside, blanks and scripts included
    QString shownText() const;                 // what is there to read; a blank stands between two elements
    // The same as its reader sees it: each block on a line of its own, headings behind "# ", pictures by their words. A
    // link that writes a mail is followed by its <address>.
    QString shownLines() const;

    HtmlElement parent() const;
    HtmlElement previous() const; // the one before it in the same parent

    // The elements inside this one that match, in the order of the page. Selectors have names, "*", #id, .class,
    // [attribute], the tests = ~= ^= $= *= with the value in quotes, blanks between an element and one inside it, and
    // commas. Any other is a mistake in the program and throws std::invalid_argument.
    QList<HtmlElement> select(const char *selector) const;
    HtmlElement first(const char *selector) const;

private:
    friend class HtmlDocument;
    HtmlElement(std::shared_ptr<const HtmlTree> tree, int index) : tree(std::move(tree)), index(index) {}
    QList<HtmlElement> find(const char *selector, qsizetype most) const;

    std::shared_ptr<const HtmlTree> tree;
    int index = 0;
};

class HtmlDocument {
public:
    explicit HtmlDocument(const QString &html);
    QList<HtmlElement> select(const char *selector) const { return whole.select(selector); }
    HtmlElement first(const char *selector) const { return whole.first(selector); }

private:
    HtmlElement whole; // what holds the html element
};
