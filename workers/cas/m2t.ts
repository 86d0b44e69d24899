/*
 * Walks the editor's blocks and turns them into tokens. Plain text is read sign by sign, with
 * neighbouring signs joined on the way; brackets and commands are looked up in the tables at the
 * end; and fractions, powers, matrices and the like become one container token whose parts are
 * read by the same walk. A path is passed down so that an error can say where its block stands.
 * What has no meaning here throws instead of being skipped. After construction no state changes,
 * so one parse can't affect the next.
 */
import type { CasBlocks } from "../../renderer/cas/types.ts";
import { graphemeText } from "../../renderer/model/graphemeText.ts";
import { tabularKeys } from "../../renderer/model/tabularKeys.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  SingleBlock,
} from "../../renderer/model/types.ts";
import { accentSuffixes } from "./accentSuffixes.ts";
import { sympyConstantNames, sympyFunctionPaths, unicodeToPythonName } from "./sympyNames.ts";
import type {
  BigOperatorName,
  CasToken,
  CasTokens,
  ContainerContent,
  InfixOperator,
  TokenCell,
} from "./types.ts";

/** Reads editor mathematics into a flat list of tokens. It knows the document model and nothing of
 * Python; what stands behind it knows tokens only. */
export class MathTokenizer {
  private readonly constantTextFuncSet: ReadonlySet<string>;
  /** So that "arcsin(" isn't taken for "arc" and "sin(". */
  private readonly functionNames: readonly string[];

  /**
   * The set answers for commands such as \sin, the sorted copy for names typed as plain letters.
   */
  constructor(constantTextFuncSet: ReadonlySet<string>) {
    this.constantTextFuncSet = constantTextFuncSet;
    this.functionNames = [...constantTextFuncSet].sort((a, b) => b.length - a.length);
  }

  /**
   * Tokens are joined within one text block only: digits in two neighbouring blocks stay two
   * numbers.
   */
  parse(blocks: CasBlocks): CasTokens {
    return blocks.flatMap((block, index) => this.parseBlock(block, `blocks[${index}]`));
  }

  /** The path tells the user where a block stands that can't be read. */
  private parseBlock(block: Block, path: string): CasTokens {
    switch (block.type) {
      case undefined: {
        // The whole text must be one of the listed letters. Any other text in this style is read
        // like ordinary text.
        const set = block.style?.mathType === "\\mathbb" && blackboardSets.get(block.text);
        return set ? [{ type: "text-token", text: set }] : this.parseText(block.text);
      }
      case "single":
        return this.parseSingle(block, path);
      case "composite":
        return this.parseComposite(block, path);
      default:
        return unsupportedBlock(block, path);
    }
  }

