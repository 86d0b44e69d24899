import type { CasTokens, CasTree, SymbolMap } from "./types.ts";

/** Builds the expression tree of a token list. */
export class TreeBuilder {
  readonly constantTextFuncSet: ReadonlySet<string>;

  constructor(constantTextFuncSet: ReadonlySet<string>) {
    this.constantTextFuncSet = constantTextFuncSet;
  }

  setSymbolOverrides(_names: ReadonlySet<string> | undefined): void {}

  toAst(_tokens: CasTokens): CasTree {
    throw new Error("not yet");
  }

  extractAllVarNames(_tree: CasTree): SymbolMap {
    throw new Error("not yet");
  }
}
