/*
 * Turns the editor's blocks into one flat list of tokens, depth first. The input is checked as a
 * whole for unclear commas, then each block is read by its type: plain text, a single sign, or a
 * composite block whose elements are read the same way again. A composite block either spills its
 * tokens into the list, often between brackets, or becomes one container token that holds lists of
 * its own. The path that is handed down serves error messages only. What can't be read throws. The
 * only state is the pattern for upright names, so units have to be set before parsing.
 */
import type { CasBlocks } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  SingleBlock,
} from "../../renderer/model/records/types.ts";
import { tabularKeys } from "../../renderer/model/tables/tabularKeys.ts";
import { findAccent } from "./accentSuffixes.ts";
import { isSubscript } from "./bracketTokens.ts";
import { functionNames } from "./functionNames.ts";
import { sympyConstantNames } from "./sympyNames.ts";
import { closeBracket, namedBrackets, openBracket, readText } from "./textTokens.ts";
import type {
  BigOperatorName,
  CasToken,
  CasTokens,
  ContainerContent,
  InfixOperator,
  TokenCell,
} from "./types.ts";
import { uprightText } from "./uprightText.ts";

/** Reads editor mathematics into a flat list of tokens. It knows the document model and nothing of
 * what is computed; what stands behind it knows tokens only. */
export class MathTokenizer {
  /** What is one name among upright letters. */
  private uprightName = /(\p{L}{2,})/u;

  /** Letters that are names of their own where they stand upright. */
  setUnits(letters: readonly string[]) {
    // Each call replaces the letters of the one before. The longer alternative stands first, so
    // "km" stays one name even if "m" is a unit. There must be exactly one capturing group,
    // because readUpright counts on it when it splits.
    this.uprightName = new RegExp(`(\\p{L}{2,}|[${letters.join("")}])`, "u");
  }

  parse(blocks: CasBlocks): CasTokens {
    // A decimal point in one block makes a comma in another unclear, so this can't be asked block
    // by block.
    refuseUnclearCommas(blocks);
    return blocks.flatMap((block, index) => this.parseBlock(block, `blocks[${index}]`));
  }

  /** The path tells the user where a block stands that can't be read. */
  private parseBlock(block: Block, path: string): CasTokens {
    switch (block.type) {
      case undefined: {
        // Only a block that consists of exactly one of these letters is a set; other blackboard
        // text is read like any other.
        const set = block.style?.mathType === "\\mathbb" && blackboardSets.get(block.text);
        if (set) return [{ type: "text-token", text: set }];
        const upright = uprightText(block);
        return upright === undefined ? readText(block.text) : this.readUpright(upright);
      }
      case "single":
        return this.parseSingle(block, path);
      case "composite":
        return this.parseComposite(block, path);
      default:
        return unsupportedBlock(block, path);
    }
  }

  /** Units such as km are one name, and no product with m in it. But "dx" ends an integral. */
  private readUpright(text: string): CasTokens {
    // Splitting by a pattern with one group puts the names at odd places and the rest at even
    // ones: "5km" gives "5", "km" and "".
    return text.split(this.uprightName).flatMap((part, index): CasTokens => {
      // A "d" with one letter is handed on as letters, so that the "d" can still be found as the
      // sign of an integral.
      if (index % 2 === 0 || /^d\p{L}$/u.test(part)) return readText(part);
      return readWords(part) ?? [{ type: "encoded-var-token", name: `"${part}"` }];
    });
  }

  private parseSingle(block: SingleBlock, path: string): CasTokens {
    const { text } = block;
    if (text === "\\middle|") return [{ type: "bar-token" }];
    // A norm is no bracket, and which one is meant isn't written.
    if (text === "\\left\\Vert") return unsupportedBlock(block, path);
    // This writes a name and its opening bracket only; the closing one has to come from a later
    // block. It is asked before the general test below, which would make a plain "(" of a sign
    // beginning with \left.
    const namedBracket = namedBrackets.get(text);
    if (namedBracket) return [{ type: "name-token", text: namedBracket }, openBracket("(")];
    // Square brackets become round ones here. Only braces keep their own sign, with or without
    // \left and the backslash.
    if (/^([({[]$|\\left)/.test(text))
      return [openBracket(/^(\\left\\?)?{$/.test(text) ? "{" : "(")];
    if (/^([)}\]]$|\\right)/.test(text)) {
      return [closeBracket(/^(\\right\\?)?}$/.test(text) ? "}" : ")")];
    }
    if (text === "\\to") return [{ type: "relation-token", op: "→" }];
    return text.startsWith("\\") ? unsupportedBlock(block, path) : readText(text);
  }

