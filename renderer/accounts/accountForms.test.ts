/*
 * Runs findMistake over a table of form, values and expected message, where undefined means that
 * all checks pass. The rows sit on both sides of the length limits, and some hold two mistakes at
 * once to pin down which check speaks first. Nothing is sent.
 */
import { expect, test } from "vitest";
import {
  type AccountFormKind,
  type AccountValues,
  changePasswordForm,
  emailLoginForm,
  findMistake,
  registerForm,
  resetPasswordForm,
} from "./accountForms.ts";

const address = (length: number) => `${"a".repeat(length - 2)}@b`;
const secret = (length: number) => "p".repeat(length);
/**
 * Passes every check of registerForm; rows spread it and spoil single values. The blanks around
 * the code are harmless, as the check trims it.
 */
const good = {
  email: "ada@example.org",
  name: "Ada",
  password: secret(6),
  "confirm-password": secret(6),
  code: " token\n",
};
const format = "Email is not in valid format";

// Order matters in rows such as the 30-character password: it passes the limit, then fails against
// the confirmation, which still has 6. Blanks are accepted before the "@" but not after it.
test.each<[AccountFormKind, AccountValues, string | undefined]>([
  [emailLoginForm, { email: address(500), password: "x" }, undefined],
  [emailLoginForm, { email: address(501), password: "x" }, format],
  [emailLoginForm, { email: "a b@c", password: "" }, "Password is required"],
  [emailLoginForm, { email: "a@b c", password: "" }, format],
  [emailLoginForm, { email: "@c", password: "" }, format],
  [registerForm, good, undefined],
  [registerForm, { ...good, email: address(201), name: "" }, format],
  [registerForm, { ...good, name: "", password: "" }, "Name is required"],
  [registerForm, { ...good, name: secret(50) }, undefined],
  [registerForm, { ...good, name: secret(51) }, "Name must less than 50 characters"],
  [registerForm, { ...good, password: secret(5) }, "Password is at least 6 character long"],
  [registerForm, { ...good, password: secret(31) }, "Password limit is 30 characters"],
  [registerForm, { ...good, password: secret(30) }, "Confirm password does not match"],
  [
    resetPasswordForm,
    { ...good, code: " \n" },
    "Token is required, please click on Get to receive code sent to your email",
  ],
  [
    changePasswordForm("ada@example.org"),
    { password: "old", "new-password": secret(31), "confirm-new-password": secret(31) },
    undefined,
  ],
  [changePasswordForm("ada@example.org"), { password: "old" }, "New Password is required"],
])("case %#", (form, values, message) => {
  expect(findMistake(form, values)).toBe(message);
});
