/** SymPy keeps an accent in the variable's name, where the reader of results finds it again. */
export const accentSuffixes: ReadonlyMap<string, string> = new Map([
  ["\\small-hat", "hat"],
  ["\\hat", "hat"],
  ["\\overrightarrow", "vec"],
  ["\\small-tilde", "tilde"],
  ["\\tilde", "tilde"],
  ["\\dot", "dot"],
  ["\\ddot", "ddot"],
  ["\\dddot", "dddot"],
  ["\\ddddot", "ddddot"],
  ["\\ring", "mathring"],
  ["\\check", "check"],
  ["\\breve", "breve"],
  ["\\acute", "acute"],
  ["\\grave", "grave"],
  ["\\prime", "prime"],
  ["\\underline", "underline"],
]);
