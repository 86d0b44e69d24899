/** Writes diagnostic lines to the console, coloured by level. */
export const logService = {
  info: (message: unknown) => logWithColor(message, "blue"),
  warn: (message: unknown) => logWithColor(message, "orange"),
  error: (message: unknown) => logWithColor(message, "red"),
  logWithColor,
};

// The host shares this module, and its output belongs to the one who started it.
if ("document" in globalThis) logService.info("Log service initialized");

function logWithColor(message: unknown, color: string): void {
  if (!message) return;
  if (typeof message !== "string") {
    log(String(message), color);
    log((message as { message?: unknown }).message, color);
  }
  log(message, color);
}

function log(value: unknown, color?: string): void {
  if (!value) return;
  if (!color) {
    console.log(value);
    return;
  }
  console.log(`%c ${value}`, `color: ${color}`);
  const { stack } = value as { stack?: unknown };
  if (stack) console.log(stack, `color: ${color}`);
}
