import type { CasBlocks } from "../../renderer/cas/types.ts";
import type { CasTokens } from "./types.ts";

/** Reads editor mathematics into tokens. */
export class MathTokenizer {
  readonly constantTextFuncSet: ReadonlySet<string>;

  constructor(constantTextFuncSet: ReadonlySet<string>) {
    this.constantTextFuncSet = constantTextFuncSet;
  }

  parse(_blocks: CasBlocks): CasTokens {
    throw new Error("not yet");
  }
}
