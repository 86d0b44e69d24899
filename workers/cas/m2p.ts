import type { CasBlocks, CasRequest, PlainCasOperation } from "../../renderer/cas/types.ts";
import { PythonWriter } from "./a2p.ts";
import { splitLimitTarget } from "./astContainer.ts";
import { resolveSymbolOverrides } from "./indexLetter.ts";
import { MathTokenizer } from "./m2t.ts";
import { pGen } from "./pGen.ts";
import { symbolUtils } from "./symbolUtils.ts";
import { TreeBuilder } from "./t2a.ts";
import type { CasTokens, CasTree, SymbolMap } from "./types.ts";

interface ConvertedField {
  readonly pythonCode: string;
  readonly symbolNames: SymbolMap;
  readonly ast: CasTree;
}

/** What an operation runs, and what else the program declares and does for it. */
interface Operation {
  readonly runExpression: string;
  /** In place of the expression as it was written. */
  readonly system?: string | undefined;
  readonly fields?: readonly ConvertedField[];
  readonly postProcess?: string;
}

/** Turns a request into the Python program that answers it. */
export class ProgramConverter {
  private readonly m2t: MathTokenizer;
  private readonly t2a: TreeBuilder;
  private readonly a2p = new PythonWriter();

  constructor(constantTextFuncSet: ReadonlySet<string>) {
    this.m2t = new MathTokenizer(constantTextFuncSet);
    this.t2a = new TreeBuilder(constantTextFuncSet);
  }

  convert(request: CasRequest): string {
    const overrides = resolveSymbolOverrides(request);
    this.t2a.setSymbolOverrides(overrides);
    this.a2p.setSymbolOverrides(overrides);

    const expr = this.toPythonExprCode(request.expr);
    const operation = this.convertOperation(request, expr);
    const { runExpression, system, fields = [], postProcess } = operation;
    const assumptions = this.toAssumptionContextCode(request);
    const symbols = [expr, ...fields, ...assumptions].map(({ symbolNames }) => symbolNames);
    return pGen.toCodeWithRunExp(
      {
        expression: system ?? expr.pythonCode,
        symbols: symbolUtils.mergeSymbolMaps(symbols),
        assumptions: assumptions.map((field) => this.toAssumptionCode(field)).join(", "),
      },
      runExpression,
      postProcess,
    );
  }

  private convertOperation(request: CasRequest, expr: ConvertedField): Operation {
    switch (request.type) {
      case "substitute": {
        const fields = [request.from, request.to].map(this.toPythonExprCode);
        return { runExpression: `oriExpr.subs(${joinCodes(fields)})`, fields };
      }
      case "differentiate":
      case "integrate":
      case "collect": {
        const variable = this.toPythonExprCode(request.variable);
        const name = request.type === "differentiate" ? "diff" : request.type;
        return { runExpression: onBothSides(name, variable.pythonCode), fields: [variable] };
      }
      case "limit":
        return this.convertLimit(request.variable, request.to);
      case "sum":
      case "product": {
        const fields = [request.variable, request.from, request.to].map(this.toPythonExprCode);
        const range = `(${fields.map(({ pythonCode }) => pythonCode).join(",")})`;
        const name = request.type === "sum" ? "summation" : "product";
        return { runExpression: onBothSides(name, range), fields };
      }
      case "refine": {
        const assumption = this.toPythonExprCode(request.assumption);
        const code = this.toAssumptionCode(assumption);
        return { runExpression: `refine(oriExpr, ${code})`, fields: [assumption] };
      }
      case "solve":
        return this.convertSolve(expr, request.variable);
      default:
        return { runExpression: plainOperations[request.type] };
    }
  }

  private convertLimit(variable: CasBlocks, to: CasBlocks): Operation {
    const { tokens, side } = splitLimitTarget(this.m2t.parse(to));
    const fields = [this.toPythonExprCode(variable), this.convertTokens(tokens)];
    const args = joinCodes(fields) + (side ? `, '${side}'` : "");
    return { runExpression: onBothSides("limit", args), fields };
  }

