#include "core/values/html_document.h"

#include "core/values/html_selector.h"
#include "core/values/html_tree.h"

#include <QRegularExpression>

#include <gumbo.h>

namespace {

bool isElement(const GumboNode *node) { return node->type == GUMBO_NODE_ELEMENT || node->type == GUMBO_NODE_TEMPLATE; }

QByteArrayView nameOf(const GumboNode *node) {
    const GumboElement &element = node->v.element;
    if (element.tag != GUMBO_TAG_UNKNOWN) return gumbo_normalized_tagname(element.tag);
    GumboStringPiece name = element.original_tag;
    gumbo_tag_from_original_text(&name);
    return {name.data, qsizetype(name.length)};
}

bool isNamed(const GumboAttribute *attribute, QByteArrayView name) {
    if (attribute->attr_namespace == GUMBO_ATTR_NAMESPACE_XLINK) { // the parser has taken the prefix away
        if (!name.startsWith("xlink:")) return false;
        name = name.sliced(6);
    }
    return name.compare(attribute->name, Qt::CaseInsensitive) == 0;
}

const char *attributeOf(const GumboNode *node, QByteArrayView name) {
    const GumboVector &attributes = node->v.element.attributes;
    for (unsigned i = 0; i < attributes.length; ++i) {
        const auto *attribute = static_cast<const GumboAttribute *>(attributes.data[i]);
        if (isNamed(attribute, name)) return attribute->value;
    }
    return nullptr;
}

bool fits(const GumboNode *node, const HtmlSelector::Step &step) {
    if (!isElement(node)) return false;
    if (!step.name.isEmpty() && nameOf(node).compare(step.name, Qt::CaseInsensitive) != 0) return false;
    return std::ranges::all_of(step.tests,
                               [&](const auto &test) { return test.accepts(attributeOf(node, test.attribute)); });
}

bool isText(const GumboNode *node) {
    return node->type == GUMBO_NODE_TEXT || node->type == GUMBO_NODE_WHITESPACE || node->type == GUMBO_NODE_CDATA;
}

bool isNeverShown(const GumboNode *node) {
    if (!isElement(node)) return false;
    const GumboTag tag = node->v.element.tag;
    return tag == GUMBO_TAG_SCRIPT || tag == GUMBO_TAG_STYLE || tag == GUMBO_TAG_NOSCRIPT || tag == GUMBO_TAG_TEMPLATE;
}

bool isHeading(GumboTag tag) { return tag >= GUMBO_TAG_H1 && tag <= GUMBO_TAG_H6; }

bool standsInLine(GumboTag tag) {
    static constexpr GumboTag tags[]{
        GUMBO_TAG_A,    GUMBO_TAG_ABBR,   GUMBO_TAG_B,      GUMBO_TAG_BIG,  GUMBO_TAG_CODE, GUMBO_TAG_EM,
        GUMBO_TAG_FONT, GUMBO_TAG_I,      GUMBO_TAG_IMG,    GUMBO_TAG_MARK, GUMBO_TAG_S,    GUMBO_TAG_SMALL,
        GUMBO_TAG_SPAN, GUMBO_TAG_STRONG, GUMBO_TAG_SUB,    GUMBO_TAG_SUP,  GUMBO_TAG_TIME, GUMBO_TAG_TT,
        GUMBO_TAG_U,    GUMBO_TAG_WBR,    GUMBO_TAG_UNKNOWN};
    return std::ranges::find(tags, tag) != std::end(tags);
}

// " <jo@club.site>" of a link to "mailto:jo@club.site?subject=Hi"
QByteArray addresseeOf(const GumboNode *node) {
    const char *target = node->v.element.tag == GUMBO_TAG_A ? attributeOf(node, "href") : nullptr;
    const QByteArray link = QByteArray(target).trimmed();
    if (!link.toLower().startsWith("mailto:")) return {};
    const QByteArray address =
        QByteArray::fromPercentEncoding(link.mid(7, link.indexOf('?') < 0 ? -1 : link.indexOf('?') - 7));
    return " <" + address.trimmed() + "> ";
}

// Whether the node fits the last step, and nodes around it fit those before.
bool matches(const HtmlTree &tree, int index, const HtmlSelector &selector) {
    auto step = selector.steps.crbegin();
    if (!fits(tree[index].content, *step)) return false;
    ++step;
    for (int above = tree[index].parent; above >= 0 && step != selector.steps.crend(); above = tree[above].parent)
        if (fits(tree[above].content, *step)) ++step;
    return step == selector.steps.crend();
}

} // namespace

