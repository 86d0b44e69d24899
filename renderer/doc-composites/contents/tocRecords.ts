import type {
  BlockStyle,
  CompositeBlock,
  LineModel,
  ParagraphSpacing,
} from "../../model/records/types.ts";

export type TocPartKey = "section-1" | "section-2" | "section-3" | "caption" | "toc-item";

/** How the entries of one kind look. Lengths are in em. */
export interface TocPartStyle extends BlockStyle {
  readonly startPaddingEm?: number | undefined;
  readonly prefixWidthEm?: number | undefined;
  readonly spacing?: ParagraphSpacing | undefined;
}

/** What a table of contents lists. Without a value the first five are on, three levels deep. */
export interface TocSettings {
  readonly pageNumberConnectLine?: boolean | undefined;
  readonly showPageNumberOnPrint?: boolean | undefined;
  readonly showSection?: boolean | undefined;
  readonly sectionLevel?: number | undefined;
  /** Of the font size. */
  readonly lineHeight?: number | undefined;
  readonly drawingCaption?: boolean | undefined;
  readonly imageCaption?: boolean | undefined;
  readonly tableCaption?: boolean | undefined;
  readonly showTocItem?: boolean | undefined;
  readonly style?: BlockStyle | undefined;
  readonly partStyle?: Partial<Readonly<Record<TocPartKey, TocPartStyle>>> | undefined;
}

export const emptyListHint = "The sections of the document will be listed here.";

export const tocDefaults = {
  pageNumberConnectLine: true,
  showPageNumberOnPrint: true,
  showSection: true,
  sectionLevel: 3,
  lineHeight: 1.4,
} satisfies TocSettings;

export interface TableOfContentBlock extends CompositeBlock {
  readonly tableOfContent?:
    | {
        readonly id: string;
        readonly lines: readonly LineModel[];
        /** The entries count as pages, to show how numbers look. */
        readonly isPreview?: boolean | undefined;
      }
    | undefined;
  readonly tocSettings?: TocSettings | undefined;
}

/** Begins an entry: its number, and the id of what it leads to. */
export interface PrefixBlock extends CompositeBlock {
  readonly prefixText?: string | undefined;
  readonly lineId?: string | undefined;
  readonly captionBlockId?: string | undefined;
  readonly tocBlockId?: string | undefined;
  readonly extraStyles?: { readonly widthEm?: number | undefined } | undefined;
}

export interface TocPageNumberBlock extends CompositeBlock {
  readonly disabled?: boolean | undefined;
  readonly placeholderText?: string | undefined;
}
