/*
 * Draws the sign-in networks from the shared table socialNetworks, which supplies title, glyph and
 * colour. SocialNetworkIcon is a round mark that turns into a button when it gets a handler;
 * SocialLoginButtons is the row of labelled buttons in the login dialog. Both report a press
 * through their callback and start no login themselves.
 */
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { classNames } from "../ui/dom/classNames.ts";
import "./accounts.css";
import { findNetwork, type NetworkShortName, socialNetworks } from "./socialLogin.ts";

interface SocialNetworkIconProps {
  readonly network?: NetworkShortName;
  readonly networkFullName?: string | undefined;
  readonly isSmall?: boolean;
  /** Without it the icon only tells the network. */
  readonly onMouseDown?: () => void;
}

/** The mark of a network in a circle. */
export function SocialNetworkIcon(props: SocialNetworkIconProps) {
  const { networkFullName, isSmall, onMouseDown } = props;
  // An explicit short name wins, then the one found for the full name; when neither gives a
  // result, "gg" is shown, so the lookup below has a key.
  const name = props.network ?? findNetwork(networkFullName) ?? "gg";
  const { title, glyph, color } = socialNetworks[name];
  const shared = {
    className: classNames("sc-icon", name, isSmall && "small"),
    style: { background: color },
    title,
  };
  // Without a handler the mark is an image named by its title; with one it must be a real button,
  // which takes the focus and is named by its action.
  if (!onMouseDown) {
    return (
      <span {...shared} role="img" aria-label={title}>
        {glyph}
      </span>
    );
  }
  return (
    <button
      {...shared}
      {...pressOrKey(false, onMouseDown)}
      type="button"
      aria-label={`Sign in with ${title}`}
    >
      {glyph}
    </button>
  );
}

interface SocialLoginButtonsProps {
  readonly onLoginWith: (network: NetworkShortName) => void;
}

/**
 * The glyph is hidden from screen readers, so a button is read out by its text alone.
 */
export function SocialLoginButtons({ onLoginWith }: SocialLoginButtonsProps) {
  return (
    <div className="social-login">
      {(["gg", "twr", "gh"] as const).map((name) => (
        <button
          key={name}
          type="button"
          style={{ background: socialNetworks[name].color }}
          {...pressOrKey(false, () => onLoginWith(name))}
        >
          <span className="social-glyph" aria-hidden="true">
            {socialNetworks[name].glyph}
          </span>
          {` Sign in with ${socialNetworks[name].title}`}
        </button>
      ))}
    </div>
  );
}
