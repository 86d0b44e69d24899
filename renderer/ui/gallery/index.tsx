// Every control in every state, for development: start Vite and open /gallery.html, with
// "?theme=dark" for the dark theme.
import { createRoot } from "react-dom/client";
import "../theme.css";
import { ToggleButtonGroup } from "../controls/ToggleButtonGroup.tsx";
import { modalService } from "../dialogs/modalService.tsx";
import { dialogSection } from "./dialogSection.tsx";
import { fieldSections } from "./fieldSections.tsx";
import "./gallery.css";
import { inputSections } from "./inputSections.tsx";
import { messageSections } from "./messageSections.tsx";
import { popupSections } from "./popupSections.tsx";
import { Try } from "./Try.tsx";

const ModalDialogRoot = modalService.getModalDialogContainer();
/**
 * The order here is the order on the page. Each title serves as its section's React key and so
 * must be unique across all these lists.
 */
const sections = [
  ...inputSections,
  ...fieldSections,
  ...messageSections,
  ...popupSections,
  dialogSection,
];

const themes = [
  { key: "light", element: "Light" },
  { key: "dark", element: "Dark" },
];

/**
 * Sets the `data-theme` attribute on the html element, outside React, so style sheets can select
 * on it for the whole page.
 */
function setTheme(theme: string) {
  document.documentElement.dataset.theme = theme;
}

/**
 * `get` returns null without the parameter, which gives "light"; an empty `?theme=` stays an empty
 * string.
 */
const firstTheme = new URLSearchParams(location.search).get("theme") ?? "light";
// Runs before the first render, so the page doesn't appear in another theme first.
setTheme(firstTheme);

createRoot(document.getElementById("root") as HTMLElement).render(
  <>
    <header className="gallery-header">
      <h1>Controls</h1>
      <Try initial={firstTheme}>
        {(theme, change) => (
          <ToggleButtonGroup
            ariaLabel="Theme"
            variant="segmented"
            items={themes}
            selectedKeys={[theme]}
            onSelect={({ key }) => {
              // Both calls are needed: this one restyles the page, the next moves the selection in
              // the button group.
              setTheme(key);
              change(key);
            }}
          />
        )}
      </Try>
    </header>
    <main className="gallery">
      {sections.map(({ title, content }) => (
        <section key={title}>
          <h2>{title}</h2>
          {content}
        </section>
      ))}
    </main>
    <ModalDialogRoot />
  </>,
);
