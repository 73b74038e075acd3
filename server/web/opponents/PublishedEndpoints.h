#pragma once

#include "server/web/Endpoint.h"
#include "server/web/PublishedFile.h"

/// The makers' news: one item, with a picture that lies beside its file.
class NewsEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/notifications.php";

    /// `folder` is that of `news`.
    NewsEndpoint(PublishedFile& news, std::string folder) : news(news), folder(std::move(folder)) {}

    static void Check(const nlohmann::json& item);

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override;

private:
    PublishedFile& news;
    std::string folder;
};

/// What is sold for less at the moment.
class SalesEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/sales.php";

    explicit SalesEndpoint(PublishedFile& sales) : sales(sales) {}

    static void Check(const nlohmann::json& offers);

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override;

private:
    PublishedFile& sales;
};
