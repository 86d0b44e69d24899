// LaTeX that an import kept leaves as it came, and its own document may define its commands.
// Elsewhere LaTeX would stop at them, so each brings a definition that shows it as it is written.

/** The arguments that stand in the kept source itself; others are text around it. */
type ArgumentType = "O{}" | "+m";

interface Kept {
  readonly types: readonly ArgumentType[];
  /** All that its environment holds was kept with it. */
  readonly isWhole: boolean;
}

/** Of LaTeX itself or the packages of the export. Nobody has to define them. */
const known = new Set(
  `ref pageref eqref autoref nameref cite citep citet label caption includegraphics input
    include bibitem newblock item footnotemark footnotetext marginpar today listoffigures
    listoftables SI si num unit qty ang colorbox fcolorbox hyperref hypertarget hyperlink
    makebox framebox resizebox scalebox tikz figure table center tabular array tikzpicture
    tikzcd picture list thebibliography align equation gather split aligned cases matrix pmatrix
    bmatrix relax document verbatim protect`.split(/\s+/),
);

/** TeX's own language and what only some places of LaTeX have: torn from them, they stop it. */
const unsettable = new Set(
  `fi else or whiledo loop repeat do foreach char the number font fontdimen def edef gdef xdef
    let futurelet global long outer protected expandafter noexpand unexpanded csname endcsname
    csuse newcommand renewcommand newif newdimen newcount newbox newtoks newread newwrite chardef
    countdef dimendef mathchardef setbox sbox savebox usebox box copy unhbox unvbox wd ht dp write
    immediate openout closeout read message typein special leaders xleaders cleaders noalign
    halign valign everypar cr crcr hline cline toprule midrule bottomrule cmidrule multicolumn
    multirow vcenter vadjust insert mark accent dimexpr numexpr widthof divide multiply dimen
    count skip toks meaning uppercase lowercase endinput parshape hangindent hangafter put
    multiput line circle vector oval frame arabic roman alph Alph Roman fnsymbol usecounter and
    usepackage RequirePackage makeindex AtBeginDocument AtEndDocument tikzstyle pgfkeys
    pgfsetlayers usefont setkeys linespread linethickness bookmarksetup pagecolor colorlet shipout
    aftergroup ignorespaces itemize enumerate description trivlist tabskip everymath everydisplay
    errorcontextlines detokenize string jobname left right year month day nolinkurl addpenalty
    addvspace badness bezier brace brack choose columnseprule contentsline counterwithin
    counterwithout dashbox delcode delimiter discretionary escapechar everyhbox everyvbox expanded
    fam fill fontname hfuzz vfuzz hglue hyphenchar inputlineno jot kill language lccode uccode
    lefthyphenmin righthyphenmin leftmargini leftmarginii lineskiplimit looseness lpcode rpcode
    mag magnification magstep makelabel marginparpush marks maxdepth maxdimen middle multispan
    muskipdef newfam newfont newinsert newlabel nofiles normallineskiplimit obeycr of omit openin
    openup output over atop above pagegoal pagetotal patterns pausing poptabs pushtabs prevdepth
    prevgraf qbezier radical readline romannumeral scantokens settodepth sfcode show showthe
    skewchar smallskipamount medskipamount bigskipamount spacefactor span stretch symbol value
    textfont scriptfont unitlength hidewidth`.split(/\s+/),
);

/** These stop LaTeX in text alone. */
const mathematical =
  /^(?:math[a-z]+|(?:display|text|script|scriptscript)style|tag|notag|nonumber|left|right|[a-zA-Z]*frac|limits)$/;

/** Of the export's packages. A text may have commands of its own under these names. */
const physical = new Set(
  `acomm anticommutator comm commutator cross curl div dv dyad ev eval expval fdv grad ip laplacian
    mdet mqty op order pb pdv poissonbracket pqty pv qty tr va var vb vdot vqty vu`.split(/\s+/),
);
/** Without one, LaTeX takes what follows. */
const needsArgument = new Set([
  ...physical,
  ..."num si SI ang unit cite ref hyperlink hypertarget colorbox fcolorbox makebox".split(" "),
]);

/** Conditions, lengths, and the halves of environments stop it, too, where they stand alone. */
const isUnsettable = (name: string, hasArguments = false): boolean =>
  unsettable.has(name) ||
  (!hasArguments &&
    /^(?:if|end|pdf)[a-z]|^(?:Declare|Provide)[A-Z]|(?:penalty|[wW]idth|[hH]eight|[sS]kip|[sS]ep|[iI]ndent|[mM]argin)$/.test(
      name,
    ));

/** Whether LaTeX can go on behind a kept command that stands alone, or before text in braces. */
export function canBeSet(text: string, isMath: boolean, isBeforeBrace: boolean): boolean {
  const name = /^\\([a-zA-Z]+) ?$/.exec(text)?.[1] ?? "";
  if (isUnsettable(name) || (!isBeforeBrace && needsArgument.has(name))) return false;
  return isMath || !(mathematical.test(name) || physical.has(name));
}

