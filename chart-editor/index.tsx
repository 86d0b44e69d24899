import "../renderer/ui/theme.css";
import { createRoot } from "react-dom/client";
import "./chartEditor.css";
import { ChartEditorRoot } from "./ChartEditorRoot.tsx";

// The notebook around the frame knows the theme; this page has no storage of its own for it.
const isDark = new URLSearchParams(location.search).get("theme") === "dark";
document.documentElement.dataset.uiTheme = isDark ? "dark" : "light";
createRoot(document.getElementById("root") as HTMLElement).render(<ChartEditorRoot />);
