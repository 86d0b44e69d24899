// How people draw the symbols that the Drawing tab of the suggestion box can find. Each row has the
// LaTeX names that one drawing may mean, the likeliest first, and one or more ways to draw it.
import { circle, dot, draw, flip, mirror, squeeze, turn } from "./penStrokes.mjs";
/** @import { Drawing } from "./penStrokes.mjs" */

/** @type {Map<string, Drawing[]>} */
export const drawings = new Map();

/** @param {string} names @param {...(string | Drawing)} ways */
function add(names, ...ways) {
  // The whole string of names is the key, so two calls with the same string add up to one row, as
  // the circled signs do. The same names in another order would start a second row.
  const known = drawings.get(names) ?? [];
  // Strings go through draw while finished drawings stay as they are, so one call may mix both.
  // The later ways come after the earlier ones.
  drawings.set(names, [...known, ...ways.map((w) => (typeof w === "string" ? draw(w) : w))]);
}

// These calls run on import and have to come after the map is created, since add writes to it at
// once. Their order is also the order of the rows, because a Map keeps the order of insertion.
addGreek();
addOperators();
addRelations();
addArrows();
addSigns();
addLetters();

/**
 * Each pair of digits is a point, x before y, with y running down: in \bot the upright 40-49 ends
 * on the base 09-89. A hyphen joins two points by a straight line, a tilde by a curve, and a space
 * lifts the pen. The ways of a row differ in proportions, in where the pen starts or in how often
 * it is lifted.
 */
function addGreek() {
  // The first way starts at the upper right (9,1), sweeps down to (4,8), rounds the left side at
  // (0,5), comes back over the top at (4,2) and crosses its own beginning on the way to (9,8).
  add(
    "\\alpha",
    "91~74~48~18~05~12~42~65~88~98",
    "90~66~48~18~05~13~32~55~78~99",
    "82~64~47~28~07~04~12~32~53~76~88",
    "91~63~36~08~04~11~31~64~97",
  );
  // One stroke may mix both joints: 09-02~20 is a straight stem that turns into the upper bowl
  // without lifting the pen. The first way is a single curve, the others draw the lower bowl as a
  // second stroke.
  add(
    "\\beta",
    "09~15~22~40~61~63~44~34~55~76~68~48~27",
    "09-02~20~50~62~44-14 44~66~68~48~18",
    "19-13~30~51~43~24 43~65~57~38~16",
  );
  add(
    "\\gamma",
    "01~21~44~57~49~37~55~90",
    "00~23~46~58~49~38~46~80",
    "10~31~45~47~39~37~54~80",
    "01~10~33~46~48~59~57~64~80",
  );
  add(
    "\\delta",
    "71~40~22~54~77~49~17~14~33~54",
    "60~31~33~65~68~39~07~15~44",
    "71~51~31~32~54~66~58~38~26~35~54",
    "60~40~21~33~65~77~59~28~16~34~53",
  );
  add("\\epsilon", "82~51~13~16~48~78 15-65", "81~41~04~07~49~88 05-75", "72~41~14~16~48~77 15-55");
  add(
    "\\varepsilon",
    "71~40~12~23~54~23~16~28~58~77",
    "81~40~13~34~16~28~49~88",
    "72~51~32~44~54 54~36~27~48~77",
  );
  add(
    "\\zeta",
    "10-70~43~16~18~47~68~59~49",
    "20~51~70~32~15~27~67~69~49",
    "21~51~71 61~24~17~38~67~69~48",
  );
  add("\\eta", "02~14~17 13~32~51~63~64~69", "01~12~17~32~52~64~69");
  add(
    "\\theta",
    "50~21~15~38~59~78~85~71~50 15-85",
    "40~11~16~49~77~72~40 15-75",
    "40~22~25~38~49~58~65~62~40 24-64",
    "50~31~24~26~48~59~67~73~62~50 25~45~74",
  );
  add("\\vartheta", "14~25~48~67~63~41~33~54~93", "05~25~38~57~73~61~41~33~54~94");
  add("\\iota", "40~46~58~77", "40~47~59~78");
  // The first way lifts the pen between arm and leg, which meet at (1,4); the second draws both as
  // one angle, 71-15-79.
  add("\\kappa", "10-19 71~44~14 14~45~79", "10-19 71-15-79");
  add("\\lambda", "00~20~55~89 44-09", "10-89 45-09", "10~30~43~67~88 43~26~09");
  add(
    "\\mu",
    "09-20 20~16~38~67~71 71~67~88~97",
    "09~12~11~16~37~66~71~66~78~97",
    "29-21 21~25~46~65~61~65~76",
    "19~21~26~37~56~61 61~65~86",
  );
  add("\\nu", "00~25~49 49~74~80", "10-39~76~80", "00~10~39~74~81");
  add(
    "\\xi",
    "20~60~22~13~43~64~34~16~28~67~59~38",
    "61~31~23~54~24~16~38~68~59~39",
    "30~70 50~22~34~64 44~16~37~67~59~38",
  );
  add(
    "\\pi",
    "01~10~90 31~29 61~67~88",
    "00-90 20-29 70-79",
    "02~10~80 31-28 61~67~78",
    "11-81 31~36~28 61~66~78",
    "02~21~81 32~35~19 62~69",
  );
  add("\\varpi", "01-91 21~15~28~48~54 54~58~78~85~71");
  add(
    "\\rho",
    "09~14~31~62~74~57~27~15",
    "19~14~31~61~74~57~27~16",
    "29~23~40~61~63~55~35~24",
    "19~22~40~61~64~46~25",
  );
  add("\\varrho", "16~13~31~62~74~57~27~16~19~49~79");
  add(
    "\\sigma",
    "91~41~13~17~48~77~73~41",
    "91-41~13~16~48~77~74~51",
    "91~51~22~16~48~67~75~62~41",
    "80~40~14~17~49~77~74~51~31",
  );
  add("\\varsigma", "71~41~13~25~56~68~59~49", "81~40~13~36~67~59~39");
  add(
    "\\tau",
    "02~11~91 41~47~59~78",
    "01~20~90 51~46~58~77",
    "01-91 51-49~69",
    "01-81 41~46~58",
    "12~21~81 51~37~49~68",
  );
  add("\\upsilon", "01~11~15~38~67~72~61", "01~10~15~38~67~72~50");
  // A drawing is a list of strokes, so the parts are spread into one array. Nesting them without
  // the spread would put a whole drawing where a stroke belongs.
  add(
    "\\phi \\Phi",
    [...circle(4.5, 4.5, 3), ...draw("50-49")],
    [...circle(4.5, 5, 2.5), ...draw("50-49")],
    "41~23~26~47~66~73~61~41 50~44~39",
  );
  add(
    "\\varphi",
    "21~04~17~46~75~83~61~43~49",
    "31~04~17~56~84~71~52~46~39",
    "21~13~26~46~74~82~71~53~45~39",
  );
  add("\\chi", "00~21~78~99 90-09", "00~20~47~79~98 80-09");
  add(
    "\\psi \\Psi",
    "01~04~27~57~74~81 50-49",
    "00~05~27~67~85~90 40-49",
    "01~12~16~47~77~82~91 50-49",
    "11~13~36~66~83~81 50-49",
  );
  add(
    "\\omega",
    "20~03~07~28~46~43 43~46~68~87~93~70",
    "11~04~07~28~45~68~87~84~71",
    "01~06~28~45~68~86~81",
    "11~03~06~28~46~34 46~68~87~84~71",
  );
  // A corner sign and a capital share this row because only their size differs. The last way,
  // 73-33-37, is the small corner, with arms of four units instead of eight or nine.
  add("\\Gamma \\ulcorner", "09-00-80", "09-00 00-70", "00-09 00-80", "73-33-37");
  // The first two ways close the triangle in one line that returns to its apex; the third lifts
  // the pen after each side.
  add("\\Delta \\triangle", "40-09-89-40", "50-09-99-50", "40-09 40-89 09-89");
  add("\\Theta", [...circle(4.5, 4.5, 4.5), ...draw("35-65")], "50~11~05~28~59~88~95~81~50 35-65");
  add("\\wedge \\Lambda \\bigwedge", "09-40-89", "09-50-99", "18-41-78");
  add("\\Xi", "00-90 24-74 09-99", "10-80 25-64 09-99");
  add("\\prod \\Pi", "00-90 10-19 80-89", "00-90 20-29 70-79 09-39 69-99", "09-00-80-89");
  // The product sign upside down: the bar lies at y 9 instead of 0, and the second way runs down,
  // across and up where \prod has 09-00-80-89.
  add("\\coprod \\amalg", "09-99 20-29 70-79", "00-09-89-80", "09-99 20-29 70-79 00-40");
  add(
    "\\sum \\Sigma",
    "91-90-00-55-09-99-98",
    "80-00-44-09-89",
    "90-00-45-09-99",
    "81~80-10-54-09-89~87",
  );
  add("\\Upsilon", "01~10~33~45-49 45~63~80~91", "00~20~44-49 44~60~80");
  add("\\Omega", "09-39~16~03~20~60~83~76~59-89", "08~29~36~14~11~40~71~74~56~69~98");
}

