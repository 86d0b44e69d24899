// Finds the d of dx among the letters. It may stand in one text with its neighbours ("2xdx"), alone
// before its variable, or in a numerator.
import { isLetterList, isOpenBracket, readGroup } from "./bracketTokens.ts";
import { closeBracket, openBracket } from "./textTokens.ts";
import type { CasToken, CasTokens } from "./types.ts";

type Fraction = Extract<CasToken, { readonly groupType: "frac" }>;

/**
 * Stands in wherever a factor or an order isn't written: the integrand of ∫dx, the numerator left
 * of dx/x, the order of d/dx.
 */
const one: CasToken = { type: "number-token", text: "1" };

interface Integrand {
  readonly integrand: CasTokens;
  /** The innermost first. */
  readonly variables: readonly CasTokens[];
  /**
   * What follows the last differential and no longer belongs to the integral.
   */
  readonly rest: CasTokens;
}

/** The integrand ends where the sign has its "dx"; signs inside it have theirs first. */
export function findDifferentials(tokens: CasTokens, count: number): Integrand {
  const integrand: CasToken[] = [];
  const variables: CasTokens[] = [];
  // Counts the signs that still lack a variable. In ∫∫x dy dx, read from the outer sign, the inner
  // one raises it from 1 to 2, dy lowers it to 1 and dx to 0, which ends the search.
  let missing = count;
  let depth = 0;
  let rest = tokens;
  while (missing > 0) {
    const [token, ...others] = rest;
    if (!token) break;
    rest = others;
    if (token.type === "bracket-token") depth += token.state === "open" ? 1 : -1;
    // A bracket that was opened before the integral, or a comma outside brackets, ends its reach.
    // The missing variable is then reported below.
    if (depth < 0 || (depth === 0 && token.type === "coma-token")) break;
    // Inside brackets a d isn't looked for, so their content goes into the integrand as it is.
    const found = depth === 0 ? splitAtDifferential(token, others) : undefined;
    if (found) {
      rest = found.rest;
      integrand.push(...found.before);
      // While more are missing than the outer sign needs, the differential belongs to an inner
      // sign. It goes back into the integrand with a plain d, where the inner integral finds it
      // when that is parsed.
      if (missing > count) integrand.push({ type: "text-token", text: "d" }, ...found.variable);
      else variables.push(found.variable);
      missing--;
    } else {
      integrand.push(token);
      const isSign = token.type === "container-token" && token.groupType === "integral";
      if (depth === 0 && isSign) missing += token.intCount;
    }
  }
  if (missing > 0) throw new Error('An integral needs its variable, such as "dx", at the end');
  return { integrand: integrand.length > 0 ? integrand : [one], variables, rest };
}

/** In d/dx or ∂²/∂x∂y, each variable and how often it counts. Nothing for other fractions. */
export function findDerivative({
  enumerator,
  denominator,
}: Fraction): readonly CasTokens[] | undefined {
  const [first, ...others] = enumerator;
  if (first?.type !== "text-token" || !/^[dⅆ∂𝜕]/u.test(first.text)) return undefined;
  const variables: CasTokens[] = [];
  let rest = denominator;
  // The denominator must consist of differentials and nothing else. Any factor before a d, as in
  // d/(2dx), makes it an ordinary fraction.
  while (rest.length > 0) {
    const [token, ...behind] = rest;
    const found = token && splitAtDifferential(token, behind);
    if (!found || found.before.length > 0) return undefined;
    // A power behind the variable is its order: dx² gives x and 2, while ∂x∂y gives x, 1, y, 1.
    // The power is then skipped, so that the next round starts at the next d.
    const order = powerOf(found.rest[0]);
    variables.push(found.variable, order ?? [one]);
    rest = order ? found.rest.slice(1) : found.rest;
  }
  if (variables.length === 0) return undefined;
  // The numerator may be a single d, alone or with one power behind it.
  const isBare = /^.$/u.test(first.text) && others.length === (powerOf(others[0]) ? 1 : 0);
  // In dy/dx the letter y doesn't depend on x: nothing right would come of it.
  if (!isBare) throw new Error("Unknown derivative");
  return variables;
}

/** What stands behind the d of a numerator belongs behind the fraction: d(x²)/dx. In d(y)/dx
 * the letter y would be a constant. */
export function moveDerivedValues(tokens: CasTokens): CasTokens {
  return tokens.flatMap((token): CasTokens => {
    if (token.type !== "container-token" || token.groupType !== "frac") return [token];
    // The d of the numerator takes one token, or two with a power, as in d²(x³)/dx².
    const length = powerOf(token.enumerator[1]) ? 2 : 1;
    const value = token.enumerator.slice(length);
    const inner = isOpenBracket(value[0]) ? readGroup(value, 0) : [];
    // The first bracket must close at the very end, so (a)(b) is left alone: its first group is
    // shorter than the value without two brackets.
    const isGroup = inner.length > 0 && inner.length === value.length - 2 && !isLetterList(inner);
    // Tested without the value, because findDerivative throws for a numerator that holds more than
    // the d and its power.
    const fraction = { ...token, enumerator: token.enumerator.slice(0, length) };
    if (!isGroup || !findDerivative(fraction)) return [token];
    // The outer brackets end the term of the derivative. Without them, a factor behind the
    // fraction would be differentiated, too.
    return [openBracket("("), fraction, ...value, closeBracket(")")];
  });
}

