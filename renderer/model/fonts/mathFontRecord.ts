// What a math font family is: the numbers that layouts and stretchy drawings read, and the glyph
// data of the families that have an OpenType MATH table. "Em" fields are multiples of the current
// math font size; glyph data is in font units, y up, the baseline at 0.
import type { MathFontFamilyId } from "../records/types.ts";

export interface MathFontFamilyRecord {
  readonly id: MathFontFamilyId | "legacy";
  /** Whose hand-tuned positions serve where this record gives no numbers. */
  readonly legacyPositionFamily: MathFontFamilyId;
  readonly displayName?: string;
  readonly assets?: MathFontAssets;
  /** Only OpenType families have it; it gives nothing until their glyph data has been loaded. */
  readonly source?: () => MathFontSource | undefined;
  readonly horizontalBraces?: { readonly finiteVariantSizing?: "design" };
  readonly displayOperators?: DisplayOperatorSizes;
  readonly styles?: MathFontStyles;
  /** Font of the glyphs that constructions set as text. */
  readonly constructionFont?: string;
  /** Whose glyph-slot pieces draw a delimiter that this family draws in no other way. */
  readonly constructionFallback?: MathFontFamilyId;
  readonly svg?: ConstructionSettings;
  readonly radical: RadicalSettings;
  readonly fraction?: { readonly normal: FractionMargins; readonly small: FractionMargins };
  readonly integral?: IntegralSettings;
  readonly largeOperator?: LargeOperatorSettings;
  readonly namedLimit?: NamedLimitSettings;
  readonly scripts: ScriptSettings;
  readonly arrows: ArrowSettings;
  readonly accents?: AccentSettings;
  /** The character by which the family draws a standalone symbol itself. */
  readonly standaloneSymbols?: Readonly<Record<string, string>>;
  readonly arcs: ArcSettings;
  readonly underline?: { readonly ascentEm: number };
  readonly developmentOnly?: boolean;
}

export interface MathFontAssets {
  readonly directory: string;
  readonly publicPath: string;
  /** Face names in load order. */
  readonly faces: readonly string[];
}

interface DisplayOperatorSizes {
  readonly integralHeightEm: number;
  readonly largeOperatorHeightEm: number;
  readonly integralAxisOffsetEm?: number;
  readonly largeOperatorAxisOffsetEm?: number;
  readonly largeOperatorSideGapEm?: number;
}

export interface MathFontStyles {
  /** The family whose stacks serve text inside math. */
  readonly textFamily: MathFontFamilyId;
  /** Without the math-mode face: operator signs, constant text, symbol previews. */
  readonly raw: string;
  readonly normal: string;
  /** Style key to the suffix of its face. */
  readonly postfix: Readonly<Record<string, string>>;
  /** Style key to the family that supplies it. */
  readonly fallbackStyles?: Readonly<Record<string, MathFontFamilyId>>;
}

interface ConstructionSettings {
  readonly classPrefix: string;
  readonly radicalAttributes: Readonly<Record<`data-${string}`, string>>;
  readonly delimiterInsetEm: number;
  readonly delimiterWidthPaddingEm: number;
  /** By delimiter name, on the side that faces the content. */
  readonly delimiterInnerPaddingEm?: Readonly<Record<string, number>>;
  /** "axis-fit": where nothing reaches the height, the largest variant is drawn out vertically. */
  readonly largestVariantOverflow?: "axis-fit";
  readonly includeLimitBounds?: boolean;
  readonly contentSizedBraces?: boolean;
  readonly exportPaddingEm?: number;
}

export interface RadicalSettings {
  readonly renderer: "opentype" | "legacy";
  readonly legacyShape?: "asana" | "sans";
  readonly degree: RadicalDegreeSettings;
  readonly contentGapEm?: number;
  /** The sign's height before the content has been measured. */
  readonly initialHeightEm: number;
}

export interface RadicalDegreeSettings {
  readonly hookTopEm: number;
  readonly clearanceEm: number;
  readonly kernBeforeEm?: number;
  readonly kernAfterEm: number;
  readonly kernAfterAdjustmentEm?: number;
  readonly limitOverlapToDegreeWidth?: boolean;
  readonly kernGrowthPerEm: number;
  readonly kernGrowthMaxEm: number;
}

interface FractionMargins {
  readonly numeratorMarginBottomEm: number;
  readonly denominatorMarginTopEm: number;
  /** When the denominator is exactly one matrix. */
  readonly matrixDenominatorMarginTopEm?: number;
}

interface UpperLower {
  readonly upper: number;
  readonly lower: number;
}

/** One value for symbols inside a line of text and one for displayed formulas. */
export interface PerStyle<T> {
  readonly inline: T;
  readonly display: T;
}

interface PerContext<T> {
  readonly editor: T;
  readonly "editor-block": T;
}

interface IntegralSettings {
  readonly glyphScale: PerStyle<number>;
  readonly sideOffsetEm?: number;
  readonly boxes: PerStyle<PerContext<UpperLower>>;
  readonly side: PerStyle<PerContext<UpperLower>>;
}

interface LargeOperatorSettings {
  readonly glyphScale: PerStyle<number>;
  readonly sideOffsetEm?: number;
  readonly above: {
    readonly native: PerStyle<UpperLower>;
    readonly fallback: PerStyle<UpperLower>;
  };
  readonly side: PerStyle<UpperLower>;
  readonly nativeDisplaySide?: UpperLower;
  readonly sideUpperAdjustmentEm?: { readonly simple: number; readonly structured: number };
}