function addOperators() {
  // Named because the loop over the circled signs uses them again. Only times also has a row of
  // its own; plus and minus serve just the circled signs.
  const [plus, times] = [draw("40-48 04-84"), draw("00-88 80-08")];
  const minus = draw("04-84");
  add("\\pm", "40-46 03-83 09-89", "40-47 14-74 09-89");
  add("\\mp", "00-80 43-49 06-86", "00-80 40-48 05-85");
  add("\\times", times, "11-88 71-18");
  add("\\div", [...draw("04-94"), ...dot(4.5, 1), ...dot(4.5, 7)]);
  add("\\ast", "40-48 02-86 82-06", "40-48 11-77 71-17");
  add("\\cdot", dot(4, 4));
  // Zigzags round the middle that fill the spot, unlike the single dot of \cdot.
  add("\\bullet", "33~53~55~35~33~44~54~34~43~54", "43~35~55~44~34~53~55~35");
  add("\\circ \\bigcirc \\mdlgwhtcircle", circle(4.5, 4.5, 4), "40~11~06~38~77~83~61~40");
  // The first way is the five-pointed star in one line that crosses itself; the second goes round
  // the outline, through five tips and five inner corners, back to (4,0).
  add("\\star \\bigstar \\bigwhitestar", "18-40-78-03-83-18", "40-33-03-26-18-46-78-66-93-53-40");
  add("\\diamond \\Diamond \\lozenge \\diamondsuit", "40-04-48-84-40", "40-15-49-75-40");
  add("\\setminus \\backslash \\diagdown", "00-99", "20-79", "30-69");
  add("\\cap \\bigcap", "09-03~20~60~83-89", "08~12~40~72~88");
  add("\\cup \\bigcup", "00-06~29~69~86-80", "01~17~49~77~81");
  add("\\uplus \\biguplus", "00-06~29~69~86-80 42-46 24-64", "00~07~49~87~80 41-47 24-64");
  // Nearly the one-line way of \prod, 09-00-80-89, and \sqcup is as near to \coprod. A change to
  // one of these shapes moves it towards or away from the other row.
  add("\\sqcap \\bigsqcap", "09-00-90-99", "08-00-80-88");
  add("\\sqcup \\bigsqcup", "00-09-99-90", "00-08-88-80");
  add("\\vee \\bigvee", "00-49-80", "00-59-90", "11-48-71");
  // The vee ends at y 6 instead of 9, which leaves a gap above the bar at y 9. \barwedge does the
  // reverse: its bar is at y 0 and its peak at y 3.
  add("\\veebar", "00-46-80 09-89");
  add("\\barwedge", "00-80 09-43-89");
  add("\\curlywedge", "09~28~40 40~58~79");
  add("\\curlyvee", "00~21~49 49~61~80");
  add("\\Cap", "09-03~30~60~93-99 29-24~42~64-69");
  add("\\Cup", "00-06~39~69~96-90 20-25~47~65-60");
  // The second entry holds further names with their leading space, so that name + big gives
  // "\oplus \bigoplus". Where it is empty, the row has the one name only; a name added without the
  // space would run into the first.
  for (const [name, big, sign] of /** @type {[string, string, Drawing][]} */ ([
    ["\\oplus", " \\bigoplus", plus],
    ["\\ominus", "", minus],
    ["\\otimes", " \\bigotimes", times],
    ["\\oslash", "", draw("80-08")],
    ["\\odot", " \\bigodot \\astrosun", dot(4.5, 4.5)],
    ["\\circledcirc", "", circle(4.5, 4.5, 4)],
    ["\\circledast", "", draw("40-48 02-86 82-06")],
    ["\\circledequal", "", draw("03-83 06-86")],
  ])) {
    // The dot already sits at the circle's centre, (4.5, 4.5), and goes in as it is. The other
    // signs are fitted into a box from 1.8 to 7.2, which has the same centre and leaves a margin
    // inside the circle.
    const isDot = name === "\\odot";
    const inner = isDot ? sign : squeeze(sign, 1.8, 1.8, 7.2, 7.2);
    add(name + big, [...circle(4.5, 4.5, 4.5), ...inner]);
    // A dot and an inner circle have no arms that could reach the outer circle, so these two rows
    // keep their single way. For the others the second call uses the same key, and add appends to
    // the row.
    if (isDot || name === "\\circledcirc") continue;
    // Many draw the sign over the whole circle.
    add(name + big, [...circle(4.5, 4.5, 4.5), ...squeeze(sign, 0.8, 0.8, 8.2, 8.2)]);
  }
  // One closed line round from the upper left corner, shared by the boxed signs below. The row for
  // the square itself also has a way with four separate sides.
  const box = draw("00-90-99-09-00");
  add("\\square \\ballotbox", box, "01-81-88-08-01", "00-09 00-90 90-99 09-99");
  // The first way runs the plus from edge to edge, the second keeps it clear of the box. \boxminus
  // and \boxtimes have the same two ways.
  add("\\boxplus", [...box, ...draw("40-49 04-94")], [...box, ...draw("42-47 24-74")]);
  add("\\boxminus", [...box, ...draw("04-94")], [...box, ...draw("24-74")]);
  add(
    "\\boxtimes \\ballotboxcross",
    [...box, ...draw("00-99 90-09")],
    [...box, ...draw("22-77 72-27")],
  );
  add("\\boxdot", [...box, ...dot(4.5, 4.5)]);
  add("\\dagger", "40-49 12-72", "40-49 22-62");
  add("\\ddagger", "40-49 12-72 17-77", "40-49 22-62 26-66");
  add("\\wr", "40~22~34~55~67~49", "50~32~34~56~58~39");
  add("\\dotplus", [...draw("43-49 16-76"), ...dot(4.2, 1)]);
  add("\\ltimes", "00-88 80-08 00-08");
  add("\\rtimes", "00-88 80-08 80-88");
  // One closed line along both diagonals and down both sides: 00-88-80-08-00. \ltimes and \rtimes
  // instead draw the cross as two strokes and close only one side.
  add("\\bowtie \\Join", "00-88-80-08-00", "01-87-81-07-01");
  add("\\intercal", "00-80 40-48 08-88");
  add("\\triangleright \\vartriangleright", "00-84-08-00", "10-75-19-10");
  // Mirrored from the two ways of \triangleright, written out again here, so a change to those has
  // to be made in both rows.
  add("\\triangleleft \\vartriangleleft", mirror(draw("00-84-08-00")), mirror(draw("10-75-19-10")));
  add(
    "\\nabla \\bigtriangledown \\triangledown",
    "00-80-49-00",
    "00-90-59-00",
    "00-49 80-49 00-80",
  );
}

