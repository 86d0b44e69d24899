const modifierKeys = new Set(["Shift", "Control", "Alt", "Meta", "AltGraph", "CapsLock"]);

/** Whether it only says something of the key that follows. A keyboard sends it first, so whoever
 * answers to "any other key" has to wait. */
export const isModifierKey = ({ key }: { readonly key: string }): boolean => modifierKeys.has(key);
