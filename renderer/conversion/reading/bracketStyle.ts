import type { BibDb } from "../../model/records/citationRecords.ts";

/** The style of lists that come from LaTeX: "[1]", or the mark that the text gives. */
export const bracketStyle: Pick<BibDb, "cslStyle" | "cslXml"> = {
  cslStyle: { key: "csl-custom-0", display: "Numbers in brackets" },
  cslXml: `<style xmlns="http://purl.org/net/xbiblio/csl" version="1.0" class="in-text">
  <info>
    <title>Numbers in brackets</title>
    <id>csl-custom-0</id>
    <updated>2026-01-01T00:00:00Z</updated>
    <category citation-format="numeric"/>
  </info>
  <macro name="mark">
    <choose>
      <if variable="citation-label"><text variable="citation-label"/></if>
      <else><text variable="citation-number"/></else>
    </choose>
  </macro>
  <macro name="title">
    <choose>
      <if type="book thesis report" match="any"><text variable="title" font-style="italic"/></if>
      <else><text variable="title"/></else>
    </choose>
  </macro>
  <macro name="origin">
    <group delimiter=" ">
      <text variable="container-title" font-style="italic"/>
      <text variable="volume" font-weight="bold"/>
      <text variable="issue" prefix="(" suffix=")"/>
    </group>
  </macro>
  <macro name="edition">
    <choose>
      <if is-numeric="edition">
        <group delimiter=" ">
          <number variable="edition" form="ordinal"/>
          <text term="edition" form="short"/>
        </group>
      </if>
      <else><text variable="edition"/></else>
    </choose>
  </macro>
  <macro name="address">
    <choose>
      <if variable="DOI"><text variable="DOI" prefix="https://doi.org/"/></if>
      <else><text variable="URL"/></else>
    </choose>
  </macro>
  <citation>
    <layout prefix="[" suffix="]" delimiter=", "><text macro="mark"/></layout>
  </citation>
  <bibliography second-field-align="flush">
    <layout>
      <text macro="mark" prefix="[" suffix="]"/>
      <group delimiter=" ">
        <group delimiter=", ">
          <names variable="author">
            <name and="text" initialize-with=". " delimiter=", "/>
            <substitute><names variable="editor"/></substitute>
          </names>
          <text macro="title"/>
          <text variable="genre"/>
          <text macro="origin"/>
          <text macro="edition"/>
          <text variable="publisher"/>
          <text variable="publisher-place"/>
          <text variable="page"/>
          <date variable="issued" suffix="."><date-part name="year"/></date>
        </group>
        <text macro="address"/>
      </group>
    </layout>
  </bibliography>
</style>`,
};
