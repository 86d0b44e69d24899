import { theoremRules } from "../../model/records/theoremRules.ts";
import type { TheoremDefinition, TheoremInfo } from "../../model/records/types.ts";
import { drawings } from "./latexEnvironments.ts";
import type { Surroundings } from "./latexGrammar.ts";

interface Theorems {
  readonly byEnvironment: ReadonlyMap<string, TheoremDefinition>;
  /** Only when the document's kinds change. */
  readonly info: TheoremInfo | undefined;
}

/** Sheets, books and talks have them without a declaration. */
const ofClasses = {
  ...{ answer: "Answer", examples: "Examples", exercise: "Exercise", hint: "Hint" },
  ...{ problem: "Problem", question: "Question", solution: "Solution" },
};

const declaration =
  /\\theoremstyle\s*\{(?<style>\w+)\}|\\new(?:tcb)?theorem(?<star>\*?)\s*(?:\[[^\]]{0,500}\]\s*)?\{(?<env>[^{}#]*)\}\s*(?:\[(?<master>[^\]]{0,500})\]\s*)?\{(?<written>[^{}\\"$#]+)\}(?:\s*\[(?<within>\w+)\])?/g;
const levels = ["section", "subsection", "subsubsection"] as const;

/**
 * The document's kinds by their environments, and those that the text declares.
 *
 * @param text without comments and program code
 */
export function findTheorems(
  text: string,
  printed: string,
  { theoremInfo: current, usesTheorem = () => false }: Surroundings,
): Theorems {
  const known = theoremRules.getTheorems(current);
  const declared = readDeclarations(text, known);
  for (const [env, name] of Object.entries(ofClasses)) {
    const isOwn = new RegExp(
      `(?:theorem|environment)\\*?\\s*\\{${env}\\}|\\\\${env}(?![a-zA-Z])`,
    ).test(text);
    const isKnown = isOwn || known.some((theorem) => theorem.env === env);
    if (!isKnown && printed.includes(`\\begin{${env}}`)) declared.push({ key: env, env, name });
  }
  const { info, renamedKeys } = theoremRules.merge(current, { theorems: declared }, usesTheorem);
  const kinds = theoremRules.getTheorems(info ?? current);
  // In a whole file without a declaration, an environment such as "algorithm" is that of a package
  const isFile = text.includes("\\begin{document}");
  const given = isFile ? known.filter(({ env }) => !drawings.has(env)) : known;
  const byEnvironment = new Map(given.map((theorem) => [theorem.env, theorem]));
  for (const { env, key } of declared) {
    const kind = kinds.find((theorem) => theorem.key === (renamedKeys.get(key) ?? key));
    if (kind) byEnvironment.set(env, kind);
  }
  return { byEnvironment, info };
}

/** Those that the text uses come first, as of several with one name the document takes the first. */
function readDeclarations(text: string, known: readonly TheoremDefinition[]): TheoremDefinition[] {
  const used = new Set(Array.from(text.matchAll(/\\begin\s*\{([^{}]*)\}/g), ([, name]) => name));
  const hasChapters = /\\chapter(?![a-zA-Z])/.test(text);
  let isUpright = false;
  const all = Array.from(text.matchAll(declaration), ({ groups = {} }) => {
    const { env = "", master, star, style, within, written } = groups;
    if (style) isUpright = style === "definition" || style === "remark";
    if (written === undefined) return [];
    const name = written.replaceAll("~", " ");
    const same = known.find((theorem) => theorem.name.toLowerCase() === name.toLowerCase());
    const level = [...(hasChapters ? ["chapter"] : []), ...levels].indexOf(within ?? "");
    const counting: Partial<TheoremDefinition> = star
      ? { ignoreNumbering: true }
      : master
        ? { numeringType: "share", shareWith: master }
        : levels[level]
          ? { numeringType: "section", section: levels[level] }
          : {};
    const look = isUpright ? ({ italicContent: "false" } as const) : {};
    return [{ key: env, env, name: same?.name ?? name, ...counting, ...look }];
  }).flat();
  return [...all.filter(({ env }) => used.has(env)), ...all.filter(({ env }) => !used.has(env))];
}
