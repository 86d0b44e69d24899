// The families that carry an OpenType MATH table: Fira Math, STIX Two Math and Libertinus Math.
// Their glyph data is a built file, loaded with the family and handed in by `setMathFontSource`.
import type {
  AccentSettings,
  MathFontAssets,
  MathFontFamilyRecord,
  MathFontSource,
  MathFontStyles,
} from "./mathFontRecord.ts";

/**
 * Glyph data by family id, shared by `setMathFontSource`, which fills it, and the `source`
 * functions of the records, which read it. It starts empty, so the records exist and can be used
 * for styles before any glyph data is there.
 */
const sources = new Map<string, MathFontSource>();

/**
 * The family must be spelled exactly as in the record's `source`: "Fira", "StixTwo" or
 * "Libertinus". Another spelling is stored without complaint, but no record ever finds it. A
 * second call for the same family replaces the first data, and later calls of `source` return the
 * new object.
 */
export function setMathFontSource(family: string, source: MathFontSource): void {
  sources.set(family, source);
}

/** Style command to the suffix of the face that shows it. */
export const mathStylePostfix: Readonly<Record<string, string>> = {
  "\\mathit": "Mathit",
  "\\mathrm": "Mathrm",
  "\\mathbb": "Mathbb",
  "\\mathcal": "Mathcal",
  "\\mathscr": "Mathscr",
  "\\mathfrak": "Mathfrak",
  "\\mathsf": "Mathsf",
  "\\mathtt": "Mathtt",
  "\\mathbf": "Mathbf",
  "\\boldsymbol": "Bold",
};
/**
 * Used twice, and both uses must agree: it removes these styles from Fira's own suffixes, and it
 * names the family that supplies them instead. `as const` keeps the values as the literal "Asana"
 * rather than any string.
 */
const firaFallbackStyles = {
  "\\mathcal": "Asana",
  "\\mathscr": "Asana",
  "\\mathfrak": "Asana",
} as const;
/**
 * Leaves seven of the ten styles. Because `assets` builds the face list from this result, no
 * "Fira-Mathcal" is listed for loading. Taking a style out of `firaFallbackStyles` puts its face
 * into that list and into the CSS stacks at once, so the face has to exist by then.
 */
const firaPostfix = Object.fromEntries(
  Object.entries(mathStylePostfix).filter(([style]) => !(style in firaFallbackStyles)),
);

/**
 * Several commands share one character: `\hat`, `\widehat` and `\small-hat` all map to U+0302, and
 * the three tilde commands to U+0303. The character alone therefore doesn't tell a wide accent
 * from a small one; `wideAccentShapes` has entries only for the wide-capable commands. All three
 * families use this same object, so a change here reaches each of them.
 */
const accentGlyphs: AccentSettings["glyphs"] = {
  "\\dot": "\u0307",
  "\\ddot": "\u0308",
  "\\dddot": "\u20db",
  "\\ddddot": "\u20dc",
  "\\ring": "\u030a",
  "\\check": "\u030c",
  "\\small-hat": "\u0302",
  "\\small-tilde": "\u0303",
  "\\acute": "\u0301",
  "\\grave": "\u0300",
  "\\breve": "\u0306",
  "\\hat": "\u0302",
  "\\widehat": "\u0302",
  "\\tilde": "\u0303",
  "\\widetilde": "\u0303",
};
/**
 * `\small-hat` and `\small-tilde` are left out and so have a glyph but no shape. Without `as
 * const` the values would widen to `string` and no longer fit the "hat" or "tilde" that `shapes`
 * requires.
 */
const wideAccentShapes = {
  "\\hat": "hat",
  "\\widehat": "hat",
  "\\tilde": "tilde",
  "\\widetilde": "tilde",
} as const;

/**
 * Fira differs from the other two in taking both its text stack and its legacy positions from
 * Asana, in borrowing three alphabets, and in using geometry for wide accents, with a native limit
 * of 0.8 em against 2.385 em. It has no `fraction` and no `leaningLetters`; both are optional, so
 * readers must expect them to be missing. The zeros in `degree` are written out because those
 * fields are required.
 */
