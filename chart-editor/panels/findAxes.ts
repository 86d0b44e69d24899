interface ChartAxis {
  /** Of its record in the layout. */
  readonly path: string;
  readonly label: string;
}

/** Those of the plane, such as "yaxis2", and those of the scenes. */
export const findAxes = (layout: object): readonly ChartAxis[] =>
  Object.keys(layout).flatMap((key) => {
    const [, letter, axisNumber = ""] = key.match(/^([xy])axis(\d*)$/) ?? [];
    if (letter) return [{ path: key, label: `${letter.toUpperCase()} Axis ${axisNumber}`.trim() }];
    const [, sceneNumber] = key.match(/^scene(\d*)$/) ?? [];
    if (sceneNumber === undefined) return [];
    return ["x", "y", "z"].map((name) => ({
      path: `${key}.${name}axis`,
      label: `${name.toUpperCase()} Axis ${sceneNumber}`.trim(),
    }));
  });
