#pragma once
// The pages of the sample web sites, without a network between: new AgentService({..., .pages = pages}).
#include "local_service/web/web_world.h"
#include "support/scripted_pages.h"

class SamplePages : public ScriptedPages {
public:
    Task<std::optional<QString>> fetchPageContent(PageFetch request) override {
        const auto reply = local_service::visitWebSite({.address = request.address});
        if (reply.status == 200) answers.insert(request.address, QString::fromUtf8(reply.body));
        return ScriptedPages::fetchPageContent(std::move(request));
    }
};
