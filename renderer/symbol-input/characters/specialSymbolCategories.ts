// What the special-character picker offers to browse: ranges of codes, or what a name holds.
import type { CharacterNames, SpecialCharInfo } from "./unicodeCharacterNames.ts";

/**
 * The object itself serves as the key under which the catalog keeps the characters of the group,
 * so pass on the objects defined below and not copies of them. The characters are worked out once,
 * when the catalog is created.
 */
export interface CharacterGroup {
  /**
   * Must be unique within its category, because the picker takes the first group that has it. The
   * test for group sizes collects them by key over all categories, so a key used in both would mix
   * up two groups there.
   */
  readonly key: string;
  /**
   * Shown in the select box and also searched: the catalog adds it to the name of each character
   * in the group. So "weather sun" finds U+2600, BLACK SUN WITH RAYS, although its name says
   * nothing of weather. It must not contain a line break, since the search counts lines to find
   * the character.
   */
  readonly label: string;
  /**
   * As a string, hexadecimal codes and ranges separated by whitespace, with both ends of a range
   * included. As a regular expression, it is tested against the names, which are in capitals.
   */
  readonly characters: string | RegExp;
}

/**
 * The order of the groups is the order in the select box. The default must be the key of one of
 * them; its type is just string, so the compiler doesn't check that.
 */
export interface SpecialSymbolCategory {
  readonly label: string;
  readonly groups: readonly CharacterGroup[];
  /** Shown whenever the category is chosen. */
  readonly defaultSubCategory: string;
}

/** In ascending order. */
export function getGroupCharacters(
  { characters }: CharacterGroup,
  names: CharacterNames,
): readonly SpecialCharInfo[] {
  if (typeof characters !== "string") {
    // The map is already in ascending order, so nothing needs sorting. The expression must not
    // have the flag g or y: test would then continue from its last match and miss names.
    return [...names.values()].filter(({ description }) => characters.test(description));
  }
  // Any run of whitespace separates the ranges, so a long list may wrap over several lines. The
  // sort is needed because the lists aren't all ascending: the arrows have 1F53A-1F53D before
  // 27F0-27FF. Overlapping ranges within one group would give a character twice, as nothing here
  // removes duplicates.
  return characters
    .split(/\s+/)
    .flatMap((range) => {
      // "2190-2199" becomes 8592 and 8601, which makes 10 codes; "0362" has no second part, so
      // last equals first and makes one.
      const [first = 0, last = first] = range.split("-").map((code) => Number.parseInt(code, 16));
      // A code without a name gives an empty array, which flat removes, so the result can be
      // shorter than the range. A range written backwards gives nothing.
      return Array.from({ length: last - first + 1 }, (_, i) => names.get(first + i) ?? []).flat();
    })
    .sort((one, other) => one.value - other.value);
}

/**
 * A character may be in several groups: 2190-2194 are both arrows and mathematics, and a search
 * finds them by either label. Within one group the test wants each code to have a name and to
 * occur once, and more than ten characters in all. It also fixes the sizes of math,
 * math-alphanumeric, musical and braille, so a change to those needs new numbers there.
 */