  private parseText(text: string): CasTokens {
    const clusters = graphemeText.getGraphemeStringUncached(text);
    const tokens: CasToken[] = [];
    for (let index = 0; index < clusters.length; index++) {
      // The loop counts graphemes, so that a letter and its combining mark stay together, but
      // names are looked for in the raw string. The raw index connects the two.
      const rest = text.slice(clusters.rawIndexAt(index));
      const word = this.readWord(rest);
      if (word) {
        addToken(tokens, { type: "text-token", text: word });
        // The loop adds the last step itself: after "sin" at 0 the index is 2, and the next turn
        // reads the bracket at 3.
        index += word.length - 1;
      } else if (rest.startsWith("!=")) {
        // Must be tested before single signs, where "!" would be read as a factorial.
        addToken(tokens, { type: "relation-token", op: "!=" });
        index++;
      } else if (/^['′]/.test(rest)) addPrime(tokens);
      else addToken(tokens, readCharacter(clusters.charAt(index), tokens.at(-1)));
    }
    return tokens;
  }

  /** A constant of several letters, or a function name with its bracket right behind it. */
  private readWord(text: string): string | undefined {
    // Sign by sign, its last character would be split off as a number.
    if (text.startsWith("Naturals0")) return "Naturals0";
    // Without the bracket the same letters are read one by one, as variables may be.
    return this.functionNames.find((name) => text.startsWith(name) && text[name.length] === "(");
  }

  private parseSingle(block: SingleBlock, path: string): CasTokens {
    const { text } = block;
    if (text === "\\middle|") return [{ type: "bar-token" }];
    const namedBracket = namedBrackets.get(text);
    // The bar turns into a call, so |x| is read as abs(x). The matching right bar becomes the
    // closing bracket below.
    if (namedBracket) return [{ type: "name-token", text: namedBracket }, openBracket("(")];
    // Has to come after the named brackets, since "\left|" begins with "\left" as well and would
    // lose its meaning. Curly brackets stay what they are because they can hold a set; the other
    // kinds only group and become round.
    if (/^([({[]$|\\left)/.test(text))
      return [openBracket(/^(\\left\\?)?{$/.test(text) ? "{" : "(")];
    if (/^([)}\]]$|\\right)/.test(text)) {
      return [closeBracket(/^(\\right\\?)?}$/.test(text) ? "}" : ")")];
    }
    if (text === "\\to") return [{ type: "relation-token", op: "→" }];
    // An unknown command is an error, while other text in such a block is read like typed text.
    return text.startsWith("\\") ? unsupportedBlock(block, path) : this.parseText(text);
  }

  private parseComposite(block: CompositeBlock, path: string): CasTokens {
    const { text } = block;
    const read = (key: string) => this.getTokensFromElement(block, key, path);
    if (text === "\\middle|") return [{ type: "bar-token" }];
    // Containers are tried first; undefined means that the block is none, and the tests below go
    // on with it.
    const content = this.readContainer(block, read, path);
    if (content) return [{ type: "container-token", ...content }];
    if (text === "\\text") return read("textValue");
    if (decorations.has(text)) return read("value");
    if (text === "\\overline") {
      // Written as a call with brackets of its own, so that a sum under the line stays together.
      return [
        { type: "name-token", text: "conjugate" },
        openBracket("("),
        ...read("value"),
        closeBracket(")"),
      ];
    }
    const accent = accentSuffixes.get(text);
    if (accent) {
      const tokens = read("value");
      const [token] = tokens;
      // Over one run of letters the accent becomes part of the name. Over anything longer, such as
      // x + 1, the value is read without it.
      return tokens.length === 1 && token?.type === "text-token"
        ? [{ type: "encoded-var-token", name: token.text + accent }]
        : tokens;
    }
    // The arrow below a limit doesn't get here, because readApproach takes it out before.
    if (text === "\\sup" || text === "\\leftarrow" || text === "\\rightarrow") {
      throw new Error(`${text} notation is not supported for CAS computation`);
    }
    // \operatorname carries its name in its value and is checked against SymPy's functions; other
    // commands are their own name without the backslash.
    const name = text === "\\operatorname" ? textOf(block.elements.value) : text.slice(1);
    const isKnown = text === "\\operatorname" ? sympyFunctionPaths : this.constantTextFuncSet;
    return isKnown.has(name) ? [{ type: "name-token", text: name }] : unsupportedBlock(block, path);
  }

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
        // All three commands give the same container. A part that the block doesn't have is read
        // as an empty list, so the reader of the tokens can tell a power from an index.
        return {
          groupType: "power-index",
          power: read("powerValue"),
          // Read only on demand, with the raw element offered beside it: an index that can't be
          // read as mathematics throws only if somebody asks for its tokens.
          readIndex: () => read("indexValue"),
          indexRaw: elements.indexValue,
        };
      case "\\frac":
      case "\\dfrac":
      case "\\tfrac":
      case "\\cfrac":
        return { groupType: "frac", enumerator: read("value"), denominator: read("sub1") };
      case "\\sqrt":
        return { groupType: "sqrt", base: read("value"), root: read("sub1") };
      case "\\binom":
        return { groupType: "binom", top: read("0_0"), bottom: read("1_0") };
      case "\\cases":
        return { groupType: "cases", cells: this.readCells(block, "cases") };
      default:
        return matrices.has(text)
          ? { groupType: "matrix", cells: this.readCells(block, "matrix") }
          : undefined;
    }
  }

  /** Only here an arrow means something. It is a block, since it can carry text. */
  private readApproach(block: CompositeBlock, path: string): CasTokens {
    // The blocks are walked here and not through getTokensFromElement, which would pass the arrow
    // on to parseComposite and fail. "x → 0" gives x, the arrow and 0.
    const lines = block.elements.to?.lines ?? [];
    return lines.flatMap(({ blocks }, lineIndex) =>
      blocks.flatMap(
        (inner, index): CasTokens =>
          inner.text === "\\rightarrow"
            ? [{ type: "relation-token", op: "→" }]
            : this.parseBlock(inner, `${path}.to.lines[${lineIndex}].blocks[${index}]`),
      ),
    );
  }

