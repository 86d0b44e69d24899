// The style sheets of this page, as a saved document needs them.

const interfaceRules = /\/\*\*start-ignore-save-as-html\*\/.*?\/\*\*end-ignore-save-as-html\*\//gs;
const isFontSheet = (address: string | null) => Boolean(address?.endsWith("fonts.css"));

/** Leaves out the rules of dialogs, menus and bars, which stand between marks. */
export const saveAsHtmlCssFilter = (css: string): string => css.replace(interfaceRules, "");

/** The texts of all sheets in their order. Font faces are written anew for the packed files. */
export async function collectPageStyles(): Promise<readonly string[]> {
  const sheets = [...document.styleSheets].filter(({ href }) => !isFontSheet(href));
  return Promise.all(
    sheets.map(async ({ href, ownerNode }) => {
      if (!href) return ownerNode?.textContent ?? "";
      const response = await fetch(href);
      if (!response.ok) throw new Error("The style sheets could not be read.");
      return response.text();
    }),
  );
}

/** All font faces that style sheets declare, with the sheet that their addresses start from. */
export function listFontFaces(): readonly { rule: CSSFontFaceRule; base: string }[] {
  return [...document.styleSheets].flatMap(findFaces);
}

function findFaces(sheet: CSSStyleSheet): readonly { rule: CSSFontFaceRule; base: string }[] {
  const base = sheet.href ?? document.baseURI;
  return [...sheet.cssRules].flatMap((rule) => {
    if (rule instanceof CSSFontFaceRule) return [{ rule, base }];
    return rule instanceof CSSImportRule && rule.styleSheet ? findFaces(rule.styleSheet) : [];
  });
}
