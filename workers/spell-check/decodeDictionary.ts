import type { DictionaryFiles } from "./dictionaryLoader.ts";

/**
 * The engine is asked in UTF-8, so an older dictionary in an 8-bit encoding, which its `SET` line
 * names, is written anew.
 */
export function decodeDictionary({ aff, dic }: DictionaryFiles): { aff: string; dic: string } {
  const declared = /^\s*SET\s+(\S+)/m.exec(new TextDecoder("latin1").decode(aff))?.[1];
  const decoder = new TextDecoder(toEncodingLabel(declared ?? "ISO8859-1"));
  const text = { aff: decoder.decode(aff), dic: decoder.decode(dic) };
  // A server may answer a wrong address with a page that says so; every word would be wrong.
  if (!/^\s*\d/.test(text.dic)) throw new Error("The .dic file is no Hunspell dictionary");
  if (declared?.toUpperCase() === "UTF-8") return text;
  // A flag was one byte, and may be an accented letter: in UTF-8 it has to be told that it is one.
  const flags = /^\s*FLAG\s/m.test(text.aff) ? "" : "FLAG UTF-8\n";
  return { aff: `SET UTF-8\n${flags}${text.aff.replace(/^\s*SET\s.*$/m, "")}`, dic: text.dic };
}

function toEncodingLabel(name: string): string {
  return name
    .toLowerCase()
    .replace(/^iso-?8859-?/, "iso-8859-")
    .replace(/^microsoft-cp/, "windows-")
    .replace(/^tis620.*/, "tis-620");
}
