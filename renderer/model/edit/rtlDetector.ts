const rightToLeft = /[\u0591-\u07ff\ufb1d-\ufdfd\ufe70-\ufefc]/;

/** Whether the text holds Hebrew, Arabic, Syriac, Thaana or N'Ko. */
export function isRTL(text: string): boolean {
  return rightToLeft.test(text);
}
