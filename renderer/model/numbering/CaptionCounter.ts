import { captionModels } from "../records/captionModels.ts";
import type { CaptionInfo, CaptionKind, CaptionResolution } from "../records/captionRecords.ts";
import type { PageSettings } from "../records/types.ts";
import { countTemplate } from "./countTemplate.ts";
import type { GetPrefix, SectionPrefixLevel } from "./sectionPrefix.ts";

interface SectionRule {
  readonly level: SectionPrefixLevel;
  readonly restarts: boolean;
}

const sectionRules: Readonly<Record<string, SectionRule | undefined>> = {
  section: { level: 1, restarts: false },
  subsection: { level: 2, restarts: false },
  subsubsection: { level: 3, restarts: false },
  "section-rs": { level: 1, restarts: true },
  "subsection-rs": { level: 2, restarts: true },
  "subsubsection-rs": { level: 3, restarts: true },
};

/** The captions that are counted together. */
interface Sequence {
  readonly rule: SectionRule | undefined;
  count: number;
  prefix: string;
}

const kinds = ["diagram", "image", "table"] as const;

/** Counts the captions of images, tables and diagrams. Kinds can share one sequence, and do so by
 * themselves when they have one name and no rule: there is one "Figure 1". */
export class CaptionCounter {
  private readonly settings: PageSettings;
  private readonly sequences: Readonly<Record<CaptionKind, Sequence>>;

  constructor(settings: PageSettings) {
    this.settings = settings;
    const sequences = new Map<CaptionKind, Sequence>();
    const getSequence = (kind: CaptionKind): Sequence => {
      const first = this.findFirst(kind);
      const rule = sectionRules[this.getRule(first)];
      const sequence = sequences.get(first) ?? { rule, count: 0, prefix: "" };
      sequences.set(first, sequence);
      return sequence;
    };
    this.sequences = {
      diagram: getSequence("diagram"),
      image: getSequence("image"),
      table: getSequence("table"),
    };
  }

  /** What the next caption shows in front of its text. */
  next(kind: CaptionKind, info: CaptionInfo | undefined, getPrefix: GetPrefix): CaptionResolution {
    const sequence = this.sequences[kind];
    const { rule } = sequence;
    const prefix = rule ? getPrefix(rule.level) : "";
    if (rule?.restarts && prefix !== sequence.prefix) sequence.count = 0;
    sequence.prefix = prefix;
    if (info?.resetAtNumber) sequence.count = info.resetAtNumber - 1;
    const count = `${prefix}${sequence.count + 1}`;
    const { display = "auto" } = info ?? {};
    const keepsNumber = typeof display === "object" && display?.type === "custom-ignore";
    if (!keepsNumber) sequence.count += 1;
    const name = captionModels.captionModelFromType(this.settings, kind)?.name ?? "";
    if (display === "auto") return { type: "auto", prefix: name, count };
    if (typeof display !== "object" || display === null) return { type: "missing" };
    return { type: "custom", prefixResolved: countTemplate.resolve(display.template ?? "", count) };
  }

  private getRule = (kind: CaptionKind): string =>
    captionModels.captionModelFromType(this.settings, kind)?.numeringType ?? "default";

  private findNamesake(kind: CaptionKind): CaptionKind | undefined {
    const getName = (other: CaptionKind) =>
      captionModels.captionModelFromType(this.settings, other)?.name?.trim();
    const name = this.getRule(kind) === "default" && getName(kind);
    return name
      ? kinds.find((other) => this.getRule(other) === "default" && getName(other) === name)
      : undefined;
  }

  /** A kind that shares with another one is counted with it, also over a third one. Where the
   * sharing goes round in a circle, each kind counts for itself. */
  private findFirst(kind: CaptionKind): CaptionKind {
    let first = kind;
    for (const _step of kinds) {
      const shared = kinds.find((other) => this.getRule(first) === `sw-${other}`);
      if (!shared) return this.findNamesake(first) ?? first;
      first = shared;
    }
    return kind;
  }
}
