/** Writes to the console under the name of one part of the session. */
export const createColLogger = (name: string) => ({
  info: (...values: unknown[]) => console.info(`[${name}]`, ...values),
  warn: (...values: unknown[]) => console.warn(`[${name}]`, ...values),
  error: (...values: unknown[]) => console.error(`[${name}]`, ...values),
});

export type ColLogger = ReturnType<typeof createColLogger>;
