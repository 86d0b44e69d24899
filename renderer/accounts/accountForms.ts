// The forms in which an account's owner writes an address or a password. A form is a record: its
// fields, its checks in their order, and the request that follows when all of them pass.
import { httpClient } from "../services/httpClient.ts";

export interface AccountField {
  /** Password managers know the fields by their names. */
  readonly name: string;
  readonly label: string;
  readonly type?: "password" | "token";
  readonly autoComplete?: string;
  readonly disabled?: boolean;
}

export type AccountValues = Readonly<Record<string, string>>;

/** The message when the values don't pass. */
type Check = (values: AccountValues) => string | undefined;

export interface AccountFormKind {
  readonly key: string;
  readonly legend?: string;
  /** The form's own button, for a form that is sent from within. */
  readonly submitLabel?: string;
  readonly fields: readonly AccountField[];
  readonly initial?: AccountValues;
  readonly checks: readonly Check[];
  readonly send: (values: AccountValues) => Promise<unknown>;
  /** Whatever the service says: its reason could tell a stranger which addresses have an account. */
  readonly failure: string;
  /** Sends a token to the address in the form. */
  readonly tokenPath?: string;
  /** The page starts anew as the user who is then signed in. */
  readonly signsIn?: boolean;
}

export const formatMessage = "Email is not in valid format";
export const longestNewEmail = 200;
const longestKnownEmail = 500;

export function isEmailValid(email: string | undefined, longest: number): boolean {
  return !!email && email.length <= longest && /^.+@\S+$/s.test(email);
}

/** What the user has to correct first. */
export function findMistake(form: AccountFormKind, values: AccountValues): string | undefined {
  for (const check of form.checks) {
    const message = check(values);
    if (message) return message;
  }
  return undefined;
}

const validEmail =
  (longest: number): Check =>
  ({ email }) =>
    isEmailValid(email, longest) ? undefined : formatMessage;

const required =
  (name: string, message: string): Check =>
  (values) =>
    values[name] ? undefined : message;

const longEnough =
  (name: string): Check =>
  (values) =>
    (values[name]?.length ?? 0) < 6 ? "Password is at least 6 character long" : undefined;

const confirmed =
  (name: string): Check =>
  (values) =>
    (values[name] ?? "") === (values[`confirm-${name}`] ?? "")
      ? undefined
      : "Confirm password does not match";

const newPasswordChecks: readonly Check[] = [
  required("password", "Password is required"),
  longEnough("password"),
  ({ password = "" }) => (password.length > 30 ? "Password limit is 30 characters" : undefined),
  confirmed("password"),
];

const emailField: AccountField = { name: "email", label: "Email", autoComplete: "username" };
const newPasswordFields: readonly AccountField[] = [
  { name: "password", label: "Password", type: "password", autoComplete: "new-password" },
  {
    name: "confirm-password",
    label: "Confirm Password",
    type: "password",
    autoComplete: "new-password",
  },
];
const tokenField: AccountField = { name: "code", label: "Token", type: "token" };

const registerFailure = "Unable to register, email is used or invalid Token";
const tokenRequired =
  (name: string): Check =>
  ({ code }) =>
    code?.trim()
      ? undefined
      : `Token is required, please click on Get to receive ${name} sent to your email`;

function post(path: string, body: Readonly<Record<string, string | undefined>>) {
  return httpClient.httpPost(`/api/up/${path}`, body);
}

export const emailLoginForm: AccountFormKind = {
  key: "login",
  legend: "Sign in with Email",
  submitLabel: "Login",
  fields: [
    emailField,
    { name: "password", label: "Password", type: "password", autoComplete: "current-password" },
  ],
  checks: [validEmail(longestKnownEmail), required("password", "Password is required")],
  send: ({ email, password }) => post("login", { email, password }),
  failure: "Wrong Email/password",
  signsIn: true,
};

export const registerForm: AccountFormKind = {
  key: "register",
  fields: [
    emailField,
    { name: "name", label: "Name", autoComplete: "name" },
    ...newPasswordFields,
    tokenField,
  ],
  checks: [
    validEmail(longestNewEmail),
    required("name", "Name is required"),
    ({ name = "" }) => (name.length > 50 ? "Name must less than 50 characters" : undefined),
    ...newPasswordChecks,
    tokenRequired("Token"),
  ],
  send: ({ email, password, name, code }) =>
    post("register", { email, password, displayName: name, token: code?.trim() }),
  failure: registerFailure,
  tokenPath: "/api/up/send-register-token-email",
  signsIn: true,
};

/** Gives the account that is signed in an address and a password of its own. */
export const createEmailLoginForm: AccountFormKind = {
  key: "assign-existing-email",
  fields: [emailField, ...newPasswordFields, tokenField],
  checks: [validEmail(longestNewEmail), ...newPasswordChecks, tokenRequired("Token")],
  send: ({ email, password, code }) =>
    post("register-existing-account", { email, password, token: code?.trim() }),
  failure: registerFailure,
  tokenPath: "/api/up/send-register-token-email",
};

export const resetPasswordForm: AccountFormKind = {
  key: "reset-password",
  fields: [emailField, ...newPasswordFields, tokenField],
  checks: [validEmail(longestNewEmail), ...newPasswordChecks, tokenRequired("code")],
  send: ({ email, password, code }) =>
    post("reset-password", { email, password, token: code?.trim() }),
  failure: registerFailure,
  tokenPath: "/api/up/send-reset-password-token-email",
  signsIn: true,
};

export const changePasswordForm = (email: string): AccountFormKind => ({
  key: "change-password",
  initial: { email },
  fields: [
    { ...emailField, disabled: true },
    {
      name: "password",
      label: "Current password",
      type: "password",
      autoComplete: "current-password",
    },
    {
      name: "new-password",
      label: "New Password",
      type: "password",
      autoComplete: "new-password",
    },
    {
      name: "confirm-new-password",
      label: "Confirm Password",
      type: "password",
      autoComplete: "new-password",
    },
  ],
  checks: [
    required("password", "Password is required"),
    required("new-password", "New Password is required"),
    longEnough("new-password"),
    confirmed("new-password"),
  ],
  send: (values) =>
    post("change-password", { oldPassword: values.password, password: values["new-password"] }),
  failure: "Unable to change password, current input password is incorrect",
});
