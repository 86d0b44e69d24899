/*
 * Runs `lookUpCitation` against canned answers in place of the network. `answering` maps addresses
 * to responses or errors, and the function takes it as its `request` argument. The cases cover a
 * followed redirect, addresses refused before any request, and failures turned into messages for
 * the user.
 */
import { describe, expect, test } from "vitest";
import { lookUpCitation } from "./citationLookUp.ts";

const doi = "https://doi.org/10.1000/182";

/** The internet, by address. */
const answering =
  (answers: Readonly<Record<string, Response | Error>>): typeof fetch =>
  async (url) => {
    const answer = answers[String(url)];
    if (answer instanceof Response) return answer;
    // An unlisted address rejects like a lost network, so `lookUpCitation` reports the connection.
    // A test that expects another message thus also fails when a request goes where it shouldn't.
    throw answer ?? new Error(`Nobody may ask ${url}`);
  };

const redirect = (location: string) => new Response(null, { status: 302, headers: { location } });

describe("a look-up", () => {
  test("follows a DOI to the agency that has its data", async () => {
    const agency = "https://api.crossref.org/v1/works/10.1000%2F182/transform";
    const answers = answering({
      [doi]: redirect(agency),
      [agency]: Response.json({ title: "Handbook" }),
    });
    const { contentType, text } = await lookUpCitation(doi, "application/json", answers);
    expect(JSON.parse(text)).toEqual({ title: "Handbook" });
    expect(contentType).toBe("application/json");
  });

  // Two of these only look right: in the fourth-last, "doi.org" is a user name before the host
  // example.org, and `/10.1/../../api` is resolved to `/api` before the comparison.
  test.each([
    "http://127.0.0.1:8080/",
    "https://example.org/10.1000/182",
    "https://doi.org@example.org/10.1",
    "https://doi.org/10.1/../../api",
    "http://doi.org/10.1000/182",
    "file:///etc/passwd",
  ])("never asks %s", async (address) => {
    await expect(lookUpCitation(address, "*/*", answering({}))).rejects.toThrow("no service");
  });

  test.each([
    ["leads to a page of its publisher", redirect("https://publisher.example/a"), "does not know"],
    ["leads into the local network", redirect("https://192.168.0.1/"), "does not know"],
    ["is not known", new Response("", { status: 404 }), "does not know"],
    ["meets a broken service", new Response("", { status: 500 }), "status 500"],
    ["finds no network", new TypeError("fetch failed"), "connection to the internet"],
    ["brings too much", new Response("x".repeat(17 * 1024 * 1024)), "too large"],
  ])("that %s fails with a message for the user", async (_case, answer, message) => {
    const result = lookUpCitation(doi, "*/*", answering({ [doi]: answer }));
    await expect(result).rejects.toThrow(message);
  });
});
