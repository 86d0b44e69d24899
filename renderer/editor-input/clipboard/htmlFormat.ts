import type { BlockStyle, ColorValue, LineAlign } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";

/** Bits, so that one sign in the text can say how the words behind it are formatted. */
const [bold, italic, underlined, struck, center, right] = [1, 2, 4, 8, 16, 32];
const allLines = underlined | struck;
const sides = center | right;
const carried = [
  "background-color",
  "font-weight",
  "font-style",
  "text-align",
  "text-decoration-line",
  "vertical-align",
];
const hasSides = /^(DIV|H[1-6]|LI|P|T[DHR])$/;

/** What documents keep of the format of pasted HTML: bold, italics, lines under and through words, and
 * the side at which they stand. */
export const htmlFormat = {
  /** Spreadsheets say it in style sheets, which nobody applies to a page that isn't shown. */
  applySheets(page: Document): void {
    // What a later rule says stands behind what an earlier one says, and before the element's own.
    for (const { textContent } of [...page.querySelectorAll("style")].reverse()) {
      const sheet = new CSSStyleSheet();
      sheet.replaceSync(textContent);
      for (const rule of [...sheet.cssRules].reverse()) {
        if (rule instanceof CSSStyleRule) applyRule(rule, page);
      }
    }
  },

  /** Of the words that stand directly in the element. */
  read(element: Element | null): number {
    if (!element) return 0;
    const around = htmlFormat.read(element.parentElement);
    const { fontStyle, fontWeight, textAlign } = (element as HTMLElement).style;
    const { tagName } = element;
    const isBold = fontWeight
      ? /^bold/.test(fontWeight) || Number(fontWeight) >= 600
      : /^(B|STRONG|TH)$/.test(tagName) || around & bold;
    const isItalic = fontStyle
      ? fontStyle !== "normal"
      : /^(EM|I)$/.test(tagName) || around & italic;
    const lines = element.closest("a")
      ? 0
      : readLines(element as HTMLElement) | (around & allLines);
    const side = hasSides.test(tagName) && (textAlign || element.getAttribute("align"));
    const align = side ? toSide(side) : around & sides;
    return (isBold ? bold : 0) | (isItalic ? italic : 0) | lines | align;
  },

  toStyle(format: number): BlockStyle | undefined {
    if (!(format & (bold | italic | allLines))) return undefined;
    return {
      ...(format & bold && { isBold: true }),
      ...(format & italic && { isItalic: true }),
      ...(format & allLines && {
        textDecoration: format & underlined ? "underline" : "line-through",
      }),
    };
  },

  toAlign(format: number): LineAlign | undefined {
    if (format & center) return "center";
    return format & right ? "right" : undefined;
  },

  /** Of a cell, where black words can be read on it. White is what the page has. */
  readGround(cell: HTMLElement): ColorValue | undefined {
    const written = cell.style.backgroundColor || cell.getAttribute("bgcolor");
    const context = written && document.createElement("canvas").getContext("2d");
    if (!context) return undefined;
    // It knows the names of colours.
    context.fillStyle = "white";
    context.fillStyle = written;
    const ground = context.fillStyle;
    const isLight = colorUtils.getGroundStyle(ground).color !== undefined;
    return isLight && ground !== "#ffffff" ? ground : undefined;
  },

  withoutSide: (format: number): number => format & ~sides,

  keepsBlanks(element: Element | null): boolean {
    const around = element?.closest<HTMLElement>("pre, [style*='white-space']");
    const { whiteSpace = "" } = around?.style ?? {};
    return whiteSpace ? /^(pre|break)/.test(whiteSpace) : around?.tagName === "PRE";
  },
};

function applyRule({ selectorText, style }: CSSStyleRule, page: Document): void {
  const declarations = carried
    .filter((name) => style.getPropertyValue(name))
    .map((name) => `${name}:${style.getPropertyValue(name)};`)
    .join("");
  if (!declarations) return;
  for (const element of page.querySelectorAll(selectorText)) {
    element.setAttribute("style", declarations + (element.getAttribute("style") ?? ""));
  }
}

/** The line below a link is its own affair. */
function readLines({ style, tagName }: HTMLElement): number {
  const drawn = style.textDecorationLine || style.textDecoration;
  const isUnderlined = /^(INS|U)$/.test(tagName) || drawn.includes("underline");
  const isStruck = /^(DEL|S|STRIKE)$/.test(tagName) || drawn.includes("line-through");
  return (isUnderlined ? underlined : 0) | (isStruck ? struck : 0);
}

function toSide(value: string): number {
  const side = value.toLowerCase();
  if (side === "center") return center;
  return side === "right" ? right : 0;
}
