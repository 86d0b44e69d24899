/** Called with the unexpected value in the default branch of every switch over a closed set. */
export function debugHook(_value: never): void {}
