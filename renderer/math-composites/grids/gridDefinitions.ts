import type { SymbolDefinition } from "../../symbols/types.ts";
import { BinomSc } from "./BinomSc.tsx";
import { CaseSc, CasesSc } from "./CasesSc.tsx";
import { equationGridDefinitions } from "./equationGrids.tsx";
import { MatrixArraySc } from "./MatrixArraySc.tsx";
import { MatrixSc, SmallMatrixSc } from "./MatrixSc.tsx";

/** Everything in mathematics that has rows and columns. */
export const gridDefinitions: readonly SymbolDefinition[] = [
  new MatrixSc(),
  new SmallMatrixSc(),
  new MatrixArraySc(),
  new CasesSc("\\cases"),
  new CasesSc("\\sqcases"),
  new CasesSc("\\drcases"),
  new CaseSc(),
  ...equationGridDefinitions,
  new BinomSc(),
];
