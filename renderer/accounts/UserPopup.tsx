/*
 * Shows who is signed in and passes each action on to the owner by callback. The popup takes the
 * focus after mounting and asks to be closed when the focus leaves it or Escape is pressed. A user
 * of type "lti" sees role, course and school with a button to switch course; others see network
 * and name with a button for the account info. Logout is there for both.
 */
import { Component, createRef } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import type { LtiInfo } from "../model/records/storeTypes.ts";
import { Button } from "../ui/controls/Button.tsx";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import "./accounts.css";
import { SocialNetworkIcon } from "./SocialNetworkIcon.tsx";

/** Who is signed in, as the start-up data tells it. */
export interface UserDetail {
  /** "lti" for somebody who came in through a course. */
  readonly type?: string | undefined;
  readonly displayName?: string | undefined;
  readonly userNetworkType?: string | undefined;
  readonly ltiInfo?: LtiInfo | undefined;
}

interface UserPopupProps {
  readonly userDetail: UserDetail;
  readonly onLogout: () => void;
  readonly onOpenAccountInfo: () => void;
  readonly onOpenSwitchCourseDialog: () => void;
  readonly onClose: () => void;
}

/** Hangs below the user's name while it has the focus. */
export class UserPopup extends Component<UserPopupProps> {
  /**
   * Needed for taking the focus and for telling whether it is still inside.
   */
  private readonly root = createRef<HTMLElement>();

  /**
   * Closing hangs on blur, and an element that was never focused gets none: without this step a
   * click elsewhere would leave the popup open.
   */
  override componentDidMount() {
    scheduler.waitALitteWhile(() => this.root.current?.focus());
  }

  /**
   * During a blur the next element is not yet document.activeElement, hence the wait before
   * looking. Moving from the popup to its Logout button fires blur too, but then root contains the
   * active element and the popup stays. If it was unmounted in the meantime, root is null and
   * onClose is not called again.
   */
  private readonly closeUnlessFocused = () =>
    scheduler.waitALitteWhile(() => {
      const root = this.root.current;
      const staysOpen = root?.contains(document.activeElement) || isKeptOpen();
      if (root && !staysOpen) this.props.onClose();
    });

  override render() {
    const { userDetail, onLogout, onOpenAccountInfo, onOpenSwitchCourseDialog } = this.props;
    const isCourseUser = userDetail.type === "lti";
    return (
      <user-popup
        ref={this.root}
        className={isCourseUser ? "course-user" : undefined}
        tabIndex={-1}
        onBlur={this.closeUnlessFocused}
        onKeyDown={(event) => event.key === "Escape" && this.props.onClose()}
      >
        {isCourseUser ? (
          <LtiUserInfo
            userDetail={userDetail}
            onOpenSwitchCourseDialog={onOpenSwitchCourseDialog}
          />
        ) : (
          <>
            <div className="user-popup-name">
              <SocialNetworkIcon networkFullName={userDetail.userNetworkType} isSmall />
              <span>{userDetail.displayName}</span>
            </div>
            <Button {...pressOrKey(false, onOpenAccountInfo)}>Account Info</Button>
          </>
        )}
        <Button {...pressOrKey(false, onLogout)}>Logout</Button>
      </user-popup>
    );
  }
}

interface LtiUserInfoProps {
  readonly userDetail: UserDetail;
  readonly onOpenSwitchCourseDialog: () => void;
}

/** Who of a course it is, and of which. */
function LtiUserInfo({ userDetail, onOpenSwitchCourseDialog }: LtiUserInfoProps) {
  // Without ltiInfo the empty object keeps the reads below from throwing; the role then reads
  // "Student", and course and school stay blank.
  const { displayName, ltiInfo = {} } = userDetail;
  return (
    <>
      <div className="user-popup-fact">
        <span>User ({ltiInfo.isInstructor ? "Instructor" : "Student"}):</span>
        {displayName}
      </div>
      <div className="user-popup-fact">
        <span>Course:</span>
        {joinNames(ltiInfo.contextLabel, ltiInfo.contextTitle)}
      </div>
      <Button {...pressOrKey(false, onOpenSwitchCourseDialog)}>Switch Course </Button>
      <div className="user-popup-fact">
        <span>School/University:</span>
        {joinNames(ltiInfo.platformName, ltiInfo.platformDescription)}
      </div>
    </>
  );
}

/**
 * Drops undefined and empty names before joining, so no dash is left dangling: ("CS1", "Intro")
 * gives "CS1 - Intro", ("CS1", undefined) gives "CS1", and no names at all give "". The course
 * list of SwitchCourseDialog uses it too.
 */
export function joinNames(...names: readonly (string | undefined)[]): string {
  return names.filter(Boolean).join(" - ");
}

/** For looking at the popup with the tools of the browser. */
const isKeptOpen = () => location.href.includes("user-popup-blur-close");
