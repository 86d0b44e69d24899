// The glyphs that reach above the small letters or below the baseline, from the glyph boxes of STIX
// Two Math: letters above 0.55 em, mathematical signs above 0.7 em, everything below -0.1 em. What is
// missing here stays above the baseline, and is tall unless it is a small Latin letter or a sign.
const glyphs = {
  b: "()@Q[]j{|}§¶ÇýþÿĄĘĝğġĢģĮįĳĵĶķĻļŅŊŖŞŢţŲŷήβζξψϕϡЏДЦЩфђјў‖†‡⁋⁒ℌ℘℟℣℥ℨ⅀ⅉ↑↓↕↖↗↘↙↟↡↥↧↨↯↰↱↲↳↴↵↸↺↻↾↿⇂⇃⇅⇈⇊⇑⇓⇕⇖⇗⇘⇙⇚⇛⇞⇟⇡⇣⇧⇩⇪⇵⇶∄∏∐∑∕∖√∛∜∣∤∥∦∫∬∭∮∯∰∱∲∳≦≧≨≩≬≰≱≴≵≶≷≸≹⊈⊉⋀⋁⋂⋃⋕⋚⋛⋠⋡⋢⋣⋬⋭⌈⌉⌊⌋■□▢▣▤▥▦▧▨▩▮▯▲△▶▷▼▽◀◁◆◇◈◉◊○◍◎●◐◑◒◓◔◕◖◗◘◙◢◣◤◥◧◨◩◪◫◬◭◮◯◰◱◲◳◴◵◶◷◸◹◺◿⟁⟅⟆⟌⟐⟘⟙⟟⟠⟦⟧⟨⟩⟪⟫⟬⟭⟮⟯⟰⟱⟲⟳⤈⤉⤊⤋⤒⤓⤡⤢⤣⤤⤥⤦⤧⤨⤩⤪⤫⤬⤭⤮⤯⤰⤱⤲⤸⤹⤾⤿⥀⥁⥉⥌⥍⥏⥑⥔⥕⥘⥙⥜⥝⥠⥡⥣⥥⥮⥯⥶⥸⥹⥻⦀⦃⦄⦅⦆⦇⦈⦉⦊⦋⦌⦍⦎⦏⦐⦑⦒⦗⦘⦽⧉⧊⧋⧌⧍⧎⧞⧤⧧⧨⧩⧪⧫⧬⧭⧮⧯⧰⧱⧲⧳⧵⧸⧹⧼⧽⨀⨁⨂⨃⨄⨅⨆⨇⨈⨉⨊⨋⨌⨍⨎⨏⨐⨑⨒⨓⨔⨕⨖⨗⨘⨙⨚⨛⨜⨝⨞⨡⨶⨷⨹⨺⨻⩆⩇⩈⩉⩤⩥⩨⪃⪄⪅⪆⪉⪊⪋⪌⪍⪎⪏⪐⪑⪒⪓⪔⪙⪚⪛⪜⪟⪠⪳⪴⪵⪶⪷⪸⪹⪺⫃⫄⫅⫆⫉⫊⫋⫌⫓⫔⫕⫖⫚⫩⫮⫱⫲⫳⫴⫵⫹⫺⫻⫼⫽⫿",
  u: "bdfhiklt∁∂∔≗≘≙≚≛≜≝≞≟⋵⋶⋽⦱⦲⦳⦴⧶⨢⨣⨤⨰⩑⩒⩞⩢⩧⩭⩮⩯⩸⩻⩼⫛⫾",
  l: ",;_gpqy¡µ¸¿çąęņŋŗşų;γημρςφχϙϛϝϱдруцщџ‗‚„‸⁎⁏ℊℽ∉∌≆≇≑≒≓≠≢≤≥≮≯≲≳≼≽≾≿⊀⊁⊄⊅⊆⊇⊊⊋⊑⊒⊕⊖⊗⊘⊙⊚⊛⊜⊝⊞⊟⊠⊡⊴⊵⊺⊻⊿⋜⋝⋞⋟⋤⋥⋦⋧⋨⋩⋪⋫⋮⋸⋿◛◞◟◡⟋⟍⟤⟥⤶⤷⥵⦓⦔⦕⦖⦙⦚⦤⦥⦵⦶⦷⦸⦹⦺⦻⦼⦾⦿⧀⧁⧂⧃⧄⧅⧆⧇⧈⧖⧗⧘⧙⧚⧛⧠⧣⧥⨟⨠⨥⨦⨧⨭⨮⨱⨴⨵⨸⨾⩟⩠⩣⩦⩩⩰⩱⩲⩷⩽⩾⩿⪀⪁⪂⪇⪈⪕⪖⪗⪘⪝⪞⪣⪨⪩⪬⪭⪯⪰⪱⪲⪿⫀⫁⫂⫇⫈⫑⫒⫯⫰⫶⫷⫸",
} as const;

export type GlyphExtent = keyof typeof glyphs;

/** By UTF-16 code unit: "b" rises and descends, "u" rises only, "l" descends only. */
export const glyphExtentClasses: ReadonlyMap<number, GlyphExtent> = new Map(
  Object.entries(glyphs).flatMap(([extent, characters]) =>
    Array.from(
      characters,
      (character) => [character.charCodeAt(0), extent as GlyphExtent] as const,
    ),
  ),
);
