/** Where a static asset is loaded from: the page's own origin, by its absolute path. */
export const staticAssets = {
  resolveStaticAssetPath: (path: string) => (path.startsWith("/") ? path : `/${path}`),
};
