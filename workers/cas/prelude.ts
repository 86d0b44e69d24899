import numericRoots from "./numericRoots.py?raw";
import names from "./prelude.py?raw";
import exprDump from "./results/exprDump.py?raw";

/** The Python that runs once before any program. */
export const prelude = `${names}\n${numericRoots}\n${exprDump}`;
