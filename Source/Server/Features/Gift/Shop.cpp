#include "Server/Features/Gift/Shop.h"

#include <algorithm>

namespace Server::Shop
{
namespace
{
constexpr Article articles[] = {
    {flower, "小红花", 0, u"free/flower_100"},
    {candy, "棒棒糖", 2, u"tang"},
    {kiss, "飞吻", 5, u"feiwen"},
    {14, "桃花", 6, u"taohua"},
    {balloon, "气球", 8, u"balloon"},
    {992, "加油", 10, u"add_oil"},
    {21, "奶茶", 15, u"milk_tea"},
    {3, "话筒", 20, u"huatong"},
    {4, "口红", 52, u"kouhong"},
    {teddy, "小熊", 66, u"gongzai"},
    {998, "紫玫瑰", 99, u"zimeigui"},
    {6, "红酒", 188, u"jiu"},
    {997, "金玫瑰", 520, u"meiguijin"},
    {22, "钻戒", 999, u"ring"},
    {996, "丘比特", 1314, u"cupido"},
    {10, "汽车", 2000, u"qiche"},
    {11, "飞机", 5200, u"feiji"},
    {989, "城堡", 9999, u"989"},
};
} // namespace

std::span<const Article> Articles() { return articles; }

const Article* Find(uint32_t id)
{
    const auto found = std::ranges::find(articles, id, &Article::id);
    return found == std::end(articles) ? nullptr : found;
}
} // namespace Server::Shop