interface NamedLimitSettings {
  readonly sideUpperEm: number;
  readonly sideLowerEm: number;
  readonly decoration: Readonly<Record<string, Partial<UpperLower>>>;
}

export interface ScriptSettings {
  readonly scale: number;
  readonly primeMargins?: Readonly<Record<string, number>>;
  /** How far, in em, the heads of letters reach over an index behind them. */
  readonly leaningLetters?: Readonly<Record<string, number>>;
}

interface ArrowSettings {
  readonly renderer?: "opentype" | "source-outline";
  /** Outlines serve where the font has no construction for an arrow. */
  readonly outlineFallback?: boolean;
  readonly centerDoubleRight?: boolean;
  readonly labelClearanceEm?: number;
  readonly labelMarginEm?: number;
  readonly delimiterInsetEm?: number;
  readonly delimiterPaddingEm?: number;
  readonly accentBoxHeightEm?: number;
  readonly accentSmallMarginEm?: number;
  readonly accentOtherMarginEm?: number;
  /** An accent arrow is never drawn smaller than this part of its natural size. */
  readonly accentMinimumScale?: number;
}

export interface AccentSettings {
  /** Accent command to the combining character drawn for it. */
  readonly glyphs: Readonly<Record<string, string>>;
  readonly nativeSingleLetterAttachment?: boolean;
  readonly boxHeightEm: number;
  readonly insetEm: number;
  readonly smallMarginEm: number;
  readonly otherMarginEm: number;
  readonly centerOffsetEm: number;
  readonly baseAscentEm?: number;
  readonly gapEm?: number;
  readonly wide: WideAccentSettings;
}

interface WideAccentSettings {
  readonly renderer: "opentype" | "geometry";
  readonly nativeVariantSizing?: "design";
  readonly nativeSingleLetterAttachment?: boolean;
  readonly nativeMaxWidthEm: number;
  readonly shortNativeScale?: number;
  readonly smallMarginEm?: number;
  readonly otherMarginEm?: number;
  readonly riseEm: number;
  readonly strokeEm: number;
  readonly shapes: Readonly<Record<string, "hat" | "tilde">>;
  readonly nativeOffsetEm?: number;
}

interface ArcSettings {
  readonly renderer?: "opentype";
  readonly insetEm?: number;
  readonly minimumConnectorOverlapEm?: number;
  readonly minimumVariantScale?: number;
  /** Legacy arcs end in points instead of blunt ends. */
  readonly thinAtEnd: boolean;
  readonly overMarginEm?: number;
  readonly smallUnderMarginEm?: number;
  readonly otherUnderMarginEm?: number;
  readonly assemblyGeometry?: ArcGeometry;
}

/** Draws an arc as a curve when no variant of the font is wide enough. */
export interface ArcGeometry {
  readonly riseEm: number;
  readonly strokeEm: number;
  readonly terminalThicknessRatio?: number;
}

// Glyph data

export type GlyphBounds = readonly [xMin: number, yMin: number, xMax: number, yMax: number];

export interface MathFontSource {
  readonly unitsPerEm: number;
  readonly axisHeight: number;
  readonly displayOperatorMinHeight: number;
  readonly spaceAfterScript: number;
  readonly upperLimitGapMin: number;
  readonly radicalRuleThickness: number;
  readonly minConnectorOverlap: number;
  readonly glyphs: Readonly<Record<string, SourceGlyph>>;
  /** Character to glyph name. */
  readonly symbols: Readonly<Record<string, string>>;
  readonly vertical: Readonly<Record<string, StretchEntry>>;
  readonly horizontal: Readonly<Record<string, StretchEntry>>;
  /** By command; a command that stands here counts as an integral. */
  readonly integrals: Readonly<Record<string, SourceGlyph>>;
  readonly arrows: Readonly<Record<string, ArrowOutline>>;
  /** Base character to the height that an accent clears over it. */
  readonly accentBaseHeights: Readonly<Record<string, number>>;
  /** Base character to the way from its middle to where an accent's middle stands. */
  readonly accentShifts: Readonly<Record<string, number>>;
}

export interface SourceGlyph {
  readonly bounds: GlyphBounds;
  readonly width: number;
  /** SVG path data in font units. */
  readonly path: string;
  readonly italicCorrection?: number;
}

export interface StretchEntry {
  /** From smallest to largest. */
  readonly variants: readonly GlyphVariant[];
  /** From bottom to top, or from left to right. */
  readonly parts?: readonly GlyphPart[];
}

export interface GlyphVariant {
  readonly glyph: string;
  readonly advance: number;
}

export interface GlyphPart {
  readonly glyph: string;
  /** Connector lengths: how far a neighbour may overlap the part. */
  readonly start: number;
  readonly end: number;
  readonly advance: number;
  readonly extender: boolean;
  /** Offset of the glyph's origin from the part's start. */
  readonly origin?: number;
}

export interface ArrowOutline {
  readonly axis: 0 | 1;
  readonly bounds: GlyphBounds;
  /** Points beyond this coordinate of the axis move when the shaft grows. */
  readonly cut: number;
  readonly contours?: readonly (readonly (readonly [number, number])[])[];
  readonly commands?: readonly {
    readonly op: string;
    readonly points: readonly (readonly [number, number])[];
  }[];
  readonly glyph: string;
}
