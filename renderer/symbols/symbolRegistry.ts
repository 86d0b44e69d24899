// Every symbol that the editor knows: the characters that have a command name, and the definitions
// of all other blocks. It is filled once at start and only read afterwards; look-ups are by map.
import { modelFactory } from "../model/modelFactory.ts";
import { setModelNeighbours } from "../model/modelNeighbours.ts";
import { createZSpecMatcher } from "../model/shortcutMatcher.ts";
import type { Block } from "../model/types.ts";
import { sortDefinitions } from "./definitionOrder.ts";
import {
  type SpacingCategory,
  type SpacingLetter,
  spacingCategories,
} from "./spacingCategories.ts";
import { createTextSymbols } from "./textSymbols.ts";
import type { ModelMeta, SymbolDefinition, SymbolInfo } from "./types.ts";

export class SymbolRegistry {
  private symbols: readonly SymbolInfo[] | undefined;
  private textSymbols: readonly SymbolInfo[] = [];
  private symbolMap: ReadonlyMap<string, SymbolInfo> = new Map();
  private symbolMapByUnicodeChar: ReadonlyMap<string, SymbolInfo> = new Map();
  private customSymbolMap: ReadonlyMap<string, SymbolDefinition> = new Map();

  /** The page entry hands over the definitions, which stand on higher floors. Only the first call
   * counts. */
  initAll(definitions: readonly SymbolDefinition[]): void {
    if (this.symbols) return;
    const start = performance.now();
    const registered = sortDefinitions(definitions);
    const definedSymbols = registered.flatMap(({ infos }) => infos);
    this.customSymbolMap = new Map(
      registered.flatMap(({ definition, infos }) =>
        infos.flatMap(({ names }) => names.map((name) => [name, definition] as const)),
      ),
    );
    this.textSymbols = createTextSymbols();
    // A bar is also an opening and a closing one: the first record is the plain character.
    this.symbolMapByUnicodeChar = new Map(
      this.textSymbols.map((info) => [info.symbol as string, info] as const).reverse(),
    );
    this.symbols = mergeSymbols(this.textSymbols, definedSymbols);
    this.symbolMap = mapByName(this.symbols, new Set(definedSymbols));
    setModelNeighbours({
      getModelByName: (name) => this.getModelByName(name) ?? modelFactory.createComposite(name),
      getMetaDataByName: this.getMetaDataByName,
      createZSpecMatcher,
    });
    console.log("basic info init: ", performance.now() - start);
  }

  /** In the order of palette and suggestion lists. The records are shared: who adds fields copies
   * one first. */
  getAllSymbols = (): readonly SymbolInfo[] => this.symbols ?? [];
  getAllTextSymbols = (): readonly SymbolInfo[] => this.textSymbols;
  getByName = (name: string): SymbolInfo | undefined => this.symbolMap.get(name);

  /** The definition that owns a block, by the block's text. */
  getCustomSymbolComponent = (text: string): SymbolDefinition | undefined =>
    this.customSymbolMap.get(text);
  getMetaDataByName = (name: string): ModelMeta | undefined =>
    this.customSymbolMap.get(name)?.getModelMeta?.();

  /** A new block in its plain form, with fresh ids at every call: an arrow without labels, the
   * stretchy delimiter for "(", a text block for a character. */
  getModelByName(name: string): Block | undefined {
    const info = this.getByName(name);
    return info && this.getModelByInfo(info);
  }

  /** The definition gets the record with what the caller has added to it. */
  getModelByInfo(info: SymbolInfo): Block | undefined {
    const definition = info.type && this.customSymbolMap.get(info.names[0] as string);
    if (definition) return definition.getModel?.(info);
    return info.symbol ? modelFactory.createTextBlock(info.symbol) : undefined;
  }

  /** How LaTeX writes the character in mathematics, when not as itself. */
  getLatexTextCommandFromUnicode(character: string): string | undefined {
    const name = this.symbolMapByUnicodeChar.get(character)?.names[0];
    return name === character ? undefined : name;
  }

  categoryByUnicodeChar(character: string): SpacingCategory {
    if (character === "-") return "Vary";
    if (character === ":") return "Binary";
    const letter = this.symbolMapByUnicodeChar.get(character)?.category ?? "N";
    return spacingCategories[letter as SpacingLetter];
  }
}

export const symbolRegistry = new SymbolRegistry();

/** Signs that are typed as commands, or would open a command, and are inserted as text. */
export const dollarSign: SymbolInfo = createSign("$", ["\\$"], "$ dollar");
export const backSlashSign: SymbolInfo = createSign("\\", ["\\backslash", "\\\\"], "\\ back slash");
const caretSign = createSign("^", ["\\caret", "\\^"], "^ caret");
const underscoreSign = createSign("_", ["\\underscore", "\\_"], "_ underscore");

function createSign(symbol: string, names: readonly string[], searchText: string): SymbolInfo {
  return { symbol, names, searchText, forceCreateModel: true };
}

/** A definition takes the place of the character that bears its first name, so that \int stands
 * among the operators; the others follow behind the characters. */
function mergeSymbols(
  textSymbols: readonly SymbolInfo[],
  definedSymbols: readonly SymbolInfo[],
): readonly SymbolInfo[] {
  const merged: SymbolInfo[] = [];
  const placesByName = new Map<string, number>();
  const put = (info: SymbolInfo, place: number) => {
    for (const name of merged[place]?.names ?? []) {
      if (placesByName.get(name) === place) placesByName.delete(name);
    }
    for (const name of info.names) if (!placesByName.has(name)) placesByName.set(name, place);
    merged[place] = info;
  };
  for (const info of [...textSymbols, caretSign, underscoreSign, backSlashSign]) {
    put(info, merged.length);
  }
  for (const info of definedSymbols) {
    put(info, placesByName.get(info.names[0] as string) ?? merged.length);
  }
  merged.forEach((info, index) => {
    info.id = index + 1;
  });
  return merged;
}

/** Where a character and a definition share a name, such as "(", the definition has it. */
function mapByName(
  symbols: readonly SymbolInfo[],
  defined: ReadonlySet<SymbolInfo>,
): ReadonlyMap<string, SymbolInfo> {
  const map = new Map<string, SymbolInfo>();
  for (const info of symbols) {
    for (const name of info.names) {
      if (defined.has(info) || !map.has(name)) map.set(name, info);
    }
  }
  return map;
}
