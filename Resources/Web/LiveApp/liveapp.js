// What the pages about the live-streaming app share. The functions with a capital first letter are the client's.

document.querySelector("header").addEventListener("mousedown", () => DragWindow());
document.getElementById("close").addEventListener("click", () => CloseWindow());
