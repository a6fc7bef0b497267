#pragma once
// The nodes of a page in their order, as HtmlDocument reads them.
#include <QByteArray>

#include <memory>
#include <vector>

struct GumboInternalNode;
class HtmlArena;

class HtmlTree {
public:
    struct Node {
        const GumboInternalNode *content;
        int parent; // -1 above the first
        int end;    // behind the last node inside this one
    };

    explicit HtmlTree(QByteArray html); // without nodes when it is too large, too deep or too costly
    ~HtmlTree();
    const Node &operator[](int index) const { return nodes[size_t(index)]; }
    bool isEmpty() const { return nodes.empty(); }

private:
    bool collect(const GumboInternalNode *document);

    const QByteArray html; // names of unknown elements are read from here
    const std::unique_ptr<HtmlArena> arena;
    std::vector<Node> nodes;
};
