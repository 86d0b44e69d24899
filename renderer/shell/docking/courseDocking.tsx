/*
 * Places the menu of a course in the sidebar and carries out what the course asks of the window.
 * The role is selected from the app state, the role picks the module to load, and the loaded
 * course is drawn with that role and the docking manager. Requests come back through the manager,
 * which mostly turns them into store actions.
 */
import type { CourseDockingManager, CourseRole } from "../../accounts/classroom/types.ts";
import { envSettings } from "../../services/envSettings.ts";
import { LazyView } from "../../ui/controls/LazyView.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { dockingLayouts } from "../../workspace/dockingLayouts.ts";
import { requestEditingDocument } from "../../workspace/documentOpener.ts";
import { documentInfoProvider } from "../../workspace/documentSaveAction.ts";
import { documentStateSelectors } from "../../workspace/documentStateSelectors.ts";
import { StateView } from "../../workspace/StateView.tsx";
import type { AppState } from "../../workspace/types.ts";

const { dispatch } = appStore;

/** What the page shows to each member of a course, loaded when one is there. */
export const courseLoaders = {
  // The import runs when the loader is called, so naming both roles here loads neither module.
  instructor: async () =>
    (await import("../../accounts/classroom/instructorCourse.tsx")).instructorCourse,
  student: async () => (await import("../../accounts/classroom/studentCourse.tsx")).studentCourse,
};

/**
 * Folds "none" and a disabled account feature into undefined, so whoever gets a role from here can
 * use it as a key of courseLoaders.
 */
export function selectCourseRole(state: AppState): CourseRole | undefined {
  const role = documentStateSelectors.classroomRole(state);
  return role === "none" || envSettings.accountFeatureDisabled() ? undefined : role;
}

export const courseDockingManager: CourseDockingManager = {
  // Every type other than "open" ends in the else branch and is taken as a change of sharing, so a
  // new type of action needs its own branch.
  raiseAction(action) {
    const { docId: id } = action;
    if (action.type === "open") {
      // The user's own work stays open beside it.
      void dispatch(requestEditingDocument({ docId: id, newTab: true, ltiRequest: action.rq }));
    } else dispatch({ type: "documents_updateSharedToIns", id, isShared: action.shared });
  },
  requestCurrentDocumentInfo: () => documentInfoProvider.getCurrentDocumentInfo(),
  openContainer: () => dispatch({ type: "docking_change", change: dockingLayouts.openContainer }),
};

/** The menu of a course, above the documents in the sidebar. */
export function CourseMenu() {
  if (envSettings.accountFeatureDisabled()) return null;
  // The role is also the key of LazyView: a change from student to instructor mounts a new one
  // instead of keeping what was loaded for the student.
  return (
    <StateView select={selectCourseRole}>
      {(role) =>
        role && (
          <LazyView key={role} load={courseLoaders[role]}>
            {(course, hasFailed) =>
              course ? (
                <course.LtiCourseAction initLtiRole={role} dockingManager={courseDockingManager} />
              ) : (
                <div className="course-menu-loading">
                  {hasFailed ? "The course could not be loaded" : "UI Loading..."}
                </div>
              )
            }
          </LazyView>
        )
      }
    </StateView>
  );
}
