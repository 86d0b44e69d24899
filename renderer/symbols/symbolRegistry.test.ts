import { test, expect } from "vitest";
import { SymbolRegistry } from "./symbolRegistry.ts";
test("x", () => {
  const r = new SymbolRegistry(); r.initAll([]);
  const r2 = new SymbolRegistry(); r2.initAll([]);
const all = r.getAllTextSymbols();
console.log(all.length, all.filter(a=>!a.isHidden).length);
for (const c of ["≤","ℝ","é","+","=","𝒜","²","−","|","Ω","'"]) console.log(c, r.getLatexTextCommandFromUnicode(c), r.categoryByUnicodeChar(c));
const names = new Map<string,string>();
for (const i of all) for (const n of i.names) { if (names.has(n)) console.log("DUP", n, i.symbol, names.get(n)); names.set(n, i.symbol!); }
});
