#include "core/values/html_tree.h"

#include <gumbo.h>

#include <csetjmp>
#include <ctime>

namespace {

constexpr qsizetype longestPage = 5'000'000;
constexpr size_t deepestNode = 1000;
constexpr size_t mostMemory = 200'000'000; // a page of 5 MB takes half of it
constexpr double longestWork = 4;          // seconds; a page of 5 MB takes one

double workOfThisThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

} // namespace

// Memory for the parser, freed in one go: the parser itself would free a tree with a stack as deep as the page. A short
// page can make it repeat elements without end; then it is left in the middle of its work.
class HtmlArena {
public:
    const GumboOutput *parse(const QByteArray &html) {
        GumboOptions options = kGumboDefaultOptions;
        options.max_errors = 0;
        options.userdata = this;
        options.allocator = [](void *arena, size_t size) { return static_cast<HtmlArena *>(arena)->take(size); };
        options.deallocator = [](void *, void *) {};
        if (setjmp(giveUp) != 0) return nullptr; // only functions written in C are left this way
        return gumbo_parse_with_options(&options, html.constData(), size_t(html.size()));
    }

private:
    static constexpr size_t blockSize = 256 * 1024;

    void *take(size_t size) {
        size = (size + 15) & ~size_t(15);
        if (size > room) addBlock(std::max(size, blockSize));
        if (++requests % 256 == 0 && workOfThisThread() > begin + longestWork) std::longjmp(giveUp, 1);
        room -= size;
        return std::exchange(next, next + size);
    }

    void addBlock(size_t size) {
        taken += size;
        if (taken > mostMemory) std::longjmp(giveUp, 1);
        blocks.push_back(std::make_unique_for_overwrite<char[]>(size));
        next = blocks.back().get();
        room = size;
    }

    std::jmp_buf giveUp;
    std::vector<std::unique_ptr<char[]>> blocks;
    char *next = nullptr;
    size_t room = 0, taken = 0, requests = 0;
    const double begin = workOfThisThread();
};

HtmlTree::HtmlTree(QByteArray text) : html(std::move(text)), arena(std::make_unique<HtmlArena>()) {
    if (html.size() > longestPage) return;
    const GumboOutput *output = arena->parse(html);
    if (!output || !collect(output->document)) nodes.clear();
    readSince = workOfThisThread();
}

HtmlTree::~HtmlTree() = default;

bool HtmlTree::mayBeRead() const {
    if (!isGivenUp && ++steps % 256 == 0) isGivenUp = workOfThisThread() > readSince + longestWork;
    return !isGivenUp;
}

bool HtmlTree::collect(const GumboNode *document) {
    struct Open {
        int index;
        const GumboVector &children;
        unsigned next = 0;
    };
    std::vector<Open> open;
    const auto add = [&](const GumboNode *node) {
        const int index = int(nodes.size());
        nodes.push_back({node, open.empty() ? -1 : open.back().index, index + 1});
        if (node->type == GUMBO_NODE_DOCUMENT) open.push_back({index, node->v.document.children});
        if (node->type == GUMBO_NODE_ELEMENT) open.push_back({index, node->v.element.children});
    };
    add(document);
    while (!open.empty()) {
        if (open.size() > deepestNode) return false;
        Open &top = open.back();
        if (top.next < top.children.length) {
            add(static_cast<const GumboNode *>(top.children.data[top.next++]));
            continue;
        }
        nodes[size_t(top.index)].end = int(nodes.size());
        open.pop_back();
    }
    return true;
}