const fira: MathFontFamilyRecord = {
  id: "Fira",
  displayName: "Fira Math",
  legacyPositionFamily: "Asana",
  assets: assets("Fira", "fira/", firaPostfix),
  // A function rather than a value, because this record is built when the module loads, while the
  // map is still empty. Reading the map here directly would fix the result at undefined; the call
  // looks it up afresh each time.
  source: () => sources.get("Fira"),
  horizontalBraces: { finiteVariantSizing: "design" },
  displayOperators: {
    integralHeightEm: 2.074,
    largeOperatorHeightEm: 1.527,
    integralAxisOffsetEm: 0.107,
    largeOperatorAxisOffsetEm: 0.1285,
    largeOperatorSideGapEm: 0.1,
  },
  styles: {
    ...styles("Fira", firaPostfix),
    textFamily: "Asana",
    fallbackStyles: firaFallbackStyles,
  },
  constructionFont: "Fira-Math, Fira",
  constructionFallback: "Asana",
  svg: {
    classPrefix: "fira-math",
    radicalAttributes: { "data-fira-radical": "true" },
    delimiterInsetEm: 0.1,
    delimiterWidthPaddingEm: 0.06,
    largestVariantOverflow: "axis-fit",
    includeLimitBounds: true,
    contentSizedBraces: true,
  },
  radical: {
    renderer: "opentype",
    degree: {
      hookTopEm: 0,
      clearanceEm: 0.14,
      kernAfterEm: 0,
      kernAfterAdjustmentEm: 0.04,
      kernGrowthPerEm: 0,
      kernGrowthMaxEm: 0,
    },
    contentGapEm: 0.08,
    initialHeightEm: 1.2,
  },
  integral: {
    glyphScale: { inline: 1, display: 1.5 },
    boxes: {
      inline: {
        editor: { upper: 0.28, lower: 0.25 },
        "editor-block": { upper: 0.25, lower: 0.29 },
      },
      display: {
        editor: { upper: 0, lower: 0.04 },
        "editor-block": { upper: -0.1, lower: 0.09 },
      },
    },
    side: {
      inline: {
        editor: { upper: -0.82, lower: -0.38 },
        "editor-block": { upper: -0.52, lower: -0.38 },
      },
      display: {
        editor: { upper: -0.62, lower: -0.68 },
        "editor-block": { upper: -0.22, lower: -0.68 },
      },
    },
  },
  largeOperator: {
    glyphScale: { inline: 1, display: 1.5 },
    above: {
      native: {
        inline: { upper: -0.27, lower: -0.24 },
        display: { upper: 0.25, lower: 0.12 },
      },
      fallback: {
        inline: { upper: -0.34, lower: -0.09 },
        display: { upper: -0.55, lower: -0.09 },
      },
    },
    side: { inline: { upper: -0.6, lower: -0.51 }, display: { upper: -1.2, lower: -0.61 } },
    nativeDisplaySide: { upper: -0.57, lower: -0.51 },
    sideUpperAdjustmentEm: { simple: 0.06, structured: -0.08 },
  },
  namedLimit: {
    sideUpperEm: -0.6,
    sideLowerEm: -0.63,
    decoration: { "\\varlimsup": { upper: 0.26 }, "\\varliminf": { lower: 0.12 } },
  },
  scripts: {
    scale: 0.7,
    primeMargins: { "''": 0.5, "'": 0.25, "′": 0.3, "″": 0.5, "‴": 0.7, "⁗": 0.9 },
  },
  arrows: {
    renderer: "source-outline",
    centerDoubleRight: true,
    labelClearanceEm: 0.06,
    labelMarginEm: 0,
    delimiterInsetEm: 0.1,
    delimiterPaddingEm: 0.12,
    accentBoxHeightEm: 0.6,
    accentSmallMarginEm: -0.35,
    accentOtherMarginEm: -0.1,
    accentMinimumScale: 0.9,
  },
  accents: {
    glyphs: accentGlyphs,
    boxHeightEm: 0.4,
    insetEm: 0.03,
    smallMarginEm: -0.2,
    otherMarginEm: 0,
    centerOffsetEm: 0.03,
    baseAscentEm: 0.9,
    gapEm: 0.2,
    wide: {
      renderer: "geometry",
      smallMarginEm: -0.28,
      otherMarginEm: -0.08,
      shortNativeScale: 1.35,
      nativeSingleLetterAttachment: true,
      nativeMaxWidthEm: 0.8,
      riseEm: 0.28,
      strokeEm: 0.07,
      shapes: wideAccentShapes,
    },
  },
  standaloneSymbols: { qed: "□" },
  arcs: {
    renderer: "opentype",
    insetEm: 0.03,
    minimumConnectorOverlapEm: 0.12,
    minimumVariantScale: 0.9,
    thinAtEnd: true,
    overMarginEm: -0.05,
    smallUnderMarginEm: -0.05,
    otherUnderMarginEm: 0.1,
  },
  underline: { ascentEm: 1 },
};