/** "d/dx" typed in one line is a fraction, too. */
export function joinTypedDerivatives(tokens: CasTokens): CasTokens {
  const joined: CasToken[] = [];
  for (let index = 0; index < tokens.length; index++) {
    const token = tokens[index] as CasToken;
    // Behind d² the letter stands two places back in the list, as the power is a token of its own.
    const start = powerOf(joined.at(-1)) ? -2 : -1;
    const sign = joined.at(start);
    const next = tokens[index + 1];
    const [, differential, behind = ""] =
      (token.type === "op-token" &&
        token.op === "/" &&
        sign?.type === "text-token" &&
        /^[d∂𝜕]\p{L}?$/u.test(sign.text) &&
        next?.type === "text-token" &&
        /^([d∂𝜕]\p{L})(.*)$/u.exec(next.text)) ||
      [];
    if (!differential) {
      joined.push(token);
      continue;
    }
    index++;
    const denominator = [...toTokens(differential)];
    // A power directly behind dx is its order. In "d/dxf²" the f stands between, so the power
    // stays outside for the f.
    if (!behind && powerOf(tokens[index + 1])) denominator.push(tokens[++index] as CasToken);
    // Takes the d and its power back out of the finished tokens, since they now stand in the
    // fraction.
    const enumerator = joined.splice(start);
    joined.push(
      { type: "container-token", groupType: "frac", enumerator, denominator },
      ...toTokens(behind),
    );
  }
  return joined;
}

function powerOf(token: CasToken | undefined): CasTokens | undefined {
  const isPower = token?.type === "container-token" && token.groupType === "power-index";
  return isPower && token.power.length > 0 ? token.power : undefined;
}

/**
 * A list of tokens cut at its first d: what stands before it, the variable with its subscript, and
 * what follows. The d itself is in none of them.
 */
interface Differential {
  readonly before: CasTokens;
  readonly variable: CasTokens;
  readonly rest: CasTokens;
}

function splitAtDifferential(token: CasToken, others: CasTokens): Differential | undefined {
  if (token.type === "container-token" && token.groupType === "frac") {
    return splitNumerator(token, others);
  }
  if (token.type !== "text-token") return undefined;
  // The shortest beginning is taken, so the first d counts: "xdxy" gives x before, the variable x,
  // and y behind.
  const [, before = "", letter = "", behind = ""] = /^(.*?)[dⅆ∂𝜕](.?)(.*)$/u.exec(token.text) ?? [];
  const start = toTokens(before);
  if (letter) return { before: start, ...withIndex(letter, [...toTokens(behind), ...others]) };
  const [next, ...rest] = others;
  // The letter is also empty when the text has no d at all. Only a d at its very end may take its
  // variable from the next token.
  if (!/[dⅆ∂𝜕]$/u.test(token.text)) return undefined;
  if (next?.type === "encoded-var-token") return { before: start, variable: [next], rest };
  if (next?.type !== "text-token") return undefined;
  // Just the first letter is the variable. From "d" and "xy" come the variable x and a y that goes
  // back to the rest.
  const [variable = "", ...letters] = next.text;
  return { before: start, ...withIndex(variable, [...toTokens(letters.join("")), ...rest]) };
}

/** dx/x */
function splitNumerator(fraction: Fraction, others: CasTokens): Differential | undefined {
  // An operator such as d/dx stays whole in the integrand and gives the integral no variable.
  if (findDerivative(fraction)) return undefined;
  for (const [index, inner] of fraction.enumerator.entries()) {
    const found = splitAtDifferential(inner, fraction.enumerator.slice(index + 1));
    if (!found) continue;
    // The numerator without its differential remains a factor: dx/x becomes 1/x, and 2dx/x becomes
    // 2/x. What followed the dx inside the numerator stays there, so the rest is only what stands
    // behind the fraction.
    const factors = [...fraction.enumerator.slice(0, index), ...found.before, ...found.rest];
    const enumerator = factors.length > 0 ? factors : [one];
    return { ...found, before: [{ ...fraction, enumerator }], rest: others };
  }
  return undefined;
}

/** The subscript of x₁ belongs to the variable. */
function withIndex(letter: string, rest: CasTokens): Pick<Differential, "variable" | "rest"> {
  const variable = toTokens(letter);
  const [next, ...others] = rest;
  // A script with a power isn't taken, because findDerivative needs to find it in the rest as the
  // order.
  const hasIndex =
    next?.type === "container-token" && next.groupType === "power-index" && !next.power.length;
  return hasIndex ? { variable: [...variable, next], rest: others } : { variable, rest };
}

function toTokens(text: string): CasTokens {
  // No token for an empty text, so that spreading the result adds nothing to a list.
  return text ? [{ type: "text-token", text }] : [];
}
