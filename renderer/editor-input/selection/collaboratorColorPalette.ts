const colors = ["#0d47a1", "#1b5e20", "#bf360c", "#880e4f", "#01579b", "#33691e"];

/** The caret colours of the people who write a document together. */
export const collaboratorColorPalette = {
  generate: (collaborator: number): string => colors[collaborator % 7] ?? "#3e2723",
};