/**
 * The only one of the three with `fraction` margins. It has a face for each of the ten styles and
 * needs no `fallbackStyles`. Some script offsets are left as sums: -0.667 / 0.7 is about -0.953,
 * and -0.619 / 0.7 + 0.14 about -0.744. The 0.7 in them is a plain literal, so changing
 * `scripts.scale` doesn't move them. Likewise 0.068 is repeated by hand in many fields, and an
 * edit to one leaves the others as they are.
 */
const stixTwo: MathFontFamilyRecord = {
  id: "StixTwo",
  displayName: "STIX Two Math",
  legacyPositionFamily: "LatinModern",
  assets: assets("StixTwo", "stix-two/", mathStylePostfix),
  // Gives undefined until `setMathFontSource` has been called with "StixTwo", so callers have to
  // handle the time before that.
  source: () => sources.get("StixTwo"),
  horizontalBraces: { finiteVariantSizing: "design" },
  displayOperators: {
    integralHeightEm: 2,
    largeOperatorHeightEm: 1.4,
    integralAxisOffsetEm: 0.08,
    largeOperatorAxisOffsetEm: 0.13,
    largeOperatorSideGapEm: 0.12,
  },
  styles: { ...styles("StixTwo", mathStylePostfix), textFamily: "LatinModern" },
  constructionFont: "StixTwo-Math, StixTwo",
  constructionFallback: "Asana",
  svg: {
    classPrefix: "stix-two-math",
    radicalAttributes: { "data-stix-two-radical": "true" },
    delimiterInsetEm: 0.068,
    delimiterWidthPaddingEm: 0.068,
    largestVariantOverflow: "axis-fit",
    includeLimitBounds: true,
    contentSizedBraces: true,
  },
  radical: {
    renderer: "opentype",
    degree: {
      hookTopEm: 0,
      clearanceEm: 0.05,
      kernAfterEm: 0,
      kernAfterAdjustmentEm: -0.15,
      limitOverlapToDegreeWidth: true,
      kernGrowthPerEm: 0,
      kernGrowthMaxEm: 0,
    },
    contentGapEm: 0.068,
    initialHeightEm: 1.188,
  },
  fraction: {
    normal: {
      numeratorMarginBottomEm: -0.5,
      denominatorMarginTopEm: -0.57,
      matrixDenominatorMarginTopEm: -0.49,
    },
    small: {
      numeratorMarginBottomEm: -0.4,
      denominatorMarginTopEm: -0.71,
      matrixDenominatorMarginTopEm: -0.59,
    },
  },
  integral: {
    glyphScale: { inline: 1, display: 1.5 },
    boxes: {
      inline: {
        editor: { upper: 0.282, lower: 0.249 },
        "editor-block": { upper: 0.282, lower: 0.279 },
      },
      display: {
        editor: { upper: -0.0305, lower: -0.075 },
        "editor-block": { upper: -0.0305, lower: -0.045 },
      },
    },
    side: {
      inline: {
        editor: { upper: -0.667, lower: -0.446 },
        "editor-block": { upper: -0.667 / 0.7, lower: -0.326 / 0.7 },
      },
      display: {
        editor: { upper: -0.7305, lower: -0.339 - 0.38 },
        "editor-block": { upper: -0.4, lower: -0.619 / 0.7 + 0.14 },
      },
    },
  },
  largeOperator: {
    glyphScale: { inline: 1, display: 1.5 },
    above: {
      native: {
        inline: { upper: -0.13, lower: -0.15 },
        display: { upper: 0.2, lower: 0.19 },
      },
      fallback: { inline: { upper: 0, lower: 0 }, display: { upper: 0, lower: 0 } },
    },
    side: {
      inline: { upper: -0.782, lower: -0.248 - 0.16 },
      display: { upper: -0.523, lower: -0.472 },
    },
  },
  namedLimit: {
    sideUpperEm: -0.5334,
    sideLowerEm: -0.5334,
    decoration: { "\\varlimsup": { upper: 0.068 }, "\\varliminf": { lower: 0.068 } },
  },
  scripts: {
    scale: 0.7,
    leaningLetters: { N: 0.07, U: 0.07, V: 0.1, W: 0.1, X: 0.08, Y: 0.11 },
  },
  arrows: {
    renderer: "opentype",
    centerDoubleRight: true,
    labelClearanceEm: 0.068,
    labelMarginEm: 0,
    accentBoxHeightEm: 0.5,
    accentSmallMarginEm: -0.238,
    accentOtherMarginEm: 0,
    accentMinimumScale: 0.9,
  },
  accents: {
    glyphs: accentGlyphs,
    boxHeightEm: 0.4,
    insetEm: 0.068,
    smallMarginEm: -0.238,
    otherMarginEm: 0,
    centerOffsetEm: 0,
    baseAscentEm: 0.762,
    gapEm: 0.135,
    wide: {
      renderer: "opentype",
      nativeVariantSizing: "design",
      smallMarginEm: -0.298,
      otherMarginEm: -0.1,
      nativeMaxWidthEm: 2.385,
      riseEm: 0.258,
      strokeEm: 0.068,
      shapes: wideAccentShapes,
    },
  },
  standaloneSymbols: { qed: "□" },
  arcs: {
    renderer: "opentype",
    insetEm: 0.068,
    thinAtEnd: false,
    overMarginEm: -0.07,
    smallUnderMarginEm: -0.25,
    otherUnderMarginEm: -0.05,
    assemblyGeometry: { riseEm: 0.44, strokeEm: 0.068, terminalThicknessRatio: 0.45 },
  },
  underline: { ascentEm: 0.762 },
};