const symbolGroups: readonly CharacterGroup[] = [
  {
    key: "arrows",
    label: "Arrows",
    characters: `034D-034E 0350-0356 0362 1DFE-1DFF 20D4-20D7 2190-2199 219C-21FF 2345-2348 234F-2350
      2356-2357 23E9-23EF 2794 2798-27AF 27B1-27BE 2B00-2B11 2B45-2B4C A71B-A71C FFE9-FFEC
      1F500-1F504 1F519-1F51D 1F53A-1F53D 27F0-27FF 2900-297F 2B4D-2B4F 2B5A-2B73 2B76-2B95`,
  },
  {
    key: "math",
    label: "Mathematics",
    characters: `002B 003C-003E 005E 007C 007E 00AC 00B1 00D7 00F7 03F6 0606-0608 2016 2032-2034 2040
      2044 2052 2061-2064 207A-207E 208A-208E 20D0-20DC 20E1 20E5-20E6 20EB-20EF 2118 2129
      2135-2138 2140-2144 214B 2190-2194 219A-219B 21A0 21A3 21A6 21AE 21CE-21CF 21D2 21D4
      21F4-22FF 2308-230B 2320-2321 237C 239B-23B5 23B7 23D0 23DC-23E1 25B7 25C1 25F8-25FF
      266F 27C0-27FF 2900-2AFF 2B30-2B44 2B47-2B4C FB29 FE61-FE66 FE68 FF0B FF1C-FF1E FF3C
      FF3E FF5C FF5E FFE2 FFE9-FFEC 1D6C1 1D6DB 1D6FB 1D715 1D735 1D74F 1D76F 1D789 1D7A9
      1D7C3 1EE00-1EE03 1EE05-1EE1F 1EE21-1EE22 1EE24 1EE27 1EE29-1EE32 1EE34-1EE37 1EE39
      1EE3B 1EE42 1EE47 1EE49 1EE4B 1EE4D-1EE4F 1EE51-1EE52 1EE54 1EE57 1EE59 1EE5B 1EE5D
      1EE5F 1EE61-1EE62 1EE64 1EE67-1EE6A 1EE6C-1EE72 1EE74-1EE77 1EE79-1EE7C 1EE7E
      1EE80-1EE89 1EE8B-1EE9B 1EEA1-1EEA3 1EEA5-1EEA9 1EEAB-1EEBB 1EEF0-1EEF1`,
  },
  {
    key: "math-alphanumeric",
    label: "Mathematical Letters and Digits",
    characters: `00B2-00B3 00B9 03D0-03D2 03D5 03F0-03F1 03F4-03F5 2070-2071 2074-2079 207F-2089 2102
      2107 210A-2113 2115 2119-211D 2124 2128 212C-212D 212F-2131 2133-2134 213C-213F
      2145-2149 1D400-1D454 1D456-1D49C 1D49E-1D49F 1D4A2 1D4A5-1D4A6 1D4A9-1D4AC 1D4AE-1D4B9
      1D4BB 1D4BD-1D4C3 1D4C5-1D505 1D507-1D50A 1D50D-1D514 1D516-1D51C 1D51E-1D539
      1D53B-1D53E 1D540-1D544 1D546 1D54A-1D550 1D552-1D6A5 1D6A8-1D6C0 1D6C2-1D6DA
      1D6DC-1D6FA 1D6FC-1D714 1D716-1D734 1D736-1D74E 1D750-1D76E 1D770-1D788 1D78A-1D7A8
      1D7AA-1D7C2 1D7C4-1D7CB 1D7CE-1D7FF`,
  },
  {
    key: "geometric-shapes",
    label: "Geometric Shapes",
    characters: `22BF 23B8-23BD 2500-25FF 26AA-26AC 2B12-2B2F 2B53-2B59 FF40 FFE3-FFE4 FFE8 FFED-FFEE
      1F532-1F539`,
  },
  {
    key: "technical",
    label: "Technical",
    characters: `2300-2307 230C-231F 2322-2323 232C-237F 238D-2395 23B4-23CD 23D1-23DB 23E2-23F3
      2440-244A`,
  },
  {
    key: "currency",
    label: "Currency",
    characters: `0024 00A2-00A5 058F 060B 09F2-09F3 09FB 0AF1 0BF9 0E3F 17DB 20A0-20BE A838 FDFC FE69
      FF04 FFE0-FFE1 FFE5-FFE6`,
  },
  { key: "subscript", label: "Subscripts", characters: "2080-208E 2090-209C 2C7C" },
  {
    key: "superscript",
    label: "Superscripts",
    characters: `00AA 00B2-00B3 00B9-00BA 02E0-02E4 1D78 2070-2071 2074-207F 2120 2122 2C7D A770
      A7F8-A7F9 1F16A-1F16B`,
  },
  {
    key: "number-enclosed-dotted",
    label: "Enclosed and Dotted Numbers",
    characters: "2460-24B5 24EA-24FF 2776-2793 3220-3229 3248-324F 3251-325F 3280-3289 32B1-32BF",
  },
  {
    key: "starts-asterisks",
    label: "Stars and Asterisks",
    characters: "26E2 2721-274B 2B50-2B52 1F30C 1F311-1F320 1F52F",
  },
  { key: "diaeresisUmlaut", label: "Diaeresis and Umlaut", characters: /DIAERESIS/ },
  {
    key: "musical",
    label: "Musical",
    characters: "2669-266F 1D000-1D0F5 1D100-1D126 1D129-1D1DD 1D200-1D245 1F3B5-1F3BC",
  },
  { key: "braille", label: "Braille", characters: "2800-28FF" },
  { key: "emoticons", label: "Emoticons", characters: "1F600-1F640 1F645-1F64F" },
  {
    key: "game-pieces",
    label: "Game Pieces",
    characters: `2616-2617 2654-2667 2680-2689 26C0-26C3 26C9-26CB 1F000-1F02B 1F030-1F093 1F0A0-1F0AE
      1F0B1-1F0BE 1F0C1-1F0CF 1F0D1-1F0DF 1F3AE-1F3B4`,
  },
  {
    key: "gender-genealogical",
    label: "Gender and Genealogical",
    characters: "2640 2642 26A2-26A9 26AD-26B2",
  },
  {
    key: "weather-astrological",
    label: "Weather and Astrological",
    characters: "2600-260D 2614 263D-2653 26B3-26BC 26C4-26C8 26CE 1F300-1F30C",
  },
  { key: "transport-map", label: "Transport and Map", characters: "1F680-1F6C5" },
  {
    key: "historic",
    label: "Historic",
    characters: "10102 10137-1013F 10190-1019B 101D0-101FC 1F700-1F773",
  },
  {
    key: "yijing-tai-xuan-jing",
    label: "Yijing and Tai Xuan Jing",
    characters: "2630-2637 268A-268F 4DC0-4DFF 1D300-1D356",
  },
  {
    key: "miscellaneous",
    label: "Miscellaneous",
    characters: `00A6 00A9 00AE 00B0 0FD5-0FD8 2591-2593 260F-2610 2612-2613 2618-261C 261E-262F
      2638-263C 2670-267A 267C-267E 2690-2692 2694-269F 26BF 26CC-26CD 26CF-26D3 26D5-26E1
      26E3-26E9 26EB-26F1 26F4 26F6-26F9 26FB-26FC 26FE-26FF 2701 2703-2704 2706-2707
      270D-270E 2710-2711 2713 2715 2717-2720 274D 274F-2752 2756 2758-2763 2765-2767 27BF
      2CE4-2CEA FFFC-FFFD 1D300-1D305 1F30D-1F30E 1F310 1F332-1F333 1F34B 1F350 1F37C 1F3C7
      1F3C9 1F3E4 1F400-1F40B 1F40F-1F410 1F413 1F415-1F416 1F42A 1F465 1F46C-1F46D 1F4AD
      1F4B6-1F4B7 1F4EC-1F4ED 1F4EF 1F4F5 1F500-1F502 1F504-1F509 1F515 1F52C-1F52D
      1F540-1F543 1F55C-1F567 1F615 1F6A6 1F6AE-1F6B1 1F6B3-1F6B5 1F6B7-1F6B8 1F6BF
      1F6C1-1F6C5`,
  },
];

