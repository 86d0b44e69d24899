/*
 * Joins both directions of the CAS translation: requests become Python source, and dumps of
 * results become editor blocks. Only the way back gets the context's function names and symbol
 * table. Both converters are created once and reused by later calls.
 */
import type { CasBlocks, CasContext, CasRequest } from "../../renderer/cas/types.ts";
import { ProgramConverter } from "./m2p.ts";
import { createP2m } from "./results/p2m.ts";
import type { PartialConversionOps } from "./results/types.ts";

/** Both ways between the editor and SymPy. */
export interface CasConverter {
  toPythonCode(request: CasRequest): string;
  toModel(dump: unknown, options?: PartialConversionOps): CasBlocks;
}

export function createCasConverter(context: CasContext): CasConverter {
  const { symbolLatexNames } = context;
  const constantTextFuncSet = new Set(context.constantTextFuncs);
  const m2p = new ProgramConverter();
  const p2m = createP2m({ constantTextFuncSet, symbolLatexNames });
  return {
    toPythonCode: (request) => m2p.convert(request),
    toModel: (dump, options) => p2m.convert(dump, options),
  };
}
