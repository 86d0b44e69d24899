/** Texts that the user writes around a number. */
export const countTemplate = {
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the user types it like this
  placeholder: "${count}",

  resolve: (template: string, count: string | number): string =>
    template.replaceAll(countTemplate.placeholder, () => String(count)),
};
