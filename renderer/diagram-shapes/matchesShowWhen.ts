import type { ShowWhen } from "../figures/types.ts";

/** Whether a parameter or label of a figure is there; every comparison that is given must hold. */
export function matchesShowWhen(
  { showWhen }: { readonly showWhen?: ShowWhen | undefined },
  parameters: { readonly [key: string]: number },
): boolean {
  if (!showWhen) return true;
  const { atLeast, equals, oneOf, parameter } = showWhen;
  const value = parameters[parameter] ?? Number.NaN;
  return (
    (equals === undefined || value === equals) &&
    (atLeast === undefined || value >= atLeast) &&
    (!oneOf || oneOf.includes(value))
  );
}
