import { createRoot } from "react-dom/client";
import { AppRoot } from "./AppRoot.tsx";

const faceTimeout = 3000;
const gateTimeout = 5000;
/** Without U and V, which some calligraphic faces lack. */
const calligraphicText = "ABCDEFGHIJKLMNOPQRSTXYZW";

const mathFamilies = ["Asana", "LatinModern"].flatMap((family) => [
  family,
  ...["Math", "Mathbb", "Mathit", "Mathfrak", "mathsf", "Mathtt", "Mathrm", "Mathcal"].map(
    (alphabet) => `${family}-${alphabet}`,
  ),
]);
const textFamilies = [
  "Computer Modern Serif",
  "Thicker Computer Modern Serif",
  "Computer Modern Sans",
  "Computer Modern TypeWriter",
];

/** Every face in which mathematics and text of a new document may stand, as [font, text]. */
const faces: readonly (readonly [string, string?])[] = [
  ...[...mathFamilies, "Asana-Mathscr"].map((family): [string, string?] => [
    `16px "${family}"`,
    family.endsWith("Mathcal") ? calligraphicText : undefined,
  ]),
  ...textFamilies.flatMap((family) =>
    ["", "bold ", "italic ", "italic bold "].map((style): [string] => [`${style}16px "${family}"`]),
  ),
  ["16px FontAwesome", "\uf287\uf142\uf0fc"],
];

/**
 * Draws the workspace once the fonts are there, because what is laid out before would be measured
 * wrong. A font that doesn't come ends the wait: then the page stands in what there is.
 */
export async function mountAfterFonts(element: HTMLElement): Promise<void> {
  await Promise.race([
    Promise.all(faces.map(([font, text]) => loadFace(font, text))).catch(() => {}),
    delay(gateTimeout),
  ]);
  document.getElementById("appLoadingScreen")?.remove();
  createRoot(element).render(
    <AppRoot
      ref={(root) => {
        Object.assign(globalThis, { mathapp: root });
      }}
    />,
  );
}

async function loadFace(font: string, text?: string): Promise<void> {
  const loaded = await Promise.race([document.fonts.load(font, text), delay(faceTimeout)]);
  // A family that no style sheet declares yet comes at once, without faces: documents fetch it.
  if (!loaded) throw new Error(`${font} is missing`);
}

function delay(milliseconds: number): Promise<undefined> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}