function addRelations() {
  // The base shapes are the left-hand members of their pairs, with the tip or the round side at
  // the left. The right-hand members come from mirror, so a shape drawn the other way round would
  // swap the meanings of both rows.
  const less = draw("80-04-88");
  const [subset, square] = [draw("90~40~11~04~17~48~98"), draw("80-00-08-88")];
  const [prec, tilde] = [draw("80~62~04~66~88"), draw("06~13~33~55~75~82")];
  // The subset curve with a middle bar: the bar 04-74 starts on the curve's leftmost side and is
  // one stroke of its own.
  const element = draw("90~40~11~04~17~48~98 04-74");
  const wide = draw("91~41~04~47~97 04-74");
  /** @param {Drawing} drawing */
  const upper = (drawing) => squeeze(drawing, 0, 0, 9, 6);
  /** @param {Drawing} drawing */
  const above = (drawing) => squeeze(drawing, 0, 0, 9, 7);
  // What goes beneath a sign that upper has fitted into y 0 to 6: bars at 9, or at 7 and 9, or a
  // tilde in a box from 6 to 11. The box may pass 9, which a pair of digits can't express.
  const [under, twoUnder, tildeUnder] = [
    draw("09-89"),
    draw("07-87 09-89"),
    squeeze(tilde, 0, 6, 9, 11),
  ];
  // The two boxes overlap between 8.5 and 10, which keeps the tildes close together, as in the
  // double tilde of \approx.
  const twoTildes = [...squeeze(tilde, 0, 6, 9, 10), ...squeeze(tilde, 0, 8.5, 9, 12.5)];
  // Leans like a slash, from (7,0) down to (2,9). In the mirrored rows it is mirrored with the
  // sign, so there it leans the other way.
  const slash = draw("70-29");
  /** @param {Drawing} drawing @param {...Drawing} more */
  const over = (drawing, ...more) => [...drawing, ...more.flat()];

  // Each stands for itself and its mirror image.
  /** @type {[string, string, ...Drawing[]][]} */
  const pairs = [
    ["\\langle", "\\rangle", draw("60-24-69"), draw("50-34-59"), draw("60-34-68")],
    [
      "\\leq \\leqslant",
      "\\geq \\geqslant",
      over(upper(less), under),
      over(above(less), draw("05-89")),
    ],
    ["\\leqq", "\\geqq", over(upper(less), twoUnder)],
    ["\\ll", "\\gg", draw("40-04-48 80-44-88"), draw("50-04-58 90-44-98")],
    ["\\lll", "\\ggg", draw("30-04-38 60-34-68 90-64-98")],
    ["\\lesssim", "\\gtrsim", over(upper(less), tildeUnder)],
    ["\\lessapprox", "\\gtrapprox", over(upper(less), twoTildes)],
    ["\\lessdot", "\\gtrdot", over(less, dot(7, 4))],
    ["\\prec", "\\succ", prec, draw("80~53~04~56~89")],
    ["\\preceq \\preccurlyeq", "\\succeq \\succcurlyeq", over(upper(prec), under)],
    ["\\precsim", "\\succsim", over(upper(prec), tildeUnder)],
    ["\\subset", "\\supset", subset, draw("91~41~04~47~97"), draw("80~20~04~28~88")],
    [
      "\\subseteq",
      "\\supseteq",
      over(upper(subset), under),
      over(upper(draw("91~41~04~47~97")), under),
    ],
    ["\\subseteqq", "\\supseteqq", over(upper(subset), twoUnder)],
    [
      "\\subsetneq \\subsetneqq",
      "\\supsetneq \\supsetneqq",
      over(upper(subset), under, draw("67-39")),
    ],
    ["\\Subset", "\\Supset", draw("90-30~03~06~39-99 92-42~34~35~47-97")],
    ["\\sqsubset", "\\sqsupset", square],
    ["\\sqsubseteq", "\\sqsupseteq", over(upper(square), under)],
    ["\\in", "\\ni", element, wide, draw("81~42~14~16~48~88 14-74")],
    ["\\notin", "\\not\\ni", over(element, slash), over(wide, draw("60-39"))],
    ["\\nless", "\\ngtr", over(less, slash)],
    ["\\nleq", "\\ngeq", over(upper(less), under, slash)],
    ["\\nprec", "\\nsucc", over(prec, slash)],
    ["\\not\\subset", "\\not\\supset", over(subset, slash)],
    ["\\nsubseteq", "\\nsupseteq", over(upper(subset), under, slash)],
    ["\\lneq \\lneqq", "\\gneq \\gneqq", over(upper(less), under, draw("67-39"))],
    ["\\trianglelefteq", "\\trianglerighteq", over(upper(draw("80-04-88-80")), under)],
    ["\\ntriangleleft", "\\ntriangleright", over(draw("80-04-88-80"), slash)],
    ["\\vdash", "\\dashv", draw("00-09 04-84"), draw("10-19 15-75")],
    ["\\nvdash", "", over(draw("00-09 04-84"), slash)],
    ["\\vDash \\models", "", draw("00-09 03-83 06-86")],
    ["\\nvDash", "", over(draw("00-09 03-83 06-86"), slash)],
    ["\\Vdash", "", draw("00-09 20-29 24-94")],
    ["\\Vvdash", "", draw("00-09 20-29 40-49 44-94")],
    ["\\lessgtr", "\\gtrless", over(squeeze(less, 0, 0, 9, 5), squeeze(mirror(less), 0, 5, 9, 10))],
    [
      "\\lesseqgtr",
      "\\gtreqless",
      over(squeeze(less, 0, 0, 9, 4), draw("05-85"), squeeze(mirror(less), 0, 6, 9, 10)),
    ],
    ["\\coloneqq", "\\eqqcolon", over(draw("34-94 36-96"), dot(1, 3.6), dot(1, 6))],
    ["\\lfloor", "\\rfloor", draw("30-39-69"), draw("30-39-59")],
    ["\\lceil", "\\rceil", draw("60-30-39"), draw("50-30-39")],
    ["\\urcorner", "", draw("00-80-88"), draw("23-63-67")],
    ["\\llcorner \\rightangle", "\\lrcorner", draw("33-37-77"), draw("00-08-88")],
    [
      "\\llbracket",
      "\\rrbracket",
      draw("60-20-29-69 40-49"),
      draw("20-29 60-40-49-69 20-40 29-49"),
    ],
    ["\\{", "\\}", draw("60~41~43~24~46~48~69"), draw("70~40~43~35~46~49~79")],
    ["\\lAngle", "\\rAngle", draw("40-14-49 60-34-69")],
    ["\\lgroup", "\\rgroup", draw("60~33~36~69")],
  ];
  // Each pair makes up to two rows from the same ways. For \lessgtr, less over greater, the mirror
  // image is greater over less, which is \gtrless; the order from top to bottom stays.
  for (const [names, mirrored, ...ways] of pairs) {
    add(names, ...ways);
    // An empty second name means that the mirror image has no row, as with \vDash. Array.map hands
    // mirror an index and the array as well, which would matter if mirror were given a second
    // parameter.
    if (mirrored) add(mirrored, ...ways.map(mirror));
  }

  // The bars of the equality signs. The rows below add slashes, dots or waves to such bars, and
  // \equiv uses the three bars.
  const two = draw("03-93 06-96");
  const three = draw("02-92 04-94 07-97");
  // The same points as tilde above; a change to only one of them would make \sim and the wave of
  // \lesssim differ.
  const sim = draw("06~13~33~55~75~82");
  // Two waves in boxes from 0 to 6 and from 4 to 10. This finished pair is used again for
  // \not\approx and, squeezed as a whole, for \approxeq.
  const approx = [...squeeze(sim, 0, 0, 9, 6), ...squeeze(sim, 0, 4, 9, 10)];
  add("\\equiv", three, "03-93 05-95 07-97");
  // Three slopes of the slash: 60-39 is steep, three units across for nine down, 71-28 is flatter,
  // and 81-18 goes seven across and seven down, which is 45 degrees.
  add("\\neq", over(two, draw("60-39")), over(two, draw("71-28")), over(two, draw("81-18")));
  add("\\not\\equiv", over(three, draw("60-39")));
  add("\\sim", sim, "05~23~45~65~84", "06~12~44~77~83");
  add("\\nsim", over(sim, draw("60-39")));
  add("\\backsim", mirror(sim));
  // Wave above line. \eqsim has the same two parts the other way up, so their order from top to
  // bottom is what tells the rows apart.
  add(
    "\\simeq",
    over(squeeze(sim, 0, 0, 9, 6), draw("07-97")),
    over(squeeze(sim, 0, 0, 9, 7), draw("08-88")),
  );
  add("\\eqsim", over(draw("02-92"), squeeze(sim, 0, 2, 9, 9)));
  // The wave's box begins at -1, above the grid, so that two bars at 5 and 8 fit beneath it. The
  // second way starts at 0 and moves its upper bar down to 6.
  add(
    "\\cong",
    over(squeeze(sim, 0, -1, 9, 5), draw("05-95 08-98")),
    over(squeeze(sim, 0, 0, 9, 5), draw("06-96 08-98")),
  );
  add("\\ncong", over(squeeze(sim, 0, -1, 9, 5), draw("05-95 08-98 60-39")));
  add("\\approx", approx, over(squeeze(sim, 0, 1, 9, 6), squeeze(sim, 0, 4, 9, 9)));
  add("\\not\\approx", over(approx, draw("60-39")));
  add("\\approxeq", over(squeeze(approx, 0, -1, 9, 6), draw("08-98")));
  // Three boxes, each five units high and three units below the one before: -1 to 4, 2 to 7 and 5
  // to 10.
  add(
    "\\approxident",
    over(squeeze(sim, 0, -1, 9, 4), squeeze(sim, 0, 2, 9, 7), squeeze(sim, 0, 5, 9, 10)),
  );
  // The upper line sags from y 0 to 2 and the lower one rises from 9 to 7, so the two bend towards
  // each other.
  add("\\asymp", "00~22~52~90 09~27~57~99", "01~33~63~91 08~36~66~98");
  add("\\doteq", over(draw("04-94 07-97"), dot(4.5, 1)));
  // The three signs with two dots differ only in where the dots stand: centred here, upper left
  // and lower right in \fallingdotseq, upper right and lower left in \risingdotseq. A wrong x
  // would turn one into another.
  add("\\doteqdot", over(draw("04-94 06-96"), dot(4.5, 1), dot(4.5, 9)));
  add("\\fallingdotseq", over(draw("04-94 06-96"), dot(1, 1), dot(8, 9)));
  add("\\risingdotseq", over(draw("04-94 06-96"), dot(8, 1), dot(1, 9)));
  add(
    "\\triangleq",
    over(draw("40-23-73-40"), draw("05-95 08-98")),
    over(draw("40-13-73-40"), draw("06-96 08-98")),
  );
  // The circle reaches from y 0.1 to 2.9, well above the first bar at 5.
  add("\\circeq", over(circle(4.5, 1.5, 1.4), draw("05-95 08-98")));
  add("\\wedgeq", over(draw("23-40-63"), draw("05-95 08-98")));
  add("\\questeq", over(draw("30~50~51~42-43"), draw("06-96 08-98")));
  add("\\bumpeq", "06-26~43~66-96 08-98");
  // The second way lies within one unit of the first way of \alpha, point by point, and only lacks
  // its last point. One drawing can thus be close to both rows, and a change here shifts the
  // balance between them.
  add("\\propto", "92~63~38~18~05~12~32~66~97", "91~74~47~17~04~12~42~65~88");
  add("\\dblcolon", [...dot(2, 2), ...dot(2, 7), ...dot(6, 2), ...dot(6, 7)]);
  add("\\vert \\mid", "40-49", "41-48");
  add("\\Vert \\parallel", "30-39 60-69", "20-29 60-69", "30-39 50-59");
  add("\\nmid", "40-49 72-27", "40-49 63-26");
  add("\\nparallel", "30-39 60-69 92-07");
  add("\\bot \\perp", "40-49 09-89", "50-58 08-98");
  add("\\top", "00-80 40-49", "00-90 50-59");
  // With y running down, 07~33~53~97 starts low, rises to y 3 and falls again: an arch. \smile
  // goes from y 2 down to 6 and back.
  add("\\frown", "07~33~53~97", "06~22~62~86");
  add("\\smile", "02~36~56~92", "03~27~67~83");
  add("\\pitchfork", "00-03~26~66~83-80 40-49");
  add("\\therefore", [...dot(4, 1), ...dot(0, 8), ...dot(8, 8)]);
  add("\\because", [...dot(0, 1), ...dot(8, 1), ...dot(4, 8)]);
  // The line ends at x 6, where the circle begins: its centre is at 7.5 and its radius 1.5. Move
  // or resize one and the other has to follow.
  add("\\multimap", over(draw("04-64"), circle(7.5, 4, 1.5)));
  add("\\between", "20~44~49 60~44~29", "20~54~29 70~34~79");
}

