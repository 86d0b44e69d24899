// What this page is, read by `envSettings` as long as it lives. A file of its own, because the
// content policy allows no script inside the page.
Object.assign(globalThis, {
  mathGlobal: {
    appMode: "main",
    shareDisabled: true,
    accountDisabled: true,
    // Where an online edition finds its service, if not on the page's own host.
    onlineServiceUrl: "",
    headerAsTitle: true,
    // No system draws a menu for this window, but each gives it a frame with its own buttons.
    hideMenu: false,
    windowControls: false,
    initData: { initPageContent: "" },
  },
  cdnPrefix: "",
});
