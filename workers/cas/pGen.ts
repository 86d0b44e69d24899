import type { SymbolMap } from "../typed-math/types.ts";
import { pythonText } from "./pythonText.ts";

export interface ProgramInput {
  /** As a Python expression; the program calls it "oriExpr". */
  readonly expression: string;
  readonly symbols: SymbolMap;
  /** Python expressions, with commas between them. */
  readonly assumptions?: string | undefined;
}

/** Puts a program together around what an operation runs. Its value is the dump of the result. */
export const pGen = {
  toCodeWithRunExp(
    { expression, symbols, assumptions }: ProgramInput,
    runExpression: string,
    postProcess?: string,
  ): string {
    return [
      ...makeDeclareSymbols(symbols),
      `oriExpr = ${expression}`,
      assumptions ? runUnderAssumptions(assumptions, runExpression) : `expr = ${runExpression}`,
      ...(postProcess ? [postProcess] : []),
      output,
    ].join("\n");
  },
};

function makeDeclareSymbols(symbols: SymbolMap): readonly string[] {
  return Array.from(symbols, ([identifier, name]) => `${identifier} = Symbol(${pythonText(name)})`);
}

/** x = 2 puts the value in; everything else holds while the operation runs. */
function runUnderAssumptions(assumptions: string, runExpression: string): string {
  return `
___tvAssumptions = [${assumptions}]
___tvAssumptionSubstitutions = {}
___tvPredicateAssumptions = []
for ___tvAssumption in ___tvAssumptions:
    if isinstance(___tvAssumption, Equality) and getattr(___tvAssumption.lhs, "is_Symbol", False):
        ___tvAssumptionSubstitutions[___tvAssumption.lhs] = ___tvAssumption.rhs
    else:
        ___tvPredicateAssumptions.append(___tvAssumption)
if ___tvAssumptionSubstitutions:
    oriExpr = oriExpr.subs(___tvAssumptionSubstitutions)
with assuming(*___tvPredicateAssumptions):
    expr = ${runExpression}`;
}

const output = `
___tvRequireValue(expr)
print('Input Tree: ',srepr(oriExpr))
print('Output Tree: ',srepr(expr))
print('Input Expr Str: ',str(oriExpr))
print('Output Expr Str: ',str(expr))

rootDic = ___tvSympyExprDump(expr)
json.dumps(rootDic)
`;
