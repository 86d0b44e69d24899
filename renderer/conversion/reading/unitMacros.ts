// Numbers and units as their package sets them: "\SI{1.5e3}{\kilo\metre\per\second}".
import type { NamedMacro } from "./latexMacros.ts";

/** Upright, unlike the variable. */
const micro = "\\micro ";
/**
 * A prefix is put straight before the name of the next unit, so "\kilo\metre" becomes "km". The
 * blank at the end of "\micro " keeps the letter behind it from being read as part of the command.
 */
const prefixes: Readonly<Record<string, string>> = {
  atto: "a",
  femto: "f",
  pico: "p",
  nano: "n",
  micro,
  milli: "m",
  centi: "c",
  deci: "d",
  deca: "da",
  hecto: "h",
  kilo: "k",
  mega: "M",
  giga: "G",
  tera: "T",
  peta: "P",
};
/**
 * The empty group gives the raised circle a base inside "\mathrm". `writeAngle` drops the group so
 * that the circle sits on the number, and `writeQuantity` compares with the whole string.
 */
const degree = "{}^{\\circ}";
const units: Readonly<Record<string, string>> = {
  ...{ ampere: "A", bar: "bar", becquerel: "Bq", bel: "B", bit: "bit", byte: "B", candela: "cd" },
  ...{ celsius: `${degree}C`, degreeCelsius: `${degree}C`, coulomb: "C", dalton: "Da", day: "d" },
  ...{
    decibel: "dB",
    degree,
    electronvolt: "eV",
    farad: "F",
    gram: "g",
    gray: "Gy",
    hectare: "ha",
  },
  ...{ henry: "H", hertz: "Hz", hour: "h", joule: "J", katal: "kat", kelvin: "K", kilogram: "kg" },
  ...{ liter: "L", litre: "L", lumen: "lm", lux: "lx", meter: "m", metre: "m", minute: "min" },
  ...{ mole: "mol", newton: "N", ohm: "\\Omega ", pascal: "Pa", percent: "\\%", radian: "rad" },
  ...{ second: "s", siemens: "S", sievert: "Sv", steradian: "sr", tesla: "T", tonne: "t" },
  ...{ volt: "V", watt: "W", weber: "Wb", arcminute: "'", arcsecond: "''", angstrom: "Å" },
};
const powers: Readonly<Record<string, string>> = {
  square: "2",
  squared: "2",
  cubic: "3",
  cubed: "3",
};

/**
 * Group 1 is the name of a command and group 2 its argument in braces. Plain text comes as one run
 * without a name, so "m/s" is a single sign.
 */
const unitSigns = /\\([a-zA-Z]+)\s*(?:\{([^{}]*)\})?|[~\s]+|\.|[^\\~\s.]+/g;

/** Such as "\kHz", "\uF" and "\kohm". */
const writeShortForm = (name: string): string =>
  name.replace(/^u(?=[a-zA-Z])/, micro).replace(/ohm$/, "\\Omega ");

/** A command that has no meaning here is the short form of a unit. */
function writeUnit(text: string): string {
  const parts: { name: string; power: string; isPer: boolean }[] = [];
  // These wait for the next unit, because prefixes, "\per", "\square" and "\raiseto" stand before
  // the unit they belong to.
  let [prefix, next, isPer] = ["", "", false];
  for (const [sign, name = "", argument = ""] of text.matchAll(unitSigns)) {
    const last = parts.at(-1);
    if (/^[~\s.]+$/.test(sign)) continue;
    if (name === "per") isPer = true;
    else if (Object.hasOwn(prefixes, name)) prefix += prefixes[name];
    else if (name === "tothe" && last) last.power = argument;
    else if (name === "raiseto") next = argument;
    else if (name === "of" && last) last.name += `_{\\mathrm{${argument}}}`;
    else if (Object.hasOwn(powers, name)) {
      const power = powers[name] as string;
      // "\metre\squared" changes the unit already read, while "\square\metre" waits for the next
      // one. The ending "ed" tells the two kinds apart.
      if (name.endsWith("ed") && last) last.power = power;
      else next = power;
    } else if (!name && /^[\^_]/.test(sign) && last) last.name += sign;
    else {
      // Known units win over short forms. A sign without a name, such as typed letters, is kept as
      // it stands.
      parts.push({
        name: prefix + (units[name] ?? (writeShortForm(name) || sign)),
        power: next,
        isPer,
      });
      // Clearing all three limits "\per" to one unit: in "\joule\per\mole\kelvin" only the mole
      // gets a negative exponent.
      [prefix, next, isPer] = ["", "", false];
    }
  }
  return parts
    .map(({ name, power, isPer: isBelow }) => {
      // "\metre\per\second\squared" gives "\mathrm{m}\,\mathrm{s}^{-2}"; a unit below without a
      // power gets "-1", and one above without a power gets no exponent.
      const exponent = isBelow ? `-${power || "1"}` : power;
      return `\\mathrm{${name}}${exponent && `^{${exponent}}`}`;
    })
    .join("\\,");
}

