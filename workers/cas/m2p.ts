/*
 * Turns one computer-algebra request into the source text of a SymPy program. A field goes from
 * blocks to tokens, to a tree and to Python code, and keeps its symbols and tree beside the code
 * because later decisions look at them. The main expression is converted first, then the
 * operation, which builds on it and may put a system in its place, then the assumptions; the
 * symbols of them all are merged into one declaration. Overrides, units, function letters and
 * counting letters are state shared by these steps and must be set before the first field is
 * converted.
 */
import type { CasBlocks, CasRequest, PlainCasOperation } from "../../renderer/cas/types.ts";
import { splitLimitTarget } from "../typed-math/astContainer.ts";
import { findValuedFunctions } from "../typed-math/functionValues.ts";
import { MathTokenizer } from "../typed-math/m2t.ts";
import { meansZeros } from "../typed-math/meansZeros.ts";
import { rankUnknown } from "../typed-math/rankUnknown.ts";
import { splitAtCommas } from "../typed-math/splitAtCommas.ts";
import { symbolUtils } from "../typed-math/symbolUtils.ts";
import { TreeBuilder } from "../typed-math/t2a.ts";
import { isColumn, isMatrixNode } from "../typed-math/treeNodes.ts";
import type { CasToken, CasTokens, CasTree, SymbolMap, VariableNode } from "../typed-math/types.ts";
import { findVariableLetters } from "../typed-math/variableLetters.ts";
import { PythonWriter } from "./a2p.ts";
import { readCongruence } from "./congruence.ts";
import { readCountedSubscripts } from "./countedSubscripts.ts";
import {
  type Definition,
  dropOpenEnd,
  findMatrixSide,
  readDefinition,
  withoutBars,
} from "./definition.ts";
import { findUnits } from "./findUnits.ts";
import { resolveSymbolOverrides } from "./indexLetter.ts";
import { refuseLostDerivatives } from "./lostDerivatives.ts";
import { pGen } from "./pGen.ts";
import { pythonText } from "./pythonText.ts";
import { writeRequest } from "./requestText.ts";

interface ConvertedField {
  readonly pythonCode: string;
  /**
   * Keys are the identifiers that stand in the Python code, values the names as text. Code
   * compares with keys, names of functions with values; mixing the two would make letters look
   * absent.
   */
  readonly symbolNames: SymbolMap;
  readonly ast: CasTree;
  /** The letter of a function whose zeros are looked for. */
  readonly zerosOf?: string | undefined;
}

/** What an operation runs, and what else the program declares and does for it. */
interface Operation {
  /**
   * Python that refers to the converted expression, or to the system in its place, as oriExpr.
   */
  readonly runExpression: string;
  /** In place of the expression as it was written. */
  readonly system?: string | undefined;
  /**
   * Fields whose code went into the run expression. They are listed so that their letters are
   * declared too: the bound k of a sum may stand nowhere in the expression itself.
   */
  readonly fields?: readonly ConvertedField[];
  readonly postProcess?: string;
}

/** Turns a request into the Python program that answers it. */
export class ProgramConverter {
  private readonly m2t = new MathTokenizer();
  private readonly t2a = new TreeBuilder();
  private readonly a2p = new PythonWriter();
  /** What the request counts with, and the letters whose values it counts. */
  private indexes: ReadonlySet<string> = new Set();
  private counted = new Set<string>();

