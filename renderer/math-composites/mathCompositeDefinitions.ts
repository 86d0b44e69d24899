import { delimiterDefinitions } from "../symbols/delimiters/delimiterDefinitions.ts";
import type { SymbolDefinition } from "../symbols/types.ts";
import { accentDefinitions } from "./AccentSc.tsx";
import { arrowLikeDefinitions } from "./ArrowLikeSc.tsx";
import { BigDelimiterSc } from "./BigDelimiterSc.ts";
import { boxDefinitions } from "./BoxedSc.tsx";
import { BraceSc } from "./BraceSc.tsx";
import { cancelDefinitions } from "./CancelSc.tsx";
import { CheckboxSc } from "./CheckboxSc.tsx";
import { collapsibleGroupDefinitions } from "./CollapsibleGroupSc.ts";
import { CursorPlacementSc } from "./CursorPlacementSc.tsx";
import { DiracBracketSc } from "./DiracBracketSc.tsx";
import { delimiterPairTemplates } from "./delimiterPairTemplates.tsx";
import { FracSc } from "./FracSc.tsx";
import { FracSlashedSc } from "./FracSlashedSc.tsx";
import { functionNameDefinitions } from "./FunctionNameSc.ts";
import { GroupSc, MathRelSc } from "./GroupSc.tsx";
import { gridDefinitions } from "./gridDefinitions.ts";
import { HorizontalLineSc } from "./HorizontalLineSc.tsx";
import { integralDefinitions } from "./IntegralLikeSc.tsx";
import { limitDefinitions } from "./LimLikeSc.tsx";
import { LongDivisionSc } from "./LongDivisionSc.tsx";
import { MiddleVertSc } from "./MiddleVertSc.tsx";
import { MultilineSc } from "./MultilineSc.tsx";
import { scriptDefinitions } from "./PowerIndexSc.tsx";
import { SqrtSc } from "./SqrtSc.tsx";
import { stackedDefinitions } from "./StackrelSc.tsx";
import { bigOperatorDefinitions } from "./SummationLikeSc.tsx";
import { TallyMarksSc } from "./TallyMarksSc.tsx";
import { textAreaDefinitions } from "./textAreaDefinitions.tsx";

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
