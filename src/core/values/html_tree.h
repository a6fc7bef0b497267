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

    // To be asked before each step from node to node. False once the page has kept its reader busy for too long: in 900
    // elements that lie in each other there is 900 times the same text.
    bool mayBeRead() const;

private:
    bool collect(const GumboInternalNode *document);

    const QByteArray html; // names of unknown elements are read from here
    const std::unique_ptr<HtmlArena> arena;
    std::vector<Node> nodes;
    double readSince = 0; // in the time of the thread that reads it
    mutable unsigned steps = 0;
    mutable bool isGivenUp = false;
};
