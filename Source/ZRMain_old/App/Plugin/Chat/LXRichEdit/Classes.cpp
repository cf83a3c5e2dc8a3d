#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/OleDataSource.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichAtPeerObj.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOle.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichSysFace.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<CKZOleDataSource>("CKZOleDataSource"),
    Row<CRichSysFace>("CRichSysFace"),
    Row<CWJRichOle>("CWJRichOle"),
    Row<CWJRichPicObj>("CWJRichPicObj"),
    Row<CRichAtPeerObj>("CRichAtPeerObj"),
    Row<CKZRichEditCtrl>("CKZRichEditCtrl"),
    Row<CWJSysFaceDraw>("CWJSysFaceDraw"),
    Row<CKZRichOle>("CKZRichOle"),
};