  private readCells(block: CompositeBlock, name: string): TokenCell[][] {
    // A block without a size has no cells.
    const { row: rows = 0, column: columns = 0 } = block;
    return Array.from({ length: rows }, (_, row) =>
      Array.from({ length: columns }, (_, column) => {
        const key = tabularKeys.getKeyFromRowCol(row, column);
        // The path starts afresh at the cell, so an error names it as "matrix[1,0]", counted from
        // zero.
        return { tokens: this.getTokensFromElement(block, key, `${name}[${row},${column}]`) };
      }),
    );
  }

  private getTokensFromElement(block: CompositeBlock, key: string, path: string): CasTokens {
    const editor: EditorModel | undefined = block.elements[key];
    // A missing element gives no tokens and no error, as for a root without a degree. Several
    // lines are read one behind the other with nothing between them.
    return (editor?.lines ?? []).flatMap((line, lineIndex) =>
      line.blocks.flatMap((inner, index) =>
        this.parseBlock(inner, `${path}.${key}.lines[${lineIndex}].blocks[${index}]`),
      ),
    );
  }
}

function textOf(editor: EditorModel | undefined): string {
  return (editor?.lines ?? []).flatMap(({ blocks }) => blocks.map(({ text }) => text)).join("");
}

function openBracket(text: string): CasToken {
  return { type: "bracket-token", state: "open", text };
}

function closeBracket(text: string): CasToken {
  return { type: "bracket-token", state: "close", text };
}

/** Brackets that do something to what they hold. */
const namedBrackets: ReadonlyMap<string, string> = new Map([
  ["\\left|", "abs"],
  ["\\left\\lfloor", "floor"],
  ["\\left\\lceil", "ceiling"],
]);

/**
 * It returns never, so callers can use it in place of a value. A block without a type is reported
 * as text.
 */
function unsupportedBlock({ text, type }: Block, path: string): never {
  throw new Error(
    "Unsupported Tolvane block for SymPy conversion at " +
      `${path}: text="${text}", type="${type ?? "text"}"`,
  );
}

/** Neighbouring letters make one word, neighbouring digits one number. */
function addToken(tokens: CasToken[], token: CasToken) {
  // Joins by replacing the last token: "1" and "2" become "12", "<" and "=" become "<=". A space
  // in between prevents this, so "1 2" stays two numbers; of several spaces in a row one is kept.
  const last = tokens.at(-1);
  if (last?.type === "text-token" && token.type === "text-token") {
    tokens[tokens.length - 1] = { ...last, text: last.text + token.text };
  } else if (last?.type === "number-token" && token.type === "number-token") {
    tokens[tokens.length - 1] = { ...last, text: last.text + token.text };
  } else if (
    (last?.type === "op-token" && token.type === "op-token") ||
    (last?.type === "relation-token" && token.type === "relation-token")
  ) {
    tokens[tokens.length - 1] = { ...last, op: last.op + token.op };
  } else if (last?.type !== "space-token" || token.type !== "space-token") tokens.push(token);
}

/** A prime belongs to the letter before it: xy′ is x times y′. */
function addPrime(tokens: CasToken[]) {
  const last = tokens.pop();
  // A second prime finds the name made by the first: y″ typed as two primes becomes "yprimeprime".
  if (last?.type === "encoded-var-token") {
    tokens.push({ ...last, name: `${last.name}prime` });
    return;
  }
  // A prime needs a letter right before it. After a number, a bracket, a space or nothing at all
  // it is refused.
  if (last?.type !== "text-token") throw new Error("Unsupported operation:′");
  const clusters = graphemeText.getGraphemeStringUncached(last.text);
  // Of "xy" the x goes back as text and only the y takes the prime. Cutting by graphemes keeps an
  // accent with its letter.
  const before = clusters.substring(0, clusters.length - 1);
  if (before) tokens.push({ ...last, text: before });
  tokens.push({ type: "encoded-var-token", name: `${clusters.charAt(clusters.length - 1)}prime` });
}

/**
 * The token before is needed for the point alone. Signs that look different but mean the same are
 * made equal first, so the tests below know one form of each.
 */
