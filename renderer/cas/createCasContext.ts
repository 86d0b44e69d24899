/*
 * Gathers from the symbol registry what the worker needs to read a formula: the names of upright
 * functions, joined without duplicates to a fixed list of extra ones, and a table from letter
 * commands to their characters. Names leave here without the backslash.
 */
import { extraFuncNames } from "../../workers/typed-math/extraFuncNames.ts";
import type { SymbolRegistry } from "../symbols/symbolRegistry.ts";
import type { CasContext } from "./types.ts";

type Registry = Pick<
  SymbolRegistry,
  "getAllSymbols" | "getAllTextSymbols" | "getCustomSymbolComponent"
>;

/** What the worker has to know of the editor's symbols. */
export function createCasContext(registry: Registry): CasContext {
  return {
    constantTextFuncs: [...new Set([...findFunctionNames(registry), ...extraFuncNames])],
    symbolLatexNames: Object.fromEntries(findLetterNames(registry)),
  };
}

function findFunctionNames(registry: Registry): readonly string[] {
  return registry.getAllSymbols().flatMap(({ type, names: [name = ""] }) => {
    // Just the first name of a symbol is looked at.
    if (type !== "composite") return [];
    const definition = registry.getCustomSymbolComponent(name);
    return definition?.isConstantText && definition.isOperatorName ? [name.slice(1)] : [];
  });
}

function findLetterNames(registry: Registry): readonly (readonly [name: string, sign: string])[] {
  return registry
    .getAllTextSymbols()
    .filter(({ category }) => category === "A")
    .flatMap(({ names, symbol = "" }) =>
      names.filter(isPlainCommand).map((name) => [name.slice(1), symbol] as const),
    );
}

function isPlainCommand(name: string): boolean {
  // Lets "\pi" through, but not "\a", since two signs must follow the backslash, nor a name with
  // braces.
  return /^\\[^{}]{2,}$/.test(name);
}
