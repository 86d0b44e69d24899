/*
 * Recurses through nested compound paths and builds a result from the bottom up: the mapper turns
 * simple paths into results, then a compound gets those of its children. Updating, listing and
 * folding all rest on this walk, and paths are rebuilt, not changed in place.
 */
import type { CompoundPath, PathJson, SimplePath } from "../types.ts";

interface PathMapper<Result> {
  mapSimple(path: SimplePath): Result;
  mapCompound(path: CompoundPath, children: readonly Result[]): Result;
}

const isSimple = (path: PathJson): path is SimplePath => path[0] === "Path";
const isCompound = (path: PathJson): path is CompoundPath => path[0] === "CompoundPath";

/** Walks through the simple paths that a path consists of, in the order they are drawn. Anything
 * that isn't a path counts as nothing. */
export const pathVisitor = {
  map<Result>(path: PathJson, mapper: PathMapper<Result>): Result | undefined {
    if (isSimple(path)) return mapper.mapSimple(path);
    if (!isCompound(path)) return undefined;
    const children = path[1].children.flatMap((child) => {
      const mapped = pathVisitor.map(child, mapper);
      // Wrapped, since flatMap would otherwise spread a result that is itself an array, as paths
      // are.
      return mapped === undefined ? [] : [mapped];
    });
    return mapper.mapCompound(path, children);
  },

  // A path of neither kind is handed back as it came, but among the children of a compound it is
  // dropped.
  update: (path: PathJson, updateSimple: (path: SimplePath) => PathJson): PathJson =>
    pathVisitor.map<PathJson>(path, {
      mapSimple: updateSimple,
      mapCompound: ([kind, attributes], children) => [kind, { ...attributes, children }],
    }) ?? path,

  getSimplePaths: (path: PathJson): readonly SimplePath[] =>
    pathVisitor.map<readonly SimplePath[]>(path, {
      mapSimple: (simple) => [simple],
      mapCompound: (_, children) => children.flat(),
    }) ?? [],

  fold: <Result>(
    path: PathJson,
    fold: (result: Result, path: SimplePath) => Result,
    initValue: Result,
  ): Result => pathVisitor.getSimplePaths(path).reduce(fold, initValue),
};
