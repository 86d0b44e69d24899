// Reads the MATH table of an OpenType font, which no JavaScript library does. Offsets follow the
// OpenType standard of the table.

/** @typedef {{ glyph: number, advance: number }} Variant */
/** @typedef {{ glyph: number, start: number, end: number, advance: number, extender: boolean }} Part */
/** @typedef {{ variants: Variant[], parts?: Part[] }} Construction */
/** @typedef {NonNullable<ReturnType<typeof readMathTable>>} MathTable */

/** @param {Uint8Array} bytes a whole font file */
export function readMathTable(bytes) {
  const table = findTable(bytes, "MATH");
  if (!table) return undefined;
  const unsigned = (/** @type {number} */ at) => table.getUint16(at);
  const signed = (/** @type {number} */ at) => table.getInt16(at);
  const [constants, glyphInfo, variants] = [unsigned(4), unsigned(6), unsigned(8)];
  // The first four constants are plain numbers, the others records of four bytes
  const constant = (/** @type {number} */ index) => signed(constants + 8 + 4 * index);

  return {
    constants: {
      axisHeight: constant(1),
      displayOperatorMinHeight: unsigned(constants + 6),
      spaceAfterScript: constant(13),
      upperLimitGapMin: constant(14),
      radicalRuleThickness: constant(47),
      minConnectorOverlap: unsigned(variants),
    },
    /** Italic corrections by glyph index. */
    italics: glyphValues(0),
    /** Where an accent's middle stands over a glyph. */
    accentPositions: glyphValues(2),
    vertical: constructions(unsigned(variants + 2), 0),
    horizontal: constructions(unsigned(variants + 4), unsigned(variants + 6)),
  };

  /** @param {number} field of the glyph information @returns {Map<number, number>} */
  function glyphValues(field) {
    const offset = glyphInfo && unsigned(glyphInfo + field);
    if (!offset) return new Map();
    const values = glyphInfo + offset;
    return new Map(
      coverage(values + unsigned(values)).map((glyph, index) => [
        glyph,
        signed(values + 4 + 4 * index),
      ]),
    );
  }

  /** @param {number} coverageOffset @param {number} first
   * @returns {Map<number, Construction>} */
  function constructions(coverageOffset, first) {
    if (!coverageOffset) return new Map();
    return new Map(
      coverage(variants + coverageOffset).map((glyph, index) => [
        glyph,
        construction(variants + unsigned(variants + 10 + 2 * (first + index))),
      ]),
    );
  }

  /** @param {number} at @returns {Construction} */
  function construction(at) {
    const assembly = unsigned(at) && at + unsigned(at);
    return {
      variants: Array.from({ length: unsigned(at + 2) }, (_, index) => ({
        glyph: unsigned(at + 4 + 4 * index),
        advance: unsigned(at + 6 + 4 * index),
      })),
      ...(assembly && {
        parts: Array.from({ length: unsigned(assembly + 4) }, (_, index) => {
          const part = assembly + 6 + 10 * index;
          return {
            glyph: unsigned(part),
            start: unsigned(part + 2),
            end: unsigned(part + 4),
            advance: unsigned(part + 6),
            extender: (unsigned(part + 8) & 1) === 1,
          };
        }),
      }),
    };
  }

  /** Glyph indices of a coverage table, in order.
   * @param {number} at */
  function coverage(at) {
    /** @type {number[]} */
    const glyphs = [];
    const isList = unsigned(at) === 1;
    for (let index = 0; index < unsigned(at + 2); index++) {
      if (isList) {
        glyphs.push(unsigned(at + 4 + 2 * index));
        continue;
      }
      const range = at + 4 + 6 * index;
      for (let glyph = unsigned(range); glyph <= unsigned(range + 2); glyph++) glyphs.push(glyph);
    }
    return glyphs;
  }
}

/** @param {Uint8Array} bytes @param {string} tag */
function findTable(bytes, tag) {
  const file = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  for (let index = 0; index < file.getUint16(4); index++) {
    const entry = 12 + 16 * index;
    if (String.fromCharCode(...bytes.subarray(entry, entry + 4)) !== tag) continue;
    const [offset, length] = [file.getUint32(entry + 8), file.getUint32(entry + 12)];
    return new DataView(bytes.buffer, bytes.byteOffset + offset, length);
  }
  return undefined;
}
