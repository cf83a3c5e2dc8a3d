#include "ZRMain_old/App/Plugin/TruthActGame/AskingQuesListWnd.h"
#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/AskingQuestionLibWnd.h"
#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibCtrl.h"
#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibPage.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListCtrl.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListPage.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGameMgr.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGamePlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRTruthActGamePlugin>("ZRTruthActGamePlugin"), Row<ZRTruthActGameMgr>("ZRTruthActGameMgr"),
    Row<ZRTruthActGameCtrl>("ZRTruthActGameCtrl"),     Row<AskingQuesListWnd>("AskingQuesListWnd"),
    Row<ZRQuestionListCtrl>("ZRQuestionListCtrl"),     Row<ZRQuestionListPage>("ZRQuestionListPage"),
    Row<ZRQuestionListItem>("ZRQuestionListItem"),     Row<AskingQuestionLibWnd>("AskingQuestionLibWnd"),
    Row<ZRQuestionLibCtrl>("ZRQuestionLibCtrl"),       Row<ZRQuestionLibPage>("ZRQuestionLibPage"),
    Row<ZRQuestionLibItem>("ZRQuestionLibItem"),
};
