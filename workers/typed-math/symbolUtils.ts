import { accentSuffixes } from "./accentSuffixes.ts";
import { sympyConstantNames, unicodeToPythonName } from "./sympyNames.ts";
import type { CasNode, CasTree, SymbolMap, VariableNode } from "./types.ts";

/** Names the variables of a program. SymPy shows a symbol under the name that it was given, so the
 * identifier only has to be valid and nobody else's. */
export const symbolUtils = {
  /** What a program declares, in the order in which it appears. */
  extractAllVarNames({ symbols }: CasTree, overrides: ReadonlySet<string>): SymbolMap {
    const variables = symbols
      .flatMap(findVariables)
      .filter((variable) => !symbolUtils.findConstant(variable, overrides));
    return mergeSymbolMaps(
      variables.map((variable) => new Map([[symbolName(variable), symbolText(variable)]])),
    );
  },

  /** What SymPy calls the constant that a letter is. With a subscript it is none: i₁ is a current. */
  findConstant({ indexStr, name }: VariableNode, overrides: ReadonlySet<string>) {
    const isVariable = indexStr !== undefined || overrides.has(name);
    return isVariable ? undefined : sympyConstantNames.get(name);
  },

  mergeSymbolMaps,
  symbolName,
  symbolText,
};

function findVariables(node: CasNode): readonly VariableNode[] {
  if (node.type === "var-symbol") return [node];
  if (node.kind === "container") {
    return node.args.flatMap(({ symbols }) => symbols.flatMap(findVariables));
  }
  return node.kind === "groupable" ? node.symbols.flatMap(findVariables) : [];
}

/** What SymPy calls it, and what results read again. */
function symbolText({ indexStr, name }: VariableNode): string {
  return indexStr === undefined ? name : `${name}|${indexStr}`;
}

function mergeSymbolMaps(maps: readonly SymbolMap[]): SymbolMap {
  return new Map(maps.flatMap((map) => [...map]));
}

function symbolName({ name, indexStr }: VariableNode): string {
  const identifier = toPythonIdentifier(name);
  if (indexStr === undefined) return identifier;
  const hash = hashCode(indexStr);
  const subscripts = subscriptsByHash.get(hash) ?? [];
  const known = subscripts.indexOf(indexStr);
  if (known < 0) subscriptsByHash.set(hash, [...subscripts, indexStr]);
  const ending = known < 0 ? subscripts.length : known;
  return `${identifier}_${hash}${ending > 0 ? `_${ending}` : ""}`;
}

/** Two subscripts may have the same hash, and must not become the same variable. */
const subscriptsByHash = new Map<number, readonly string[]>();

function toPythonIdentifier(name: string): string {
  const known = unicodeToPythonName.get(name);
  if (known) return known;
  if (validPythonIdent.test(name)) return name;
  const codes = Array.from(name, (character) => character.codePointAt(0)?.toString(16));
  return `u_${codes.join("_")}`;
}

/** A letter, with or without an accent. Generated programs use S and Q themselves. */
const validPythonIdent = new RegExp(
  `^(?![SQ]$)[A-Za-z](${[...accentSuffixes.values()].join("|")})?$`,
);

function hashCode(text: string): number {
  let hash = 0;
  for (let index = 0; index < text.length; index++) {
    hash = (Math.imul(31, hash) + text.charCodeAt(index)) | 0;
  }
  return Math.abs(hash);
}
