// The server draws; the wheel only shows what it has drawn.
const byId = id => document.getElementById(id);
const balanceTooLow = 33109;

let state;
let isDrawing = false;
let draws = 0;

function make(tag, properties, ...children) {
    const element = Object.assign(document.createElement(tag), properties);
    element.append(...children);
    return element;
}

const nameOf = prize => `${prize.name} ×${prize.count}`;
const pictureOf = prize => make("img", {src: "/gift/picture/" + prize.gift, alt: "", draggable: false});
const angleOf = place => place * 360 / state.prizes.length;

function sector(prize, place) {
    const box = make("div", {className: "prize"}, nameOf(prize), pictureOf(prize), make("small", {}, prize.chance + "%"));
    box.style.transform = `rotate(${angleOf(place)}deg)`;
    return box;
}

function winner(win) {
    const prize = state.prizes[win.prize];
    const name = make("a", {className: "grow line", onclick: () => OpenUserInfoCard(win.uid)}, win.name);
    return make("div", {className: "row"}, name, pictureOf(prize), make("span", {className: "quiet"}, nameOf(prize)));
}

function show(news) {
    const areWinsNew = JSON.stringify(news.wins) !== JSON.stringify(state?.wins);
    state = news;
    if (!byId("wheel").firstChild)
        byId("wheel").append(...state.prizes.map(sector));
    if (areWinsNew)
        byId("wins").replaceChildren(...state.wins.length ? state.wins.map(winner) : ["还没有人抽奖"]);
    byId("balance").textContent = state.balance;
    byId("draw").disabled = false;
}

function say(text, look = "") {
    Object.assign(byId("result"), {textContent: text, className: look});
}

// Null when no answer comes.
function ask(path, options) {
    return fetch("/activity/lottery/" + path, {cache: "no-store", ...options})
        .then(answer => answer.json())
        .catch(() => null);
}

// Shows the wins of others and the balance, which may have changed. An answer that a draw has overtaken is
// dropped.
async function refresh() {
    const before = draws;
    const news = isDrawing ? null : await ask("state");
    if (news && before === draws)
        show(news);
    else if (!state)
        say("服务器没有回应，请稍候", "bad");
    setTimeout(refresh, 2000);
}

async function spinTo(place) {
    say("好运正在路上…");
    byId("wheel").style.transitionDuration = state.spinTime + "ms";
    byId("wheel").style.transform = `rotate(${draws * 4 * 360 - angleOf(place)}deg)`;
    await new Promise(done => setTimeout(done, state.spinTime));
    say(`恭喜抽中 ${nameOf(state.prizes[place])}，已放入礼物库存`, "gold");
}

async function draw() {
    ++draws;
    isDrawing = byId("draw").disabled = true;
    const news = await ask("draw", {method: "POST", body: new URLSearchParams({ticket: state.ticket})});
    // The stake may have been taken even if no answer came.
    OnNewLottery();
    if (news?.retcode === 0) {
        byId("balance").textContent = news.balance;
        await spinTo(news.wins[0].prize);
    } else if (news)
        say(news.retcode === balanceTooLow ? "余额不足，请先充值" : "这次没有抽成，请再试一次", "bad");
    else
        say("没有收到答复。是否抽中，请看余额和中奖名单", "bad");
    isDrawing = false;
    // Without an answer, the button stays off until the next state tells what has become of the draw.
    if (news)
        show(news);
}

byId("draw").onclick = draw;
refresh();
