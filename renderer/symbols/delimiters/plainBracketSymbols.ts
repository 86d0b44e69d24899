/*
 * Offers six bracket commands through a single definition, each making a text block that holds
 * just the character.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { SymbolDefinition, SymbolInfo } from "../types.ts";

const plainBrackets = [
  ["\\lparenthesis", "("],
  ["\\rparenthesis", ")"],
  ["\\lbrace", "{"],
  ["\\rbrace", "}"],
  ["\\lbracket", "["],
  ["\\rbracket", "]"],
] as const;

/** Brackets as ordinary text, which never stretch. */
export const plainBracketSymbols: SymbolDefinition = {
  getSymbolInfo: () =>
    plainBrackets.map(([name, symbol]) => ({
      searchText: `${name} ${symbol}`,
      names: [name],
      symbol,
      forceCreateModel: true,
    })),
  // The chosen info tells which bracket is meant; without one the block's text is empty.
  getModel: (info?: SymbolInfo) => modelFactory.createTextBlock(info?.symbol ?? ""),
};