// Numbers of the font file itself, written down because styles need the record without its glyphs
const libertinusRule = 0.04;
/**
 * `bottom` is negative because it lies below the baseline, which is why the inline boxes add it
 * instead of subtracting it. In the editor box, `upper` is 0.894 - 0.81 + 0.05 = 0.134 and `lower`
 * is 0.246 - 0.289 + 0.14 = 0.097. Only inline integral offsets are derived from this pair; the
 * display ones are numbers of their own.
 */
const libertinusIntegral = { top: 0.81, bottom: -0.289 };

/**
 * Changing `libertinusRule` moves delimiter insets and paddings, the radical's gaps, arrow label
 * clearance, accent and arc insets, and the wide accent stroke together; `\varlimsup` gets 0.04 +
 * 0.16 = 0.2. The arc stroke of 0.06 is separate. The ascent 0.894 is typed in three places, in
 * the integral boxes, `baseAscentEm` and `underline`, which have to be kept in step by hand. The
 * two spreads in `leaningLetters` share no letter; if they did, the later value would win.
 */
const libertinus: MathFontFamilyRecord = {
  id: "Libertinus",
  displayName: "Libertinus Math",
  legacyPositionFamily: "LatinModern",
  assets: assets("Libertinus", "libertinus/", mathStylePostfix),
  // The key repeats the record's `id` by hand, and a change to one needs the same change in the
  // other.
  source: () => sources.get("Libertinus"),
  horizontalBraces: { finiteVariantSizing: "design" },
  displayOperators: { integralHeightEm: 2.185, largeOperatorHeightEm: 1.354 },
  styles: { ...styles("Libertinus", mathStylePostfix), textFamily: "LatinModern" },
  constructionFont: "Libertinus-Math, Libertinus",
  constructionFallback: "Asana",
  svg: {
    classPrefix: "libertinus-math",
    radicalAttributes: { "data-libertinus-radical": "true" },
    delimiterInsetEm: libertinusRule,
    delimiterWidthPaddingEm: libertinusRule,
    delimiterInnerPaddingEm: {
      "close-vert": 0.1,
      "close-Vert": 0.1,
      "close-uparrow": 0.1,
      "close-downarrow": 0.1,
      "close-updownarrow": 0.1,
      "open-Uparrow": 0.06,
      "open-Downarrow": 0.06,
      "open-Updownarrow": 0.06,
      "close-Uparrow": 0.16,
      "close-Downarrow": 0.16,
      "close-Updownarrow": 0.16,
    },
    largestVariantOverflow: "axis-fit",
    includeLimitBounds: true,
    contentSizedBraces: true,
    exportPaddingEm: 0.02,
  },
  radical: {
    renderer: "opentype",
    degree: {
      hookTopEm: 0,
      clearanceEm: libertinusRule,
      kernAfterEm: 0,
      limitOverlapToDegreeWidth: true,
      kernGrowthPerEm: 0,
      kernGrowthMaxEm: 0,
    },
    contentGapEm: libertinusRule,
    initialHeightEm: 1.14,
  },
  integral: {
    glyphScale: { inline: 1, display: 1 },
    sideOffsetEm: 0.08,
    boxes: {
      inline: {
        editor: {
          upper: 0.894 - libertinusIntegral.top + 0.05,
          lower: 0.246 + libertinusIntegral.bottom + 0.14,
        },
        "editor-block": {
          upper: 0.894 - libertinusIntegral.top + 0.05,
          lower: 0.246 + libertinusIntegral.bottom + 0.19,
        },
      },
      display: {
        editor: { upper: 0, lower: 0.15 },
        "editor-block": { upper: 0, lower: 0.15 },
      },
    },
    side: {
      inline: {
        editor: {
          upper: 0.1 - libertinusIntegral.top,
          lower: libertinusIntegral.bottom - 0.16,
        },
        "editor-block": { upper: -0.4, lower: libertinusIntegral.bottom / 0.7 },
      },
      display: {
        editor: { upper: -0.7, lower: -0.7 },
        "editor-block": { upper: -0.28, lower: -0.58 / 0.7 },
      },
    },
  },
  largeOperator: {
    glyphScale: { inline: 1, display: 1 },
    sideOffsetEm: 0.08,
    above: {
      native: {
        inline: { upper: -0.06, lower: -0.04 },
        display: { upper: 0.17, lower: 0.11 },
      },
      fallback: { inline: { upper: 0, lower: 0 }, display: { upper: 0, lower: 0 } },
    },
    side: {
      inline: { upper: -0.494, lower: -0.546 },
      display: { upper: -0.46, lower: -0.5 },
    },
  },
  namedLimit: {
    sideUpperEm: -0.5,
    sideLowerEm: -0.5,
    decoration: {
      "\\varlimsup": { upper: libertinusRule + 0.16 },
      "\\varliminf": { lower: libertinusRule },
    },
  },
  scripts: {
    scale: 0.7,
    leaningLetters: {
      ...{ F: 0.1, H: 0.1, I: 0.11, J: 0.11, K: 0.09, M: 0.07, N: 0.12, P: 0.08 },
      ...{ T: 0.11, U: 0.13, V: 0.13, W: 0.13, X: 0.1, Y: 0.11, Z: 0.1 },
    },
  },
  arrows: {
    renderer: "opentype",
    outlineFallback: true,
    centerDoubleRight: true,
    labelClearanceEm: libertinusRule,
    labelMarginEm: 0,
    accentBoxHeightEm: 0.5,
    accentSmallMarginEm: -0.246,
    accentOtherMarginEm: 0,
    accentMinimumScale: 0.8,
  },
  accents: {
    glyphs: accentGlyphs,
    nativeSingleLetterAttachment: true,
    boxHeightEm: 0.4,
    insetEm: libertinusRule,
    smallMarginEm: -0.246,
    otherMarginEm: 0,
    centerOffsetEm: 0,
    baseAscentEm: 0.894,
    gapEm: 0.15,
    wide: {
      renderer: "opentype",
      nativeVariantSizing: "design",
      nativeSingleLetterAttachment: true,
      nativeMaxWidthEm: 2.385,
      riseEm: 0.25,
      strokeEm: libertinusRule,
      shapes: wideAccentShapes,
    },
  },
  standaloneSymbols: { qed: "□" },
  arcs: {
    renderer: "opentype",
    insetEm: libertinusRule,
    minimumVariantScale: 1,
    thinAtEnd: false,
    smallUnderMarginEm: -0.246,
    // The font's own parts make a thick bracket
    assemblyGeometry: { riseEm: 0.4, strokeEm: 0.06, terminalThicknessRatio: 0.6 },
  },
  underline: { ascentEm: 0.894 },
};

