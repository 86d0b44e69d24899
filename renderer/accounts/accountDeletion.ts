// An account goes in two stages with a new sign-in between them: a token first, which ends the
// session, then the deletion with that token. What the next page has to tell waits here.
import { httpClient } from "../services/httpClient.ts";
import { answerReader } from "./answerReader.ts";
import { pageReload } from "./pageReload.ts";
import { sealedStorage } from "./sealedStorage.ts";

const tokenKey = "tolvane-delete-account-token";
const completedKey = "tolvane-delete-account-completed";

export type DeletionNotice =
  { readonly type: "token"; readonly token: string } | { readonly type: "completed" };

export const accountDeletion = {
  async requestToken(): Promise<void> {
    // The session ends with the request: a browser that can't keep the token must say so before.
    await sealedStorage.read(tokenKey).catch(() => {
      throw new Error("This browser can't keep the token. Please allow storage for this page.");
    });
    const answer = httpClient.httpPost("/api/up/request-delete-account", {});
    const { token } = await answerReader.record<{ token: string }>(answer, { token: "text" });
    await sealedStorage.write(tokenKey, token);
    pageReload.now();
  },

  async deleteAccount(token: string): Promise<void> {
    await httpClient.httpPost("/api/up/delete-account", { token });
    await accountDeletion.clearDeleteAccountToken();
    localStorage.setItem(completedKey, "true");
    pageReload.now();
  },

  clearDeleteAccountToken: () => sealedStorage.remove(tokenKey),
  clearCompleted: () => localStorage.removeItem(completedKey),

  async readNotice(): Promise<DeletionNotice | undefined> {
    const token = await sealedStorage.read(tokenKey);
    if (token) return { type: "token", token };
    return localStorage.getItem(completedKey) === "true" ? { type: "completed" } : undefined;
  },
};
