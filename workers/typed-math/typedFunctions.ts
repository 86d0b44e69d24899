import { isOpenBracket } from "./bracketTokens.ts";
import { extraFuncNames } from "./extraFuncNames.ts";
import { elementaryFunctions, functionNames, otherSpellings } from "./functionNames.ts";
import { isPowerIndex, startsFactor } from "./functionParser.ts";
import { letterFunctionNames, sympyFunctionPaths } from "./sympyNames.ts";
import type { CasToken, CasTokens } from "./types.ts";

// Which letters of "xsinx", "cos2x" and "E = tgh" are the name of a function. A run of letters is read
// together with a sign for what stands behind it: "(" for a bracket, a blank for another argument, and
// nothing for anything else.

/** Finds the functions that people type without brackets or a backslash: nobody means the product of
 * these letters. */
export function splitTypedFunctions(tokens: CasTokens): CasTokens {
  return tokens.flatMap((token, index) => {
    if (token.type !== "text-token" || isCertainName(token.text)) return [token];
    const parts = splitRun(token.text + readSign(tokens.slice(index + 1, index + 4)));
    return parts.some(({ type }) => type === "name-token") ? parts : [token];
  });
}

/** The function to which the bracket behind a run belongs, as in "xsin(x)". */
export const findCalledFunction = (run: string): string | undefined =>
  functionNames.has(run) ? run : embeddedNames.find((name) => run.endsWith(name));

/** Functions that may stand before their argument without brackets. */
export const isPlainFunction = (name: string): boolean =>
  (elementaryFunctions.has(name) && !isUnclearName(name)) ||
  /^(abs|sgn|sign|floor|ceil)$/.test(otherSpellings.get(name) ?? name);

/** For those who look for variables in a formula's text: it has blanks in place of the functions. What
 * stands behind the text may be a command. */
export function dropFunctionNames(text: string, behind = ""): string {
  return text.replace(/\p{L}+/gu, (run: string, start: number) => {
    if (isCertainName(run)) return " ";
    const rest = text.slice(start + run.length) + behind;
    const isCalled = /^\s*(\\left)?[([]/.test(rest);
    const called = (isCalled && findCalledFunction(run)) || "";
    const letters = run.slice(0, run.length - called.length);
    return `${letters}${argumentInText.test(rest) ? " " : ""}`.replaceAll(anyName, " ");
  });
}

/** The letters of these may as well be factors, or those of a word: "Cost", "Zinsen". They are a name only
 * before an argument, which stands apart, or is x, y, z or an angle. */
const isUnclearName = (run: string): boolean =>
  /^(c?tgh?|senh?|lg|Var|Cov|Corr)$/.test(run) ||
  (elementaryFunctions.has(run) && /^[A-Z]/.test(run));

/** Whether a run is the name of a function, whatever stands behind it. */
export const isCertainName = (run: string): boolean =>
  functionNames.has(run) && !isUnclearName(run);

const certainNames = [...elementaryFunctions.keys()]
  .filter((name) => !isUnclearName(name))
  .sort((a, b) => b.length - a.length)
  .join("|");
const capitalNames = [...elementaryFunctions.keys()]
  .filter((name) => /^[A-Z]/.test(name))
  .join("|");
// In "mlg(1 − cos x)", lg is no logarithm.
const unclearNames = `c?tgh?|senh?|(?<!\\p{L})(?:lg|${capitalNames})`;
const names = `${certainNames}|(?:${unclearNames})(?=[ (xyz]|[^\\0-\\x7f])`;
const anyName = new RegExp(names, "gu");
const firstName = new RegExp(`^(.*?)(${names})(.*)$`, "su");
const lastName = new RegExp(`^(.+?)(${names})[ (]?$`, "su");
const nameAtStart = new RegExp(`^(${certainNames})`);
const argumentInText = new RegExp(
  `^\\s*([\\d|]|\\\\(left\\||[cdt]?frac|sqrt))|^\\s+(?!${certainNames})\\p{L}`,
  "u",
);

/** Those that are also found behind other letters before a bracket, the longest first. Short names may
 * well be variables, and rare ones, too. */
const embeddedNames: readonly string[] = [
  ...[...sympyFunctionPaths.keys(), ...otherSpellings.keys()].filter(
    (name) => (name.length > 2 || /^(ln|tg)$/.test(name)) && !extraFuncNames.includes(name),
  ),
  ...letterFunctionNames.keys(),
].sort((a, b) => b.length - a.length);

function readSign(tokens: CasTokens): string {
  if (isOpenBracket(tokens[0])) return "(";
  const next = tokens.find((token) => token.type !== "space-token" && !isPowerIndex(token));
  const isFunction = next?.type === "text-token" && nameAtStart.test(next.text);
  return !isFunction && (startsFactor(next) || next?.type === "bar-token") ? " " : "";
}

function splitRun(run: string): CasTokens {
  const [, before = "", name = "", after = ""] = firstName.exec(run) ?? [];
  // What has its bracket is found with it.
  if (!name || after === "(") return toTokens(run);
  // The arc function, or a times the sine?
  if (before.endsWith("a") && functionNames.has(`a${name}`)) {
    throw new Error(`Unclear argument:a${name}`);
  }
  return [...toTokens(before), { type: "name-token", text: name }, ...splitRest(after)];
}

/** In "sinxcos(x)" the sine ends where the cosine begins. */
function splitRest(run: string): CasTokens {
  const [, before = "", name] = lastName.exec(run) ?? [];
  return name ? [...splitRun(before), { type: "name-token", text: name }] : splitRun(run);
}

function toTokens(run: string): readonly CasToken[] {
  const text = run.replace(/[ (]$/, "");
  return text ? [{ type: "text-token", text }] : [];
}
