// Runs before the page paints, so that a dark window never flashes white. A file of its own,
// because the content policy allows no script inside the page.
(() => {
  let preference = "light";
  try {
    preference = localStorage.getItem("tolvane.ui-theme") ?? "light";
  } catch {
    // Storage that can't be read means the default.
  }
  const isDark =
    preference === "dark" ||
    (preference === "system" && matchMedia("(prefers-color-scheme: dark)").matches);
  document.documentElement.dataset.uiTheme = isDark ? "dark" : "light";
})();
