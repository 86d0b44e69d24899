import { delimiterDefinitions } from "../symbols/delimiters/delimiterDefinitions.ts";
import type { SymbolDefinition } from "../symbols/types.ts";
import { accentDefinitions } from "./accents/AccentSc.tsx";
import { BraceSc } from "./accents/BraceSc.tsx";
import { cancelDefinitions } from "./accents/CancelSc.tsx";
import { MiddleVertSc } from "./accents/MiddleVertSc.tsx";
import { BigDelimiterSc } from "./BigDelimiterSc.ts";
import { boxDefinitions } from "./BoxedSc.tsx";
import { CheckboxSc } from "./CheckboxSc.tsx";
import { collapsibleGroupDefinitions } from "./CollapsibleGroupSc.ts";
import { CursorPlacementSc } from "./CursorPlacementSc.tsx";
import { DiracBracketSc } from "./DiracBracketSc.tsx";
import { delimiterPairTemplates } from "./delimiterPairTemplates.tsx";
import { FracSc } from "./FracSc.tsx";
import { FracSlashedSc } from "./FracSlashedSc.tsx";
import { GroupSc, MathRelSc } from "./GroupSc.tsx";
import { gridDefinitions } from "./grids/gridDefinitions.ts";
import { MultilineSc } from "./grids/MultilineSc.tsx";
import { HorizontalLineSc } from "./HorizontalLineSc.tsx";
import { LongDivisionSc } from "./long-division/LongDivisionSc.tsx";
import { arrowLikeDefinitions } from "./operators/ArrowLikeSc.tsx";
import { functionNameDefinitions } from "./operators/FunctionNameSc.ts";
import { integralDefinitions } from "./operators/IntegralLikeSc.tsx";
import { limitDefinitions } from "./operators/LimLikeSc.tsx";
import { stackedDefinitions } from "./operators/StackrelSc.tsx";
import { bigOperatorDefinitions } from "./operators/SummationLikeSc.tsx";
import { SqrtSc } from "./SqrtSc.tsx";
import { scriptDefinitions } from "./scripts/PowerIndexSc.tsx";
import { TallyMarksSc } from "./TallyMarksSc.tsx";
import { textAreaDefinitions } from "./text/textAreaDefinitions.tsx";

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
  ...limitDefinitions,
  ...functionNameDefinitions,
  ...textAreaDefinitions,
  ...cancelDefinitions,
  ...accentDefinitions,
  new BraceSc("\\underbrace"),
  new BraceSc("\\overbrace"),
  ...arrowLikeDefinitions,
  ...delimiterPairTemplates,
  new BigDelimiterSc(),
  new TallyMarksSc(),
  new DiracBracketSc(),
  ...boxDefinitions,
  new MiddleVertSc(),
  ...gridDefinitions,
  new MultilineSc(),
  new LongDivisionSc(),
  new GroupSc(),
  new MathRelSc(),
  ...collapsibleGroupDefinitions,
  new HorizontalLineSc(),
  new CheckboxSc(),
  new CursorPlacementSc(),
];
