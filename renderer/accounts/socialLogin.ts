/*
 * Keeps a table of the networks that people can sign in through and sends the page to the
 * service's sign-in address for one of them. The table is keyed by short name, while the service's
 * address and the user's record use the full name, so findNetwork turns a full name back into its
 * key. Signing in checks the table first, then posts the network's own fields as a form once the
 * scheduler calls back.
 */
import { scheduler } from "../model/environment/scheduler.ts";
import { addressRequest } from "../services/httpClient.ts";

interface SocialNetwork {
  /** As the user's record names it. */
  readonly fullName: string;
  readonly title: string;
  /** Its mark in the icon font. */
  readonly glyph: string;
  readonly color: string;
  /** Nobody signs in anew with a network without. */
  readonly signIn?: Readonly<Record<string, string>>;
}

export type NetworkShortName = "gg" | "twr" | "gh" | "fce";

export const socialNetworks: Readonly<Record<NetworkShortName, SocialNetwork>> = {
  gg: {
    fullName: "google",
    title: "Google",
    glyph: "\uf1a0",
    color: "#c5402f",
    signIn: { scope: "email profile" },
  },
  twr: {
    fullName: "twitter",
    title: "Twitter",
    glyph: "\uf099",
    color: "#1577b0",
    signIn: { include_email: "true" },
  },
  gh: {
    fullName: "github",
    title: "GitHub",
    glyph: "\uf09b",
    color: "#3b4148",
    signIn: { scope: "user:email" },
  },
  fce: { fullName: "facebook", title: "Facebook", glyph: "\uf09a", color: "#3a5a98" },
};

export function findNetwork(fullName: string | undefined): NetworkShortName | undefined {
  const names = Object.keys(socialNetworks) as NetworkShortName[];
  // A missing or unlisted name equals no entry's fullName, so the answer is undefined; "github"
  // gives "gh".
  return names.find((name) => socialNetworks[name].fullName === fullName);
}

/** Signing in through another network: the page leaves for the service's page of that network. */
export const socialLogin = {
  post(address: string, fields: Readonly<Record<string, string>>, method = "post") {
    const form = document.createElement("form");
    form.method = method;
    form.action = address;
    for (const [name, value] of Object.entries(fields)) {
      const input = document.createElement("input");
      Object.assign(input, { type: "hidden", name, value });
      form.append(input);
    }
    // A form submits only while it is connected to the document, so it is appended first.
    document.body.append(form);
    form.submit();
  },

  login(network: string) {
    // Any string may come in, and hasOwn also refuses inherited names such as "toString".
    if (!Object.hasOwn(socialNetworks, network)) return;
    const { fullName, signIn } = socialNetworks[network as NetworkShortName];
    if (!signIn) return;
    const { address } = addressRequest(`/signin/${fullName}`);
    scheduler.waitABit(() => socialLogin.post(address, signIn));
  },
};
