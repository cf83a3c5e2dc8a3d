// What the pages of activities share. The functions with a capital first letter are the client's.

// The client adds "uid", "gender", "fromid", "hostUid" and "roomId" to the address.
const parameters = new URLSearchParams(location.search);

function on(id, deed) {
    document.getElementById(id).addEventListener("click", deed);
}

function show(lists) {
    ShowWindows(JSON.stringify({v2: lists}));
}

function openWindow(id, title, path, width, height, more) {
    show({activityWindows: [{id, title, url: location.origin + path, width, height, ...more}]});
}

const openWish = () => openWindow("wish", "许个心愿", "/activity/wish", 420, 284, {modal: true});

const queue = {replace: 0, append: 2, onlyAsFirst: 3};

// In the middle of the room, unless `more` says otherwise.
function layer(id, path, width, height, more) {
    return {id, url: location.origin + path, status: 1, queue_type: queue.append, timeout: 0,
            layoutType: "absolute", width, height, offsetx: 0, offsety: 0, ...more};
}

function note(id, text, more) {
    return layer(id, "/web/Activity/Note.html?text=" + encodeURIComponent(text), 420, 44, {timeout: 3000, ...more});
}

// The page of a layer may have been requested before the cookies were set, so it asks for the user's name
// afterwards.
async function greet() {
    const reply = await fetch("/activity/me");
    if (reply.ok)
        document.getElementById("name").textContent = (await reply.json()).name;
}

for (const title of document.querySelectorAll(".title"))
    title.textContent = {1: "先生", 2: "女士"}[parameters.get("gender")] ?? "";
