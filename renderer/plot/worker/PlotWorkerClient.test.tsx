/*
 * Runs `PlotWorkerClient` against the real worker and checks how a burst is thinned out and how an
 * unsendable request is answered.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { PlotSettingsBuilder } from "../PlotSettingsBuilder.ts";
import { PlotWorkerClient } from "./PlotWorkerClient.ts";

const box = { p1: { x: 0, y: 0 }, p2: { x: 400, y: 200 } };
const settings = new PlotSettingsBuilder().build(box, "school", 20, 20, 200, -100);

const toItem = (expStr: string) => ({
  expStr,
  expression: { model: modelFactory.createOneTextEditor(expStr) },
  settings,
  variables: {},
});

test("the worker samples what the page asks for, and only the newest of a burst", async () => {
  const client = new PlotWorkerClient();
  const answers = await Promise.all(
    ["x", "2x", "sqrt(3x)"].map((formula) => client.plot([toItem(formula)])),
  );
  // The second formula is dropped for the third: its caller gets the result of "sqrt(3x)", and the
  // third call ends without data.
  expect(answers.map(({ data }) => data?.expressions[0]?.expStr)).toEqual([
    "x",
    "sqrt(3x)",
    undefined,
  ]);
  const [result] = answers[1]?.data?.expressions ?? [];
  expect(result).toMatchObject({ type: "ok", settings, regions: [expect.any(Array)] });
});

test("what can't be sent fails item by item", async () => {
  // A function can't be cloned for a message, so `request` catches the DataCloneError and builds
  // the answer without the worker.
  const item = { ...toItem("x"), variables: { a: (() => 1) as never } };
  const { data } = await new PlotWorkerClient().plot([item]);
  expect(data).toEqual({
    responseType: "plot",
    expressions: [{ ...item, type: "error", message: "Error on serialization" }],
  });
});
