import type { SymbolDefinition, SymbolInfo } from "./types.ts";

export interface RegisteredDefinition {
  readonly definition: SymbolDefinition;
  readonly infos: readonly SymbolInfo[];
}

/** Puts the definitions, which come from many folders, into the order in which the palette and the
 * suggestion lists show them. Those that the order does not know come last. */
export function sortDefinitions(
  definitions: readonly SymbolDefinition[],
): readonly RegisteredDefinition[] {
  const places = new Map(order.map((name, place) => [name, place]));
  return definitions
    .map((definition) => {
      const infos = [definition.getSymbolInfo()].flat() as readonly SymbolInfo[];
      const known = infos.flatMap(({ names }) => names.flatMap((name) => places.get(name) ?? []));
      return { definition, infos, place: Math.min(...known, order.length) };
    })
    .sort((one, other) => one.place - other.place);
}

/** One command of each definition. */
const order: readonly string[] = String.raw`
\math-container \inline-math \qed \tolvane \longdivision

\left{ \right} \left[ \right] \left( \right) \left| \right| \left\Vert \right\Vert \left. \right.
\left\lfloor \right\rfloor \left\lceil \right\rceil \left\uparrow \right\uparrow
\left\downarrow \right\downarrow \left\updownarrow \right\updownarrow \left\Uparrow \right\Uparrow
\left\Downarrow \right\Downarrow \left\Updownarrow \right\Updownarrow \left\angle \right\angle
\left/ \right\backslash \bra

\cancel \not \bcancel \xcancel \frac \stackrel \overset \underset \overunderset \boxed
\inline-boxed \boxed-container \textcircled \z-schema \multiline \sqrt \image-container
\inline-image \video-container \power \index \power-index \prescript

\array \cases \sqcases \matrix \gathered \aligned \drcases \plot-cases \smallmatrix \binom \align
\gather \table \latex-table \latex-table-designed \table-of-content \prefix-block
\system-toc-underline-placeholder \system-toc-page-number \table-of-content-item

\int \iint \iiint \oint \oiint \oiiint \lim \limsup \varlimsup \sup \liminf \varliminf \injlim
\projlim \varinjlim \varprojlim \sum \prod
\coprod \bigvee \bigwedge \bigcap \bigcup

\leftarrow \rightarrow \xleftrightarrow \xRightarrow \xLeftarrow \xLeftrightarrow
\xleftrightarrows \xrightleftarrows \xlongequal \xhookleftarrow \xhookrightarrow \xmapsto
\xleftharpoondown \xrightharpoondown \xleftharpoonup \xrightharpoonup \xleftrightharpoons
\xrightleftharpoons

\overrightarrow \overrightharpoonup \overrightharpoondown \overleftarrow \over-left-right-arrow
\overline \underline-section \widehat \widetilde \overarc \underarc \underline \underline-double
\underbrace \overbrace \text \operatorname

\sin \dim \cos \tan \sec \cot \csc \arccos \arccot \arccsc \arcsec \arcsin \arctan \sinh \cosh
\tanh \sech \coth \csch \arccosh \arccoth \arccsch \arcsech \arcsinh \arctanh \exp \ln \log \min
\max \sgn \inf \deg \det \ker \hom \arg \Pr \gcd \lg \mod \bmod \acos \asin \atan \cosec

\group \mathrel \tilde \hat \dot \ddot \dddot \ddddot \acute \grave \breve \check \ring
\small-tilde \small-hat \mathbb

\angle-pair \ceil-pair \floor-pair \vert-pair \Vert-pair \empty-brace-pair \brace-empty-pair
\lparenthesis \brace-pair \bracket-pair \downarrow-pair \Downarrow-pair \uparrow-pair
\Uparrow-pair \updownarrow-pair \Updownarrow-pair \parenthesis-pair

\bigl \diagram \tag-ref \tvi-tag-ref \theorem \theorem-ref \raw-latex \checkbox \cursor-placement
\code-section \not-found-symbol \page-break \line-break \horizontal-line \page-number \page-count
\page-section-level-1 \page-section-level-2 \page-section-level-3 \text-mode-group \exercise
\text-mode-group-inline \math-mode-group \super-script \sub-script \footnote \image-caption-ref
\table-caption-ref \diagram-caption-ref \middle| \fracslashed \tallymarks \anchor-tag
\anchor-tag-ref \cite \bibliography \tvi-cas-item \section-ref
`
  .trim()
  .split(/\s+/);
