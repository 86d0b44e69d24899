// The licences of the fonts ask that their texts come along. Copyright and reserved names stand in
// the font files themselves, the texts in the packages that these come from.
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { readFont } from "./fontFile.mjs";
import { cacheFolder, packageFile, writeBuilt } from "./fontFolder.mjs";

const sources = [
  join(cacheFolder, "Asana-Math.otf"),
  join(cacheFolder, "latinmodern-math.otf"),
  join(cacheFolder, "NewCMMath-Book.otf"),
  join(cacheFolder, "NewCM10-Book.otf"),
  join(cacheFolder, "FiraMath-Regular.otf"),
  join(cacheFolder, "LibertinusMath-Regular.otf"),
  packageFile("@expo-google-fonts/stix-two-math/400Regular/STIXTwoMath_400Regular.ttf"),
  packageFile("@expo-google-fonts/arimo/400Regular/Arimo_400Regular.ttf"),
  packageFile("@expo-google-fonts/tinos/400Regular/Tinos_400Regular.ttf"),
  packageFile("@expo-google-fonts/cousine/400Regular/Cousine_400Regular.ttf"),
  packageFile("@expo-google-fonts/noto-sans-math/400Regular/NotoSansMath_400Regular.ttf"),
  packageFile("computer-modern/fonts/cmu-serif-500-roman.ttf"),
];
const texts = [
  packageFile("computer-modern/OFL.txt"),
  // Holds the GUST Font License
  join(cacheFolder, "copyright"),
];

const introduction = `The fonts in this folder are other people's work and keep their licences. So do the fonts that
were made from them; inside the files these are named "Tolvane ...".`;
const fontAwesome = `FontAwesome
Copyright Dave Gandy. Licensed under the SIL Open Font License, Version 1.1.`;

export function writeLicenses() {
  const notices = sources.filter((file) => existsSync(file)).map(noticeOf);
  const whole = texts.filter((file) => existsSync(file)).map((file) => readFileSync(file, "utf8"));
  const line = `\n\n${"=".repeat(80)}\n\n`;
  writeBuilt(
    "licenses.txt",
    [[introduction, ...notices, fontAwesome].join("\n\n"), ...whole].join(line),
  );
}

/** @param {string} file */
function noticeOf(file) {
  const { names } = readFont(file).font;
  const { copyright, fontFamily, license } = names.windows ?? names.macintosh ?? {};
  // Some have the whole text there, below a line.
  const [statement] = (license?.en ?? "").split(/\n-{5,}/);
  return [fontFamily?.en, copyright?.en, statement?.trim()].filter(Boolean).join("\n");
}
