import { isLetterList, isOpenBracket, readGroup } from "./bracketTokens.ts";
import type { CasToken, CasTokens } from "./types.ts";

/** The cursor that the parsers share over one token list. It starts before the first token. */
export class TokenStream {
  private tokens: CasTokens;
  private position = -1;
  /** Whether the next bar may end an absolute value. */
  isInBars = false;

  /** The letters that are a function somewhere in the list, as f is in "f(x + 1) − f(x)". */
  readonly functionLetters: ReadonlySet<string>;

  /** The letters before numbers that are hardly factors, as v in "v(2) − v(1)". */
  readonly valuedLetters: ReadonlySet<string>;

  constructor(tokens: CasTokens) {
    this.tokens = tokens;
    this.functionLetters = new Set(tokens.flatMap(findFunctionLetter));
    this.valuedLetters = findValuedLetters(tokens);
  }

  advanceToken(): CasToken {
    const token = this.tryAdvanceToken();
    if (!token) throw new Error("Unexpected end input");
    return token;
  }

  tryAdvanceToken(): CasToken | undefined {
    const token = this.peekNextToken();
    if (token) this.position++;
    return token;
  }

  peekNextToken(distance = 1): CasToken | undefined {
    return this.tokens[this.position + distance];
  }

  /** The content of the brackets that follow; nothing when something else does. */
  peekGroup(): CasTokens | undefined {
    return isOpenBracket(this.peekNextToken())
      ? readGroup(this.tokens, this.position + 1)
      : undefined;
  }

  /** The first letter of a text that follows. */
  takeLetter(): string | undefined {
    const [token, ...others] = this.rest;
    if (token?.type !== "text-token") return undefined;
    const [letter, ...letters] = token.text;
    this.replaceRest(
      letters.length > 0 ? [{ ...token, text: letters.join("") }, ...others] : others,
    );
    return letter;
  }

  /** Everything behind the cursor. */
  get rest(): CasTokens {
    return this.tokens.slice(this.position + 1);
  }

  replaceRest(tokens: CasTokens) {
    this.tokens = tokens;
    this.position = -1;
  }
}

/** In front of brackets that hold nothing but single letters: f(x), g(x, y). Only f, g, h and
 * a current i may have a factor before them. */
function findFunctionLetter(token: CasToken, index: number, tokens: CasTokens): readonly string[] {
  const letter = token.type === "text-token" && /^\p{L}$|[fghi]$/u.exec(token.text)?.[0];
  if (!letter || !isOpenBracket(tokens[index + 1])) return [];
  return isLetterList(readGroup(tokens, index + 1)) ? [letter] : [];
}

/** Nobody writes a difference of products so, while a system may well have a(1) in one equation and
 * a(2) in the next. Some letters are seldom anything but functions, unless letters stand before them. */
function findValuedLetters(tokens: CasTokens): ReadonlySet<string> {
  const found = new Set<string>();
  const numbers = new Map<string, string>();
  for (const [index, token] of tokens.entries()) {
    if (token.type === "coma-token" || token.type === "relation-token") numbers.clear();
    if (token.type !== "text-token" || !/^\p{L}$/u.test(token.text)) continue;
    const { text: letter } = token;
    const behind = tokens
      .slice(index + 1, index + 5)
      .map(toText)
      .join("");
    const [, number] = /^\((-?[\d.]+)\)/.exec(behind) ?? [];
    const isUsual =
      (number && /^[Φ𝜑𝜙]$/u.test(letter)) || /^[ghFGH]\([fgh]\(/.test(letter + behind);
    const isOther = number && (numbers.get(letter) ?? number) !== number;
    if (isUsual || isOther) found.add(letter);
    if (number) numbers.set(letter, number);
  }
  return found;
}

const toText = (token: CasToken): string =>
  "op" in token ? token.op : "text" in token ? token.text : "?";
