import "../renderer/ui/theme.css";
import { createRoot } from "react-dom/client";
import "./chartEditor.css";
import { ChartEditorRoot } from "./ChartEditorRoot.tsx";

// The notebook around the frame knows the theme; this page has no storage of its own for it.
const looks = new URLSearchParams(location.search);
document.documentElement.dataset.uiTheme = looks.get("theme") === "dark" ? "dark" : "light";
createRoot(document.getElementById("root") as HTMLElement).render(
  <ChartEditorRoot isDark={looks.get("page") === "dark"} />,
);
