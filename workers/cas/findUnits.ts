import type { CasRequest } from "../../renderer/cas/types.ts";
import { writeRequest } from "./requestText.ts";

/** An upright T may stand for a transposed matrix. */
const unitLetters = "ACFHJKLNSVWghlmstΩ";

/** What is typed upright in a request, by the names that the program has for it. `letters` are those that
 * the request has in italics, too: in "N = 5 N" they are different things, and the program has the
 * upright one in quotes, as it has words. */
export function findUnits(request: CasRequest) {
  const text = writeRequest(request);
  const words = new Set(text.match(upright));
  const variables = text.replace(upright, "");
  const isFunction = (name: string) =>
    new RegExp(`"${name}"\\([\\p{L}", ]+\\)\\s*=`, "u").test(text);
  const letters = [...unitLetters].filter(
    (name) => words.has(`"${name}"`) && variables.includes(name) && !isFunction(name),
  );
  const units = new Set<string>();
  const constants = new Set<string>();
  for (const word of words) {
    const [, letter = ""] = /^"(.)"$/u.exec(word) ?? [];
    const name = letter && !letters.includes(letter) ? letter : word;
    // In "hf" and "gt²" it is multiplied with what stands behind it.
    const isFactor = letter && new RegExp(`${word}\\p{L}`, "u").test(text);
    if (!variables.includes(name)) (isFactor ? constants : units).add(name);
  }
  return { letters, units, constants };
}

const upright = /"\p{L}+"/gu;
