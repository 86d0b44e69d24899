/**
 * The ids of blocks that were made to be inserted. Once it stands on the page, each takes no more room
 * than there is; one that comes with a document keeps the size that it was given.
 */
export const newImages = new Set<string>();