/**
 * Each code stands for one character on its own, so an emoji that is a sequence of several codes
 * can't be listed here. Overlaps with the symbols are fine: 1F600-1F640 also belongs to the
 * emoticons there.
 */
const emojiGroups: readonly CharacterGroup[] = [
  {
    key: "people-emotions",
    label: "People and Emotions",
    characters: `261D 263A 270A-270C 2764 1F440 1F442-1F450 1F464-1F483 1F485-1F487 1F48B 1F48F 1F491
      1F493-1F49F 1F4A2-1F4AD 1F600-1F640 1F645-1F64F`,
  },
  {
    key: "animals-plants-food",
    label: "Animals, Plants and Food",
    characters: "2615 1F330-1F335 1F337-1F37C 1F382 1F400-1F43E",
  },
  {
    key: "marks",
    label: "Marks",
    characters: `00A9 00AE 203C 2049 2122 2611 2705 2714 2716 2733-2734 2747 274C 274E 2753-2755 2757
      2795-2797 27B0 27BF 2B55 303D`,
  },
  {
    key: "objects",
    label: "Objects",
    characters: `231A-231B 23F0 23F3 260E 2693 2702 2709 270F 1F380-1F381 1F451-1F463 1F484 1F489-1F48A
      1F48C-1F48E 1F490 1F4A0-1F4A1 1F4A3 1F4AE 1F4B0-1F4F7 1F4F9-1F4FC 1F50B-1F517
      1F526-1F52E 1F550-1F567`,
  },
  {
    key: "sports-celebrations-activities",
    label: "Sports, Celebrations and Activities",
    characters: `2660-2667 26BD-26BE 1F000-1F02B 1F0A0-1F0AE 1F0B1-1F0BE 1F0C1-1F0CF 1F0D1-1F0DF
      1F383-1F393 1F3A0-1F3C4 1F3C6-1F3CA 1F492`,
  },
  {
    key: "symbols",
    label: "Symbols",
    characters: "3030 1F4AF 1F500-1F524 1F52F-1F531 1F540-1F543",
  },
  {
    key: "transports-map-signage",
    label: "Transports, Map and Signage",
    characters: `2668 267B 267F 26A0-26A1 26CF-26E1 26E8-26FF 2708 1F3E0-1F3F0 1F488 1F5FB-1F5FF
      1F680-1F6C5`,
  },
  {
    key: "weather-scenes-zodiac-signs",
    label: "Weather, Scenes and Zodiac signs",
    characters: "2600-260D 2614 2648-2653 26C4-26C8 26CE 2728 1F300-1F320 1F525",
  },
];

/**
 * The picker's category box and the catalog both go through these entries, so a new category needs
 * no change in either. The key symbols has to remain, because the picker opens with it. With
 * satisfies the shape is checked while the exact keys are kept for the type below.
 */
export const specialSymbolCategories = {
  symbols: { label: "Symbols", groups: symbolGroups, defaultSubCategory: "arrows" },
  emoji: { label: "Emoji", groups: emojiGroups, defaultSubCategory: "people-emotions" },
} as const satisfies Record<string, SpecialSymbolCategory>;

/**
 * Follows from the object, so a new category extends it by itself.
 */
export type SpecialSymbolCategoryKey = keyof typeof specialSymbolCategories;