  private parseComposite(block: CompositeBlock, path: string): CasTokens {
    const { text } = block;
    // Elements are read only when a branch asks for them, so one that is left out, such as the
    // text over a brace, can't throw.
    const read = (key: string) => this.getTokensFromElement(block, key, path);
    if (text === "\\middle|") return [{ type: "bar-token" }];
    const content = this.readContainer(block, read, path);
    if (content) return [{ type: "container-token", ...content }];
    // An \array with a comparison in it was passed over by readContainer and gets its second
    // chance here. If it is no system either, the branches below decide.
    const equations = equationRows.has(text) ? this.readEquations(block) : undefined;
    if (equations) return equations;
    const words = uprightText(block);
    // Several words are one name, but "5 km" is no word, so it is split into the number and the
    // unit.
    if (words !== undefined) return readWords(words) ?? this.readUpright(words);
    if (text === "\\text") return read("textValue");
    if (decorations.has(text)) return read("value");
    if (text === "\\not") return strike(read("value")) ?? unsupportedBlock(block, path);
    const group = groups.get(text);
    // The brackets keep the content together as one operand, whatever stands beside it.
    if (group) return [openBracket("("), ...read(group), closeBracket(")")];
    const accent = findAccent(block);
    if (accent) {
      const tokens = read("value");
      const [token, ...others] = tokens;
      // A single letter with an accent is a name of its own. Its subscripts stay separate tokens
      // behind it.
      if (token?.type === "text-token" && others.every(isSubscript)) {
        return [{ type: "encoded-var-token", name: token.text + accent }, ...others];
      }
      // Over more than one letter, a bar could change the value, so it is refused, while other
      // accents are dropped and the content is kept.
      if (accent === "Bar") throw new Error("Unclear bar");
      return tokens;
    }
    // readRecurringDecimals looks for just this order of name, bracket, content and bracket;
    // whoever changes it here must change it there.
    if (text === "\\overline") {
      return [
        { type: "name-token", text: "conjugate" },
        openBracket("("),
        ...read("value"),
        closeBracket(")"),
      ];
    }
    if (text === "\\sup" || text === "\\leftarrow" || text === "\\rightarrow") {
      throw new Error(`${text} notation is not supported for CAS computation`);
    }
    // Other commands are their own name without the backslash, as "sin" for \sin. Only known
    // functions pass.
    const name = text === "\\operatorname" ? textOf(block.elements.value) : text.slice(1);
    return functionNames.has(name)
      ? [{ type: "name-token", text: name }]
      : unsupportedBlock(block, path);
  }

  /**
   * Undefined means that the block is no container, and parseComposite goes on with its other
   * branches.
   */
  private readContainer(
    block: CompositeBlock,
    read: (key: string) => CasTokens,
    path: string,
  ): ContainerContent | undefined {
    const { text, elements } = block;
    const bigOperator = bigOperators.get(text);
    if (bigOperator) {
      return {
        groupType: "big-operator",
        funcName: bigOperator,
        // The editor names its elements the other way round.
        from: read("to"),
        to: read("from"),
      };
    }
    const intCount = integralCounts.get(text);
    if (intCount) return { groupType: "integral", intCount, from: read("to"), to: read("from") };
    if (limits.has(text)) return { groupType: "limit", from: this.readApproach(block, path) };
    switch (text) {
      case "\\power-index":
      case "\\power":
      case "\\index":
        // Spaces are taken out of the power, so that an empty list means there is none and "−1" is
        // exactly two tokens.
        return {
          groupType: "power-index",
          power: read("powerValue").filter(({ type }) => type !== "space-token"),
          // Read on demand, since a subscript may be a mere label: it can throw only where
          // somebody needs it as a formula.
          readIndex: () => read("indexValue"),
          indexRaw: elements.indexValue,
        };
      case "\\frac":
      case "\\dfrac":
      case "\\tfrac":
      case "\\cfrac":
        return { groupType: "frac", enumerator: read("value"), denominator: read("sub1") };
      case "\\sqrt":
        // Without an order of the root, its list is empty.
        return { groupType: "sqrt", base: read("value"), root: read("sub1") };
      case "\\binom":
        return { groupType: "binom", top: read("0_0"), bottom: read("1_0") };
      case "\\cases":
        return { groupType: "cases", cells: this.readCells(block, "cases") };
      case "\\plot-cases":
        return { groupType: "cases", cells: this.readComparisons(block) };
      case "\\array": {
        const cells = this.readCells(block, "matrix");
        const tokens = cells.flat().flatMap((cell) => cell.tokens);
        // Comparisons inside a fraction or another container don't count, as they are hidden in
        // its token.
        const isMatrix = tokens.every(({ type }) => type !== "relation-token");
        return isMatrix ? { groupType: "matrix", cells } : undefined;
      }
      default:
        return matrices.has(text)
          ? {
              groupType: "matrix",
              cells: this.readCells(block, "matrix"),
              isDeterminant: text === "\\vmatrix" || ("bracket" in block && block.bracket === "|"),
            }
          : undefined;
    }
  }

