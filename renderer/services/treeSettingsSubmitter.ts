import { scheduler } from "../model/environment/scheduler.ts";
import type { CollapsedToggle } from "../model/records/storeTypes.ts";
import { documentTreeService } from "./documentTreeService.ts";

/** Gathers what changes often in the sidebar. Not for long: the window may be closed next. */
class TreeSettingsSubmitter {
  private collapsedToggleActions: CollapsedToggle[] = [];
  private lastSideBarWidth: number | undefined;
  private isLoggedIn = false;
  private readonly submission = scheduler.createLaterRunObject("first-request", 100);

  setIsLoggedIn(isLoggedIn: boolean) {
    this.isLoggedIn = isLoggedIn;
  }

  addCollapsedToggleAction(toggle: CollapsedToggle) {
    if (!this.isLoggedIn) return;
    this.collapsedToggleActions.push(toggle);
    this.submission.later(this.submit);
  }

  setSidebarWidth(width: number) {
    if (!this.isLoggedIn) return;
    this.lastSideBarWidth = width;
    this.submission.later(this.submit);
  }

  // A batch that fails is lost: the next start shows the tree a little differently, no more.
  private readonly submit = () => {
    const { collapsedToggleActions: toggles, lastSideBarWidth: width } = this;
    this.collapsedToggleActions = [];
    this.lastSideBarWidth = undefined;
    if (!this.isLoggedIn) return;
    if (toggles.length > 0) documentTreeService.notifyTreeInfo(toggles).catch(() => {});
    if (width) documentTreeService.setSidebarWidthSettings(width).catch(() => {});
  };
}

export const treeSettingsSubmitter = new TreeSettingsSubmitter();
