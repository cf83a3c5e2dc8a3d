#include "Server/People.h"

#include "Platform/Core/Clock.h"

using namespace mavu::love;

namespace
{
constexpr std::string_view surnames[] = {"王", "李", "张", "刘", "陈", "杨", "赵", "黄",   "周",
                                         "吴", "徐", "孙", "胡", "朱", "高", "林", "何",   "郭",
                                         "马", "罗", "梁", "宋", "郑", "谢", "韩", "欧阳", "上官"};
constexpr std::string_view givenNames[][24] = {
    {"浩然", "子轩", "宇航", "俊杰", "志强", "文博", "天佑", "建国", "晓东", "凯",   "磊",   "明远",
     "一鸣", "思远", "嘉豪", "海涛", "鹏飞", "卫东", "旭",   "振华", "景行", "书航", "家辉", "立新"},
    {"雨桐", "诗涵", "梦琪", "欣怡", "晓燕", "静",   "丽华", "婉清", "若曦", "佳宁", "小雨", "思颖",
     "芳",   "雪梅", "可欣", "语嫣", "秋月", "春燕", "紫涵", "美玲", "一诺", "舒雅", "慧敏", "兰心"}};
// Nicknames of two parts
constexpr std::string_view moods[] = {"爱笑的", "安静的", "迷路的",   "早起的",   "追风的", "不加糖的",
                                      "南方的", "会飞的", "慢半拍的", "晒太阳的", "认真的", "贪吃的",
                                      "夜归的", "北方的", "弹吉他的", "写诗的",   "淋雨的", "逛夜市的"};
constexpr std::string_view beings[][16] = {{"大熊", "老狼", "木头", "阿杰", "船长", "豆丁", "石头", "企鹅",
                                            "骑士", "咖啡", "老张", "松鼠", "火锅", "篮球手", "大白", "海风"},
                                           {"橙子", "小鹿", "猫咪", "云朵", "栀子花", "团子", "月亮", "柠檬",
                                            "小雨", "草莓", "奶茶", "向日葵", "豆豆", "兔子", "星星",
                                            "晚风"}};
constexpr std::string_view latinFirstNames[][10] = {
    {"Maximilian", "Christopher", "Bartholomew", "Jean-Baptiste", "Alexander", "Leo", "Sebastián", "Jonathan",
     "Friedrich", "Tom"},
    {"Alexandra", "Anna-Katharina", "Gwendolyn", "Isabella", "Mia", "Wilhelmina", "Elizabeth",
     "María Fernanda", "Charlotte", "Zoë"}};
constexpr std::string_view latinLastNames[] = {"von Hohenfels", "O'Sullivan",   "Fitzgerald",   "Lefèvre",
                                               "Papadopoulos",  "Fernández",    "Wetherington", "Montgomery",
                                               "Lindström",     "Featherstone", "Vandenberg",   "Ashworth",
                                               "Rossi-Bianchi", "Gutiérrez",    "Kowalczyk"};

struct Home
{
    std::string_view province, city;
};
constexpr Home homes[] = {{"北京", "朝阳"}, {"上海", "徐汇"}, {"广东", "深圳"}, {"广东", "广州"},
                          {"四川", "成都"}, {"浙江", "杭州"}, {"江苏", "南京"}, {"湖北", "武汉"},
                          {"陕西", "西安"}, {"重庆", "渝中"}, {"山东", "青岛"}, {"福建", "厦门"},
                          {"湖南", "长沙"}, {"辽宁", "大连"}, {"云南", "昆明"}, {"黑龙江", "哈尔滨"}};

constexpr std::string_view selves[] = {"喜欢安静，也爱热闹",   "吃货一枚，会做拿手红烧肉",
                                       "慢热，熟了以后话很多", "热爱旅行，去过十二个省",
                                       "工作认真，生活随性",   "养了两只猫和一盆花"};
constexpr std::string_view wishes[] = {"希望你真诚、善良",   "能聊得来最重要",     "想找一个一起吃早餐的人",
                                       "希望你也喜欢小动物", "成熟稳重，有上进心", "爱笑就好"};
constexpr std::string_view plans[] = {"一起去海边看日出", "周末一起爬山",   "一起看一场老电影",
                                      "去夜市从头吃到尾", "一起学一道新菜", "骑车环湖一圈"};

std::string InventName(bool isWoman, std::mt19937& dice)
{
    const size_t kind = Server::Roll(dice, 10);
    if (kind < 5)
        return std::string(Server::Pick(dice, moods)) + std::string(Server::Pick(dice, beings[isWoman]));
    if (kind < 9)
        return std::string(Server::Pick(dice, surnames)) +
               std::string(Server::Pick(dice, givenNames[isWoman]));
    return std::string(Server::Pick(dice, latinFirstNames[isWoman])) + " " +
           std::string(Server::Pick(dice, latinLastNames));
}
} // namespace

void Server::Invent(User& user, GENDER gender, std::mt19937& dice)
{
    UserInfo& profile = user.profile;
    const bool isWoman = gender == GENDER_FEMALE;
    const std::string face = (isWoman ? "w" : "m") + std::to_string(user.Uid());
    profile.set_name(InventName(isWoman, dice));
    profile.set_gender(gender);
    profile.set_avatar(face);
    profile.set_birthday_year(uint32_t(Clock::Today().year) - 19 - uint32_t(Roll(dice, 26)));
    profile.set_birthday_month(1 + uint32_t(Roll(dice, 12)));
    profile.set_birthday_day(1 + uint32_t(Roll(dice, 28)));
    profile.set_height(isWoman ? 155 + uint32_t(Roll(dice, 20)) : 166 + uint32_t(Roll(dice, 24)));
    profile.set_weight(profile.height() - 108 + uint32_t(Roll(dice, 12)));
    profile.set_blood_type(1 + uint32_t(Roll(dice, 4)));

    const Home& home = Pick(dice, homes);
    profile.set_country("中国");
    profile.set_province(std::string(home.province));
    profile.set_city(std::string(home.city));
    // Some views show the birthplace and some the home, without saying which, so both are the same.
    profile.set_birth_country(profile.country());
    profile.set_birth_province(profile.province());
    profile.set_birth_city(profile.city());

    profile.set_user_tag(std::string(Pick(dice, selves)));
    profile.set_trend(std::string(Pick(dice, wishes)));
    profile.set_dosomething(std::string(Pick(dice, plans)));
    for (size_t photo = Roll(dice, 5); photo > 0; --photo)
        profile.add_photos(face + "-" + std::to_string(photo));
    profile.set_love_amount(uint32_t(Roll(dice, 300)));
    profile.set_popularity(profile.love_amount() + uint32_t(Roll(dice, 2000)));
    profile.set_gift_amount(uint32_t(Roll(dice, 500)));
    user.Touch();
}