  /** Only here an arrow means something. It is a block, since it can carry text. */
  private readApproach(block: CompositeBlock, path: string): CasTokens {
    const lines = block.elements.to?.lines ?? [];
    // Only arrows directly in this element are replaced. One inside a nested block goes through
    // parseComposite and is refused there.
    return lines.flatMap(({ blocks }, lineIndex) =>
      blocks.flatMap(
        (inner, index): CasTokens =>
          inner.text === "\\rightarrow"
            ? [{ type: "relation-token", op: "→" }]
            : this.parseBlock(inner, `${path}.to.lines[${lineIndex}].blocks[${index}]`),
      ),
    );
  }

  /** Of a function in pieces: the value, and two cells with the comparison between them. */
  private readComparisons(block: CompositeBlock): TokenCell[][] {
    // Three columns become the two of \cases: x², x and 0 with ">" give "x²" and "x > 0". The sign
    // is kept at the element of the first column.
    return this.readCells(block, "cases").map(([value, left, right], row) => {
      const { comparison = ">" } = block.elements[tabularKeys.getKeyFromRowCol(row, 0)] as {
        readonly comparison?: string;
      };
      const [before, after] = [left?.tokens ?? [], right?.tokens ?? []];
      return [value as TokenCell, { tokens: [...before, ...readText(comparison), ...after] }];
    });
  }

  /** The set of the equations that stand one below the other, whose columns end at signs. Other rows of
   * comparisons may be the cases of a function. */
  private readEquations(block: CompositeBlock): CasTokens | undefined {
    // Without spaces, a sign at the edge of a cell is really its first or last token.
    const rows = this.readCells(block, "equations")
      .map((cells) =>
        cells.map(({ tokens }) => tokens.filter(({ type }) => type !== "space-token")),
      )
      .filter((cells) => cells.flat().length > 0);
    const isInside = ({ type }: CasToken, index: number, cell: CasTokens) =>
      type === "relation-token" && index > 0 && index < cell.length - 1;
    // The cells "x" and "= 2" make an equation. "x²" and "x > 0" don't, because the second cell
    // has its comparison inside, as a condition has.
    const areEquations = rows.every(
      ([first = [], ...others]) =>
        [first, ...others].flat().some(({ type }) => type === "relation-token") &&
        !others.some((cell) => cell.some(isInside)),
    );
    if (!areEquations) return undefined;
    // Each row brings a comma in front, and the first is cut off again: { x = 1, y = 2 }.
    const equations = rows.flatMap((cells): CasTokens => [{ type: "coma-token" }, ...cells.flat()]);
    return [openBracket("{"), ...equations.slice(1), closeBracket("}")];
  }

  /**
   * The grid is always rectangular, with empty lists for empty cells. In messages, the path of a
   * cell starts anew at the given name.
   */
  private readCells(block: CompositeBlock, name: string): TokenCell[][] {
    const { row: rows = 0, column: columns = 0 } = block;
    return Array.from({ length: rows }, (_, row) =>
      Array.from({ length: columns }, (_, column) => {
        const key = tabularKeys.getKeyFromRowCol(row, column);
        return { tokens: this.getTokensFromElement(block, key, `${name}[${row},${column}]`) };
      }),
    );
  }

  /**
   * A missing element gives an empty list. Lines are joined without any token between them.
   */
  private getTokensFromElement(block: CompositeBlock, key: string, path: string): CasTokens {
    const editor: EditorModel | undefined = block.elements[key];
    return (editor?.lines ?? []).flatMap((line, lineIndex) =>
      line.blocks.flatMap((inner, index) =>
        this.parseBlock(inner, `${path}.${key}.lines[${lineIndex}].blocks[${index}]`),
      ),
    );
  }
}

/** Beside a decimal point, the comma of 250{,}000 stands between thousands. As a decimal comma it would
 * make a thousandth of the number. */
