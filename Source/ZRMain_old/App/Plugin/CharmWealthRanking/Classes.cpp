#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRCharmWealthRankingPlugin.h"
#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRRankingListCtrl.h"
#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRRankingListPage.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRCharmWealthRankingMgr_old>("ZRCharmWealthRankingMgr_old"),
    Row<ZRCharmWealthRankingPlugin>("ZRCharmWealthRankingPlugin"),
    Row<ZRRankingListPage>("ZRRankingListPage"),
    Row<ZRRankingListCtrl>("ZRRankingListCtrl"),
    Row<ZRRankingListItem>("ZRRankingListItem"),
};
