type Value = string | number | boolean | undefined;

interface ShowWhen {
  /** The key of the parameter that decides. */
  readonly parameter: string;
  readonly equals?: Value;
  readonly atLeast?: number;
  readonly oneOf?: readonly Value[];
}

/** Whether a parameter or label of a figure is there; every condition that is given must hold. */
export function matchesShowWhen(
  { showWhen }: { readonly showWhen?: ShowWhen | undefined },
  parameters: { readonly [key: string]: Value },
): boolean {
  if (!showWhen) return true;
  const { atLeast, equals, oneOf, parameter } = showWhen;
  const value = parameters[parameter];
  return (
    (equals === undefined || value === equals) &&
    (atLeast === undefined || Number(value) >= atLeast) &&
    (!oneOf || oneOf.includes(value))
  );
}
