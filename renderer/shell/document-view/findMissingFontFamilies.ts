import { fontsAnalyzer } from "../../services/fonts/fontsAnalyzer.ts";
import { httpClient } from "../../services/httpClient.ts";

/** The families of a document that this machine doesn't have; none when nobody can tell. */
export async function findMissingFontFamilies(
  families: readonly string[] = [],
): Promise<readonly string[]> {
  const fonts = fontsAnalyzer.findUnknownFontFamilies(families);
  if (fonts.length === 0) return [];
  try {
    const answer = await httpClient.httpPost("/api/check-unknown-fonts", { fonts });
    return (await answer.json()).fonts;
  } catch {
    return [];
  }
}
