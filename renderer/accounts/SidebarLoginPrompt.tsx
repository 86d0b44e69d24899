/*
 * Offers an anonymous user two ways to sign in: three network icons that start the login directly,
 * and a button that opens the dialog of the mounted LoginNameArea. While no such area is mounted,
 * that button does nothing.
 */
import { Button } from "../ui/controls/Button.tsx";
import "./accounts.css";
import { LoginNameArea } from "./LoginNameArea.tsx";
import { SocialNetworkIcon } from "./SocialNetworkIcon.tsx";
import { socialLogin } from "./socialLogin.ts";

interface SidebarLoginPromptProps {
  /** The user is anonymous. */
  readonly show: boolean;
  /**
   * Called here for the network icons alone; the email button leads to requestLoginDialog, which
   * asks for its own save.
   */
  readonly requestSaveDocument: () => void;
}

/** Tells somebody unknown, below their one document, what an account is good for. */
export function SidebarLoginPrompt({ show, requestSaveDocument }: SidebarLoginPromptProps) {
  if (!show) return null;
  return (
    <div className="sidebar-login">
      <p>Please login to add more free documents, store online and share with others</p>
      <div>Login with</div>
      <div className="sidebar-login-networks">
        {(["twr", "gg", "gh"] as const).map((network) => (
          <SocialNetworkIcon
            key={network}
            network={network}
            onMouseDown={() => {
              // The save must be asked for before the login starts. The login follows after a
              // fixed 200 ms, as the callback returns nothing to wait for.
              requestSaveDocument();
              // The page leaves with the login.
              setTimeout(() => socialLogin.login(network), 200);
            }}
          />
        ))}
      </div>
      <div>or</div>
      <Button onClick={() => LoginNameArea.mounted?.requestLoginDialog()}>
        Email/Password Login
      </Button>
    </div>
  );
}
