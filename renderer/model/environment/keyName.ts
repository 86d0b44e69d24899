/** The key that a shortcut names. The letter's key is a W also where it writes "ц", or "∑" with Option
 * held: the browser goes by the key code, too. The page's guard gets this function as text, so it
 * uses nothing from outside. */
export function keyName({ key, keyCode }: { readonly key: string; readonly keyCode: number }) {
  const isLetter = keyCode >= 65 && keyCode <= 90;
  return (isLetter ? String.fromCharCode(keyCode) : key).toLowerCase();
}
