// Asks for every face in which mathematics and text of a new document may stand, so that they come
// while the page's scripts load. `mountAfterFonts` waits for them.
(() => {
  const faceTimeout = 3000;
  // Without U and V, which some calligraphic faces lack.
  const calligraphicText = "ABCDEFGHIJKLMNOPQRSTXYZW";
  const alphabets = "Math Mathbb Mathit Mathfrak mathsf Mathtt Mathrm Mathcal".split(" ");
  const mathFamilies = [
    ...["Asana", "LatinModern"].flatMap((family) => [
      family,
      ...alphabets.map((alphabet) => `${family}-${alphabet}`),
    ]),
    "Asana-Mathscr",
  ];
  const textFamilies = [
    "Computer Modern Serif",
    "Thicker Computer Modern Serif",
    "Computer Modern Sans",
    "Computer Modern TypeWriter",
  ];

  async function load(font, text) {
    const timeout = new Promise((resolve) => setTimeout(resolve, faceTimeout));
    const loaded = await Promise.race([document.fonts.load(font, text), timeout]);
    // A family that no style sheet declares comes at once, without faces: documents fetch it.
    if (!loaded) throw new Error(`${font} is missing`);
  }

  const faces = [
    ...mathFamilies.map((family) =>
      load(`16px "${family}"`, family.endsWith("Mathcal") ? calligraphicText : undefined),
    ),
    ...textFamilies.flatMap((family) =>
      ["", "bold ", "italic ", "italic bold "].map((style) => load(`${style}16px "${family}"`)),
    ),
    load("16px FontAwesome", "\uf287\uf142\uf0fc"),
  ];
  // One that doesn't come ends the wait.
  globalThis.startFonts = Promise.all(faces).catch(() => {});
})();
