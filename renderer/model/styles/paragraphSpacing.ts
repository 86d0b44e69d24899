// Extra space above and below text lines, in em of the line's font size. The gap between two lines
// is the larger of the upper one's space below and the lower one's space above, never their sum.
import type {
  LineModel,
  PageSettings,
  ParagraphSettings,
  ParagraphSpacing,
} from "../records/types.ts";

/** "none": headings, and anything that is not text. */
export type SpacingKind = "rootLevel" | "nestedLevel" | "listItem" | "none";

export interface SpacingKindInfo {
  readonly isRoot?: boolean | undefined;
  readonly isSection?: boolean | undefined;
  readonly isListItem?: boolean | undefined;
  readonly nonText?: boolean | undefined;
}

/** Top and bottom margin of one line. Equal pairs are one record. */
export interface ResolvedParagraphSpacing {
  readonly beforeSpacingSet: number;
  readonly afterSpacingSet: number;
}

/** Stored records may lack a member, which counts as 0. */
type Spacing = Partial<ParagraphSpacing> | null | undefined;
type SettingsWithParagraph = Pick<PageSettings, "paragraph">;

const defaultParagraphSpacing: ParagraphSpacing = { before: 0, after: 0 };
const defaultParagraph: ParagraphSettings = {
  listItem: defaultParagraphSpacing,
  nestedLevel: defaultParagraphSpacing,
  rootLevel: defaultParagraphSpacing,
};

const spacingResolvedCache = new Map<string, ResolvedParagraphSpacing>();

export const paragraphSpacing = {
  defaultParagraphSpacing,
  defaultParagraph,

  getParagraphSpacingType(info: SpacingKindInfo): SpacingKind {
    if (info.isSection || info.nonText) return "none";
    if (info.isListItem) return "listItem";
    return info.isRoot ? "rootLevel" : "nestedLevel";
  },

  hasAnyParagraphSpacingSet({ paragraph }: SettingsWithParagraph): boolean {
    if (!paragraph || paragraph === defaultParagraph) return false;
    return [paragraph.rootLevel, paragraph.nestedLevel, paragraph.listItem].some(anySpacingSet);
  },

  anySpacingResolvedSet: (resolved: ResolvedParagraphSpacing | null | undefined): boolean =>
    !!resolved && (!!resolved.beforeSpacingSet || !!resolved.afterSpacingSet),

  extractParagraphSpacing: (
    settings: SettingsWithParagraph,
    info: SpacingKindInfo,
  ): ParagraphSpacing =>
    paragraphSpacing.hasAnyParagraphSpacingSet(settings)
      ? paragraphSpacing.extractParagraphSpacingFromKey(
          settings,
          paragraphSpacing.getParagraphSpacingType(info),
        )
      : defaultParagraphSpacing,

  extractParagraphSpacingFromKey: (
    settings: SettingsWithParagraph,
    kind: SpacingKind,
  ): ParagraphSpacing => (kind !== "none" && settings.paragraph?.[kind]) || defaultParagraphSpacing,

  /** The line's own spacing holds over the page settings. */
  extractSpacing(
    line: LineModel,
    settings: SettingsWithParagraph,
    isRoot: boolean,
  ): ParagraphSpacing {
    const listType = line.style?.listType;
    const isSection = listType === "section";
    return (
      line.style?.pSpacing ??
      paragraphSpacing.extractParagraphSpacing(settings, {
        isRoot,
        isSection,
        isListItem: !!listType && listType !== "none" && !isSection,
      })
    );
  },

  /** One step of the walk over an area's lines: `nextSpacing` is the next step's `current`. */
  resolveCurrentLineMarginForSpacing(
    previous: Spacing,
    current: Spacing,
    nextLine: LineModel | undefined,
    settings: SettingsWithParagraph,
    isRoot: boolean,
  ) {
    const next = nextLine && paragraphSpacing.extractSpacing(nextLine, settings, isRoot);
    return paragraphSpacing.runSpacing(previous, current, next, !!nextLine);
  },

  runSpacing<T extends Spacing>(previous: Spacing, current: Spacing, next: T, hasNext: boolean) {
    const before = Math.max(previous?.after ?? 0, current?.before ?? 0) || 0;
    const after = hasNext ? 0 : (current?.after ?? 0);
    return { resolvedSpacing: internResolvedSpacing(before, after), nextSpacing: next };
  },
};

function anySpacingSet(spacing: Spacing): boolean {
  return !!spacing && (!!spacing.before || !!spacing.after);
}

function internResolvedSpacing(before: number, after: number): ResolvedParagraphSpacing {
  const key = `${before}-${after}`;
  let resolved = spacingResolvedCache.get(key);
  if (!resolved) {
    resolved = { beforeSpacingSet: before, afterSpacingSet: after };
    spacingResolvedCache.set(key, resolved);
  }
  return resolved;
}
