// Every symbol that the editor knows: the characters that have a command name, and the definitions
// of all other blocks. It is filled once at start and only read afterwards; look-ups are by map.

import { createZSpecMatcher } from "../model/edit/shortcutMatcher.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { setModelNeighbours } from "../model/records/modelNeighbours.ts";
import type { Block, ModelMeta } from "../model/records/types.ts";
import { sortDefinitions } from "./definitionOrder.ts";
import {
  type SpacingCategory,
  type SpacingLetter,
  spacingCategories,
} from "./spacingCategories.ts";
import { createTextSymbols } from "./textSymbols.ts";
import type { SymbolDefinition, SymbolInfo } from "./types.ts";

export class SymbolRegistry {
  private symbols: readonly SymbolInfo[] | undefined;
  private textSymbols: readonly SymbolInfo[] = [];
  private readonly symbolMap = new Map<string, SymbolInfo>();
  private readonly symbolMapByUnicodeChar = new Map<string, SymbolInfo>();
  private readonly customSymbolMap = new Map<string, SymbolDefinition>();

  /** The page entry hands over the definitions, which stand on higher floors. Only the first call
   * counts. */
  initAll(definitions: readonly SymbolDefinition[]): void {
    if (this.symbols) return;
    const start = performance.now();
    this.textSymbols = createTextSymbols();
    for (const info of this.textSymbols) {
      // A bar is also an opening and a closing one: the first record is the plain character.
      const symbol = info.symbol as string;
      if (!this.symbolMapByUnicodeChar.has(symbol)) this.symbolMapByUnicodeChar.set(symbol, info);
    }
    const symbols: SymbolInfo[] = [];
    for (const info of [...this.textSymbols, caretSign, underscoreSign, backSlashSign]) {
      this.add(info, symbols);
    }
    for (const { definition, infos } of sortDefinitions(definitions)) {
      for (const info of infos) {
        this.add(info, symbols);
        for (const name of info.names) this.customSymbolMap.set(name, definition);
      }
    }
    this.symbols = symbols;
    setModelNeighbours({
      getModelByName: (name) => this.getModelByName(name) ?? modelFactory.createComposite(name),
      getMetaDataByName: this.getMetaDataByName,
      createZSpecMatcher,
    });
    console.log("basic info init: ", performance.now() - start);
  }

  /** A definition takes the place of the character that bears its first name, so that \int stands
   * among the operators; the others follow behind the characters. */
  private add(info: SymbolInfo, symbols: SymbolInfo[]): void {
    const replaced = this.symbolMap.get(info.names[0] as string);
    for (const name of replaced?.names ?? []) {
      if (this.symbolMap.get(name) === replaced) this.symbolMap.delete(name);
    }
    info.id = replaced?.id ?? symbols.length;
    symbols[info.id] = info;
    for (const name of info.names) this.symbolMap.set(name, info);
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
