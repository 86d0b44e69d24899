import type { BlockStyle, ColorValue, LineAlign } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";

/** Of words; the side is that of their line. */
export type HtmlFormat = Pick<
  BlockStyle,
  "bgColor" | "color" | "isBold" | "isItalic" | "textDecoration"
> & { readonly align?: LineAlign | undefined };

const carried = [
  "background-color",
  "color",
  "display",
  "font-family",
  "font-weight",
  "font-style",
  "text-align",
  "text-decoration-line",
  "vertical-align",
];
const hasSides = /^(DIV|H[1-6]|LI|P|T[DHR])$/;

/** There the page gives colours to all words. */
const colored = "a, code, h1, h2, h3, h4, h5, h6, pre, [style*='white-space: pre;']";

/** What documents keep of the format of pasted HTML: bold, italics, lines under and through words, their
 * colours, and the side at which they stand. */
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
  read(element: Element | null): HtmlFormat {
    if (!element) return {};
    const around = htmlFormat.read(element.parentElement);
    const { tagName } = element;
    const { fontStyle, fontWeight, textAlign } = (element as HTMLElement).style;
    const isBold = fontWeight
      ? /^bold/.test(fontWeight) || Number(fontWeight) >= 600
      : /^(B|STRONG|TH)$/.test(tagName) || around.isBold;
    const isItalic = fontStyle
      ? fontStyle !== "normal"
      : /^(EM|I)$/.test(tagName) || around.isItalic;
    const side = hasSides.test(tagName) && (textAlign || element.getAttribute("align"));
    return {
      isBold: isBold || undefined,
      isItalic: isItalic || undefined,
      // The line below a link is its own affair.
      textDecoration: element.closest("a")
        ? undefined
        : (readLine(element as HTMLElement) ?? around.textDecoration),
      align: side ? toSide(side) : around.align,
      ...(!element.closest(colored) && readColors(element as HTMLElement, around)),
    };
  },

  isOverlined: (element: Element | null): boolean => !!element?.closest("[style*='overline']"),

  /** Of a cell, where black words can be read on it. White is what the page has. */
  readGround(cell: HTMLElement): ColorValue | undefined {
    const written = cell.style.backgroundColor || cell.getAttribute("bgcolor");
    if (!written) return undefined;
    const ground = toHex(written);
    return isLight(ground) && ground !== "#ffffff" ? ground : undefined;
  },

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

function readLine({ style, tagName }: HTMLElement): BlockStyle["textDecoration"] {
  const drawn = style.textDecorationLine || style.textDecoration;
  if (/^(INS|U)$/.test(tagName) || drawn.includes("underline")) return "underline";
  const isStruck = /^(DEL|S|STRIKE)$/.test(tagName) || drawn.includes("line-through");
  return isStruck ? "line-through" : undefined;
}

function toSide(value: string): LineAlign | undefined {
  const side = value.toLowerCase();
  return side === "center" || side === "right" ? side : undefined;
}

function readColors(element: HTMLElement, around: HtmlFormat): HtmlFormat {
  const { style, tagName } = element;
  const color = style.color || element.getAttribute("color");
  const isInLine = /^(FONT|MARK|SPAN)$/.test(tagName);
  const ground = isInLine && (style.backgroundColor || (tagName === "MARK" && "yellow"));
  return {
    color: color ? readColor(color, isStrong) : around.color,
    bgColor: ground ? readColor(ground, isLight) : around.bgColor,
  };
}

/** Black, white and greys are those of a whole page. */
function readColor(written: string, isFit: (color: string) => boolean): string | undefined {
  const color = toHex(written);
  const parts = toParts(color);
  return Math.max(...parts) - Math.min(...parts) > 80 && isFit(color) ? color : undefined;
}

/** Not one of a dark page, which nobody could read on white. Orange is as bright as some of them. */
const isStrong = (color: string) =>
  colorUtils.getBrightness(color) < (Math.min(...toParts(color)) < 40 ? 200 : 170);
const isLight = (color: string) => colorUtils.getGroundStyle(color).color !== undefined;
const toParts = (color: string) =>
  colorUtils.colorToArr(color, colorUtils.blackArr).slice(0, 3) as number[];

let context: CanvasRenderingContext2D | null | undefined;

/** A canvas knows the names of colours. */
function toHex(written: string): string {
  context ??= document.createElement("canvas").getContext("2d");
  if (!context) return "#ffffff";
  context.fillStyle = "white";
  context.fillStyle = written;
  return context.fillStyle;
}
