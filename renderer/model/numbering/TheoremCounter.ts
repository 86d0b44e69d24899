import { theoremRules } from "../records/theoremRules.ts";
import type { TheoremDefinition, TheoremInfo } from "../records/types.ts";
import { countTemplate } from "./countTemplate.ts";
import type { GetPrefix, SectionPrefixLevel } from "./sectionPrefix.ts";

const levels: Readonly<Record<string, SectionPrefixLevel>> = {
  section: 1,
  subsection: 2,
  subsubsection: 3,
};

interface Count {
  /** What stands in front of the number; in another one the counting begins anew. */
  readonly scope: string;
  readonly count: number;
}

/** Counts theorems one after the other, as LaTeX counts those of the written document. */
export class TheoremCounter {
  private readonly theoremInfo: TheoremInfo | undefined;
  private readonly counts = new Map<string, Count>();

  constructor(theoremInfo: TheoremInfo | undefined) {
    this.theoremInfo = theoremInfo;
  }

  /** The number of the next theorem of a kind, nothing for a kind without numbers. */
  next(theorem: TheoremDefinition, getPrefix: GetPrefix): string {
    if (theorem.ignoreNumbering) return "";
    const owner = this.findOwner(theorem);
    const scope = this.getScope(owner, getPrefix);
    const count = this.getCount(owner, scope) + 1;
    this.counts.set(owner.key, { scope, count });
    const template = theorem.countTemplate ?? theoremRules.getDefaultCountingTemplate();
    return countTemplate.resolve(template, scope + count);
  }

  /** The kind whose counter it uses. */
  private findOwner(theorem: TheoremDefinition): TheoremDefinition {
    const isSharing = theorem.numeringType === "share";
    return (isSharing && theoremRules.findMaster(theorem, this.theoremInfo)) || theorem;
  }

  private getScope(owner: TheoremDefinition, getPrefix: GetPrefix): string {
    if (owner.numeringType === "section") return getPrefix(levels[owner.section ?? ""] ?? 1);
    if (owner.numeringType !== "with") return "";
    const master = theoremRules.findMaster(owner, this.theoremInfo);
    if (!master) return "";
    const scope = this.getScope(master, getPrefix);
    return `${scope}${this.getCount(master, scope)}.`;
  }

  private getCount({ key }: TheoremDefinition, scope: string): number {
    const last = this.counts.get(key);
    return last?.scope === scope ? last.count : 0;
  }
}
