// Lays out the spelling dictionaries that come with the program. They have licences of their own,
// so they stay files beside the program, each with its licence, and never enter a bundle.
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";

const projectFolder = join(import.meta.dirname, "..");

/** Language codes with the endings of their packages' names. */
const packages = {
  de: "de",
  "de-at": "de-at",
  "de-ch": "de-ch",
  "en-au": "en-au",
  "en-ca": "en-ca",
  "en-gb": "en-gb",
  "en-us": "en",
  "en-za": "en-za",
  es: "es",
  fr: "fr",
  vi: "vi",
  "vi-daucu": "vi",
};

/** What we change in a dictionary. Its licence asks to say so.
 * @type {Record<string, { notice: string, change: (text: string) => string }>} */
const changes = {
  "de-ch": {
    notice: "has written ss for ß in this dictionary, as Switzerland does",
    change: (text) => text.replaceAll("ß", "ss"),
  },
  "vi-daucu": {
    notice:
      "has moved the tone marks of this dictionary's words to where the older\nspelling has them",
    change: moveToneMarks,
  },
};

export function buildDictionaries() {
  const engineFolder = join(projectFolder, "dynamic-resources/hunspell");
  mkdirSync(engineFolder, { recursive: true });
  // The engine stands in a bundle of its own; its licence asks to be there too.
  copyFileSync(
    join(projectFolder, "node_modules/hunspell-wasm/COPYING.MPL"),
    join(engineFolder, "license.txt"),
  );
  for (const [code, name] of Object.entries(packages)) {
    const source = join(projectFolder, "node_modules", `dictionary-${name}`);
    const target = join(projectFolder, "dynamic-resources", code);
    const { version } = JSON.parse(readFileSync(join(source, "package.json"), "utf8"));
    const own = changes[code];
    const made = own ? `${version}, changed` : version;
    const stamp = join(target, "version.txt");
    if (existsSync(stamp) && readFileSync(stamp, "utf8") === made) continue;
    mkdirSync(target, { recursive: true });
    for (const file of ["index.aff", "index.dic"]) {
      const text = readFileSync(join(source, file), "utf8");
      writeFileSync(join(target, file), own ? own.change(text) : text);
    }
    const license = readFileSync(join(source, "license"), "utf8");
    const notice =
      own &&
      `Tolvane Notebook ${own.notice}. The licence below holds for the changed words too.\n\n`;
    writeFileSync(join(target, "license.txt"), (notice ?? "") + license);
    // Last, so that an interrupted copy is made again.
    writeFileSync(`${stamp}.new`, made);
    renameSync(`${stamp}.new`, stamp);
  }
}

/** The older way to write Vietnamese marks the first vowel of an open "oa", "oe" and "uy": "hòa" for
 * "hoà". After a "q" the "u" is no vowel.
 * @param {string} words */
function moveToneMarks(words) {
  const [count, ...lines] = words.normalize("NFD").split("\n");
  const moved = lines.map((line) =>
    line.replace(
      /(?<!q)(o(?=[ae])|u(?=y))([aey])([\u0300\u0301\u0303\u0309\u0323])(?![\p{L}\p{M}])/giu,
      "$1$3$2",
    ),
  );
  return [count, ...moved].join("\n").normalize("NFC");
}
