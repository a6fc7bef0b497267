#pragma once
// What HtmlElement::select looks for, taken apart: "li.artist a[href^=\"/artists/\"], h1"
#include <QByteArray>
#include <QList>

struct HtmlSelector {
    struct Test {
        enum Kind { Present, Equal, HasWord, Begins, Ends, Contains };
        QByteArray attribute;
        Kind kind = Present;
        QByteArray value;
        bool accepts(const char *text) const; // nullptr when the attribute is absent
    };
    struct Step {
        QByteArray name; // any when empty
        QList<Test> tests;
    };
    QList<Step> steps; // each lies somewhere inside the one before
};

QList<HtmlSelector> readSelectors(QByteArrayView text); // throws std::invalid_argument
