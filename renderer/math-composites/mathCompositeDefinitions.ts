import { delimiterDefinitions } from "../symbols/delimiters/delimiterDefinitions.ts";
import type { SymbolDefinition } from "../symbols/types.ts";
import { FracSc } from "./FracSc.tsx";
import { FracSlashedSc } from "./FracSlashedSc.tsx";
import { GroupSc, MathRelSc } from "./GroupSc.tsx";
import { gridDefinitions } from "./gridDefinitions.ts";
import { HorizontalLineSc } from "./HorizontalLineSc.tsx";
import { integralDefinitions } from "./IntegralLikeSc.tsx";
import { MultilineSc } from "./MultilineSc.tsx";
import { scriptDefinitions } from "./PowerIndexSc.tsx";
import { SqrtSc } from "./SqrtSc.tsx";
import { stackedDefinitions } from "./StackrelSc.tsx";
import { bigOperatorDefinitions } from "./SummationLikeSc.tsx";

/** The composites of mathematics, for the symbol registry. */
export const mathCompositeDefinitions: readonly SymbolDefinition[] = [
  ...delimiterDefinitions,
  new FracSc(),
  new FracSlashedSc(),
  ...scriptDefinitions,
  ...stackedDefinitions,
  new SqrtSc(),
  ...integralDefinitions,
  ...bigOperatorDefinitions,
  ...gridDefinitions,
  new MultilineSc(),
  new GroupSc(),
  new MathRelSc(),
  new HorizontalLineSc(),
];
