import prism from "prismjs/components/prism-core";

// It would colour every code element of the page by itself.
prism.manual = true;
// The grammars find it there.
Object.assign(globalThis, { Prism: prism });

export { prism };
