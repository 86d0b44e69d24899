/** The first chart loads the engine; all others find it loaded. */
export const loadChartEngine = async () => (await import("./chartEngine.ts")).chartEngine;