/**
 * Four digits stay together, as in "1234", while "12345" becomes "12\,345".
 */
const groupDigits = (digits: string): string =>
  digits.length < 5 ? digits : digits.replace(/\B(?=(?:\d{3})+$)/g, "\\,");

function writeNumber(text: string): string {
  // Digits are grouped before any command is written. A comma counts as the decimal sign, and the
  // digits behind it aren't grouped.
  const number = text
    .replace(/\s/g, "")
    .replace(/(\d+)(?:[.,](\d+))?/g, (_, whole: string, rest?: string) =>
      rest === undefined ? groupDigits(whole) : `${groupDigits(whole)}.${rest}`,
    )
    .replace(/\+-/g, "\\pm ")
    .replace(/x/g, "\\times ");
  // "1.5e3" becomes "1.5\times 10^{3}", and "e3" alone becomes "10^{3}". The character before the
  // "e" must be a digit or a closing bracket, which leaves the letters of "\times" alone.
  return number.replace(/(^|[\d)])[eEdD]([-+]?\d+)/, (_, before: string, power: string) =>
    before ? `${before}\\times 10^{${power}}` : `10^{${power}}`,
  );
}

/**
 * Degrees, minutes and seconds are told apart by position, so an empty part has to keep its place:
 * "10;30;5" gives "10^{\circ}30'5''" and ";30" gives "30'".
 */
function writeAngle(text: string): string {
  const signs = [degree.replace("{}", ""), "'", "''"];
  const parts = text.split(";").map((part, index) => part && writeNumber(part) + signs[index]);
  return parts.join("");
}

/**
 * A plain degree follows its number without a gap, as in "90^{\circ}". Celsius doesn't match the
 * test, since its C stands before the closing brace, and keeps the "\,".
 */
const writeQuantity = (number: string, unit: string): string => {
  const written = writeUnit(unit);
  const isRaised = written.startsWith(`\\mathrm{${degree}}`);
  return `${writeNumber(number)}${isRaised ? "^{\\circ}" : `\\,${written}`}`;
};

const inMath = (text: string): string => `\\ensuremath{${text}}`;
/** Digits alone are the same in text. */
const asNumber = (text: string): string => (/^(?:[-\d.]|\\,)*$/.test(text) ? text : inMath(text));

/**
 * Each number carries the unit itself. "1;2;3" without a unit reads "1, 2 and 3", and two parts
 * get just the "and".
 */
const join = (parts: readonly string[], unit: string): string => {
  const written = parts.map((part) =>
    unit ? inMath(writeQuantity(part, unit)) : asNumber(writeNumber(part)),
  );
  return written.length < 3
    ? written.join(" and ")
    : `${written.slice(0, -1).join(", ")} and ${written.at(-1)}`;
};

const quantity = {
  parameters: "omm",
  // Other packages have brackets of that name
  meaning: (_: string, number: string, unit: string) =>
    /\d/.test(number) ? inMath(writeQuantity(number, unit)) : undefined,
};
/**
 * Each end is joined as a list of one, which writes the unit at both ends, or just the numbers
 * when the unit is empty.
 */
const range = (from: string, to: string, unit: string) =>
  [from, to].map((end) => join([end], unit)).join(" to ");
const unit = {
  parameters: "om",
  // An older package has the number in brackets
  meaning: (option: string, text: string) =>
    /^\s*[-\d]/.test(option) ? inMath(writeQuantity(option, text)) : inMath(writeUnit(text)),
};

const unitMacros: readonly NamedMacro[] = [
  ["SI", quantity],
  ["qty", quantity],
  ["si", unit],
  ["unit", unit],
  ["num", { parameters: "om", meaning: (_, number) => asNumber(writeNumber(number)) }],
  ["numprint", { parameters: "om", meaning: (_, number) => asNumber(writeNumber(number)) }],
  ["ang", { parameters: "om", meaning: (_, angle) => inMath(writeAngle(angle)) }],
  ["SIrange", { parameters: "ommm", meaning: (_, from, to, of) => range(from, to, of) }],
  ["qtyrange", { parameters: "ommm", meaning: (_, from, to, of) => range(from, to, of) }],
  ["numrange", { parameters: "omm", meaning: (_, from, to) => range(from, to, "") }],
  ["SIlist", { parameters: "omm", meaning: (_, all, of) => join(all.split(";"), of) }],
  ["numlist", { parameters: "om", meaning: (_, all) => join(all.split(";"), "") }],
];

export const findUnits = (text: string): readonly NamedMacro[] =>
  /\\(?:SI|si|num|ang|numprint)(?![a-zA-Z])|[{,]\s*siunitx\s*[,}]/.test(text) ? unitMacros : [];
