import { staticAssets } from "../../model/environment/staticAssets.ts";
import {
  type CharacterGroup,
  getGroupCharacters,
  specialSymbolCategories,
} from "./specialSymbolCategories.ts";
import {
  type CharacterNames,
  readCharacterNames,
  type SpecialCharInfo,
} from "./unicodeCharacterNames.ts";

export interface CharacterCatalog {
  getGroup(group: CharacterGroup): readonly SpecialCharInfo[];
  /** By words of the name and of the groups, by code, and by the character itself. */
  search(query: string): readonly SpecialCharInfo[];
}

let loaded: Promise<CharacterCatalog> | undefined;

/** All characters that have a name of their own, about 40,000, fetched on the first need. */
export const characterCatalog = {
  load(): Promise<CharacterCatalog> {
    loaded ??= fetchNames()
      .then(createCharacterCatalog)
      .catch((error) => {
        // The next dialog tries again.
        loaded = undefined;
        throw error;
      });
    return loaded;
  },
};

async function fetchNames(): Promise<CharacterNames> {
  const address = staticAssets.resolveStaticAssetPath("/resources/character-names.txt");
  const response = await fetch(address);
  const text = response.ok ? await response.text() : "";
  // A development server answers an unknown address with its page.
  if (!text.startsWith("20:0SPACE")) throw new Error("The names of the characters are missing");
  return readCharacterNames(text);
}

export function createCharacterCatalog(names: CharacterNames): CharacterCatalog {
  const groups = new Map<CharacterGroup, readonly SpecialCharInfo[]>();
  const groupLabels = new Map<SpecialCharInfo, string>();
  for (const group of Object.values(specialSymbolCategories).flatMap(
    (category) => category.groups,
  )) {
    const characters = getGroupCharacters(group, names);
    groups.set(group, characters);
    for (const info of characters) {
      groupLabels.set(info, `${groupLabels.get(info) ?? ""} ${group.label}`);
    }
  }
  const infos = [...names.values()];
  // One text to search: much faster than tens of thousands.
  const index = toWords(
    infos.map((info) => ` ${info.description}${groupLabels.get(info) ?? ""} `).join("\n"),
  );
  const texts = index.split("\n");

  return {
    getGroup: (group) => groups.get(group) ?? [],
    search(query) {
      const words = toWords(query).split(/\s+/).filter(Boolean);
      const exact = findExact(query.trim(), names);
      const name = ` ${words.join(" ")} `;
      const beginnings = words.map((word) => ` ${word}`);
      const wholeWords = words.map((word) => ` ${word} `);
      // "pi" is the letter before it is the beginning of "pisces".
      const named: SpecialCharInfo[] = [];
      const whole: SpecialCharInfo[] = [];
      const partial: SpecialCharInfo[] = [];
      for (const line of findLines(index, texts, beginnings[0])) {
        const text = texts[line] as string;
        const info = infos[line] as SpecialCharInfo;
        if (exact.includes(info) || !beginnings.every((word) => text.includes(word))) continue;
        if (!wholeWords.every((word) => text.includes(word))) partial.push(info);
        else if (info.description.length + 2 === name.length && text.startsWith(name)) {
          named.push(info);
        } else whole.push(info);
      }
      return [...exact, ...named, ...whole, ...partial];
    },
  };
}

const toWords = (text: string) => text.toLowerCase().replaceAll("-", " ");

/** The numbers of the lines that hold the word. */
function findLines(index: string, lines: readonly string[], word: string | undefined): number[] {
  const found: number[] = [];
  let line = 0;
  let lineEnd = lines[0]?.length ?? 0;
  let place = word ? index.indexOf(word) : -1;
  while (word && place >= 0) {
    while (place > lineEnd) lineEnd += 1 + (lines[++line] as string).length;
    found.push(line);
    place = index.indexOf(word, lineEnd);
  }
  return found;
}

/** The character that was typed or pasted, and the one with that code: "2190", "U+2190", "0x2190". */
function findExact(query: string, names: CharacterNames): readonly SpecialCharInfo[] {
  const [char = "", ...others] = query;
  const typed = others.length === 0 ? names.get(char.codePointAt(0) ?? -1) : undefined;
  const code = /^(?:u\+?|0x|\\u)?([\da-f]{2,6})$/i.exec(query)?.[1];
  const coded = code ? names.get(Number.parseInt(code, 16)) : undefined;
  return [typed ?? [], coded ?? []].flat();
}
