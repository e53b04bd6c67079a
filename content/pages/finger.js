// In the game the mouse is a finger: a drag scrolls the page, and no click follows it.
let press;

addEventListener("mousedown", ({ clientY }) => {
    press = { y: clientY, top: scrollY, isDrag: false };
});
addEventListener("mousemove", ({ buttons, clientY }) => {
    if (!press || !(buttons & 1))
        return;
    press.isDrag ||= Math.abs(clientY - press.y) > 8;
    if (press.isDrag)
        scrollTo(0, press.top + press.y - clientY);
});
addEventListener("click", event => {
    if (press?.isDrag)
        event.preventDefault();
}, true);
