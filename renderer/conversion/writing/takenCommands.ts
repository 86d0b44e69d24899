// The commands that LaTeX and the packages of every export have: an imported one of that name that was
// kept does something else there, or stops LaTeX. Only some may stand as they are.
// `latexCompiles.test.ts` sets each of those. `scripts/takenCommands.mjs` asks TeX for the names.
import names from "./takenCommands.txt?raw";

const split = (names: string): readonly string[] => names.trim().split(/\s+/);

const inText = split(`
  appendix flushbottom footnotemark hfill item languagename LaTeXe listoffigures listoftables
  narrower normalsize pagebreak par qc qcomma scriptsize small textdagger textminus textparagraph
  textperiodcentered texttildelow theequation thefigure thepage thesection today ttfamily
  verbvisiblespace`);
const inMath = split(`
  acot acsc asec cross crossproduct curl dd differential displaystyle divergence dotproduct erf
  footnotemark grad gradient languagename laplacian LaTeXe mathparagraph mathsection normalsize
  principalvalue PV qc qcomma rank Res scriptscriptstyle scriptsize scriptstyle small textdagger textminus
  textparagraph textperiodcentered textstyle texttildelow theequation thefigure thepage thesection
  today Tr tr trace unskip var variation vdot verbvisiblespace vnabla`);

/** Alone, and with arguments in braces. */
export const settable = {
  text: {
    alone: new Set(inText),
    before: new Set([
      ...inText,
      ...split(`ang bibitem caption cite colorbox complexnum eqref fbox fcolorbox footnotetext framebox
        hphantom includegraphics input label lowercase makebox MakeLowercase MakeTitlecase
        MakeUppercase marginpar NoCaseChange num numlist numrange oldstylenums pageref parbox
        paulimatrix pgfmathrandominteger pgfmathsetmacro pgfmathtruncatemacro phantom qq qqtext qty qtylist qtyrange quantity raisebox ref reflectbox
        resizebox rlap rotatebox scalebox SI si SIlist SIrange smash tablenum tabularx textsubscript
        unit uppercase vphantom`),
    ]),
  },
  math: {
    alone: new Set(inMath),
    before: new Set([
      ...inMath,
      ...split(`absolutevalue acomm Acute ang anticommutator Bar bmqty bqty braket Check colorbox comm
        commutator complexnum dbinom derivative Dot dv dyad eqref ev eval evaluated
        expectationvalue fbox fcolorbox fdv flatfrac flushbottom footnotetext framebox
        functionalderivative genfrac Grave hdotsfor hphantom IfFileExists includegraphics
        innerproduct input ip ketbra label leftroot makebox MakeLowercase MakeTitlecase
        MakeUppercase mathbf mathbin mathcal mathclose mathopen mathrm matrixdeterminant
        matrixquantity mqty narrower NoCaseChange num numlist numrange oldstylenums op order
        outerproduct overleftrightarrow pagebreak pageref parbox partialderivative
        paulimatrix pb pdv phantom pmod Pmqty pmqty pod poissonbracket pqty qq qqtext qty
        qtylist qtyrange quantity raisebox raisetag ref reflectbox resizebox rlap rotatebox
        sbmqty scalebox SI si sideset SIlist SIrange smallmatrixdeterminant
        smallmatrixquantity smash sPmqty spmqty substack svmqty tablenum tag tbinom
        textsubscript textsuperscript Tilde underleftarrow underleftrightarrow underrightarrow unit uproot
        vb vectorarrow vectorbold vectorunit vmqty vphantom vqty vu`),
    ]),
  },
};

/** Of packages that only some exports have. They need their arguments. */
export const optional = new Set(
  split(`
    autoref captionof ce citealp Citealt citealt Citeauthor citeauthor citenum Citep citep Citet
    citet citeyear citeyearpar cpageref Cref cref crefrange ding hyperlink hyperref hypertarget
    labelcref nameref nolinkurl path subcaption subfigure subfloat subref subtable`),
);

/** Of the package for Z, which has them for its formulas: elsewhere LaTeX stops at them. */
export const betweenRows = new Set(["also", "derive"]);

const taken = new Set([
  ...settable.text.before,
  ...settable.math.before,
  ...split(names),
  // Of TeX itself, of packages that only some exports have, and of those that come behind the preamble
  ...split(`
    alglanguage algloopdefx beginpgfgraphicnamed ContinuedFloat convertMPtoPDF endpgfgraphicnamed
    foreignlanguage pdfescapestring pdfform pdfimage pdflastform pdflastmatch pdfmatch
    pdfoptionpdfminorversion pdfrefform VerbatimFootnotes`),
]);

export const isTaken = (name: string): boolean =>
  taken.has(name) || /^(?:pgf|tikz|epstopdf|SIUnitSymbol)/.test(name);