/**
 * The registry appends these after the plain families, so this order is also the order in which
 * `listMathFontFamilies` returns them. Each `id` must be new: a repeated one would replace the
 * earlier record in the map. It must also contain no hyphen, since `mathFontFamilyFromCss` takes
 * everything before the first "-" as the id.
 */
export const openTypeMathFonts: readonly MathFontFamilyRecord[] = [fira, stixTwo, libertinus];

/**
 * Called by the records above while the module loads, which works because function declarations
 * are hoisted. It may therefore rely on its parameters, but not on a `const` declared further
 * down. `directory` has to bring its own trailing slash, as nothing adds one: "fira/" becomes
 * "/fonts/fira/".
 */
function assets(
  family: string,
  directory: string,
  postfix: Readonly<Record<string, string>>,
): MathFontAssets {
  // "Math" goes first because it is the face of ordinary formulas and belongs to no style command,
  // so the suffix table lacks it. The rest keep the order in which the table lists them.
  const suffixes = ["Math", ...Object.values(postfix)];
  // The bare family name comes before the suffixed faces. Fira gets nine names, from "Fira" and
  // "Fira-Math" to "Fira-Bold"; the other two families, with all ten suffixes, get twelve each.
  return {
    directory,
    publicPath: `/fonts/${directory}`,
    faces: [family, ...suffixes.map((suffix) => `${family}-${suffix}`)],
  };
}

/**
 * `textFamily` is left out of the return type so that each record has to state it; forgetting it
 * there is a type error. The caller passes the same suffix table as to `assets`, which keeps the
 * faces named in stacks equal to the faces listed for loading.
 */
function styles(
  family: string,
  postfix: Readonly<Record<string, string>>,
): Omit<MathFontStyles, "textFamily"> {
  // `mathFontFamilyFromKey` puts a style's face in front of `normal`, so a character missing there
  // is looked for in the family's math face, then its plain face, then Asana's two. `raw` leaves
  // out both math faces: for StixTwo it is "StixTwo, Asana".
  return {
    raw: `${family}, Asana`,
    normal: `${family}-Math, ${family}, Asana-Math, Asana`,
    postfix,
  };
}
