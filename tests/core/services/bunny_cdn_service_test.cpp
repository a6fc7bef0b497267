#include "core/services/bunny_cdn_service.h"

#include "local_service/local_service.h"
#include "support/fake_platform.h"
#include "support/local_installation.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

using local_service::Fault;

namespace {

const QString storing = "PUT /images/artists/{}", deleting = "DELETE /images/artists/{}";

class BunnyCdnTest : public testing::Test {
protected:
    BunnyCdnTest() {
        service.start();
        const auto installation = localInstallation(service.address());
        images = std::make_unique<BunnyCdnService>(installation.images, std::make_shared<FakeConnectivity>());
    }

    local_service::LocalService service;
    std::unique_ptr<BunnyCdnService> images;
};

TEST_F(BunnyCdnTest, APictureIsPublicUntilItIsDeleted) {
    const auto address = resultOf(images->uploadImage("bytes", "Cover Art.PNG"));
    ASSERT_TRUE(address);
    const QString name = address->section('/', -1);
    EXPECT_EQ(*address, service.address() + "/artists/" + name);
    EXPECT_TRUE(QRegularExpression("^[0-9a-f-]{36}\\.PNG$").match(name).hasMatch()) << name.toStdString();
    EXPECT_EQ(service.state.images.value(name), "bytes");
    const auto request = service.requests(storing).last();
    EXPECT_EQ(request.header("AccessKey"), local_service::imageAccessKey.toLatin1());
    EXPECT_EQ(request.header("Content-Type"), "application/octet-stream");

    EXPECT_TRUE(resultOf(images->deleteImage(*address)));
    EXPECT_FALSE(service.state.images.contains(name));
    EXPECT_FALSE(resultOf(images->deleteImage(*address)));
}

TEST_F(BunnyCdnTest, AFileWithoutAnExtensionIsTakenForAJpeg) {
    for (const char *name : {"cover", ".cover"})
        EXPECT_TRUE(resultOf(images->uploadImage("bytes", name))->endsWith(".jpg"));
}

TEST_F(BunnyCdnTest, OnlyAStoredPictureHasAnAddress) {
    for (const int status : {202, 401, 500}) {
        service.fail(storing, {.status = status});
        EXPECT_FALSE(resultOf(images->uploadImage("bytes", "a.png"))) << status;
    }
    service.fail(storing, {.noJson = true});
    EXPECT_FALSE(resultOf(images->uploadImage("bytes", "a.png"))) << "the page of a hotel's network";
    service.fail(storing, {.delivery = Fault::Reset, .times = 1});
    EXPECT_TRUE(resultOf(images->uploadImage("bytes", "a.png"))) << "sent again after a lost connection";
}

TEST_F(BunnyCdnTest, PicturesElsewhereAreLeftAlone) {
    EXPECT_FALSE(resultOf(images->deleteImage("https://elsewhere.example/artists/a.png")));
    EXPECT_TRUE(service.requests(deleting).isEmpty());
}

TEST_F(BunnyCdnTest, OnlyOnePictureIsDeletedAndNeverAFolder) {
    for (const char *path : {"", "/", "/artists", "/artists/", "/artists/..", "/artists/%2E%2E", "/artists/..%2Fother"})
        EXPECT_FALSE(resultOf(images->deleteImage(service.address() + path))) << path;
    EXPECT_TRUE(service.requests().isEmpty());
}

} // namespace
