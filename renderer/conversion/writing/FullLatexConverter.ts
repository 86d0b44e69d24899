import { rounding } from "../../model/geometry/rounding.ts";
import { safeLinkAddress } from "../../model/records/safeLinkAddress.ts";
import type { ColorValue, FontSizeValue } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { fontSizeResolver } from "../../model/styles/fontSizeResolver.ts";
import type { BlockWrap, StylePair } from "../../symbols/types.ts";
import { LatexConverter } from "./LatexConverter.ts";

/** Text fonts that every LaTeX has; typewriter letters stand for all others. */
const latexFonts = ["pcr", "helvet", "ptm"];

/** A document as LaTeX, with the styles of its text and the full forms of its composites. */
class FullLatexConverter extends LatexConverter {
  override getTextType() {
    return "latex-latex" as const;
  }

  protected override openTextStyles({ styles }: BlockWrap): string {
    return getEdge(styles) + styles.map(openStyle).join("");
  }

  protected override closeTextStyles(wrap: BlockWrap): string {
    return super.closeTextStyles(wrap) + getEdge(wrap.closeStyles);
  }
}

export const fullLatexConverter = new FullLatexConverter();

/** What fills a line begins and ends with a line's end, which parts it from its neighbours and has to
 * stand outside its styles. */
const getEdge = (styles: readonly StylePair[]): string =>
  styles.some(({ isLong }) => isLong) ? "\n" : "";

/** Every style opens a group, also one without a command: each is closed by a brace. */
function openStyle({ isLong, key, value }: StylePair): string {
  switch (key) {
    case "isBold":
      if (!value) return "{";
      return isLong ? "{\\bfseries " : "\\textbf{";
    case "isItalic":
      if (!value) return isLong ? "{\\upshape " : "\\textup{";
      return isLong ? "{\\itshape " : "\\textit{";
    case "textDecoration":
      if (isLong) return "{";
      // Unlike LaTeX's own they let the line end
      if (value === "line-through") return "\\sout{";
      return value === "underline" ? "\\uline{" : "{";
    case "fontName": {
      const font = latexFonts.find((name) => name === value) ?? "pcr";
      return `{\\fontfamily{${font}}\\selectfont `;
    }
    case "fontSize":
      return `{${fontSizeResolver.getFontSizeLatex(value as FontSizeValue)} `;
    case "color": {
      const [red, green, blue] = colorUtils.colorToArr(value as ColorValue, colorUtils.blackArr);
      const channels = [red, green, blue].map((channel) => rounding.round2(channel / 255));
      const rgb = `[rgb]{${channels.join(",")}}`;
      return isLong ? `{\\color${rgb}` : `\\textcolor${rgb}{`;
    }
    case "hyperLink":
      return isLong ? "{" : `\\href{${writeAddress(String(value))}}{`;
    default:
      return "{";
  }
}

/** Readers of PDF look for a file where it has no "https://". */
function writeAddress(link: string): string {
  const address = safeLinkAddress(link) ?? link;
  return address.replace(/[\\^{}]/g, encodeURIComponent).replace(/[#$%&~_]/g, "\\$&");
}
