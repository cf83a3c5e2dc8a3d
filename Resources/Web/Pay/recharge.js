// Each load of the page is one order: the server credits it once, however often it is sent.
const find = selector => document.querySelector(selector);
const form = find("form");
const amount = find("#amount");
const isForPack = amount.min === amount.max;

function showChoice() {
    for (const tile of document.querySelectorAll(".tiles button"))
        tile.classList.toggle("chosen", tile.value === amount.value);
    find("#mistake").textContent = "";
}

function addTile(beans) {
    const tile = find("template").content.firstChild.cloneNode(true);
    tile.id = "amount" + beans;
    tile.value = tile.firstChild.textContent = beans;
    tile.onclick = () => {
        amount.value = beans;
        showChoice();
    };
    find(".tiles").append(tile);
}

function showReceipt(result) {
    find("#balance").textContent = result.balance;
    find("#paid").textContent = result.amount;
    // A plain recharge gives up the first-charge offer, so its banner goes, too.
    form.hidden = find("#banner").hidden = true;
    find("#receipt").hidden = false;
}

// What went wrong, or nothing.
async function pay() {
    if (!amount.validity.valid)
        return `请输入 ${amount.min} 至 ${amount.max} 的整数。`;
    try {
        const order = new URLSearchParams({order: form.order.value, amount: amount.valueAsNumber});
        const answer = await (await fetch("/pay/order", {method: "POST", body: order})).json();
        return answer.retcode ? "这笔充值没有成功，请重新打开窗口再试。" : showReceipt(answer.result);
    } catch {
        return "没有收到答复。可以再试一次，不会重复充值。";
    }
}

form.onsubmit = async event => {
    event.preventDefault();
    find("#mistake").textContent = await pay() ?? "";
};
amount.oninput = showChoice;
find("#again").onclick = () => {
    const address = new URL(location);
    address.searchParams.delete("show_header");
    location.replace(address);
};

[30, 100, 520, 1314, 5200, 10000, 50000, 100000, 200000].filter(beans => beans <= amount.max).forEach(addTile);
find("#other").hidden = find("#again").hidden = isForPack;
find("#forPack").hidden = !isForPack;
if (isForPack)
    find("#next").textContent = "关闭窗口就会买下首充礼包";
showChoice();
