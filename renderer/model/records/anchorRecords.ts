import type { CompositeBlock } from "./types.ts";

export interface AnchorRefSettings {
  /** Anchors of one name are counted together. */
  readonly name?: string | undefined;
  /** "${count}" in it stands for the number. */
  readonly display?: string | undefined;
  /** Inside mathematics the block is set in the font of the text. */
  readonly useTextModeFont?: boolean | undefined;
  /** The anchor that a reference is to. */
  readonly refBlockId?: string | undefined;
  /** A reference shows what its anchor shows. */
  readonly useAnchorDisplay?: boolean | undefined;
}

/** An `\anchor-tag` or an `\anchor-tag-ref`. */
export interface AnchorBlock extends CompositeBlock {
  readonly refSettings?: AnchorRefSettings | undefined;
}

export interface ResolvedAnchor {
  readonly block: AnchorBlock;
  readonly resolvedDisplay: string;
}
