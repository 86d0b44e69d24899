// Signs and marks for which the packages of the export have no command. Each brings its definition,
// so that the text compiles wherever it is put.
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

/** The definitions of the commands in a text that need one, by command. */
export function findDefinitions(latex: string): ReadonlyMap<string, string> {
  // Keyed by command, so one that occurs many times in the text still gets a single definition.
  const found = new Map<string, string>();
  // Takes the whole run of letters, as TeX does, so a longer command that merely begins with a
  // known name doesn't match it. Only the given text is searched, not the definitions found for
  // it.
  for (const [command] of latex.matchAll(/\\[a-zA-Z]+/g)) {
    const text = texts.get(command);
    if (!text) continue;
    // A command without a known category, or with one that `classes` lacks, gets no class command,
    // and its text stands in plain braces.
    const kind = classes[symbolRegistry.getByName(command)?.category ?? ""] ?? "";
    // The signature is read off the text: `\overparen` contains "#1" and takes one mandatory
    // argument, `\omicron` takes none.
    const argument = text.includes("#1") ? "m" : "";
    // Providing leaves a command alone that the document already has. Without a class, `\omicron`
    // becomes `\ProvideDocumentCommand{\omicron}{}{{o}}`.
    found.set(command, `\\ProvideDocumentCommand{${command}}{${argument}}{${kind}{${text}}}`);
  }
  return found;
}

/** By their places in fonts that TeX installations have, which need no package. */
const places: Readonly<Record<string, string>> = {
  pzdr: `ballotx:55`,
  "stix-mathbb": `plusequal:194 dsub:180 rsub:181 precneq:255 succneq:38`,
  "stix-mathbbit": `sslash:203 varheartsuit:254 varspadesuit:253 astrosun:245 leftmoon:249 venus:251 mars:252`,
  "stix-mathcal": `arceq:137 wedgeq:138 veeeq:139 stareq:140 eqdef:142 measeq:143 questeq:144 Equiv:101`,
  "stix-mathex": `lAngle:236 rAngle:237 llbracket:224 rrbracket:225 lBrace:232 rBrace:233`,
  "stix-mathfrak": `boxslash:179 boxbslash:180 typecolon:37 zcmp:239 limg:38 rimg:39 lblot:40 rblot:41 lbag:7
    rbag:8`,
  "stix-mathit": `circledequal:233 VDash:248 prurel:253 scurel:254`,
  "stix-mathrm": `dotminus:233 divslash:95 approxident:252 eqcolonexcess:234 smallni:208 smallin:205
    kernelcontraction:236 simneqq:247 rightangle:217 QED:209`,
  "stix-mathscr": `barvee:8 imageof:2 origof:1 equalparallel:27 sqsubsetneq:42 sqsupsetneq:43 diameter:96
    measuredrightangle:9 invneg:155 hrectangle:196 vrectangle:198 parallelogram:200
    vardiamondsuit:221 mdlgwhtcircle:226 mdlgblkcircle:230 circlelefthalfblack:231
    circlerighthalfblack:232 topbot:167`,
  "stix-mathsf": `mapsfrom:171 Nearrow:222 Searrow:223 Swarrow:224 Nwarrow:221 updownarrows:204
    downuparrows:243 twoheaduparrow:166 twoheaddownarrow:168 rightwavearrow:164
    leftwavearrow:163 leftsquigarrow:227 lightning:182 carriagereturn:188 rightarrowbar:236
    barleftarrow:235 nvrightarrow:246 nVrightarrow:249 circleonrightarrow:242
    nvleftrightarrow:247 leftarrowtriangle:251 rightarrowtriangle:252
    leftrightarrowtriangle:253`,
  "stix-mathsfit": `Mapsto:160 Mapsfrom:159 nvrightarrowtail:173 nVrightarrowtail:174 nvtwoheadrightarrow:153
    twoheadrightarrowtail:175`,
  "stix-mathtt": `fcmp:175 longmapsfrom:8 longrightsquigarrow:12 updownharpoons:28 downupharpoons:29
    mdwhtsquare:154 bigwhitestar:160 varclubsuit:46 quarternote:47 eighthnote:58`,
  wasy10: `mercury:39 earth:38 jupiter:88 saturn:89 uranus:90 neptune:91`,
};

/**
 * More than a font name: `texts` compares against it to decide which operators get `\nolimits`.
 */
const integrals = "stix-mathcal";

