// A drawing shown as an image can't use the fonts of the page. Those standard ones that this machine
// lacks come with it; in another font its text would be wider than it was laid out for.
import { logService } from "../../model/environment/logService.ts";
import { uploadService } from "../uploadService.ts";
import { fontsDataLoader } from "./fontsDataLoader.ts";

const families = ["Arial", "Times New Roman", "Courier New"];
const rules = new Map<string, Promise<string>>();

export const pictureFonts = {
  /** The text of an SVG with the fonts that it names. */
  async embed(svg: string): Promise<string> {
    const [isBold, isItalic] = [/font-weight: ?(bold|[6-9]00)/.test(svg), /italic/.test(svg)];
    const faces = families
      .filter((family) => svg.includes(family))
      .flatMap((family) => [
        fontFace(family, false, false),
        ...(isBold ? [fontFace(family, true, false)] : []),
        ...(isItalic ? [fontFace(family, false, true)] : []),
      ]);
    const css = `text { text-rendering: geometricPrecision } ${(await Promise.all(faces)).join("")}`;
    return svg.replace(/<svg[^>]*>/, (start) => `${start}<style>${css}</style>`);
  },
};

function fontFace(family: string, isBold: boolean, isItalic: boolean): Promise<string> {
  const name = `${family}${isBold ? " Bold" : ""}${isItalic ? " Italic" : ""}`;
  const known = rules.get(name);
  if (known) return known;
  const rule = writeFontFace(name, family, isBold, isItalic).catch((error) => {
    logService.warn(error);
    rules.delete(name);
    return "";
  });
  rules.set(name, rule);
  return rule;
}

async function writeFontFace(name: string, family: string, isBold: boolean, isItalic: boolean) {
  const isInstalled = await new FontFace(name, `local("${name}")`).load().catch(() => undefined);
  if (isInstalled) return "";
  const font = await fontsDataLoader.loadFontDataIfRequire(family, isBold, isItalic);
  if (!font) return "";
  const address = await uploadService.readFileToBase64(new Blob([font.data], { type: "font/otf" }));
  const look = `${isBold ? "font-weight: bold;" : ""}${isItalic ? "font-style: italic;" : ""}`;
  return `@font-face { font-family: "${family}"; ${look} src: url("${address}") }`;
}
