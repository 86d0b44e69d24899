import type { CasToken, CasTokens } from "./types.ts";

/** In "25 °C" stands one unit, and no angle: the ring may be raised, and the letter upright. */
export function joinDegreeSigns(tokens: CasTokens): CasTokens {
  const joined: CasToken[] = [];
  for (const token of tokens.flatMap(lowerRing)) {
    const last = joined.at(-1);
    const letters = readLetters(token);
    const isUnit = last?.type === "text-token" && last.text.endsWith("°") && /^[CF]/.test(letters);
    if (isUnit) joined[joined.length - 1] = { ...last, text: last.text + letters };
    else joined.push(token);
  }
  return joined.map((token) =>
    token.type === "text-token"
      ? { ...token, text: token.text.replaceAll("°C", "℃").replaceAll("°F", "℉") }
      : token,
  );
}

function lowerRing(token: CasToken): CasTokens {
  if (token.type !== "container-token" || token.groupType !== "power-index") return [token];
  const [sign, ...others] = token.power;
  const isRing = sign?.type === "text-token" && sign.text === "∘" && others.length === 0;
  if (!isRing) return [token];
  const degree: CasToken = { type: "text-token", text: "°" };
  return token.indexRaw ? [{ ...token, power: [] }, degree] : [degree];
}

/** Upright letters that the formula has in italics, too, are in quotes. */
function readLetters(token: CasToken): string {
  if (token.type === "encoded-var-token") return /^"(.)"$/.exec(token.name)?.[1] ?? "";
  return token.type === "text-token" ? token.text : "";
}
