import type { SymbolInfo } from "./types.ts";

const request = "open-settings";
let awaited: string | undefined;

/**
 * A footnote or an anchor that the user inserts by its name says nothing yet, so its settings open
 * at once. The definition remembers the block that it makes, and the block's view asks for it. Cancel
 * takes most of these back, see `takeBackInsertion` of their views.
 */
export const settingsOnMount = {
  withRequest: (info: SymbolInfo): SymbolInfo => ({ ...info, customData: request }),

  remember<B extends { readonly id: string }>(block: B, info: SymbolInfo | undefined): B {
    if (info?.customData === request) awaited = block.id;
    return block;
  },

  take(blockId: string): boolean {
    if (awaited !== blockId) return false;
    awaited = undefined;
    return true;
  },
};