function addArrows() {
  // The same arrow with its tip at (9,4) and four heads: three draw the head as one angle of
  // varying size, and one runs the shaft on into a barb and adds the other barb separately. The
  // turned arrows come from these ways.
  const right = [
    draw("04-94 72-94-76"),
    draw("04-94 61-94-67"),
    draw("04-94-72 94-76"),
    draw("04-94 82-94-86"),
  ];
  // The two shafts stop at x 7 or 8, short of the tip at (9,4), because they would otherwise stick
  // out past the slanting head.
  const double = [
    draw("03-83 05-85 61-94-67"),
    draw("03-73 06-76 60-94-68"),
    draw("02-72 06-76 50-94-58"),
  ];
  const turns = [
    ["rightarrow \\longrightarrow", 0],
    ["searrow", 45],
    ["downarrow", 90],
    ["swarrow", 135],
    ["leftarrow \\longleftarrow", 180],
    ["nwarrow", 225],
    ["uparrow", 270],
    ["nearrow", 315],
  ];
  for (const [name, degrees] of /** @type {[string, number][]} */ (turns)) {
    add(`\\${name}`, ...right.map((way) => turn(way, degrees)));
  }
  for (const [name, degrees] of /** @type {[string, number][]} */ ([
    ["\\Rightarrow \\Longrightarrow", 0],
    ["\\Searrow", 45],
    ["\\Downarrow", 90],
    ["\\Swarrow", 135],
    ["\\Leftarrow \\Longleftarrow", 180],
    ["\\Nwarrow", 225],
    ["\\Uparrow", 270],
    ["\\Nearrow", 315],
  ])) {
    // All ways of the double arrow are turned for each direction, so a way added to the list above
    // appears in eight rows.
    add(name, ...double.map((way) => turn(way, degrees)));
  }
  const both = draw("04-94 22-04-26 72-94-76");
  // The shafts begin and end inside both tips: in the first way they run from x 1 to 8 between
  // tips at 0 and 9.
  const bothDouble = [draw("13-83 15-85 31-04-37 61-94-67"), draw("23-73 26-76 30-04-38 60-94-68")];
  add("\\leftrightarrow \\longleftrightarrow", both, draw("04-94 31-04-37 61-94-67"));
  // A quarter turn is enough, because an arrow with a head at either end looks the same after half
  // a turn.
  add("\\updownarrow", turn(both, 90));
  add("\\Leftrightarrow \\Longleftrightarrow", ...bothDouble);
  add("\\Updownarrow", ...bothDouble.map((way) => turn(way, 90)));
  // Goes from (6,1) to (3,7), so its middle, (4.5, 4), lies on the shaft at y 4.
  const across = draw("61-37");
  add("\\nrightarrow", [...draw("04-94 72-94-76"), ...across]);
  add("\\nleftarrow", mirror([...draw("04-94 72-94-76"), ...across]));
  // The double shaft has its own stroke, 50-28, whose middle is at y 4, between the shafts at 3
  // and 5, so it crosses both.
  add("\\nRightarrow", [...draw("03-83 05-85 61-94-67"), ...draw("50-28")]);
  add("\\nLeftarrow", mirror([...draw("03-83 05-85 61-94-67"), ...draw("50-28")]));
  // Only the middle shaft reaches the tip at x 9; the outer ones stop at 7, behind the barbs.
  add("\\Rrightarrow", "02-72 04-94 06-76 60-94-68");
  add("\\Lleftarrow", mirror(draw("02-72 04-94 06-76 60-94-68")));

  /** The name, then the one of the mirror image. @type {[string, string, ...Drawing[]][]} */
  const pairs = [
    [
      "\\mapsto \\longmapsto",
      "\\mapsfrom \\longmapsfrom",
      draw("02-06 04-94 72-94-76"),
      draw("01-07 04-94 61-94-67"),
    ],
    [
      "\\hookrightarrow",
      "\\hookleftarrow",
      draw("22~12~03~15~25-95 73-95-77"),
      draw("21~01~03~24-94 72-94-76"),
    ],
    ["\\rightharpoonup", "\\leftharpoonup", draw("04-94 72-94"), draw("04-94-61")],
    ["\\rightharpoondown", "\\leftharpoondown", draw("04-94 76-94"), draw("04-94-67")],
    ["\\twoheadrightarrow", "\\twoheadleftarrow", draw("04-94 52-74-56 72-94-76")],
    ["\\rightarrowtail", "\\leftarrowtail", draw("02-24-06 24-94 72-94-76")],
    ["\\rightrightarrows", "\\leftleftarrows", draw("02-92 70-92-74 07-97 75-97-79")],
    ["\\rightleftarrows", "\\leftrightarrows", draw("02-92 70-92-74 07-97 25-07-29")],
    [
      "\\rightleftharpoons",
      "\\leftrightharpoons",
      draw("03-93-71 06-96 06-28"),
      draw("03-93 71-93 06-96 06-38"),
    ],
    ["\\looparrowright", "\\looparrowleft", draw("06~46~53~32~34~56~96 74-96-78")],
    [
      "\\curvearrowright",
      "\\curvearrowleft",
      draw("07~12~40~72~87 66-87-95"),
      draw("08~13~41~73~87 65-87-96"),
    ],
    [
      "\\circlearrowright",
      "\\circlearrowleft",
      draw("71~40~03~07~49~87~83 64-83-95"),
      draw("50~12~07~49~88~93~71 74-71-92"),
    ],
    [
      "\\leadsto \\rightwavearrow",
      "\\leftsquigarrow \\leftwavearrow",
      draw("04~13~35~53~74-94 72-94-76"),
      draw("04-13-25-43-55-74-94 72-94-76"),
    ],
    ["\\Rsh", "\\Lsh", draw("19-12-82 60-82-64")],
    ["\\upharpoonright", "\\upharpoonleft", draw("49-40-63"), draw("49-40-72")],
    ["\\downharpoonright", "\\downharpoonleft", draw("40-49-66"), draw("40-49-77")],
    ["\\rightarrowbar", "\\barleftarrow", draw("04-84 62-84-66 91-97")],
  ];
  // Unlike the pairs in addRelations, these all need a second name: there is no test for an empty
  // one, which would become a row without a name.
  for (const [name, mirrored, ...ways] of pairs) {
    add(name, ...ways);
    add(mirrored, ...ways.map(mirror));
  }
  const twin = draw("20-29 02-20-42 70-79 52-70-92");
  add("\\upuparrows", twin);
  // Turned over from top to bottom. The left-to-right mirror image would still point up.
  add("\\downdownarrows", flip(twin));
  add("\\updownarrows", "20-29 02-20-42 70-79 57-79-97");
  add("\\carriagereturn", "80-86-06 24-06-28");
  add("\\lightning", "60-25-54-29 27-29-48", "60-15-64-29");
}

