/** The library of the astronomers writes journals as commands that only their classes know. */
const names = String.raw`
  aj AJ, apj ApJ, apjl ApJL, apjs ApJS, aap A\&A, aapr A\&A Rev., aaps A\&AS, apss Ap\&SS,
  araa ARA\&A, baas BAAS, grl Geophys. Res. Lett., icarus Icarus, jcap JCAP, jgr J. Geophys. Res.,
  memras MmRAS, mnras MNRAS, nar New A Rev., nat Nature, nphysa Nucl. Phys. A, pasa PASA, pasj PASJ,
  pasp PASP, physrep Phys. Rep., planss Planet. Space Sci., pra Phys. Rev. A, prb Phys. Rev. B,
  prc Phys. Rev. C, prd Phys. Rev. D, pre Phys. Rev. E, prl Phys. Rev. Lett., procspie Proc. SPIE,
  qjras QJRAS, solphys Sol. Phys., ssr Space Sci. Rev., zap ZAp`;

/**
 * A command is a word, and its journal is all that follows up to the next comma, so no journal
 * name may contain one. "aapr A\&A Rev." gives the key "\aapr" with the value "A\&A Rev.", its
 * LaTeX escape kept.
 */
export const journalCommands: ReadonlyMap<string, string> = new Map(
  Array.from(names.matchAll(/(\w+) ([^,]+)/g), ([, command = "", name = ""]) => [
    `\\${command}`,
    name,
  ]),
);
