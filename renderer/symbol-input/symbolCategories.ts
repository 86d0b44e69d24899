// What the Categories tab shows under each of its buttons.
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";

export type CategoryKey =
  "sin" | "overBrace" | "summation" | "multiply" | "less" | "arrow" | "alpha" | "matrix" | "frac";

interface Category {
  /** Composites, in the order in which they are wanted most. */
  readonly names?: string;
  /** The family word of the characters that follow them. */
  readonly tag?: string;
}

const categories: Readonly<Record<CategoryKey, Category>> = {
  sin: {
    names: String.raw`\sin \cos \tan \cot \sec \csc \arcsin \arccos \arctan \arccot \arcsec \arccsc
      \sinh \cosh \tanh \coth \sech \csch \arcsinh \arccosh \arctanh \ln \log \lg \exp \lim \limsup
      \liminf \varlimsup \varliminf \sup \inf \max \min \det \dim \ker \hom \deg \arg \gcd \sgn \Pr
      \mod \bmod \operatorname`,
  },
  overBrace: {
    names: String.raw`\overline \underline \overbrace \underbrace \overrightarrow \overleftarrow
      \over-left-right-arrow \overrightharpoonup \overrightharpoondown \overarc \underarc \widehat
      \widetilde \hat \tilde \dot \ddot \dddot \ddddot \acute \grave \breve \check \ring
      \underline-double \overset \underset \overunderset \stackrel`,
  },
  summation: {
    names: String.raw`\sum \int \iint \iiint \oint \oiint \oiiint \prod \coprod \bigcap \bigcup
      \bigvee \bigwedge \bigsqcup \bigoplus \bigotimes \bigodot \biguplus \lim`,
  },
  multiply: { tag: "operator" },
  less: { tag: "relation" },
  arrow: {
    names: String.raw`\rightarrow \leftarrow \xleftrightarrow \xRightarrow \xLeftarrow
      \xLeftrightarrow \xmapsto \xhookrightarrow \xhookleftarrow \xrightharpoonup
      \xrightharpoondown \xleftharpoonup \xleftharpoondown \xrightleftharpoons \xleftrightharpoons
      \xlongequal`,
    tag: "arrow",
  },
  alpha: { tag: "greek" },
  matrix: {
    names: String.raw`\matrix \smallmatrix \array \cases \drcases \sqcases \binom \aligned \gathered
      \parenthesis-pair \bracket-pair \brace-pair \vert-pair \Vert-pair \angle-pair \floor-pair
      \ceil-pair`,
  },
  frac: {
    names: String.raw`\frac \dfrac \tfrac \cfrac \fracslashed \sqrt \power \index \power-index
      \prescript \binom \longdivision`,
  },
};

export const categoryKeys = Object.keys(categories) as readonly CategoryKey[];

export function getCategorySymbols(key: CategoryKey): readonly SymbolInfo[] {
  const { names = "", tag } = categories[key];
  const named = names.split(/\s+/).flatMap((name) => symbolRegistry.getByName(name) ?? []);
  const family = tag
    ? symbolRegistry
        .getAllSymbols()
        .filter(({ filterTag, isHidden, type }) => !isHidden && !type && filterTag === tag)
    : [];
  // One definition may bear several of the names.
  return [...new Set([...named, ...family])];
}