function addSigns() {
  // The ways all run from the upper hook to the lower one and vary in width and in the size of the
  // hooks. For a drawing that it is given, distort reverses some strokes, so the opposite
  // direction needs no way here.
  add(
    "\\int",
    "80~60~42~47~29~18",
    "71~60~51~47~38~28",
    "90~60~53~46~39~09",
    "60~51~42~45~47~38~29",
    "71~50~41~44~46~48~29~18",
    "70~50~52~56~48~39~28",
    "61~50~42~47~39~28",
  );
  add("\\iint", "50~30~22~17~09 90~70~62~57~49", "41~31~27~09 81~71~67~49");
  add("\\iiint", "40~30~22~17~09 70~60~52~47~39 90~80~72~67~59");
  // The circle is centred on the stem's middle. \oiint widens it to a radius of 3.2, from x 1.3 to
  // 7.7, so that it takes in both stems.
  add(
    "\\oint",
    [...draw("80~60~42~47~29~18"), ...circle(4.5, 4.5, 2)],
    [...draw("90~60~53~46~39~09"), ...circle(4.5, 4.5, 2.4)],
  );
  add("\\oiint", [...draw("50~30~22~17~09 90~70~62~57~49"), ...circle(4.5, 4.5, 3.2)]);
  // Most ways return to their first point, so beginElsewhere in distort.mjs can take them as
  // closed and start them elsewhere; it wants ends less than 0.7 apart and more than 8 points. The
  // way from 43 to 45 has ends two units apart and stays open. The last way is the first one made
  // flatter.
  add(
    "\\infty",
    "44~22~04~27~45~72~94~77~44",
    "45~23~05~27~44~63~85~67~45",
    "43~71~94~77~44~21~04~27~45",
    "45~23~04~26~45~63~84~66~45",
    "44~33~13~04~15~36~44~53~73~84~75~56~44",
    "45~22~03~16~36~54~72~93~86~66~45",
    squeeze(draw("44~22~04~27~45~72~94~77~44"), 0, 2.5, 9, 6.5),
  );
  add(
    "\\partial",
    "22~40~71~85~69~39~17~24~54~85",
    "31~60~83~77~49~17~15~44~84",
    "20~60~84~68~38~16~34~64~84",
    "31~50~72~75~68~49~28~16~35~55~74",
    "12~31~61~83~86~69~39~17~15~34~64~84",
    "20~50~73~76~58~28~16~24~44~65",
  );
  add("\\forall", "00-49-80 23-63", "00-59-90 24-74");
  add("\\exists", "00-80-89-09 14-84", "10-70-79-19 24-74");
  add("\\nexists", "00-80-89-09 14-84 70-19");
  // The line sticks out of the circle: it runs about 6.4 units from the centre to either end,
  // while the radius is 4. In \oslash the line is fitted inside or nearly to the edge.
  add(
    "\\emptyset \\diameter",
    [...circle(4.5, 4.5, 4), ...draw("90-09")],
    [...draw("40~11~06~48~77~83~61~40 80-09")],
  );
  // Stem, arch and crossbar are three strokes, and the bar slants upwards across the stem.
  add("\\hbar", "40~31~29 27~44~64~66~69 14-62", "30-29 26~44~64~69 23-61");
  add("\\ell", "17~55~71~50~33~37~59~87", "16~54~61~41~33~38~59~78", "28~46~62~60~41~34~37~49~68");
  add(
    "\\wp",
    "23~05~17~25~51~73~77~58~45~28~09",
    "12~05~27~41~71~85~57~36~39~29~37",
    "32~14~17~26~42~62~75~57~46~37~49",
  );
  add("\\Re", "12~03~01~30~51~44~25 33~29~08 44~67~89~97");
  add("\\Im", "81~50~20~13~34~74~68~29~06~27");
  add("\\aleph", "00-99 72~81~90 83~64 22~06~09", "01-88 80~73~54 33~05~18~09");
  add("\\beth", "01~11~61~68 09-99");
  add("\\gimel", "20~50~59 57~28~19");
  add("\\eth", "20~53~76~59~18~15~34~65 50-12");
  add("\\mho", "00-30~13~06~29~69~86~73~60-90");
  add("\\complement", "72~40~13~16~49~77");
  add("\\neg", "03-83-87", "02-92-96");
  add("\\angle", "90-09-99", "80-09-89");
  // The arc joins the two arms here and in \sphericalangle; what separates the rows is the angle,
  // with one arm level here and both arms slanting there.
  add("\\measuredangle", "90-09-99 42~65~69");
  add("\\sphericalangle", "90-04-98 42~54~46");
  add(
    "\\surd \\sqrt",
    "05-15-39-60-90",
    "06-25-49-70-90",
    "04~14-39-80",
    "05-14-29-30-90",
    "04~13-28-41-91",
    "15-24-39-50-90",
  );
  // One row for both, because the height on the line is lost: slant in distort.mjs, for one, puts
  // the whole drawing at a random place.
  add("\\ldots \\cdots", [...dot(0, 4), ...dot(4, 4), ...dot(8, 4)]);
  add("\\vdots", [...dot(4, 0), ...dot(4, 4), ...dot(4, 8)]);
  // Falls from the upper left to the lower right, and \iddots rises from the lower left.
  // Exchanging the y values of the outer dots would exchange the two signs.
  add("\\ddots", [...dot(0, 0), ...dot(4, 4), ...dot(8, 8)]);
  add("\\iddots", [...dot(0, 8), ...dot(4, 4), ...dot(8, 0)]);
  add("\\parallelogram", "20-90-79-09-20", "31-91-67-07-31");
  add("\\hrectangle", "02-92-97-07-02");
  add("\\spadesuit", "40~03~06~27~45~67~86~83~40 45-39-59", "40~16~37~45~57~76~40 45-49 29-69");
  add("\\heartsuit", "42~20~03~16~49~76~83~60~42", "43~31~11~14~49~74~71~51~43");
  // A single way made of four strokes, three circles of radius 2 and a stem, so the array is one
  // argument and not a list of ways.
  add("\\clubsuit", [
    ...circle(4.5, 2, 2),
    ...circle(2, 5, 2),
    ...circle(7, 5, 2),
    ...draw("45-49"),
  ]);
  add("\\flat", "20-29~56~64~44~26", "30-39~66~64~35");
  add("\\natural", "20-27-64 60-69 24-61", "30-37-65 33-61-69");
  // Two uprights and two crossbars in each way. They slant in the first, as in the music sign, and
  // stand square in the second, as in the number sign.
  add(
    "\\sharp \\#",
    "30-28 60-58 13-81 17-85",
    "20-29 60-69 03-93 06-96",
    "30-29 60-59 03-83 06-86",
  );
  add("\\checkmark", "05-39-90", "06~28-80");
  add("\\ballotx", "10~45~89 80~34~19");
  add("\\%", [...draw("80-19"), ...circle(2, 2, 1.7), ...circle(7, 7.5, 1.7)]);
  add("\\&", "88~55~22~30~51~44~16~18~39~68~85", "99~33~31~51~53~17~39~69~96");
  add("\\S", "71~50~21~33~65~57~35~24~43 57~68~59~28", "70~40~22~45~66~48~25~33~55~77~59~29");
  add("\\P", "89-80-30~02~05~36-56 50-59");
  add("\\copyright", [...circle(4.5, 4.5, 4.5), ...draw("63~42~24~26~47~66")]);
  add("\\pounds", "72~50~32~36~09-89 15-65");
  // The command stands inside \text and the name has no space in it. Spaces separate the names of
  // a row, so a name written with one would read as two.
  add("\\text{\\texteuro}", "81~50~23~26~59~88 04-64 06-66");
  add("\\yen", "00-44-80 44-49 15-75 17-77");
  add("\\text{\\ss}", "09-02~20~50~62~44~56~68~48", "19-12~30~51~44~66~68~39");
  add("\\venus", [...circle(4.5, 3, 2.8), ...draw("46-49 27-67")]);
  // The arrow starts at (6,4), about 3.2 from the circle's centre, just outside its radius of 3.
  add("\\mars", [...circle(3.5, 6, 3), ...draw("64-90 60-90-93")]);
  // The circle spans y 2 to 6, so the stem starts at its lower edge and the horns, 20~42~60, touch
  // its top at y 2.
  add("\\mercury", [...circle(4.5, 4, 2), ...draw("46-49 28-68 20~42~60")]);
  add("\\jupiter", "11~30~42~16-96 60-69");
  add("\\saturn", "30-38 11-61 35~54~65~47~58~69");
  add("\\earth", [...circle(4.5, 5.5, 3.4), ...draw("40-42 21-61")]);
  add("\\earthground", "40-45 05-85 27-67 39-59");
  // The outline and three lines across it stand for the filling; without them this would be the
  // plain square.
  add("\\blacksquare", "11-71-77-17-11 22-66 62-26 42-46");
}

