import type { TikzNodeNames } from "./types.ts";

const pattern = /^[a-z][a-z\d-]{0,63}$/i;
const reserved = /^(node|point)-/;

/** The names that the labels of a diagram have in an editable TikZ picture. */
export const tikzNodeNames = {
  /** Any id as letters and digits, different ones for different ids. */
  encodeNameChars: (text: string): string =>
    text.replace(/[^a-zA-Z\d]|Z/gu, (sign) => `Z${sign.codePointAt(0)?.toString(16)}Z`),

  autoNodeName: (id: string): string => `node-${tikzNodeNames.encodeNameChars(id)}`,

  readNodeName(names: TikzNodeNames | undefined, id: string): string {
    const name: unknown = names && Object.hasOwn(names, id) ? names[id] : undefined;
    return typeof name === "string" ? name.trim() : "";
  },

  /** What is wrong with the user's names, by id. */
  validateNodeNames(
    nodes: readonly { readonly id: string }[],
    names: TikzNodeNames | undefined,
  ): ReadonlyMap<string, string> {
    const given = nodes.map(({ id }) => ({ id, name: tikzNodeNames.readNodeName(names, id) }));
    const isShared = (name: string) => given.filter((other) => other.name === name).length > 1;
    return new Map(
      given.flatMap(({ id, name }) => {
        const problem = name && (isShared(name) ? shared : findProblem(name));
        return problem ? [[id, problem] as const] : [];
      }),
    );
  },
};

const shared = "Each node needs a different name.";

function findProblem(name: string): string | undefined {
  if (!pattern.test(name)) {
    return "Use up to 64 letters, digits or hyphens, starting with a letter.";
  }
  return reserved.test(name)
    ? "The node- and point- prefixes are reserved for automatic names."
    : undefined;
}
