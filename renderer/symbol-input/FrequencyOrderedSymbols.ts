import type { SymbolInfo } from "../symbols/types.ts";

/** A list of symbols with the last choice on top and the others by how often they were chosen. */
export class FrequencyOrderedSymbols {
  private data: readonly SymbolInfo[];

  constructor(data: readonly SymbolInfo[]) {
    this.data = orderByFrequency(data);
  }

  getdata = (): readonly SymbolInfo[] => this.data;

  /** The symbol stays on top until another one is chosen. */
  sort(pinned: SymbolInfo): void {
    this.data = orderByFrequency(this.data, pinned);
  }
}

/** Symbols that were chosen equally often keep their order. */
function orderByFrequency(data: readonly SymbolInfo[], pinned?: SymbolInfo): readonly SymbolInfo[] {
  const keyOf = (info: SymbolInfo) => (info === pinned ? 999999 : (info.numberOfFrequency ?? 0));
  return [...data].sort((one, other) => keyOf(other) - keyOf(one));
}