/** Capitals in double-struck and script writing. A plain capital means the double-struck one, since
 * letters as such are typed. */
function addLetters() {
  /** @type {[string, string, ...string[]][]} */
  const capitals = [
    ["A", "09-40-89 26-66", "09-40-89 26-66 29-50"],
    ["B", "00-09 00~60~73~44~04 44~86~68~09", "00-09 20-29 00~60~73~44~24 44~86~68~09"],
    ["C", "82~50~13~16~49~87", "82~50~13~16~49~87 31-38"],
    ["D", "00-09 00~60~84~69~09", "00-09 20-29 00~60~84~69~09"],
    ["E", "80-00-09-89 04-64", "80-00-09-89 04-64 20-29"],
    ["F", "80-00-09 04-64", "80-00-09 04-64 20-29"],
    ["G", "82~50~13~16~49~87-85-55", "82~50~13~16~49~87-85-55 31-38"],
    ["H", "00-09 80-89 04-84", "00-09 20-29 80-89 24-84"],
    ["I", "10-70 40-49 19-79", "10-70 30-39 50-59 19-79"],
    ["J", "70-76~58~28~16", "20-80 70-76~58~28~16 50-57"],
    ["K", "00-09 80-04-89", "00-09 20-29 80-24-89"],
    ["L", "00-09-89", "00-09-89 20-29"],
    ["M", "09-00-45-80-89", "09-00-45-80-89 20-29"],
    ["N", "09-00-89-80", "09-00-89-80 20-29", "09-00-79-70 20-99-90-70"],
    ["O", "40~11~06~49~88~83~60~40 21-28", "40~11~06~49~88~83~60~40 31-38 61-68"],
    ["P", "09-00~60~83~65~05", "09-00~60~83~65~05 20-29"],
    ["Q", "40~11~06~48~87~83~60~40 56-99", "40~11~06~48~87~83~60~40 56-99 21-27"],
    ["R", "09-00~60~73~44~04-89", "09-00~60~73~44~04 44-89 20-29", "00-09 00~60~73~44~24-79 20-29"],
    ["S", "81~50~11~34~65~77~49~08", "81~50~11~34~65~77~49~08 31-33 56-58"],
    ["T", "00-80 40-49", "00-80 30-39 50-59"],
    ["U", "00-06~29~69~86-80", "00-06~29~69~86-80 20-27"],
    ["V", "00-49-80 20-56"],
    ["W", "00-29-40-69-90", "00-29-40-69-90 20-37"],
    ["X", "00-89 80-09 20-99"],
    ["Y", "00-44-80 44-49", "00-44-80 44-49 20-53"],
    ["Z", "00-80-09-89", "00-80-09-89 60-18", "00-90-09-99 70-07", "00-90-08-98 70-07"],
  ];
  // These drawn plainly are other signs.
  const others = new Set(["L", "T", "U"]);
  // The first string after the letter is the plain form, which goes last or, for the letters in
  // others, is left out. V and X have one string only, already with the doubled line, in that
  // place; adding them to others would leave their rows without a way.
  for (const [letter, plain, ...ways] of capitals) {
    add(`\\mathbb{${letter}}`, ...ways, ...(others.has(letter) ? [] : [plain]));
  }
  // A digit, so it stands outside the loop over the capitals. Both ways have a doubled stem, with
  // or without the upper left serif drawn in one line with it.
  add("\\mathbb{1}", "02-30-39 09-69 50-59", "13-30-39 50-59 19-79");
}
