// Commands that only say where things stand on paper. They are left out with their arguments.
import { each } from "./commandEntries.ts";
import { glue } from "./latexLengths.ts";

/** By the number of their arguments. */
export const layoutCommands: Readonly<Record<string, number>> = {
  ...each(
    `smallskip medskip bigskip vfill hfil vfil null protect frenchspacing
    raggedright arraybackslash sloppy indent normalfont rmfamily mdseries upshape
    frontmatter mainmatter backmatter makeatletter makeatother leavevmode ignorespaces unboldmath
    qedhere break linebreak nolinebreak nopagebreak allowbreak nobreak relax strut
    endgroup egroup hss vss hrulefill raggedbottom samepage twocolumn onecolumn
    newblock medbreak bigbreak smallbreak obeylines obeyspaces phantomsection maketitle listfiles RaggedRight`,
    0,
  ),
  ...each(
    `vspace pagestyle thispagestyle bibliographystyle pagenumbering
    title titlerunning author authorrunning date index nocite graphicspath
    hyphenation enlargethispage selectlanguage typeout
    stepcounter refstepcounter captionsetup hypersetup lstset tikzset sisetup tcbset markright
    fontencoding fontseries fontshape DeclareGraphicsExtensions documentclass documentstyle`,
    1,
  ),
  ...each(
    `numberwithin counterwithin setlength addtolength setcounter addtocounter rule settowidth
    markboth lstdefinelanguage addtocontents pdfbookmark`,
    2,
  ),
  ...each("addcontentsline definecolor", 3),
};

/**
 * One length or number behind a command, after an equals sign and signs that may be missing:
 * "=-2\baselineskip", "1.5 true cm" or "=500". The bare digits come last, since tried first they
 * would take the "12" of "12pt" and leave "pt" as text. No letter may follow a unit, so "3 inner"
 * gives up only its "3".
 */
const amount =
  /\s*=?\s*[-+]*\s*(?:[\d.,]*\s*(?:\\[a-zA-Z]+|(?:true\s*)?(?:pt|pc|in|bp|cm|mm|dd|cc|sp|em|ex|mu)(?![a-zA-Z]))|\d+)/;
/**
 * A length with what it may stretch or shrink by: "6pt plus 2pt minus 1pt" goes as a whole. A
 * "plus" without an amount behind it, as in "6pt plus more", stays in the text.
 */
const amounts = `${amount.source}(?:\\s*(?:plus|minus)${amount.source}l*)*`;
/**
 * The sizes of a rule, in whatever order they come, such as "height 0.4pt width 3cm". This also
 * matches nothing at all, as a rule may stand without sizes.
 */
const edges = `(?:\\s*(?:width|height|depth)${amount.source})*`;

/** Those of plain TeX, whose arguments have no braces. */
export const plainLayoutCommands: Readonly<Record<string, RegExp>> = {
  ...each(
    `parindent parskip baselineskip lineskip leftskip rightskip hsize vsize hoffset
    voffset textwidth textheight topmargin oddsidemargin evensidemargin tabcolsep fboxsep
    fboxrule unitlength itemsep parsep topsep columnsep arrayrulewidth tolerance hbadness
    vbadness penalty emergencystretch raise lower moveleft moveright overfullrule`,
    new RegExp(amounts, "y"),
  ),
  ...each("advance", new RegExp(`\\s*\\\\[a-zA-Z@]+\\s*(?:by)?${amounts}`, "y")),
  ...each("catcode", /\s*(?:`\\?[\s\S]|\d+)\s*=?\s*(?:\d+|\\active(?![a-zA-Z]))/y),
  ...each("hrule vrule", new RegExp(edges, "y")),
  ...each("vskip", glue),
};