/** Integrals and operators are larger in displayed formulas. */
const operators: Readonly<
  Record<string, readonly [font: string, inline: number, displayed: number]>
> = {
  oiint: [integrals, 152, 206],
  oiiint: [integrals, 153, 207],
  intclockwise: [integrals, 154, 208],
  varointclockwise: [integrals, 155, 209],
  ointctrclockwise: [integrals, 156, 210],
  fint: [integrals, 159, 213],
  intbar: [integrals, 161, 215],
  bigcupdot: ["stix-mathex", 189, 211],
  bigsqcap: ["stix-mathex", 191, 213],
};

/** What is put together of other signs. Those with "#1" take an argument. */
const compositions: Readonly<Record<string, string>> = {
  keptlatex: "\\ifmmode\\expandafter\\text\\fi{\\fontfamily{pcr}\\selectfont #1}",
  omicron: "o",
  fracslash: "/",
  permil: "\\text{\\textperthousand}",
  pertenthousand: "\\text{\\textpertenthousand}",
  ballotbox: "\\square",
  ballotboxcheck: overlay("\\square", "\\checkmark"),
  ballotboxcross: "\\boxtimes",
  positionindicator: overlay("\\circ", "+"),
  directcurrent: "\\overline{\\text{-\\,-\\,-}}",
  earthground: "\\underset{=}{\\bot}",
  textrupee: overlay("\\text{R}", "="),
  textruble: overlay("\\text{P}", "\\text{-}"),
  textbitcoin: overlay("\\text{B}", "\\Vert"),
  overparen: "\\overset{\\frown}{#1}",
  underparen: "\\underset{\\smile}{#1}",
  tallymark:
    "\\ifnum#1>4 \\cancel{||||}\\,\\tallymark{\\numexpr#1-5\\relax}\\else" +
    "\\ifcase#1 \\or|\\or||\\or|||\\or||||\\fi\\fi",
};

/**
 * `\ooalign` sets its rows on top of each other. The base gives the width, while `\hidewidth` on
 * both sides centres the mark and keeps a wide one from adding to it. The dollar signs go back to
 * mathematics inside `\text`, so both parts have to be valid there.
 */
function overlay(base: string, mark: string): string {
  return `\\text{\\ooalign{$${base}$\\cr\\hidewidth$${mark}$\\hidewidth}}`;
}

/** By the kind of symbol, which decides the space around it. */
const classes: Readonly<Record<string, string>> = {
  B: "\\mathbin",
  C: "\\mathclose",
  O: "\\mathopen",
  R: "\\mathrel",
};

/** By command. */
const texts = new Map([
  ...Object.entries(places).flatMap(([font, signs]) =>
    signs.split(/\s+/).map((sign): [string, string] => {
      // The lists wrap over several lines, hence the split at any run of white space. Each item
      // must have the form name:place, with no blank around the colon.
      const [name, place] = sign.split(":");
      // The backslash is added here because `findDefinitions` looks commands up with it:
      // `ballotx:55` is stored under `\ballotx` with place 55.
      return [`\\${name}`, writeSign(font, Number(place))];
    }),
  ),
  ...Object.entries(operators).map(([name, [font, inline, displayed]]): [string, string] => {
    // `\mathchoice` wants exactly four versions, in the order display, text, script and
    // scriptscript. For `\fint` these are the places 213, 159, 159 and 159. `\vcenter` centres
    // each on the axis of the formula.
    const sizes = [displayed, inline, inline, inline].map(
      (place) => `{\\vcenter{\\hbox{${writeSign(font, place)}}}}`,
    );
    // TeX accepts `\nolimits` only directly behind an operator, so it has to follow the closing
    // brace of `\mathop`. The operators from the other font go without it.
    const limits = font === integrals ? "\\nolimits" : "";
    return [`\\${name}`, `\\mathop{\\mathchoice${sizes.join("")}}${limits}`];
  }),
  ...Object.entries(compositions).map(([name, text]): [string, string] => [`\\${name}`, text]),
]);

/** As large as the text around it. */
function writeSign(font: string, place: number): string {
  // The font is loaded inside the group of `\text`, so `\sign` can be reused for every sign
  // without leaking out. The blanks behind the font name and behind `1em` end what TeX reads
  // there. The place is a decimal number in the font's own encoding, not a Unicode value.
  return `\\text{\\font\\sign=${font} at 1em \\sign\\symbol{${place}}}`;
}
