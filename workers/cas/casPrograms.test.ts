import { expect, test } from "vitest";
import { startPython } from "./testPython.ts";

test("runs", { timeout: 60_000 }, async () => {
  const runner = await startPython();
  console.log(
    await runner.run(
      "x = Symbol('x')\nprint(1/2)\njson.dumps(___tvSympyExprDump(x/2+__summation(x, (x,0,10))))",
    ),
  );
  console.log(await runner.runRaw("Matrix([[1,2],[2,4]]).inv()"));
  console.log(await runner.runRaw("x = = 3"));
  console.log(await runner.runRaw("raise NotImplementedError()"));
  console.log(await runner.runRaw("x = symbols('x')\nlimit(1/x,x,0)"));
  console.log(await runner.runRaw("x"));
  console.log(await runner.runRaw("True"));
  console.log(await runner.run("raise ValueError('No solution found')").catch((e) => e.message));
  expect(1).toBe(1);
});