  private convertSolve(expr: ConvertedField, variable: CasBlocks = []): Operation {
    const equations = this.toPythonSolveArguments(expr.ast);
    const system = equations && `Tuple(${equations})`;
    if (variable.length === 0) {
      return { runExpression: "solve(oriExpr)", system, postProcess: takeSolution };
    }
    const field = this.toPythonExprCode(variable);
    const variables = this.toPythonSolveArguments(field.ast);
    // Solutions for several variables belong together, however few there are.
    return variables
      ? { runExpression: `solve(oriExpr, [${variables}])`, system, fields: [field] }
      : {
          runExpression: `solve(oriExpr, ${field.pythonCode})`,
          system,
          fields: [field],
          postProcess: takeSolution,
        };
  }

  /** A set, row or column of equations is a system, and one of variables means all of them. */
  private toPythonSolveArguments({ symbols }: CasTree): string | undefined {
    const [node] = symbols;
    if (symbols.length !== 1 || node?.type !== "func-symbol") return undefined;
    const isLine = node.name === "matrix" && (node.row === 1 || node.column === 1);
    if (node.name !== "finite-set" && !isLine) return undefined;
    return node.args.map(this.a2p.convert).join(",");
  }

  private toAssumptionContextCode({ assumptions = [] }: CasRequest): readonly ConvertedField[] {
    return assumptions.filter(({ length }) => length > 0).map(this.toPythonExprCode);
  }

  private toAssumptionCode({ ast, pythonCode }: ConvertedField): string {
    return this.a2p.convertInequalityAssumption(ast) ?? pythonCode;
  }

  private toPythonExprCode = (blocks: CasBlocks): ConvertedField =>
    this.convertTokens(this.m2t.parse(blocks));

  private convertTokens(tokens: CasTokens): ConvertedField {
    const ast = this.t2a.toAst(tokens);
    if (ast.symbols.length === 0) throw new Error("There is nothing to compute with");
    return {
      pythonCode: this.a2p.convert(ast),
      symbolNames: this.t2a.extractAllVarNames(ast),
      ast,
    };
  }
}

const plainOperations: Readonly<Record<PlainCasOperation, string>> = {
  simplify: "simplify(oriExpr)",
  expand: "expand(oriExpr)",
  factor: "factor(oriExpr)",
  cancel: "cancel(oriExpr)",
  apart: "apart(oriExpr)",
  together: "together(oriExpr)",
  trigsimp: "trigsimp(oriExpr)",
  powsimp: "powsimp(oriExpr)",
  radsimp: "radsimp(oriExpr)",
  ratsimp: "ratsimp(oriExpr)",
  combsimp: "combsimp(oriExpr)",
  signsimp: "signsimp(oriExpr)",
  powdenest: "powdenest(oriExpr)",
  logcombine: "logcombine(oriExpr)",
  expand_trig: "expand_trig(oriExpr)",
  expand_log: "expand_log(oriExpr)",
  expand_power_base: "expand_power_base(oriExpr)",
  ask: "ask(oriExpr)",
  "matrix-determinant": "det(oriExpr)",
  "matrix-inverse": "oriExpr.inv()",
  "matrix-transpose": "oriExpr.transpose()",
  "matrix-rref": "oriExpr.rref()[0]",
  "matrix-eigenvalues": "oriExpr.eigenvals()",
  "matrix-eigenvectors": "oriExpr.eigenvects()",
};

/** No solution is a failure, and the only one stands alone. */
const takeSolution = `\
if isinstance(expr, list):
    if len(expr) == 0:
        raise ValueError("No solution found")
    if len(expr) == 1:
        expr = expr[0]`;

function joinCodes(fields: readonly ConvertedField[]): string {
  return fields.map(({ pythonCode }) => pythonCode).join(", ");
}

/** What is done to an equation is done to both of its sides. */
function onBothSides(name: string, args: string): string {
  const call = (operand: string) => `${name}(${operand}, ${args})`;
  const sides = `${call("oriExpr.lhs")}, ${call("oriExpr.rhs")}`;
  return `Eq(${sides}) if isinstance(oriExpr, Eq) else ${call("oriExpr")}`;
}