QString HtmlElement::name() const {
    return tree ? QString::fromUtf8(nameOf((*tree)[index].content)).toLower() : QString();
}

QString HtmlElement::attribute(const char *name) const {
    const char *value = tree ? attributeOf((*tree)[index].content, name) : nullptr;
    return value ? QString::fromUtf8(value) : QString();
}

QString HtmlElement::text() const {
    QByteArray text;
    for (int i = index; tree && i < (*tree)[index].end && tree->mayBeRead(); ++i) {
        const GumboNode *node = (*tree)[i].content;
        if (isText(node)) text += node->v.text.text;
    }
    return QString::fromUtf8(text);
}

QString HtmlElement::shownText() const {
    QByteArray text;
    for (int i = index; tree && i < (*tree)[index].end && tree->mayBeRead(); ++i) {
        const HtmlTree::Node &node = (*tree)[i];
        if (isNeverShown(node.content)) i = node.end - 1;
        if (isText(node.content)) text.append(node.content->v.text.text).append(' ');
    }
    return QString::fromUtf8(text).simplified();
}

QString HtmlElement::shownLines() const {
    QByteArray text;
    std::vector<std::pair<int, QByteArray>> ends; // of the elements around the node, and what follows each
    for (int i = index; tree && i < (*tree)[index].end && tree->mayBeRead(); ++i) {
        for (; !ends.empty() && ends.back().first <= i; ends.pop_back()) text += ends.back().second;
        const HtmlTree::Node &node = (*tree)[i];
        if (isText(node.content)) text += QByteArray(node.content->v.text.text).replace('\n', ' ');
        if (isNeverShown(node.content)) i = node.end - 1;
        if (!isElement(node.content) || isNeverShown(node.content)) continue;
        const GumboTag tag = node.content->v.element.tag;
        if (tag == GUMBO_TAG_IMG) text += QByteArray(attributeOf(node.content, "alt")).replace('\n', ' ');
        if (!standsInLine(tag)) text += isHeading(tag) ? "\n# " : "\n";
        if (tag == GUMBO_TAG_A && !text.endsWith('@')) text += ' '; // some links stand apart by a style alone
        ends.emplace_back(node.end, standsInLine(tag) ? addresseeOf(node.content) : "\n");
    }
    for (; !ends.empty(); ends.pop_back()) text += ends.back().second;
    QStringList lines;
    for (const QString &line : QString::fromUtf8(text).split('\n'))
        if (const QString shown = line.simplified(); !shown.isEmpty() && shown != "#") lines << shown;
    static const QRegularExpression twice("([^\\s@]{1,64}@[^\\s@]{1,255}) <\\1>",
                                          QRegularExpression::CaseInsensitiveOption);
    return lines.join('\n').replace(twice, "\\1");
}

HtmlElement HtmlElement::parent() const {
    const int parent = tree && tree->mayBeRead() ? (*tree)[index].parent : 0;
    return parent > 0 ? HtmlElement(tree, parent) : HtmlElement();
}

HtmlElement HtmlElement::previous() const {
    const int parent = tree ? (*tree)[index].parent : -1;
    for (int i = index - 1; i > parent && tree->mayBeRead(); --i) {
        while ((*tree)[i].parent != parent) i = (*tree)[i].parent;
        if (isElement((*tree)[i].content)) return HtmlElement(tree, i);
    }
    return {};
}

QList<HtmlElement> HtmlElement::select(const char *selector) const { return find(selector, -1); }

HtmlElement HtmlElement::first(const char *selector) const { return find(selector, 1).value(0); }

QList<HtmlElement> HtmlElement::find(const char *selector, qsizetype most) const {
    const auto selectors = readSelectors(selector);
    QList<HtmlElement> found;
    for (int i = index + 1; tree && i < (*tree)[index].end && found.size() != most && tree->mayBeRead(); ++i)
        if (std::ranges::any_of(selectors, [&](const auto &one) { return matches(*tree, i, one); }))
            found.append(HtmlElement(tree, i));
    return found;
}

HtmlDocument::HtmlDocument(const QString &html) {
    const auto tree = std::make_shared<const HtmlTree>(html.toUtf8());
    if (!tree->isEmpty()) whole = HtmlElement(tree, 0);
}
