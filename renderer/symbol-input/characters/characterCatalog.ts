import { staticAssets } from "../../model/staticAssets.ts";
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
  const entries = [...names.values()].map((info) => ({
    info,
    text: ` ${toWords(`${info.description}${groupLabels.get(info) ?? ""}`)} `,
  }));

  return {
    getGroup: (group) => groups.get(group) ?? [],
    search(query) {
      const words = toWords(query).split(" ").filter(Boolean);
      const exact = findExact(query.trim(), names);
      // "pi" is the letter rather than a part of "spiral".
      const named: SpecialCharInfo[] = [];
      const whole: SpecialCharInfo[] = [];
      const partial: SpecialCharInfo[] = [];
      for (const { info, text } of words.length > 0 ? entries : []) {
        if (exact.includes(info) || !words.every((word) => text.includes(word))) continue;
        if (!words.every((word) => text.includes(` ${word} `))) partial.push(info);
        else if (toWords(info.description) === words.join(" ")) named.push(info);
        else whole.push(info);
      }
      return [...exact, ...named, ...whole, ...partial];
    },
  };
}

const toWords = (text: string) => text.toLowerCase().replaceAll("-", " ");

/** The character that was typed or pasted, and the one with that code: "2190", "U+2190", "0x2190". */
function findExact(query: string, names: CharacterNames): readonly SpecialCharInfo[] {
  const [char = "", ...others] = query;
  const typed = others.length === 0 ? names.get(char.codePointAt(0) ?? -1) : undefined;
  const code = /^(?:u\+?|0x|\\u)?([\da-f]{2,6})$/i.exec(query)?.[1];
  const coded = code ? names.get(Number.parseInt(code, 16)) : undefined;
  return [typed ?? [], coded ?? []].flat();
}