function readCharacter(character: string, last: CasToken | undefined): CasToken {
  const sign = sameSigns.get(character) ?? character;
  if (/^\s/.test(sign)) return { type: "space-token" };
  if (/^[0-9]$/.test(sign)) return { type: "number-token", text: sign };
  if (sign === ".") {
    // The point joins the number before it: "3.1" is one token, but ".5" and the second point of
    // "3.1.4" throw.
    if (last?.type === "number-token" && !last.text.includes(".")) {
      return { type: "number-token", text: "." };
    }
    throw new Error('Unexpected "." character');
  }
  if (/^[-+*/×]$/.test(sign)) return { type: "op-token", op: sign };
  if (/^[=<>≤≥≠→]$/.test(sign)) return { type: "relation-token", op: sign };
  // The cast relies on this list, so a sign added here must also belong to InfixOperator.
  if (/^[∧∨⇒⇔⊻∈∪∩∖]$/.test(sign)) return { type: "infix-func-token", op: sign as InfixOperator };
  if (/^[({[]$/.test(sign)) return openBracket(sign);
  if (/^[)}\]]$/.test(sign)) return closeBracket(sign);
  if (sign === ",") return { type: "coma-token" };
  if (sign === "|") return { type: "bar-token" };
  if (sign === "!") return { type: "factorial-token" };
  if (sign === "¬") return { type: "name-token", text: "Not" };
  // Has to stay behind the tests above, since "+" and "=" are mathematical symbols too and would
  // be refused here.
  if (isOtherOperator(sign)) throw new Error(`Unsupported operation:${sign}`);
  // Set names that sameSigns puts in, such as "Reals", also end here, because the tests above look
  // for single signs.
  return { type: "text-token", text: sign };
}

/** What the editor makes of typed signs, and what its menus insert, beside the plain character. */
const sameSigns: ReadonlyMap<string, string> = new Map([
  ["−", "-"],
  ["⋅", "*"],
  ["·", "*"],
  ["∗", "*"],
  ["÷", "/"],
  ["∕", "/"],
  ["≡", "="],
  ["⩽", "≤"],
  ["⩾", "≥"],
  ["⟹", "⇒"],
  ["⟺", "⇔"],
  ["ℕ", "Naturals"],
  ["ℤ", "Integers"],
  ["ℚ", "Rationals"],
  ["ℝ", "Reals"],
  ["ℂ", "Complexes"],
  ["∅", "EmptySet"],
]);

/**
 * The names are those that sameSigns gives for ℕ, ℤ, ℚ, ℝ and ℂ, so a styled R and a typed ℝ
 * become the same token.
 */
const blackboardSets: ReadonlyMap<string, string> = new Map([
  ["N", "Naturals"],
  ["Z", "Integers"],
  ["Q", "Rationals"],
  ["R", "Reals"],
  ["C", "Complexes"],
  ["U", "UniversalSet"],
]);

/** As a letter, the sign of a ± b would become a third variable. */
function isOtherOperator(sign: string): boolean {
  // Refuses mathematical, currency and modifier symbols and punctuation, unless SymPy's tables
  // have a name for the sign.
  return (
    /^[\p{Sm}\p{Sc}\p{Sk}\p{P}]/u.test(sign) &&
    !unicodeToPythonName.has(sign) &&
    !sympyConstantNames.has(sign)
  );
}

const matrices: ReadonlySet<string> = new Set([
  ...["\\pmatrix", "\\matrix", "\\bmatrix", "\\Bmatrix", "\\vmatrix", "\\Vmatrix"],
  "\\smallmatrix",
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
 * Counts the integral signs; a closed integral is read like the open one with as many signs.
 */
const integralCounts: ReadonlyMap<string, number> = new Map([
  ["\\int", 1],
  ["\\oint", 1],
  ["\\iint", 2],
  ["\\oiint", 2],
  ["\\iiint", 3],
  ["\\oiiint", 3],
]);

const limits: ReadonlySet<string> = new Set([
  ...["\\lim", "\\liminf", "\\limsup", "\\varliminf", "\\varlimsup"],
]);

/** What stands over or under the value is left out. */
const decorations: ReadonlySet<string> = new Set([
  ...["\\overset", "\\stackrel", "\\overbrace", "\\underset", "\\underbrace", "\\overunderset"],
  "\\not",
]);