/** The name of a command as text. */
export function writeSource(command: string, isMath: boolean): string {
  const written = `{\\fontfamily{pcr}\\selectfont \\textbackslash ${command.slice(1).trim()}}`;
  return isMath ? `\\text{${written}}` : written;
}

const namedColor = /\\[a-z]*color(?:box)?\{(\w+)\}(?:\{(\w+)\}(?=\{|$))?/g;
const nameStart = /\\(?:(begin|end)\s*\{([^{}\\]*)\}|([a-zA-Z]+))/g;

/** The commands and environments of one conversion that LaTeX may lack. */
export class KeptDefinitions {
  private readonly commands = new Map<string, Kept>();
  private readonly environments = new Map<string, Kept>();
  private readonly colors = new Set<string>();

  /** @param isWhole the source stands for itself, and no text belongs to it */
  add(source: string, isWhole: boolean): void {
    for (const [, first = "", second = ""] of source.matchAll(namedColor)) {
      for (const color of [first, second]) if (color) this.colors.add(color);
    }
    for (const { 0: beginning, 1: side, 2: environment, 3: command, index } of source.matchAll(
      nameStart,
    )) {
      const name = environment ?? (command as string);
      if (side === "end" || known.has(name)) continue;
      const kept = side ? this.environments : this.commands;
      const isOuter = isWhole && index === 0;
      const types = isOuter || !isWhole ? readArguments(source, index + beginning.length) : [];
      if (isUnsettable(name, types.length > 0)) continue;
      const before = kept.get(name);
      if (before && before.types.length >= types.length && !isOuter) continue;
      kept.set(name, { types, isWhole: isOuter });
    }
  }

  /** @param body the whole text, which tells what is a list */
  write(body: string): readonly string[] {
    const lists = findLists(body);
    return [
      ...Array.from(this.colors, (color) => `\\providecolor{${color}}{gray}{0.7}`),
      ...Array.from(
        this.commands,
        ([name, { types }]) =>
          `\\ProvideDocumentCommand{\\${name}}{${types.join("")}}{${show(`\\${name}`, types)}}`,
      ),
      ...Array.from(this.environments, ([name, kept]) =>
        defineEnvironment(name, kept, lists.has(name)),
      ),
    ];
  }
}

function defineEnvironment(name: string, { isWhole, types }: Kept, isList: boolean): string {
  const begin = show(`\\begin{${name}}`, types);
  const end = show(`\\end{${name}}`, []);
  const all = types.join("");
  const define = (body: string) =>
    // It may have the name of a command, which is none of an environment
    `\\ifcsname end${name}\\endcsname\\else\\DeclareDocumentEnvironment{${name}}${body}\\fi`;
  if (isWhole) {
    const content = show(`#${types.length + 1}`, []);
    return define(`{${all}+b}{${begin}${content}${end}}{}`);
  }
  const [open, close] = isList
    ? ["\\begin{list}{\\textbullet}{}\\item[]", "\\end{list}"]
    : ["", ""];
  return define(`{${all}}{${begin}${open}}{${close}${end}}`);
}

function show(text: string, types: readonly ArgumentType[]): string {
  const given = types.map((type, index) => (type === "+m" ? `{#${index + 1}}` : `[#${index + 1}]`));
  return `{\\ifmmode\\else\\ttfamily\\fi\\detokenize{${text}${given.join("")}}}`;
}

/** The environments that hold items themselves. */
function findLists(body: string): ReadonlySet<string> {
  const lists = new Set<string>();
  const open: string[] = [];
  for (const [, side, name = ""] of body.matchAll(
    /\\(?:(begin|end)\{([^{}]*)\}|(?:bib)?item(?![a-zA-Z]))/g,
  )) {
    if (side === "begin") open.push(name);
    else if (side === "end") open.pop();
    else lists.add(open.at(-1) ?? "");
  }
  return lists;
}

/** What stands behind a name in brackets and braces. */
function readArguments(source: string, position: number): readonly ArgumentType[] {
  const types: ArgumentType[] = [];
  // Empty braces only end a name
  if (/^\{\}(?!\{)/.test(source.slice(position, position + 3))) return types;
  for (let at = position; types.length < 8; ) {
    const isOption = source[at] === "[";
    const end = isOption || source[at] === "{" ? findClosing(source, at, isOption ? "]" : "}") : 0;
    if (!end) break;
    types.push(isOption ? "O{}" : "+m");
    at = end + 1;
  }
  return types;
}

function findClosing(source: string, opening: number, closing: string): number {
  let depth = 0;
  for (let at = opening + 1; at < source.length; at += 1) {
    if (source[at] === "\\") at += 1;
    else if (depth === 0 && source[at] === closing) return at;
    else if (source[at] === "{") depth += 1;
    else if (source[at] === "}") depth -= 1;
  }
  return 0;
}
