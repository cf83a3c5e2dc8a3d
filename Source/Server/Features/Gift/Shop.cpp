#include "Server/Features/Gift/Shop.h"

#include <algorithm>

namespace Server::Shop
{
namespace
{
constexpr Article articles[] = {
    {flower, "小红花", 0, "free/flower_100"},
    {candy, "棒棒糖", 2, "tang"},
    {kiss, "飞吻", 5, "feiwen"},
    {14, "桃花", 6, "taohua"},
    {balloon, "气球", 8, "balloon"},
    {992, "加油", 10, "add_oil"},
    {21, "奶茶", 15, "milk_tea"},
    {3, "话筒", 20, "huatong"},
    {4, "口红", 52, "kouhong", "Gift"},
    {teddy, "小熊", 66, "gongzai", "Gift"},
    {purpleRose, "紫玫瑰", 99, "zimeigui", "Gift"},
    {6, "红酒", 188, "jiu", "Gift"},
    {goldenRose, "金玫瑰", 520, "meiguijin", "Gift"},
    {22, "钻戒", 999, "ring", "Gift"},
    {996, "丘比特", 1314, "cupido", "Gift"},
    {10, "汽车", 2000, "qiche", "Parade"},
    {11, "飞机", 5200, "feiji", "Gift"},
    {989, "城堡", 9999, "989", "Gift"},
};
} // namespace

std::span<const Article> Articles() { return articles; }

const Article* Find(uint32_t id)
{
    const auto found = std::ranges::find(articles, id, &Article::id);
    return found == std::end(articles) ? nullptr : found;
}
} // namespace Server::Shop