function refuseUnclearCommas(blocks: CasBlocks) {
  const texts: string[] = [];
  blockContents.visitBlocks(modelFactory.createEditorWithSingleLineBlocks(blocks), ({ text }) => {
    texts.push(text);
  });
  // The space keeps digits of neighbouring blocks from growing into one number.
  const text = texts.join(" ");
  // Groups of exactly three digits behind one to three others, without a leading zero: "250,000"
  // is found, "0,250" and "1,2345" are not. It throws only if a decimal point occurs too.
  const [number] = /(?<!\d)[1-9]\d{0,2}(,\ufe00\d{3})+(?!\d)/.exec(text) ?? [];
  if (number && /\.\d/.test(text)) throw new Error(`Unclear comma:${number}`);
}

function textOf(editor: EditorModel | undefined): string {
  return (editor?.lines ?? []).flatMap(({ blocks }) => blocks.map(({ text }) => text)).join("");
}

/** They only hold a formula together. */
const groups: ReadonlyMap<string, string> = new Map([
  ["\\group", "value"],
  ["\\inline-math", "mathValue"],
  ["\\math-container", "mathValue"],
]);

/**
 * As it never returns, callers can use it in place of a value.
 */
function unsupportedBlock({ text, type }: Block, path: string): never {
  throw new Error(
    "Unsupported Tolvane block for SymPy conversion at " +
      `${path}: text="${text}", type="${type ?? "text"}"`,
  );
}

const blackboardSets: ReadonlyMap<string, string> = new Map([
  ["N", "Naturals"],
  ["Z", "Integers"],
  ["Q", "Rationals"],
  ["R", "Reals"],
  ["C", "Complexes"],
  ["U", "UniversalSet"],
]);

const matrices: ReadonlySet<string> = new Set([
  ...["\\pmatrix", "\\matrix", "\\bmatrix", "\\Bmatrix", "\\vmatrix", "\\Vmatrix"],
  "\\smallmatrix",
]);

const equationRows: ReadonlySet<string> = new Set([
  ...["\\align", "\\aligned", "\\array", "\\gathered"],
]);

const bigOperators: ReadonlyMap<string, BigOperatorName> = new Map([
  ["\\sum", "__summation"],
  ["\\prod", "__product"],
  ["\\coprod", "__product"],
  ["\\bigcup", "__big_union"],
  ["\\bigcap", "__big_intersection"],
  ["\\bigvee", "__big_or"],
  ["\\bigwedge", "__big_and"],
]);

/**
 * An integral around a closed curve or surface counts like the ordinary one.
 */
const integralCounts: ReadonlyMap<string, number> = new Map([
  ["\\int", 1],
  ["\\oint", 1],
  ["\\iint", 2],
  ["\\oiint", 2],
  ["\\iiint", 3],
  ["\\oiiint", 3],
]);

/**
 * Upper and lower limits become the same token as the plain limit.
 */
const limits: ReadonlySet<string> = new Set([
  ...["\\lim", "\\liminf", "\\limsup", "\\varliminf", "\\varlimsup"],
]);

/** What stands over or under the value is left out. */
const decorations: ReadonlySet<string> = new Set([
  ...["\\overset", "\\stackrel", "\\overbrace", "\\underset", "\\underbrace", "\\overunderset"],
]);

/** Other struck signs have no meaning here. */
function strike([token, ...others]: CasTokens): CasTokens | undefined {
  const op = token?.type === "relation-token" && others.length === 0 && struckSigns.get(token.op);
  return op ? [{ type: "relation-token", op }] : undefined;
}

const struckSigns: ReadonlyMap<string, string> = new Map([
  ["=", "≠"],
  ["≡", "≢"],
]);

/** A word in a formula is one name, unless it says how the formula is meant. It may end a sentence. */
function readWords(text: string): CasTokens | undefined {
  const words = text.trim().replace(/[.,;]$/, "");
  // At least two letters are needed, so a single unit letter gets its quoted name in readUpright
  // instead.
  if (!/^\p{L}[\p{L}\s-]*\p{L}$/u.test(words)) return undefined;
  const operator = wordOperators.get(words);
  if (operator) return [{ type: "infix-func-token", op: operator }];
  // Quotes mark a name that is neither function nor constant, so "speed" stays one variable.
  const isKnown =
    /^(if|for|when|otherwise|else)$/.test(words) ||
    functionNames.has(words) ||
    sympyConstantNames.has(words);
  return [
    isKnown
      ? { type: "text-token", text: words, isUpright: true }
      : { type: "encoded-var-token", name: `"${words}"` },
  ];
}

const wordOperators: ReadonlyMap<string, InfixOperator> = new Map([
  ["and", "∧"],
  ["und", "∧"],
  ["or", "∨"],
  ["oder", "∨"],
]);