  /**
   * The reader, builder and writer outlive a request, so the settings of the one before are
   * replaced here before the expression is parsed.
   */
  convert(request: CasRequest): string {
    const overrides = resolveSymbolOverrides(request);
    this.t2a.setSymbolOverrides(overrides);
    this.a2p.setSymbolOverrides(overrides);
    this.m2t.setUnits(findUnits(request).letters);
    this.t2a.setFunctionLetters(findFunctions(request));

    // Elsewhere the set stays empty, so subscripts are read without any counting letter.
    const isCounting = ["sum", "product", "limit"].includes(request.type);
    this.indexes = isCounting ? findVariableLetters(request) : new Set();
    this.counted = new Set();

    const expr = this.convertExpression(request);
    // Done before the operation is built, so that a refused derivative ends the request before
    // anything more is converted.
    if (expr.pythonCode.includes("Eq(")) refuseLostDerivatives(expr.ast);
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

  /**
   * Decides how much of what was written is computed with: the whole, a matrix on one side, or a
   * definition such as y = x² rewritten as a function. The order counts, since solving needs the
   * equation itself and must branch off before a side is taken alone.
   */
  private convertExpression(request: CasRequest): ConvertedField {
    const written = dropOpenEnd(this.m2t.parse(dropPunctuation(request.expr)));
    const isOfMatrix = request.type.startsWith("matrix");
    const tokens = isOfMatrix ? written.map(withoutBars) : written;
    const definition = readDefinition(tokens);
    if (request.type === "solve" && definition?.args) {
      return this.convertFunctionToSolve(tokens, definition, request.variable);
    }
    // SymPy would call a name and a matrix different.
    const side = findMatrixSide(tokens, this.t2a);
    // A matrix that fills only part of the input has something beside it that can't be solved for
    // here. A definition is kept as it stands; anything else may be a system between commas.
    if (request.type === "solve") {
      if (side && side.length < tokens.length) throw new Error("Unknown matrix");
      return this.convertTokens(definition ? tokens : asSystem(tokens));
    }
    // With two relations or more it is no longer plain which side is meant, so the matrix is taken
    // alone only if the operation itself is one on matrices.
    if (side && (isOfMatrix || tokens.filter(isRelation).length < 2)) {
      return this.convertTokens(side);
    }
    if (!definition) return this.convertTokens(tokens);
    const { args, value } = definition;
    const isOfVariable = request.type === "differentiate" || request.type === "integrate";
    // f(x) brings its argument along. A bare y borrows the variable of the derivative or integral;
    // in other operations it has none, and the equation is converted as written.
    const argument = args ?? (isOfVariable ? this.m2t.parse(request.variable) : undefined);
    const converted = this.convertTokens(value);
    const name = this.readName(definition.name);
    // In y = y + x the name also stands in its own value, so it can't be replaced by a function
    // and the whole equation is kept.
    if (!argument || [...converted.symbolNames.values()].includes(name)) {
      return this.convertTokens(tokens);
    }
    // As a plain letter, y would be a constant: the slope of y = x² is 2x and not 0 = 2x.
    const fields = splitAtCommas(argument).map((item) => this.convertTokens(item));
    // The code becomes an equation while the tree stays that of the value. For this reason
    // simplify and substitute, which hand the tree to convertChain, see x² and not y = x².
    return {
      ...converted,
      pythonCode: `Eq(Function(${pythonText(name)})(${joinCodes(fields)}), ${converted.pythonCode})`,
      symbolNames: symbolUtils.mergeSymbolMaps(
        [...fields, converted].map(({ symbolNames }) => symbolNames),
      ),
    };
  }

  /**
   * Chooses what "f(x) = …" means when it is to be solved: the zeros of the value, or an equation
   * between the function's letter and the value. The value is converted first, because the choice
   * depends on which letters it holds.
   */
  private convertFunctionToSolve(
    tokens: CasTokens,
    { args = [], equation, name, value }: Definition,
    variable: CasBlocks = [],
  ): ConvertedField {
    const letter = this.readName(name.slice(0, 1));
    const zeros = { ...this.convertTokens(value), zerosOf: letter };
    const letters = [...zeros.symbolNames.values()];
    // Names and not identifiers, so that the three lists can be compared with each other and with
    // the letter of the function.
    const listVariables = (field: CasTokens) => [...this.readVariables(field).values()];
    const wanted = listVariables(this.m2t.parse(variable));
    const places = listVariables(args);
    // With no variable given, the arguments are asked for. In f(x) = 0 the x is an argument but
    // missing from the value, so the error follows; in f(x) = 2x it is in the value and reading
    // goes on. If neither list has a letter, the test holds for the empty list and throws as well.
    const asked = wanted.length > 0 ? wanted : places;
    // "f(x) = 0" doesn't say what f is.
    if (asked.every((place) => places.includes(place) && !letters.includes(place)))
      throw new Error(`Unknown function:${letter}`);
    const isOfZeros = meansZeros({ name: letter, args: places, letters }, wanted);
    // Only this result carries zerosOf, which later changes the message for an empty solution. A
    // value with a matrix is solved as it is, without the name in front.
    if (isOfZeros || zeros.ast.symbols.some(isMatrixNode)) return zeros;
    // In "N(t) = N⋅2^t" they are two.
    return this.convertTokens(letters.includes(this.readName(name)) ? tokens : equation);
  }

  /**
   * The cast isn't checked: the tokens must be the name from a definition, whose tree begins with
   * a variable.
   */
  private readName(name: CasTokens): string {
    return symbolUtils.symbolText(this.t2a.toAst(name).symbols[0] as VariableNode);
  }

  private convertOperation(request: CasRequest, expr: ConvertedField): Operation {
    switch (request.type) {
      case "substitute": {
        // The converter is handed to map without its object; that works because it is an arrow
        // function held in a field.
        const fields = [request.from, request.to].map(this.toPythonExprCode);
        const runExpression = `__realRoots(___tvSubstitute(oriExpr, ${joinCodes(fields)}))`;
        return { runExpression, fields, system: this.a2p.convertChain(expr.ast) };
      }
      case "simplify":
        return { runExpression: "simplify(oriExpr)", system: this.a2p.convertChain(expr.ast) };
      case "differentiate":
      case "integrate":
      case "collect": {
        const { type } = request;
        // SymPy can collect by a term such as x², but a derivative or integral needs a plain
        // variable, which toVariable insists on.
        const read = type === "collect" ? this.toPythonExprCode : this.toVariable;
        const variable = read(request.variable);
        // The other two types are already called what SymPy calls them.
        const name = type === "differentiate" ? "diff" : type;
        return { runExpression: onBothSides(name, variable.pythonCode), fields: [variable] };
      }
      case "limit":
        return this.convertLimit(request.variable, request.to);
      case "sum":
      case "product": {
        const bounds = [request.from, request.to].map(this.toPythonExprCode);
        const fields = [this.toVariable(request.variable), ...bounds];
        // SymPy wants letter, lower and upper bound in this order: the codes n, 1 and 10 give
        // "(n,1,10)". The bounds may be any expression, the letter may not.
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
        // The cases above leave only types that have an entry in the table, and the type of the
        // table makes a missing one a compile error.
        return { runExpression: plainOperations[request.type] };
    }
  }

  private convertLimit(variable: CasBlocks, to: CasBlocks): Operation {
    // A side written at the target is no part of the value. It is split off before the rest is
    // converted and comes back as a quoted last argument.
    const { tokens, side } = splitLimitTarget(this.m2t.parse(to));
    const fields = [this.toVariable(variable), this.convertTokens(tokens)];
    const args = joinCodes(fields) + (side ? `, '${side}'` : "");
    return { runExpression: onBothSides("limit", args), fields };
  }

  /**
   * Builds the call of solve from up to two systems: the equations and the variables. One equation
   * for one variable needs a plain call; several equations without a list of variables go through
   * a helper that gets the candidates in order.
   */
  private convertSolve(expr: ConvertedField, variable: CasBlocks = []): Operation {
    const equations = this.toPythonSolveArguments(expr.ast);
    const system = equations && `Tuple(${equations})`;
    // The order counts: a lone solution is first taken out of its list, and the naming of unknowns
    // then works on what is left.
    const postProcess = `${takeSolution(expr.zerosOf)}\nexpr = ___tvNameUnknowns(expr)`;
    // "x, y" becomes a set here and "[x,y]" below, while a single x isn't a set and is passed as
    // its own code.
    const field =
      variable.length > 0 ? this.convertTokens(asSystem(this.m2t.parse(variable))) : undefined;
    const variables = field && this.toPythonSolveArguments(field.ast);
    const asked = variables ? `[${variables}]` : field?.pythonCode;
    // c(t) would be given by its own derivative.
    const isFunction = asked?.startsWith("Function(");
    if (isFunction && expr.pythonCode.includes(`diff(${asked},`))
      throw new Error("Unknown derivative");
    const run = asked ? `solve(oriExpr, ${asked})` : "solve(oriExpr)";
    // One matrix equation stands for several equations too, one for each entry.
    const hasSeveral = system || expr.ast.symbols.some(isMatrixNode);
    const unknowns = hasSeveral && !variables ? listUnknowns(expr, asked ?? "") : [];
    // One unknown seldom solves several equations; then as many are meant as there are equations.
    const runAll = `___tvSolveSystem(solve, oriExpr, [${unknowns.join(", ")}])`;
    // An asked term that isn't among the candidates is tried by itself first. Python's "or" moves
    // on to the helper when that call gives an empty list. An asked letter among the candidates
    // needs no such attempt.
    const isOther = asked && !unknowns.includes(asked);
    const runExpression = unknowns.length === 0 ? run : isOther ? `${run} or ${runAll}` : runAll;
    return { runExpression, system, fields: field ? [field] : [], postProcess };
  }

  /** A set, row or column of equations is a system, and one of variables means all of them. */
  private toPythonSolveArguments({ symbols }: CasTree): string | undefined {
    // The tree must be this one node. With a factor or a relation beside it, a matrix is part of
    // an equation and no list, and undefined tells the caller to use the field's own code.
    const [node] = symbols;
    if (symbols.length !== 1 || node?.type !== "func-symbol") return undefined;
    const isLine = node.name === "matrix" && (node.row === 1 || node.column === 1);
    if (node.name !== "finite-set" && !isLine) return undefined;
    return node.args.map(this.a2p.convert).join(",");
  }

  private toAssumptionContextCode(request: CasRequest): readonly ConvertedField[] {
    const { assumptions = [] } = request;
    // Some requests have no variable. Then no assumption is left out below.
    const variable = "variable" in request ? (request.variable ?? []) : [];
    const unknowns = this.readVariables(this.m2t.parse(variable));
    return assumptions
      .filter(({ length }) => length > 0)
      .map(this.toPythonExprCode)
      .filter(({ ast: { symbols } }) => {
        // With x = 2 put in first, the slope of x² by x would be 0.
        const [letter, sign] = symbols;
        // Only the form "letter = …" is dropped, and only for an asked letter: when x is asked
        // for, x > 0 and a = 2 both stay.
        const isValue = sign?.type === "relation-symbol" && sign.op === "=";
        return !(
          isValue &&
          letter?.type === "var-symbol" &&
          unknowns.has(symbolUtils.symbolName(letter))
        );
      });
  }

  /** One, or several between commas. */
  private readVariables(tokens: CasTokens): SymbolMap {
    return this.t2a.extractAllVarNames(this.t2a.toAst(asSystem(tokens)));
  }

  private toAssumptionCode({ ast, pythonCode }: ConvertedField): string {
    // An inequality has a form of its own as an assumption; whatever has none keeps its ordinary
    // code.
    return this.a2p.convertInequalityAssumption(ast) ?? pythonCode;
  }

  private toVariable = (blocks: CasBlocks): ConvertedField => {
    const field = this.toPythonExprCode(blocks);
    if (isTerm(field.ast)) throw new Error("No variable");
    return field;
  };

  private toPythonExprCode = (blocks: CasBlocks): ConvertedField =>
    this.convertTokens(this.m2t.parse(blocks));

  /**
   * Each field of the program comes through here, so all are read with the same settings.
   * Congruences are rewritten while they are still tokens, counted subscripts once there is a
   * tree. An empty field throws; callers for which a field is optional check its length first.
   */
  private convertTokens(tokens: CasTokens): ConvertedField {
    const tree = this.t2a.toAst(readCongruence(tokens));
    const ast = readCountedSubscripts(tree, this.indexes, this.counted);
    if (ast.symbols.length === 0) throw new Error("There is nothing to compute with");
    return {
      pythonCode: this.a2p.convert(ast),
      symbolNames: this.t2a.extractAllVarNames(ast),
      ast,
    };
  }
}

/** Who solves "x(3) = 6" for x means a product, but nobody who solves "D(10) = 61" for D. */
function findFunctions(request: CasRequest): ReadonlySet<string> {
  // The whole request is searched, since the value that shows D to be a function may stand in
  // another field than the one that uses it. A letter found both there and among the variables has
  // two readings, and the first such letter is reported.
  const functions = findValuedFunctions(writeRequest(request));
  const unclear = [...findVariableLetters(request)].find((letter) => functions.has(letter));
  if (unclear) throw new Error(`Unclear product:${unclear}(…)`);
  return functions;
}

/**
 * Simplify is missing because its expression is written from the tree in convertOperation. The
 * inverse is simplified entry by entry, and of the pair that rref returns, the reduced matrix and
 * its pivots, only the matrix is kept.
 */
const plainOperations: Readonly<Record<Exclude<PlainCasOperation, "simplify">, string>> = {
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
  "matrix-inverse": "oriExpr.inv().applyfunc(trigsimp)",
  "matrix-transpose": "oriExpr.transpose()",
  "matrix-rref": "oriExpr.rref()[0]",
  "matrix-eigenvalues": "___tvListEigenvalues(oriExpr)",
  "matrix-eigenvectors": "___tvListEigenvectors(oriExpr)",
};

/** No solution is a failure, and the only one stands alone. */
const takeSolution = (zerosOf?: string): string => `\
if isinstance(expr, list):
    if len(expr) == 0:
        raise ValueError(${pythonText(zerosOf ? `No zeros:${zerosOf}` : "No solution found")})
    if len(expr) == 1:
        expr = expr[0]`;

/** That of the sentence in which a formula stands. */
function dropPunctuation(expr: CasBlocks): CasBlocks {
  const last = expr.at(-1);
  // One mark goes, with the spaces around it. "x + 1 ." becomes "x + 1", and a block that held
  // only the full stop disappears instead of staying behind empty. Only plain text is touched, and
  // the request's own blocks are left unchanged.
  const text = last?.text.replace(/\s*[.,;]\s*$/, "");
  return last && !last.type && text !== last.text
    ? [...expr.slice(0, -1), ...(text ? [{ ...last, text }] : [])]
    : expr;
}

/** The letters of the column that a matrix is multiplied by, or else all, with the asked one first. */
function listUnknowns({ ast, symbolNames }: ConvertedField, asked: string): readonly string[] {
  const columns = ast.symbols.flatMap((node, index) => {
    // One entry that isn't a single letter rules out the whole column, so a column of numbers
    // never counts as unknowns.
    const letters = isColumn(node) && node.kind === "container" ? node.args.map(readLetter) : [];
    // In A(x, y)ᵀ = b the column has the matrix before it and is a factor. A column at the start
    // or right behind the equals sign is a side of its own.
    const isFactor = index > 0 && ast.symbols[index - 1]?.type !== "relation-symbol";
    return letters.length > 0 && letters.every(Boolean) ? [{ letters, isFactor }] : [];
  });
  const column =
    columns.find(({ letters }) => letters.includes(asked)) ??
    columns.find(({ isFactor }) => isFactor);
  if (column) return column.letters;
  // Letters of equal rank keep the order of the map, because the sort is stable.
  const rank = ([identifier, name]: readonly [string, string]) =>
    identifier === asked ? -1 : rankUnknown(name);
  return [...symbolNames].sort((a, b) => rank(a) - rank(b)).map(([identifier]) => identifier);
}

/** Unlike x, x₁ and x(t). */
const isTerm = ({ symbols: [node, ...others] }: CasTree): boolean =>
  others.length > 0 ||
  node?.type === "generic-func-symbol" ||
  (node?.type === "func-symbol" && /^(power|quotient|root)$/.test(node.name));

function readLetter({ symbols: [node, ...others] }: CasTree): string {
  return node?.type === "var-symbol" && others.length === 0 ? symbolUtils.symbolName(node) : "";
}

/** People write a system with commas or "and", or behind a brace; all mean the set of the equations. */
function asSystem(written: CasTokens): CasTokens {
  // Both steps come first so that braces and "and" are gone before commas are looked for.
  const tokens = joinEquations(dropBrace(written));
  const [token] = tokens;
  if (tokens.length === 1 && token?.type === "container-token" && token.groupType === "cases") {
    // A second cell with content is a condition, and the block is then a piecewise value. Rows of
    // bare equations become a matrix of one column, which toPythonSolveArguments takes for a
    // system.
    const isSystem = token.cells.every(
      ([equation, ...others]) =>
        equation?.tokens.some(isRelation) && others.every(({ tokens: [sign] }) => !sign),
    );
    const cells = token.cells.map((row) => row.slice(0, 1));
    return isSystem ? [{ type: "container-token", groupType: "matrix", cells }] : tokens;
  }
  const parts = splitAtCommas(tokens);
  if (parts.length === 1) return tokens;
  // "0,5x = 2" would become the system "0" and "5x = 2".
  const [first, ...others] = parts.map((part) => part.some(isStatement));
  if (others.some((isEquation) => isEquation !== first) || parts.some(isNumber)) {
    throw new Error("Unsupported Token");
  }
  return [
    { type: "bracket-token", state: "open", text: "{" },
    ...tokens,
    { type: "bracket-token", state: "close", text: "}" },
  ];
}

/** Before a column of equations, or the set that others are already. */
function dropBrace(tokens: CasTokens): CasTokens {
  // A set inside the brace, or a single block of rows between two braces, loses the outer pair.
  // "{x = 1, y = 2}" keeps it, since there the braces are what makes it a set.
  const [brace, next] = tokens;
  const isBrace = (token?: CasToken) => token?.type === "bracket-token" && token.text === "{";
  const isRows = next?.type === "container-token" && /^(matrix|cases)$/.test(next.groupType);
  return isBrace(brace) && (isBrace(next) || (isRows && tokens.length === 3))
    ? tokens.slice(1, -1)
    : tokens;
}

/** Of "x + y = 5 ∧ x − y = 1", but a condition such as "∧ x > 0" stays one. */
function joinEquations(tokens: CasTokens): CasTokens {
  const joined = tokens.map(
    (token): CasToken =>
      token.type === "infix-func-token" && token.op === "∧" ? { type: "coma-token" } : token,
  );
  // Each part needs a relation, and "=" must be its only statement. In "x = 1 ∧ x > 0" the second
  // part fails, so the tokens come back with their "∧".
  const isEquation = (part: CasTokens) =>
    part.some(isRelation) &&
    part.filter(isStatement).every((token) => token.type === "relation-token" && token.op === "=");
  return splitAtCommas(joined).every(isEquation) ? joined : tokens;
}

/**
 * An empty part passes as well, because every holds for an empty list.
 */
const isNumber = (tokens: CasTokens): boolean =>
  tokens.every(({ type }) => type === "number-token" || type === "space-token");

/**
 * Wider than isRelation: "x ∈ A" states something too, though it is no equation.
 */
const isStatement = ({ type }: CasToken): boolean =>
  type === "relation-token" || type === "infix-func-token";

const isRelation = ({ type }: CasToken): boolean => type === "relation-token";

function joinCodes(fields: readonly ConvertedField[]): string {
  return fields.map(({ pythonCode }) => pythonCode).join(", ");
}

/** What is done to an equation is done to both of its sides. */
function onBothSides(name: string, args: string): string {
  // For "diff" and "x" the result is "Eq(diff(oriExpr.lhs, x), diff(oriExpr.rhs, x)) if
  // isinstance(oriExpr, Eq) else diff(oriExpr, x)". Python makes the choice when the program runs,
  // since SymPy may already have evaluated an Eq to true or false.
  const call = (operand: string) => `${name}(${operand}, ${args})`;
  const sides = `${call("oriExpr.lhs")}, ${call("oriExpr.rhs")}`;
  return `Eq(${sides}) if isinstance(oriExpr, Eq) else ${call("oriExpr")}`;
}
