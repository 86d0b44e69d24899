import type { CasToken, CasTokens } from "./types.ts";

/** The cursor that the parsers share over one token list. It starts before the first token. */
export class TokenStream {
  private tokens: CasTokens;
  private position = -1;

  constructor(tokens: CasTokens) {
    this.tokens = tokens;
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

  peekNextToken(): CasToken | undefined {
    return this.tokens[this.position + 1];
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
