import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { fontsAnalyzer } from "../../services/fonts/fontsAnalyzer.ts";
import { fontsInfo } from "../../services/fonts/fontsInfo.ts";
import type { PackedFile } from "../writeZip.ts";
import { listFontFaces } from "./pageStyles.ts";

interface PackedFonts {
  readonly css: string;
  readonly files: readonly PackedFile[];
}

/**
 * The faces of the families that the document uses, also those that only add characters to a family.
 * A file that can't be had is left out: the page then shows the next font, as the editor does.
 */
export async function packFonts(model: EditorModel): Promise<PackedFonts> {
  const { foundFontFamilies } = fontsAnalyzer.analyze(model, model.pageSettings);
  const families = new Set([...foundFontFamilies].map(toBaseFamily));
  const rules: string[] = [];
  const addresses = new Map<string, string>();
  for (const { rule, base } of listFontFaces()) {
    const family = rule.style.getPropertyValue("font-family").replace(/^["']|["']$/g, "");
    if (!families.has(toBaseFamily(family))) continue;
    const css = rule.cssText.replace(/url\("?([^")]+)"?\)/g, (_, url: string) => {
      const address = new URL(url, base);
      const path = decodeURIComponent(address.pathname).replace(/^\/+/, "");
      addresses.set(path, address.href);
      return `url("${path}")`;
    });
    rules.push(css);
  }
  const files = await asyncUtils.mapWithConcurrency([...addresses], fetchFile, { concurrency: 5 });
  return { css: rules.join("\n"), files: files.filter((file) => file !== undefined) };
}

function toBaseFamily(name: string): string {
  const [family] = fontsInfo.fetchFontInfoOfFamily(name);
  return family;
}

async function fetchFile([path, address]: readonly [string, string]) {
  const response = await fetch(address).catch(() => undefined);
  return response?.ok ? { path, data: await response.blob() } : undefined;
}
